#include <algorithm>
#include <cmath>
#include <vector>

#include "../print.h"
#include "fr/suppression.h"

// What stands on a part goes before the form features are looked for, and would take with it what was cut into it. So
// this is looked for on the piece that came off.

namespace {

/// The mouth of a window, or the foot of a flat wall.
bool IsEdgeOfHollow(const MOD_COEDGE& coedge) {
  if (!coedge.loop().external()) return !IsHollowCorner(coedge);
  return IsHollowCorner(coedge) && coedge.owner_face().is_planar() && coedge.owner_face_partner().is_planar();
}

/// Plain blocks have none, nor have figures whose faces all turn.
bool MayHaveHollows(const Faces& block) {
  return AnyOf(block, [&](const MOD_FACE& face) {
    if (SideOfAxis(face) < 0) return true;
    return AnyOf(EdgesOf(face), [&](const MOD_COEDGE& coedge) {
      return block.Contains(coedge.owner_face_partner()) && IsEdgeOfHollow(coedge);
    });
  });
}

struct PlacedFace {
  FRFACE face;
  FRPosition point;
};

std::vector<PlacedFace> PlacesOf(const Faces& faces) {
  std::vector<PlacedFace> places;
  for (const MOD_FACE face : faces) places.push_back({face, face.get_point_on_face()});
  return places;
}

struct FlushSide {
  FRFACE face;
  FRPosition point;
  FRUnitVector out;
};

/// Sides of the part in which the block ends: a piece of them goes with it.
std::vector<FlushSide> FlushSidesOf(const Faces& block) {
  std::vector<FlushSide> sides;
  Faces known = block;
  for (const MOD_COEDGE& edge : OuterEdges(block)) {
    const MOD_FACE beyond = edge.owner_face_partner();
    if (IsHollowCorner(edge) || !beyond.is_planar() || known.Contains(beyond)) continue;
    known.Append(beyond);
    sides.push_back({beyond, beyond.get_point_on_face(), beyond.planar_normal()});
  }
  return sides;
}

/// The piece's faces with those of the part that they were.
Twins TwinsIn(const MOD_BODY& piece, const std::vector<PlacedFace>& places, const std::vector<FlushSide>& flush) {
  Twins twins;
  for (const MOD_FACE& face : FacesOn(piece)) {
    const FRBox box = face.get_box();
    for (const PlacedFace& place : places)
      if (box >> place.point && face.isOnFace(place.point)) twins.emplace_back(face, place.face);
    for (const FlushSide& side : flush)
      if (LooksTo(side.out, face) && std::abs((face.get_point_on_face() - side.point) % side.out) < FR_KERN_RESABS)
        twins.emplace_back(face, side.face);
  }
  return twins;
}

/// With the rounds along its edges that couldn't go before: they may go with it.
Faces WithRounds(const Faces& block, const Blends& blends) {
  Faces all = block, live;
  for (const FRFACE& face : block) all.AddUniqueList(blends.RoundsOn(face));
  blends.AddThoseBetween(all, true);
  for (const MOD_FACE face : all)
    if (face.is_live()) live.Append(face);
  return live;
}

Faces PrintHollowsOf(MOD_BODY body, const std::vector<PlacedFace>& places, const std::vector<FlushSide>& flush,
                     const Part& part, const Faces& printed = {}) {
  if (body.isNULL()) return {};
  const Twins twins = TwinsIn(body, places, flush);
  Faces rounds;  // between them; they went before
  for (const auto& [copy, face] : twins) rounds.AddUniqueList(part.blends.RoundsOn(face));
  Twins named = twins;
  for (const FRFACE& round : rounds) named.emplace_back(round, round);
  Part piece{body, part.number.Of(named), part.blends.Of(twins), {}, part.lines};
  for (const auto& [copy, face] : twins)
    if (printed.Contains(face)) piece.known.Append(copy);
  const Faces found = PrintHollowsIn(piece);
  Faces hollows;
  for (const auto& [copy, face] : twins)
    if (found.Contains(copy)) hollows.AddUnique(face);
  body.delete_body();
  return hollows;
}

}  // namespace

Faces RemoveBlock(Part& part, const Faces& block, const Faces& printed) {
  const Faces whole = WithRounds(block, part.blends);
  if (!MayHaveHollows(block)) {
    part.TakeOff(whole);
    return {};
  }
  FRVolumeFeature volume(whole, {}, FRVolumeType::protrusion);
  const std::vector<PlacedFace> places = PlacesOf(block);
  const std::vector<FlushSide> flush = FlushSidesOf(block);
  MilRollback attempt;
  attempt.SetMark(part.body);
  MOD_BODY piece;
  FRSuppressor().DeleteFacesAndCreateSolid(part.body, &volume, FRDeleteFacesControls(), piece);
  if (piece.isNULL()) attempt.Rollback(part.body);  // what is cut into it would be gone too
  return PrintHollowsOf(piece, places, flush, part, printed);
}

Faces PrintHollowsInWall(const Part& part, const Faces& wall) {
  if (!MayHaveHollows(wall)) return {};
  FRVolumeFeature volume(wall, {}, FRVolumeType::protrusion);
  MOD_BODY piece;
  FRSuppressor().CreateSolidFromFaces(part.body, &volume, piece, 0);
  return PrintHollowsOf(piece, PlacesOf(wall), FlushSidesOf(wall), part);
}
