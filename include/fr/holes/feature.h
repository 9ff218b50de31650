#pragma once

#include <memory>

#include "fr/foundation.h"
#include "fr/modeler.h"

class FRHoleChain;
class FRHoleFeature;

/// The surface of a hole's wall, and whether its parameters come from the surface itself or
/// from a simplification of it. Recognition classifies cylinders as cones; a feature without
/// draft is a cylinder.
enum class FRHoleFeatureType {
  None = 0,
  Cylinder = 1,
  CylinderSimplified = 2,
  Cone = 3,
  ConeSimplified = 4,
  Torus = 5,
  TorusSimplified = 6,
  Sphere = 7,
  SphereSimplified = 8,
  Revolution = 9,
};

enum class FRHoleVolumeType {
  None = 0,
  Depression = 1,  // a hole
  Protrusion = 2,  // a boss
  Mixed = 3,
};

/// The edges around an end.
enum class FRHoleEndType { None = 0, Concave = 1, Convex = 2, Both = 3 };

/// The geometry of one hole feature. Points and directions pass as arrays of three; angles
/// are radians.
class FR_API FRHoleParam {
 public:
  explicit FRHoleParam(FRHoleFeature* feature = nullptr) : m_feature(feature) {}
  virtual ~FRHoleParam();

#define FR_HOLE_POINT(Name, Member)         \
  void Get##Name(double point[3]) const {   \
    m_##Member.get(point);                  \
  }                                         \
  void Set##Name(const double point[3]) {   \
    m_##Member = FRPosition(point);         \
  }                                         \
  const FRPosition& Name() const {          \
    return m_##Member;                      \
  }                                         \
  void Set##Name(const FRPosition& point) { \
    m_##Member = point;                     \
  }

  FR_HOLE_POINT(FeatureUpperMaxExtent, upper)
  FR_HOLE_POINT(FeatureLowerMaxExtent, lower)
  FR_HOLE_POINT(FirstEndMaxExtent, firstEndMax)
  FR_HOLE_POINT(FirstEndMinExtent, firstEndMin)
  FR_HOLE_POINT(SecondEndMaxExtent, secondEndMax)
  FR_HOLE_POINT(SecondEndMinExtent, secondEndMin)
  FR_HOLE_POINT(AxisPostion, axisPosition)
#undef FR_HOLE_POINT

  void GetAxis(double axis[3]) const {
    m_axis.get(axis);
  }
  void SetAxis(const double axis[3]) {
    m_axis = FRVector(axis);
  }
  FRUnitVector Axis() const {
    return normalise(m_axis);
  }
  void SetAxis(const FRVector& axis) {
    m_axis = axis;
  }

  double GetRadius() const {
    return m_radius;
  }
  void SetRadius(double radius) {
    m_radius = radius;
  }
  FRHoleVolumeType GetVolumeType() const {
    return m_volumeType;
  }
  void SetVolumeType(FRHoleVolumeType type) {
    m_volumeType = type;
  }
  double GetDepth() const {
    return m_depth;
  }
  void SetDepth(double depth) {
    m_depth = depth;
  }
  double GetRadiusAtExtent1() const {
    return m_radius1;
  }
  void SetRadiusAtExtent1(double radius) {
    m_radius1 = radius;
  }
  double GetRadiusAtExtent2() const {
    return m_radius2;
  }
  void SetRadiusAtExtent2(double radius) {
    m_radius2 = radius;
  }
  double GetWrapAngle() const {
    return m_wrapAngle;
  }
  void SetWrapAngle(double angle) {
    m_wrapAngle = angle;
  }
  void GetFeature(FRHoleFeature*& feature) const {
    feature = m_feature;
  }
  /// A feature that is handed a record becomes its owner.
  void SetFeature(FRHoleFeature* feature) {
    m_feature = feature;
  }

 private:
  FRPosition m_upper, m_lower;
  FRPosition m_firstEndMax, m_firstEndMin, m_secondEndMax, m_secondEndMin;
  FRVector m_axis;
  FRPosition m_axisPosition;
  double m_radius = 0;
  FRHoleVolumeType m_volumeType = FRHoleVolumeType::None;
  double m_depth = 0;
  double m_radius1 = 0, m_radius2 = 0;
  double m_wrapAngle = 0;
  FRHoleFeature* m_feature;
};

