#include "shapes.h"

#include <algorithm>
#include <cmath>

#include "rooms.h"

/// Those that it made, and those that end at an open side. Each is a face of the part and a side of the volume there.
std::vector<const FEA_FACE*> WallsOf(const ATOMIC_FORM_FEATURE& feature) {
  std::vector<const FEA_FACE*> walls;
  for (const FEA_FACE* face = feature.created_face(); face; face = face->next) walls.push_back(face);
  for (const FEA_FACE* face = feature.shared_face(); face; face = face->next)
    if (face->type == AFR_FACE_WALL_TO_OPEN_SIDE) walls.push_back(face);
  return walls;
}

Faces FacesOf(const ATOMIC_FORM_FEATURE& feature) {
  Faces faces;
  for (const FEA_FACE* wall : WallsOf(feature))
    if (!wall->face.isNULL()) faces.AddUnique(wall->face);
  return faces;
}

/// The sides of its volume that the part bounds.
Faces BoundedSides(const ATOMIC_FORM_FEATURE& feature) {
  Faces bounded;
  for (const FEA_FACE* wall : WallsOf(feature)) bounded.AddUnique(wall->second_face);
  return bounded;
}

Faces SidesOf(const ATOMIC_FORM_FEATURE& feature) {
  MODENT_LIST all;
  feature.get_solid().all_faces(all);
  Faces sides;
  for (const MOD_FACE side : all) sides.Append(side);
  return sides;
}

namespace {

bool Touch(const MOD_FACE& a, const MOD_FACE& b) {
  MODENT_LIST around;
  a.get_adjacent_faces(around);
  return AnyOf(around, [&](const MOD_FACE& face) { return face == b; });
}

/// The places along a wall's border that lie beyond a side of the volume.
MODENT_LIST BorderBeyond(const MOD_FACE& side, const MOD_FACE& wall) {
  constexpr double kRoughness = 0.01;  // millimetres
  const FRPosition root = side.get_point_on_face();
  MODENT_LIST border, beyond;
  wall.all_coedges(&border, nullptr);
  for (const MOD_COEDGE coedge : border)
    if ((coedge.mid_pos() - root) % side.planar_normal() > kRoughness) beyond.add(coedge);
  return beyond;
}

/// All walls that meet the side go on beyond it, to one that looks back: behind it lies the rest of the same hollow,
/// found as another feature.
bool LeadsOn(const ATOMIC_FORM_FEATURE& feature, const MOD_FACE& side) {
  if (!side.is_planar()) return false;
  const auto looksBack = [&](const MOD_COEDGE& coedge) {
    return IsHollowCorner(coedge) && coedge.owner_face_partner().planar_normal() % side.planar_normal() < -0.5;
  };
  int walls = 0;
  bool isClosed = false;
  for (const FEA_FACE* wall : WallsOf(feature)) {
    if (wall->face.isNULL() || !Touch(side, wall->second_face)) continue;
    const MODENT_LIST beyond = BorderBeyond(side, wall->face);
    if (beyond.num_ents() == 0) return false;
    isClosed = isClosed || AnyOf(beyond, looksBack);
    ++walls;
  }
  return isClosed && walls > 2;
}

double ExtentOf(const MOD_FACE& face, const FRUnitVector& along) {
  double low = 1e99, high = -1e99;
  for (const FRPosition& point : PointsAround(face)) {
    low = std::min(low, (point - FRPosition()) % along);
    high = std::max(high, (point - FRPosition()) % along);
  }
  return high - low;
}

/// How many ways its volume opens to where the part doesn't bound it. A mouth in the edge of a part has several faces,
/// which look nearly the same way. Those over a single wall are no mouth: it may be a bend in the edge itself.
int CountMouths(const ATOMIC_FORM_FEATURE& feature) {
  // The sides of a hexagon look different ways, and so does the end of a slot that comes out in a bevel.
  const double kSameWay = feature.get_feature_sub_type() == FEA_THROUGH ? 0.75 : 0.51;
  const Faces bounded = BoundedSides(feature);
  std::vector<MOD_FACE> mouths;
  for (const MOD_FACE side : SidesOf(feature)) {
    const auto isSameMouth = [&](const MOD_FACE& mouth) {
      return mouth.normal(mouth.get_point_on_face()) % side.normal(side.get_point_on_face()) > kSameWay &&
             Touch(mouth, side);
    };
    const bool isKnown = bounded.Count() > 1 && AnyOf(mouths, isSameMouth);
    if (!bounded.Contains(side) && !isKnown) mouths.push_back(side);
  }
  return static_cast<int>(mouths.size());
}

/// How many sides of its volume, the ends apart, are not bounded by the part.
int CountOpenSides(const ATOMIC_FORM_FEATURE& feature) {
  const int ends = feature.get_feature_sub_type() == FEA_THROUGH ? 2 : 1;
  return std::max(0, CountMouths(feature) - ends);
}

/// The side of a cut part is in pieces where hollows end in it. One may have no more than a corner at the volume.
bool LiesMostlyBeyond(const MOD_FACE& side, const MOD_FACE& face) {
  const std::vector<MOD_COEDGE> border = EdgesOf(face);
  return 2 * LengthOf(border, [&](const MOD_COEDGE& edge) { return side.isOnFace(edge.mid_pos()); }) < LengthOf(border);
}

}  // namespace

