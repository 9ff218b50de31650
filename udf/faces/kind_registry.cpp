/*
 * Defines the attribute and relation kinds in four tables, each entry pairing an id and a
 * comparison rule with the function that computes the value. Those functions only read what the
 * records already hold, apart from the edge and its vertices that HaveCommonVertex asks for.
 * RegisterAttributeKinds turns the listed definitions into objects in udf_kinds, and
 * ClearAttributeKinds drops them again. The objects point back into the tables, which therefore
 * stay in place until the program ends.
 */
#include "udf/faces/kind_registry.h"

#include <cmath>

#include "fr/udf/tolerances.h"
#include "udf/faces/face_graph.h"

UdfKindRegistry udf_kinds;

namespace {

// ---- angles. Right angles are a kind of their own, as a template keeps them when it relaxes others.

bool IsRightAngle(double angle) {
  // Any multiple of a right angle counts, 0 and pi included. An angle a hair above one leaves a
  // rest near 0, a hair below leaves a rest near pi/2, so both ends are tested.
  const double right = udf_tols::FR_PI * 0.5, rest = std::fmod(std::fabs(angle), right);
  return rest < udf_tols::UDF_RESNOR || std::fabs(rest - right) < udf_tols::UDF_RESNOR;
}

// The two instances split the contacts of constant angle between them: each such contact has
// either the right-angle kind or the plain one, and a contact whose angle varies has neither.
template <bool right>
bool HasDihedralAngle(const UdfArcRecord& arc) {
  const UdfArcGeometry& geometry = arc.Arc.Geometry;
  return geometry.ConstantAngle && IsRightAngle(geometry.DihedralAngle) == right;
}
template <bool right>
bool HasAnalyticAngle(const UdfArcRecord& arc) {
  const UdfArcGeometry& geometry = arc.Arc.Geometry;
  return geometry.HasAnalyticAngle && IsRightAngle(geometry.AnalyticAngle) == right;
}

// The field is a template argument, so each instance is a plain function whose address fits the
// value pointer of a definition; whole numbers widen to double without loss.
template <auto field>
double FaceValue(const UdfNodeRecord& node) {
  return node.Face.Data.*field;
}
template <auto field>
double ArcValue(const UdfArcRecord& arc) {
  return arc.Arc.Geometry.*field;
}

/// 2 for convex contacts, 1 for concave ones.
double ConvexitySign(const UdfArcRecord& arc) {
  // Indexed by convexity, which must stay below 6. Convexity 0 gives 2 and 1 gives 1, while 4
  // gives 0, the same as the negative value of a contact not yet computed.
  constexpr int signs[] = {2, 1, 2, 1, 0, 2};
  const int convexity = arc.Arc.Geometry.Convexity;
  return convexity < 0 ? 0 : signs[convexity];
}

// ---- two faces

bool AngleOfPlanes(const UdfNodeRecord& a, const UdfNodeRecord& b, double& value) {
  // The angle is folded, so planes that face opposite ways give 0 just like planes that face the
  // same way.
  if (a.Face.Data.SurfaceCode != kUdfPlane || b.Face.Data.SurfaceCode != kUdfPlane) return false;
  value = UdfFoldedAngle(a.Face.Data.Direction, b.Face.Data.Direction);
  return true;
}

/// Planes in one plane, cones about one axis.
bool AreCodefined(const UdfNodeRecord& a, const UdfNodeRecord& b, double& value) {
  const UdfFaceData &first = a.Face.Data, &second = b.Face.Data;
  // The value is 0 for every pair; whether the relation holds is told by the result alone.
  value = 0.0;
  const bool arePlanes = first.SurfaceCode == kUdfPlane;
  if (first.SurfaceCode != second.SurfaceCode || (!arePlanes && first.SurfaceCode != kUdfCone)) return false;
  if (!parallel(first.Direction, second.Direction)) return false;
  // Two equal points give no direction to normalise, and they settle the question already.
  if (first.Origin == second.Origin) return true;
  const FRUnitVector between = normalise(first.Origin - second.Origin);
  // With normals along z, origins (0,0,0) and (5,0,0) are joined by a line across the normal, so
  // the planes coincide; (5,0,3) would tilt that line and fail. For cones the line must run along
  // the axis instead.
  return arePlanes ? perpendicular(between, first.Direction) : parallel(between, first.Direction) != 0;
}

// ---- two contacts

bool HaveCommonVertex(const UdfArcRecord& a, const UdfArcRecord& b, double& value) {
  const MOD_EDGE first = a.Arc.First.Coedge.edge(), second = b.Arc.First.Coedge.edge();
  const auto endsAt = [&](const MOD_VERTEX& v) { return v == second.start_vertex() || v == second.end_vertex(); };
  value = endsAt(first.start_vertex()) || endsAt(first.end_vertex());
  return value != 0.0;
}

/// Whether the second contact crosses or touches the line that touches the first in its middle.
bool IsScribed(const UdfArcRecord& a, const UdfArcRecord& b, double& value) {
  const UdfArcGeometry &line = a.Arc.Geometry, &run = b.Arc.Geometry;
  // The factors are swapped between the two products, so they point the same way when the run's
  // ends lie on opposite sides of the line. With tangent (1,0,0), ends towards (0,1,0) and
  // (0,-1,0) both give (0,0,-1) and a positive dot product; two ends on one side give a negative
  // one.
  const FRVector toStart = normalise(run.RunStart - line.MidPoint) * line.MidTangent;
  const FRVector toEnd = line.MidTangent * normalise(run.RunEnd - line.MidPoint);
  const auto touches = [&](const FRVector& offset, const FRPosition& end) {
    // No offset means that this end lies on the line. Ends shared with the first contact are left
    // out, or contacts that merely follow one another would count as touching.
    return offset.len() < FR_RESABS && end != line.RunStart && end != line.RunEnd;
  };
  value = toStart % toEnd > 0 || touches(toStart, run.RunStart) || touches(toEnd, run.RunEnd);
  return value != 0.0;
}

bool AngleOfStraightContacts(const UdfArcRecord& a, const UdfArcRecord& b, double& value) {
  constexpr int kStraight = static_cast<int>(mil_curve_type::line);
  // The contacts must share a face. The graph is undirected, so source and target carry no meaning
  // and each end is compared with both.
  const auto endsAt = [&](const GTL::node& n) { return n == b.Edge.source() || n == b.Edge.target(); };
  if (!endsAt(a.Edge.source()) && !endsAt(a.Edge.target())) return false;
  if (a.Arc.Geometry.CurveType != kStraight || b.Arc.Geometry.CurveType != kStraight) return false;
  value = UdfFoldedAngle(a.Arc.Geometry.MidTangent, b.Arc.Geometry.MidTangent);
  return true;
}

// Appends in the order of the table, which becomes the order of comparison. The definitions must
// outlive the objects, which keep their addresses.
template <class Kind, class Definition>
void Register(const std::vector<Definition>& definitions, std::vector<Kind>& kinds) {
  for (const Definition& definition : definitions) {
    if (definition.isListed) kinds.emplace_back(definition);
  }
}

}  // namespace

