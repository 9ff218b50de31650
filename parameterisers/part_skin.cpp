#include "parameterisers/part_skin.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "fr/profiles.h"
#include "fr/topology.h"
#include "parameterisers/extrude_faces.h"
#include "topology/coedges.h"

// The skin is a face that the feature interrupts, so that all of the feature lies on one side of it. A bevel around
// the feature's mouth has parts of the feature on both sides.

namespace {

using Points = std::vector<FRPosition>;

template <class Faces>
Points PointsOn(const Faces& faces) {
  Points points;
  for (const MOD_FACE face : faces) {
    for (const MOD_COEDGE& coedge : CoedgesOf(face)) {
      points.push_back(coedge.start_pos());
      points.push_back(coedge.mid_pos());
    }
  }
  return points;
}

Points PointsOn(const MOD_BODY& solid) {
  MODENT_LIST faces;
  solid.all_faces(faces);
  return PointsOn(faces);
}

/// A plane, cylinder or cone that divides space.
class Skin {
 public:
  explicit Skin(const MOD_FACE& face) {
    int simplified = 0;
    face.GetSimplifiedSurfParams2(m_type, simplified, m_point, m_direction, m_radius, m_halfAngle);
    if (m_type == MILSurfaceType::cone)
      m_isHollow = HeightAbove(face.get_point_on_face() + face.normal(face.get_point_on_face())) < 0;
  }

  bool IsUsable() const { return m_type == MILSurfaceType::plane || m_type == MILSurfaceType::cone; }
  bool IsHollow() const { return m_isHollow; }
  /// Above the material.
  double HeightOver(const FRPosition& point) const { return m_isHollow ? -HeightAbove(point) : HeightAbove(point); }
  /// Takes off what lies above the material, or below its surface.
  void Cut(MOD_BODY& solid, bool above) const {
    m_type == MILSurfaceType::plane ? CutFlat(solid, above) : CutRound(solid, above != m_isHollow);
  }

 private:
  double AlongAxis(const FRPosition& point) const { return (point - m_point) % m_direction; }
  double RadiusAt(double alongAxis) const { return m_radius + alongAxis * std::tan(m_halfAngle); }
  double HeightAbove(const FRPosition& point) const {
    const double along = AlongAxis(point);
    if (m_type == MILSurfaceType::plane) return along;
    return (FRVector(point - m_point) - FRVector(m_direction) * along).len() - RadiusAt(along);
  }
  void CutFlat(MOD_BODY& solid, bool above) const;
  void CutRound(MOD_BODY& solid, bool outside) const;

  MILSurfaceType m_type = MILSurfaceType::unknown;
  FRPosition m_point;
  FRUnitVector m_direction;
  double m_radius = 0, m_halfAngle = 0;
  bool m_isHollow = false;  // the material lies around the axis
};

void Skin::CutFlat(MOD_BODY& solid, bool above) const {
  MODENT_LIST front, back;
  if (!solid.section(m_point, m_direction, front, back)) return;
  const MODENT_LIST &kept = above ? back : front, &gone = above ? front : back;
  for (const MOD_BODY piece : gone) MOD_BODY(piece).delete_body();
  solid.delete_body();
  solid = MOD_BODY(kept[0]);
  for (int i = 1; i < kept.num_ents(); ++i) solid.unite(MOD_BODY(kept[i]));
}

/// What lies inside the surface, or around it, as a solid of revolution that is taller than the feature.
void Skin::CutRound(MOD_BODY& solid, bool outside) const {
  double low = HUGE_VAL, high = -HUGE_VAL, widest = 0;
  for (const FRPosition& point : PointsOn(solid)) {
    const double along = AlongAxis(point);
    low = std::min(low, along);
    high = std::max(high, along);
    widest = std::max(widest, HeightAbove(point) + RadiusAt(along));
  }
  const double margin = high - low + widest;
  low -= margin;
  high += margin;
  if (m_halfAngle > 0) low = std::max(low, -m_radius / std::tan(m_halfAngle));
  FRVector across, normal;
  FRParamUtils().GetPerpendicularVector(m_direction, across, normal);
  const auto at = [&](double along, double radius) {
    return m_point + m_direction * along + normalise(across) * radius;
  };
  const double edge = outside ? RadiusAt(high) + margin : 0;
  FRPosition corners[] = {at(low, RadiusAt(low)), at(high, RadiusAt(high)), at(high, edge), at(low, edge)};
  MOD_BODY half = mil_modeler->CreateSheetBody(4, corners, normalise(normal), nullptr, nullptr, nullptr);
  MOD_BODY tool = half.face().loop().revolvePlanarLoop(m_point, m_direction, 2 * FR_PI);
  half.delete_body();
  if (!solid.subtract(tool)) tool.delete_body();
}

/// A straight edge between flat faces that was rounded: no surface that divides space, but a corner that is missing. A
/// shaft is none, though the rounded sides of flats may border it.
class RoundedEdge {
 public:
  explicit RoundedEdge(const MOD_FACE& face) {
    double halfAngle = 0;
    if (!face.GetSimplifiedConeParams(m_root, m_radius, halfAngle, m_along) || halfAngle != 0) return;
    for (const MOD_COEDGE& coedge : CoedgesOf(face)) {
      const auto convexity = coedge.edge_mid_convexity();
      if (!parallel(coedge.mid_tangent(), m_along) || !coedge.owner_face_partner().is_planar()) continue;
      if (!IsSmooth(convexity) || ConvexityOf(convexity) != FRConvexity::convex) continue;
      m_borders.push_back(coedge.mid_pos().project_on_plane(m_root, m_along) - m_root);
      m_intoFace.push_back(FRVector(coedge.mid_norm()) * FRVector(coedge.mid_tangent()));
    }
  }

