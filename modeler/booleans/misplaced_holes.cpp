#include "modeler/booleans/misplaced_holes.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepBndLib.hxx>
#include <BRepClass_FaceClassifier.hxx>
#include <BRepGProp.hxx>
#include <BRepTools_ReShape.hxx>
#include <BRep_Builder.hxx>
#include <Bnd_Box.hxx>
#include <GProp_GProps.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Iterator.hxx>

// When Open CASCADE divides a face along an outline that touches itself, it may take the outline
// for a face of its own. That is inside out, and the face around it lacks the hole.

namespace {

struct Piece {
  TopoDS_Face face;
  double area;
  Bnd_Box box;
  std::vector<TopoDS_Shape> holes;  // that it lacks
};

double AreaOf(const TopoDS_Face& face) {
  GProp_GProps properties;
  BRepGProp::SurfaceProperties(face, properties);
  return properties.Mass();
}

Piece PieceOf(const TopoDS_Face& face) {
  Bnd_Box box;
  BRepBndLib::Add(face, box);
  return {face, AreaOf(face), box, {}};
}

/// Whether some edge of the wire runs inside the face; others may touch its border.
bool Holds(const Piece& piece, const TopoDS_Shape& wire) {
  for (TopExp_Explorer edge(wire, TopAbs_EDGE); edge.More(); edge.Next()) {
    const BRepAdaptor_Curve curve(TopoDS::Edge(edge.Current()));
    const gp_Pnt middle = curve.Value((curve.FirstParameter() + curve.LastParameter()) / 2);
    if (piece.box.IsOut(middle)) continue;
    if (BRepClass_FaceClassifier(piece.face, middle, FR_KERN_RESABS).State() == TopAbs_IN) return true;
  }
  return false;
}

/// The smallest piece that the wire lies in.
Piece* PieceAround(const TopoDS_Shape& wire, std::vector<Piece>& pieces) {
  Piece* around = nullptr;
  for (Piece& piece : pieces) {
    if (piece.area <= 0 || (around && around->area < piece.area)) continue;
    if (Holds(piece, wire)) around = &piece;
  }
  return around;
}

TopoDS_Shape WithHoles(const Piece& piece) {
  TopoDS_Shape face = piece.face.Oriented(TopAbs_FORWARD).EmptyCopied();
  for (TopoDS_Iterator wire(piece.face.Oriented(TopAbs_FORWARD)); wire.More(); wire.Next())
    BRep_Builder().Add(face, wire.Value());
  for (const TopoDS_Shape& hole : piece.holes) BRep_Builder().Add(face, hole);
  return face.Oriented(piece.face.Orientation());
}

}  // namespace

Outcome PutHolesInPlace(const Outcome& outcome) {
  std::vector<Piece> pieces;
  for (TopExp_Explorer face(outcome.shape, TopAbs_FACE); face.More(); face.Next())
    pieces.push_back(PieceOf(TopoDS::Face(face.Current())));
  const Handle(BRepTools_ReShape) changes = new BRepTools_ReShape;
  for (const Piece& piece : pieces) {
    if (piece.area >= 0) continue;
    for (TopoDS_Iterator wire(piece.face.Oriented(TopAbs_FORWARD)); wire.More(); wire.Next()) {
      Piece* const around = PieceAround(wire.Value(), pieces);
      if (!around) continue;  // a sliver beside others
      around->holes.push_back(wire.Value());
      changes->Remove(piece.face);
    }
  }
  for (const Piece& piece : pieces)
    if (!piece.holes.empty()) changes->Replace(piece.face, WithHoles(piece));
  const TopoDS_Shape mended = changes->Apply(outcome.shape);
  if (mended.IsSame(outcome.shape)) return outcome;
  outcome.history->Merge(changes->History());
  return {mended, outcome.history};
}