Shape::Shape(const AFS& shape, const Blends& blends)
    : found(&shape),
      feature(shape.get_feature()),
      faces(FacesOf(*feature)),
      volume(VolumeOf(feature->get_solid())),
      openSides(CountOpenSides(*feature)) {
  if (shape.is_negative_vol())
    blends.AddThoseBetween(faces, openSides == 0);
  else
    faces = blends.WithCorners(faces, WallsOf(faces));
}

bool RunsThrough(const Shape& shape) {
  return shape.feature->get_feature_sub_type() == FEA_THROUGH;
}

double BoundedShare(const Shape& shape) {
  return AreaOf(BoundedSides(*shape.feature)) / AreaOf(SidesOf(*shape.feature));
}

Faces MouthsOf(const ATOMIC_FORM_FEATURE& feature) {
  return Those(Without(SidesOf(feature), BoundedSides(feature)),
               [&](const MOD_FACE& side) { return !LeadsOn(feature, side); });
}

Mouth MouthOf(const Shape& notch) {
  const FRUnitVector run = notch.found->get_axis();
  Mouth mouth{-run, 0, notch.found->get_depth()};
  for (const MOD_FACE side : MouthsOf(*notch.feature)) {
    const bool isEnd = RunsThrough(notch) && std::abs(side.normal(side.get_point_on_face()) % run) > 0.5;
    if (!side.is_planar() || isEnd) continue;
    const Mouth other{side.planar_normal(), side.area(1e-3), DepthBehind(side, SidesOf(*notch.feature))};
    const double more = other.area - mouth.area, same = FR_RESABS * other.area;
    if (more > same || (more > -same && other.depth < mouth.depth - FR_RESABS)) mouth = other;
  }
  return mouth;
}

Mouth MouthInRound(const Shape& slot) {
  Mouth mouth{{}, 0, 0};
  for (const MOD_FACE side : MouthsOf(*slot.feature)) {
    if (SideOfAxis(side) <= 0) continue;
    const Cone round = *ConeOf(side);
    for (const MOD_FACE floor : slot.faces) {
      if (!floor.is_planar() || std::abs(floor.planar_normal() % round.axis) > 0.001) continue;
      const FRUnitVector out = floor.planar_normal();
      const double height = (floor.get_point_on_face() - round.root) % out;
      const double area = ExtentOf(side, round.axis) * ExtentOf(side, normalise(round.axis * out));
      if (height > FR_KERN_RESABS && height < round.radius && area > mouth.area)  // a wall looks at the axis
        mouth = {out, area, round.radius - height};
    }
  }
  return mouth;
}

bool RunsStraight(const Shape& channel) {
  const Faces open = Without(SidesOf(*channel.feature), BoundedSides(*channel.feature));
  const auto looksAlong = [&](const FRUnitVector& way) {
    return AnyOf(open, [&](const MOD_FACE& side) { return side.normal(side.get_point_on_face()) % way > 0.5; });
  };
  return looksAlong(channel.found->get_axis()) && looksAlong(-channel.found->get_axis());
}

Faces OwnFaces(const Shape& shape) {
  if (shape.found->is_negative_vol()) return shape.faces;
  const auto goesOn = [](const FEA_FACE& side) {
    return !side.second_face.isNULL() && (MOD_FACE(side.face).area(1e-3) > 2 * side.second_face.area(1e-3) ||
                                          LiesMostlyBeyond(side.second_face, side.face));
  };
  Faces faces = shape.faces;
  for (const FEA_FACE* side = shape.feature->shared_face(); side; side = side->next)
    if (faces.Contains(side->face) && goesOn(*side)) faces.Remove(side->face);
  return faces;
}