/// Of cylindrical and conical features.
class FR_API FRHoleConeParam : public FRHoleParam {
 public:
  using FRHoleParam::FRHoleParam;
  ~FRHoleConeParam() override;
  double GetDraftAngle() const { return m_draftAngle; }
  void SetDraftAngle(double angle) { m_draftAngle = angle; }

 private:
  double m_draftAngle = 0;
};

/// Of toroidal and spherical features. A sphere keeps its radius as the minor one and has a
/// radius of 0. The profile points are worked out when first asked for.
class FR_API FRHoleTorusParam : public FRHoleParam {
 public:
  using FRHoleParam::FRHoleParam;
  ~FRHoleTorusParam() override;
  double GetMinorRadius() const { return m_minorRadius; }
  void SetMinorRadius(double radius) { m_minorRadius = radius; }
  void GetTorusCenterPoint(double point[3]) { Profile().centre.get(point); }
  void GetTorusEndPoint(double point[3]) { Profile().end.get(point); }
  void GetTorusIntermediatePoint(double point[3]) { Profile().intermediate.get(point); }
  void SetTorusCenterPoint(const double point[3]) { m_profile.centre = FRPosition(point); }
  void SetTorusEndPoint(const double point[3]) { m_profile.end = FRPosition(point); }
  void SetTorusIntermediatePoint(const double point[3]) { m_profile.intermediate = FRPosition(point); }

 private:
  struct TorusProfile {
    FRPosition centre, end, intermediate;
  };
  const TorusProfile& Profile();

  double m_minorRadius = 0;
  TorusProfile m_profile;
};

/// One recognised stretch of a hole or boss: faces of one surface about one axis, with what
/// stands at its two ends. It owns its parameters, but neither its chain nor the features it
/// is related to: delete features last.
class FR_API FRHoleFeature : public FRFeature {
 public:
  FRHoleFeature() = default;
  /// The copy starts without named values, and with parameters of its own.
  FRHoleFeature(const FRHoleFeature& other);
  FRHoleFeature& operator=(const FRHoleFeature& other);

#define FR_HOLE_LIST(List, Name, Member) \
  List& Get##Name() {                    \
    return m_##Member;                   \
  }                                      \
  const List& Get##Name() const {        \
    return m_##Member;                   \
  }                                      \
  void Set##Name(const List& list) {     \
    m_##Member = list;                   \
  }

  FR_HOLE_LIST(AFREntList<FRFACE>, ShellFaces, shellFaces)
  FR_HOLE_LIST(AFREntList<FRFACE>, EndFaces1, endFaces1)
  FR_HOLE_LIST(AFREntList<FRFACE>, EndFaces2, endFaces2)
  FR_HOLE_LIST(AFREntList<FRFACE>, VirtualEndFaces, virtualEndFaces)
  FR_HOLE_LIST(AFREntList<FRFACE>, SupportEndFaces1, supportEndFaces1)
  FR_HOLE_LIST(AFREntList<FRFACE>, SupportEndFaces2, supportEndFaces2)
  FR_HOLE_LIST(AFREntList<FRCOEDGE>, EndCoedges1, endCoedges1)
  FR_HOLE_LIST(AFREntList<FRCOEDGE>, EndCoedges2, endCoedges2)
#undef FR_HOLE_LIST
  /// Always the support end faces of both ends.
  AFREntList<FRFACE>& GetSharedFaces();
  void SetSharedFaces(const AFREntList<FRFACE>& faces) {
    m_sharedFaces = faces;
  }

#define FR_HOLE_RELATION(Name, Plural, Member)                \
  AFRList<FRHoleFeature*>& Get##Plural() {                    \
    return m_##Member;                                        \
  }                                                           \
  const AFRList<FRHoleFeature*>& Get##Plural() const {        \
    return m_##Member;                                        \
  }                                                           \
  void Set##Plural(const AFRList<FRHoleFeature*>& features) { \
    m_##Member = features;                                    \
  }                                                           \
  void Add##Name(FRHoleFeature* feature) {                    \
    m_##Member.AddUnique(feature);                            \
  }                                                           \
  void Remove##Name(FRHoleFeature* feature) {                 \
    m_##Member.Remove(feature);                               \
  }

  FR_HOLE_RELATION(CrossFeature, CrossFeatures, cross)
  FR_HOLE_RELATION(ChildFeature, ChildFeatures, children)
  FR_HOLE_RELATION(ParentFeature, ParentFeatures, parents)
  FR_HOLE_RELATION(IntersectingFeature, IntersectingFeatures, intersecting)
