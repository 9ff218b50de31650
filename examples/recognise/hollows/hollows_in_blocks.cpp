#include <cmath>

#include "../print.h"
#include "../shape_rules.h"
#include "found_shapes.h"
#include "neighbourhood.h"
#include "shape_lines.h"
#include "steps.h"

// What is cut into a block is seen on the piece that came off with it. The piece has an outline of its own.

namespace {

/// On one side of it the piece was joined to the part: that face is new, and has no number.
bool RunsDownToFoot(const Shape& shape, const Numbering& number) {
  return AnyOf(shape.faces, [&](const MOD_FACE& wall) {
    return AnyOf(OuterEdges(wall),
                 [&](const MOD_COEDGE& edge) { return number(Faces().Append(edge.owner_face_partner())).empty(); });
  });
}

/// Wider than the piece is thick there, as between the strokes of a raised letter. What a bore left that ran through
/// the top counts as well: a saddle is half a round.
bool IsBayOfOutline(const Shape& shape, const Numbering& number) {
  constexpr double kShallow = 0.4;
  if (!RunsAlong(shape) || shape.openSides == 0) return false;
  const double thickness = shape.found->get_depth();
  const Mouth mouth = MouthOf(shape);
  const bool isArc = shape.faces.Count() == 1 && mouth.depth < kShallow * mouth.area / thickness;
  return (isArc || RunsDownToFoot(shape, number)) && mouth.area > thickness * thickness;
}

/// What is cut off at its foot or leaves little of the piece is its outline, as where a lead bends or a pin gets
/// thinner. As long as it is wide, it is a seat on an arm.
bool IsLedgeAtTop(const Shape& step, double pieceVolume, const Numbering& number) {
  constexpr double kSmall = 0.2, kMost = 0.7, kWidest = 2;
  const double length = step.found->get_depth(), width = LargestFace(step.faces).area(1e-3) / length;
  const bool isSeat = RunsAlong(step) && width < kWidest * length && !AreOfOneThickness(step.faces);
  return step.faces.Count() > 1 && step.volume < (isSeat ? kMost : kSmall) * pieceVolume &&
         !RunsDownToFoot(step, number);
}

}  // namespace

Faces PrintHollowsIn(Part& piece) {
  const FoundShapes found(piece);
  const double volume = VolumeOf(piece.body);
  std::vector<Shape> shapes;
  const auto isOldOrCut = [&](const MOD_FACE& face) {
    return piece.known.Contains(face) || piece.number(Faces().Append(face)).empty();
  };
  for (const Shape& shape : found.Get()) {
    if (AllOf(shape.faces, isOldOrCut)) continue;
    const bool isHollow = shape.found->is_negative_vol() && (IsStep(shape) ? IsLedgeAtTop(shape, volume, piece.number)
                                                                           : !IsBayOfOutline(shape, piece.number));
    if (isHollow) shapes.push_back(shape);
  }
  const Neighbourhood all(shapes);
  for (const Shape& shape : shapes) {
    const Faces faces = IsStep(shape) ? StepRoundCorners(shape, all, piece.blends) : all.WithLayers(shape);
    piece.known.AddUniqueList(faces);
    PrintLine(shape, faces, piece);
  }
  return piece.known;
}