const std::vector<UdfAttribDefinition<UdfNodeRecord>>& UdfNodeAttributes() {
  using D = UdfFaceData;
  constexpr UdfKindGroup topology = UdfKindGroup::topology, geometry = UdfKindGroup::geometry;
  constexpr UdfRule count = UdfRule::count, code = UdfRule::code;
  // Built at the first call and never changed, since growing it would move entries that objects
  // point to.
  static const std::vector<UdfAttribDefinition<UdfNodeRecord>> kinds = {
      {UDF_KIND_DTS1, "udf_dts1", topology, count, true, FaceValue<&D::ConvexCoedges>, nullptr},
      {UDF_KIND_DTS2, "udf_dts2", topology, count, true, FaceValue<&D::ConcaveCoedges>, nullptr},
      {UDF_KIND_DTS3, "udf_dts3", topology, count, true, FaceValue<&D::InnerLoops>, nullptr},
      {UDF_KIND_DTS4, "udf_dts4", topology, count, true, FaceValue<&D::ConvexityTransitions>, nullptr},
      {UDF_KIND_DTS5, "udf_dts5", topology, count, true, FaceValue<&D::ExternalLoops>, nullptr},
      {UDF_KIND_DTS6, "udf_dts6", topology, count, true, FaceValue<&D::ConcaveVertexChains>, nullptr},
      {UDF_KIND_SURFACE_TYPE, "udf_surface_type", geometry, code, true, FaceValue<&D::SurfaceCode>, nullptr},
      {UDF_KIND_VOLUME_SENSE, "udf_volume_sense", geometry, code, true, FaceValue<&D::VolumeSense>, nullptr},
  };
  return kinds;
}