#undef FR_HOLE_RELATION

  /// Null as well once the chain has been deleted.
  FRHoleChain* GetChain() const {
    return m_chain.Get();
  }
  void SetChain(FRHoleChain* chain);
  FRHoleParam* GetParam() const {
    return m_param.get();
  }
  /// Takes ownership, and leaves the record that was there to the caller.
  void SetParam(FRHoleParam* param);

  int GetFeatureId() const {
    return m_id;
  }
  void SetFeatureId(int id) {
    m_id = id;
  }
  FRHoleVolumeType GetVolumeType() const {
    return m_volumeType;
  }
  void SetVolumeType(FRHoleVolumeType type) {
    m_volumeType = type;
  }
  FRHoleFeatureType GetFeatureType() const {
    return m_type;
  }
  void SetFeatureType(FRHoleFeatureType type) {
    m_type = type;
  }
  FRHoleEndType GetEndType1() const {
    return m_endType1;
  }
  void SetEndType1(FRHoleEndType type) {
    m_endType1 = type;
  }
  FRHoleEndType GetEndType2() const {
    return m_endType2;
  }
  void SetEndType2(FRHoleEndType type) {
    m_endType2 = type;
  }
  /// Covers only part of a turn about its axis.
  int IsPartial() const {
    return m_partial;
  }
  void SetPartial(int partial) {
    m_partial = partial;
  }
  int GetInteractingProtrusion() const {
    return m_interactingProtrusion;
  }
  void SetInteractingProtrusion(int interacting) {
    m_interactingProtrusion = interacting;
  }
  /// Merged from two recognised features.
  int IsCombinedFeature() const {
    return m_combined;
  }
  void SetCombinedFeatureFlag(int combined) {
    m_combined = combined;
  }
  int IsSuppressed() const {
    return m_suppressed;
  }
  void SetSuppressedFlag(int suppressed) {
    m_suppressed = suppressed;
  }
  /// 0, with `face` untouched, when there is none.
  int GetEnd1UptoFace(FRFACE& face) const;
  int GetEnd2UptoFace(FRFACE& face) const;
  void SetEnd1UptoFace(const FRFACE& face) {
    m_uptoFace1 = face;
  }
  void SetEnd2UptoFace(const FRFACE& face) {
    m_uptoFace2 = face;
  }

  /// Shell and end faces, with `withoutVirtualEnds` less the virtual end faces.
  int GetFeatureFaces(AFREntList<FRFACE>& faces, int withoutVirtualEnds) const;

 private:
  AFREntList<FRFACE> m_shellFaces;
  AFREntList<FRFACE> m_endFaces1, m_endFaces2;
  AFREntList<FRFACE> m_virtualEndFaces;
  AFREntList<FRFACE> m_sharedFaces;
  AFREntList<FRFACE> m_supportEndFaces1, m_supportEndFaces2;
  AFREntList<FRCOEDGE> m_endCoedges1, m_endCoedges2;
  AFRList<FRHoleFeature*> m_cross, m_children, m_parents, m_intersecting;
  FRWatched<FRHoleChain> m_chain;
  std::unique_ptr<FRHoleParam> m_param;
  int m_id = 0;
  FRHoleVolumeType m_volumeType = FRHoleVolumeType::None;
  FRHoleFeatureType m_type = FRHoleFeatureType::None;
  FRHoleEndType m_endType1 = FRHoleEndType::None, m_endType2 = FRHoleEndType::None;
  int m_partial = 0;
  int m_interactingProtrusion = 0;
  int m_combined = 0;
  int m_suppressed = 0;
  FRFACE m_uptoFace1, m_uptoFace2;
};

/// Depths and volume types of the two portions of a mixed feature: first that of end 2,
/// then that of end 1. Other features leave the arguments as they are.
FR_API void GetMixedTypeFeatureParam(FRHoleFeature*& feature, double& depth1, double& depth2, FRHoleVolumeType& type1,
                                     FRHoleVolumeType& type2);