  bool IsFound() const { return m_borders.size() == 2 && m_intoFace[0] % (m_borders[1] - m_borders[0]) > 0; }
  void CutCornerOff(MOD_BODY& solid) const;

 private:
  FRPosition m_root;
  FRUnitVector m_along;
  double m_radius = 0;
  std::vector<FRVector> m_borders;  // from the axis
  std::vector<FRVector> m_intoFace;
};

void RoundedEdge::CutCornerOff(MOD_BODY& solid) const {
  const Points points = PointsOn(solid);
  const auto [low, high] = std::minmax_element(
      points.begin(), points.end(), [&](const FRPosition& a, const FRPosition& b) { return (b - a) % m_along > 0; });
  const FRPosition centre = m_root + m_along * ((*low - m_root) % m_along);
  const FRVector &first = m_borders[0], &second = m_borders[1];
  const FRVector toEdge = (first + second) * (m_radius * m_radius / (m_radius * m_radius + first % second));
  FRPosition corners[] = {centre + toEdge, centre + first, centre + second}, centres[] = {centre, centre, centre};
  mil_curve_type sides[] = {mil_curve_type::line, mil_curve_type::circle, mil_curve_type::line};
  double radii[] = {0, m_radius, 0};
  MOD_BODY sheet = mil_modeler->CreateSheetBody(3, corners, m_along, sides, radii, centres), corner;
  if (!sheet.Sweep(m_along * ((*high - *low) % m_along), 0, corner) || !solid.subtract(corner)) corner.delete_body();
  sheet.delete_body();
}

/// The wall beside a gusset may end flush with it. Its top then bends at the wall and at the gusset as a side of the
/// gusset would, but it meets no other side.
bool IsTopOfSupport(const MOD_FACE& side, const FRFACE& support, const TXPExtrudeFeature& feature) {
  AFREntList<FRFACE> skin;
  skin.Append(support);
  const std::vector<MOD_COEDGE> coedges = CoedgesOf(side);
  return feature.ExtrudeType == TXP_BOSS && LeadsInwards(side, skin, feature) &&
         std::none_of(coedges.begin(), coedges.end(), [&](const MOD_COEDGE& coedge) {
           return feature.ShellFaces.Contains(coedge.owner_face_partner());
         });
}

AFREntList<FRFACE> FacesWithoutTopOf(const FRFACE& support, const TXPExtrudeFeature& feature) {
  AFREntList<FRFACE> faces;
  for (const FRFACE& face : feature.FeatureFaces)
    if (!IsTopOfSupport(face, support, feature)) faces.Append(face);
  return faces;
}

}  // namespace

void TrimToSkin(TXPExtrudeFeature& feature) {
  MOD_BODY& solid = feature.FeatureSolid;
  const bool isCut = feature.ExtrudeType != TXP_BOSS;
  const Points top = PointsOn(feature.TopProfileSheet.Get());
  AFREntList<FRFACE> around = feature.SupportFaces;
  for (const MOD_FACE support : around.AddUniqueList(feature.EndSupportFaces)) {
    if (parallel(support.planar_normal(), feature.Axis)) continue;
    const RoundedEdge edge(support);
    if (isCut && edge.IsFound()) {
      edge.CutCornerOff(solid);
      continue;
    }
    const Skin skin(support);
    const Points own = PointsOn(FacesWithoutTopOf(support, feature));
    const auto height = [&](const FRPosition& point) { return skin.HeightOver(point) * (isCut ? 1 : -1); };
    const auto isBeyond = [&](const FRPosition& point) { return height(point) > FR_KERN_RESABS; };
    const auto isWithin = [&](const FRPosition& point) { return height(point) < -FR_KERN_RESABS; };
    if (!skin.IsUsable() || std::any_of(own.begin(), own.end(), isBeyond)) continue;
    // A hole that ends in the feature has it around itself, too.
    if (skin.IsHollow() && std::any_of(top.begin(), top.end(), isWithin)) continue;
    const Points swept = PointsOn(solid);
    if (std::any_of(swept.begin(), swept.end(), isBeyond)) skin.Cut(solid, isCut);
  }
}