const std::vector<UdfAttribDefinition<UdfArcRecord>>& UdfArcAttributes() {
  using G = UdfArcGeometry;
  constexpr UdfKindGroup convexity = UdfKindGroup::convexity, angles = UdfKindGroup::angle, axes = UdfKindGroup::axes;
  constexpr UdfRule code = UdfRule::code, angle = UdfRule::angle;
  constexpr auto dihedral = ArcValue<&G::DihedralAngle>, analytic = ArcValue<&G::AnalyticAngle>;
  // The plain and right variants share a value function and differ in the test of whether they
  // apply, and in group. The value of the direction kind is a placeholder: MatchValue compares the
  // tangents themselves, and without a name it is not saved.
  static const std::vector<UdfAttribDefinition<UdfArcRecord>> kinds = {
      {UDF_KIND_CONVEXITY, "udf_convexity", convexity, code, true, ArcValue<&G::Convexity>, nullptr},
      {UDF_KIND_ANGLE, "udf_angle", angles, angle, true, dihedral, HasDihedralAngle<false>},
      {UDF_KIND_ANALYTIC_ANGLE, "udf_analytic_angle", angles, angle, true, analytic, HasAnalyticAngle<false>},
      {UDF_KIND_RIGHT_ANGLE, "udf_right_angle", axes, angle, true, dihedral, HasDihedralAngle<true>},
      {UDF_KIND_RIGHT_ANALYTIC_ANGLE, "udf_right_analytic_angle", axes, angle, true, analytic, HasAnalyticAngle<true>},
      {UDF_KIND_CONVEXITY_SIGN, "udf_convexity_sign", convexity, code, false, ConvexitySign, nullptr},
      {UDF_KIND_MID_TANGENT, nullptr, axes, UdfRule::direction, false, [](const UdfArcRecord&) { return 0.0; },
       nullptr},
  };
  return kinds;
}

const std::vector<UdfRelationDefinition<UdfNodeRecord>>& UdfNodeRelations() {
  // Being of the number rule, both are kept by Compute only where the value is practically 0, so
  // udf_coaxial objects stand for parallel planes.
  static const std::vector<UdfRelationDefinition<UdfNodeRecord>> kinds = {
      {UDF_KIND_COAXIAL, "udf_coaxial", UdfKindGroup::axes, UdfRule::number, true, AngleOfPlanes},
      {UDF_KIND_CODEFINED, "udf_codefined", UdfKindGroup::axes, UdfRule::number, true, AreCodefined},
  };
  return kinds;
}

const std::vector<UdfRelationDefinition<UdfArcRecord>>& UdfArcRelations() {
  // The flag kinds are not listed, so Register passes over them and they are reached through this
  // table only.
  static const std::vector<UdfRelationDefinition<UdfArcRecord>> kinds = {
      {UDF_KIND_PARALLEL_EDGE, "udf_parallel_edge", UdfKindGroup::axes, UdfRule::number, true, AngleOfStraightContacts},
      {UDF_KIND_COMMON_VERTEX, "udf_common_vertex", UdfKindGroup::convexity, UdfRule::flag, false, HaveCommonVertex},
      {UDF_KIND_SCRIBE_EDGE, "udf_scribe_edge", UdfKindGroup::convexity, UdfRule::flag, false, IsScribed},
  };
  return kinds;
}

// Adds to what is there, so a second call needs ClearAttributeKinds in between, or each kind would
// stand in the registry twice.
void RegisterAttributeKinds() {
  Register(UdfNodeAttributes(), udf_kinds.nodeAttributes);
  Register(UdfArcAttributes(), udf_kinds.arcAttributes);
  Register(UdfNodeRelations(), udf_kinds.nodeRelations);
  Register(UdfArcRelations(), udf_kinds.arcRelations);
}

// The definitions stay, so the kinds can be registered again afterwards.
void ClearAttributeKinds() {
  udf_kinds = {};
}
