#include <memory>

#include "foundation/entity_lists.h"
#include "pockets/recognizers/blind_steps.h"

// Where two walls of a pocket with a rounded foot don't touch, the blend of one of them may end at
// a face that belongs between them, though it has no edge on the floor.

namespace {

enum class Walk { Forward, Backward };

MOD_COEDGE Step(const MOD_COEDGE& coedge, Walk walk) {
  return walk == Walk::Forward ? coedge.next() : coedge.previous();
}

/// The faces across one end of a blend: those between its edges on the floor and on the wall.
AFREntList<FRFACE> FacesAtEnd(const CflFeatureData& blend, const AFREntList<FRFACE>& floor, Walk walk) {
  AFREntList<FRCOEDGE> onFloor = blend.GetSpringCoedges1(), onWall = blend.GetSpringCoedges2();
  if (HoldsAny(blend.GetSpringFaces2(), floor)) std::swap(onFloor, onWall);
  if (onFloor.Count() == 0) return {};

  std::vector<MOD_COEDGE> end;
  const MOD_COEDGE start = onFloor[0];
  for (MOD_COEDGE at = Step(start, walk); !onWall.Contains(at) && at != start; at = Step(at, walk)) {
    if (onFloor.Contains(at)) {
      end.clear();
    } else {
      end.push_back(at);
    }
  }
  if (walk == Walk::Backward) std::reverse(end.begin(), end.end());

  AFREntList<FRFACE> faces;
  for (const MOD_COEDGE& coedge : end) {
    if (!blend.GetCrossCoedges().Contains(coedge)) faces.AddUnique(coedge.owner_face_partner());
  }
  return faces;
}

/// Whether the line in which floor and wall would meet without the blend ends on the face.
bool MeetsFootOfWall(const MOD_FACE& face, const MOD_FACE& floor, const MOD_FACE& wall) {
  MODENT_LIST lines;
  if (!MilIntersectors::IntersectSurfaceWithSurface(floor.geometry(), wall.geometry(), lines)) return false;
  int count = 0;
  FRPosition* found = nullptr;
  MilIntersectors::IntersectSurfaceWithCurve(face.geometry(), MOD_CURVE(lines[0]), count, found);
  const std::unique_ptr<FRPosition[]> points(found);
  for (MOD_CURVE line : lines) line.delete_curve();
  return std::any_of(found, found + count, [&](const FRPosition& point) { return face.IsOnFace(point, 0); });
}

bool IsCornerFace(const MOD_FACE& face, const MOD_FACE& floor, const CflFeature& blend, const MOD_FACE& wall,
                  const MOD_FACE& next) {
  if (blend.GetGeom()->GetAngleType() != CflAngleType::Concave) return true;
  if (LeansOn(blend, wall)) return MeetsFootOfWall(face, floor, wall);
  return LeansOn(blend, next) && MeetsFootOfWall(face, floor, next);
}

void InsertFaceAtEnd(McPocketFeatureData& record, const CflFeature& blend, Walk walk, const MOD_FACE& wall,
                     const MOD_FACE& next) {
  const MOD_FACE floor = FloorOf(record);
  AFREntList<FRFACE> faces = FacesAtEnd(*blend.GetFeatureData(), record.CreatedEndFaces, walk);
  faces.RemoveList(record.OrderedShellFaces);
  if (faces.Count() != 1 || !IsCornerFace(faces[0], floor, blend, wall, next)) return;
  record.SharedShellFaces.AddUnique(faces[0]);
  InsertBetween(record.OrderedShellFaces, faces[0], wall, next);
}

}  // namespace

void InsertCornerFaces(const McPocketUtil& util, McPocketFeatureData& record, const BlendFaceOfWall& blends,
                       const MOD_FACE& wall, const MOD_FACE& next) {
  if (wall == next || Touch(wall, next)) return;
  const struct {
    const FRFACE* face;
    Walk walk;
  } ends[] = {{blends.Find(next), Walk::Forward}, {blends.Find(wall), Walk::Backward}};
  for (const auto& end : ends) {
    if (!end.face) continue;
    const CflFeature* blend = BlendOf(util, *end.face);
    if (!blend || !blend->GetFeatureData() || !blend->GetGeom()) return;
    InsertFaceAtEnd(record, *blend, end.walk, wall, next);
  }
}
