#pragma once

// Ribs: thin walls between two faces of a part, recognised on a body or around picked faces, and
// removed. Features belong to the caller and go back to RfrCleanupList.

#include "fr/control_field.h"
#include "fr/foundation.h"
#include "fr/modeler.h"
#include "fr/topology/owned_body.h"

struct RibInfo;

/// A record that dies with the one that it was given to. Copies of that one only read it.
template <class T>
class FRRibOwned {
 public:
  FRRibOwned() = default;
  FRRibOwned(const FRRibOwned& other) : m_object(other.m_object) {}
  FRRibOwned& operator=(const FRRibOwned& other) {
    if (this == &other) return *this;
    Release();
    m_object = other.m_object;
    m_isOwner = false;
    return *this;
  }
  ~FRRibOwned() { Release(); }

  T* Get() const { return m_object; }
  /// The former one is the caller's from then on.
  void Set(T* object) {
    m_object = object;
    m_isOwner = true;
  }

 private:
  void Release() {
    if (m_isOwner) delete m_object;
  }

  T* m_object = nullptr;
  bool m_isOwner = false;
};

/// The size of a rib, and the plane or surface in its middle.
class FR_API FRRibParam {
 public:
  double GetRibThickness() const { return m_thickness; }
  void SetRibThickness(double thickness) { m_thickness = thickness; }
  /// Of each side, in radians.
  double GetRibDraftAngle() const { return m_draft; }
  void SetRibDraftAngle(double angle) { m_draft = angle; }
  /// All zero for a rib that isn't flat.
  void GetRibMidPlane(double point[3], double normal[3]) const;
  void SetRibMidPlane(const double point[3], const double normal[3]);
  /// A sheet in the middle, which the record owns; null without one.
  FRBODY GetRibMidPlane() const { return m_middle.Get(); }
  void SetRibMidPlane(const FRBODY& sheet) { m_middle.Set(sheet); }

 private:
  double m_thickness = 0.0;
  double m_draft = 0.0;
  FRPosition m_point;
  FRVector m_normal;
  FROwnedBody m_middle;
};

/// An edge of a rib's outline: the face on which it stands, if any, and the rib's width there.
class FR_API FRRibProfileEdge {
 public:
  /// `width` at the edge's start, middle and end.
  FRRibProfileEdge(const FREDGE& edge, const FRFACE& support, const double* width);

  FREDGE GetEdge() const { return m_edge; }
  FRFACE GetSupport() const { return m_support; }
  void GetSupportPoint(double point[3]) const;
  void GetRibWidth(double width[3]) const;

 private:
  FREDGE m_edge;
  FRFACE m_support;
  FRPosition m_supportPoint;
  FRVector m_width;  // three lengths
};

/// The outline of a removed rib in its middle plane. It owns the sheet and the edges' records;
/// copies only read them.
class FR_API FRRibProfile {
 public:
  explicit FRRibProfile(const FRBODY& sheet) { m_sheet.Set(sheet); }
  FRRibProfile(const FRRibProfile& other);
  FRRibProfile& operator=(const FRRibProfile& other);
  ~FRRibProfile();

  FRBODY GetProfileBody() const { return m_sheet.Get(); }
  /// All edges in order; those outside the first run that stands on the part.
  AFRList<FRRibProfileEdge*> GetRibProfileEdgeList() const { return m_edges; }
  AFRList<FRRibProfileEdge*> GetRibOpenEdgeList() const { return m_openEdges; }
  /// The profile owns these edges.
  void SetRibProfileEdgeList(const AFRList<FRRibProfileEdge*>& edges);
  void SetRibOpenEdgeList(const AFRList<FRRibProfileEdge*>& edges) { m_openEdges = edges; }

 private:
  void DeleteEdges();

  FROwnedBody m_sheet;
  AFRList<FRRibProfileEdge*> m_edges, m_openEdges;
  bool m_ownsEdges = false;
};

/// One rib. Its two sides are called end faces; shell faces join them along the top.
class FR_API FRRibFeature : public FRFeature {
  using Faces = AFREntList<FRFACE>;
  using Coedges = AFREntList<FRCOEDGE>;

 public:
  FRRibFeature() = default;
  explicit FRRibFeature(const RibInfo* info);

  const Faces& GetRibShellFaces() const { return m_shellFaces; }
  const Faces& GetRibEndFaces1() const { return m_endFaces[0]; }
  const Faces& GetRibEndFaces2() const { return m_endFaces[1]; }
  /// Those of both sides, each once.
  Faces GetRibEndFaces() const;
  const Faces& GetRibSupportFaces1() const { return m_supportFaces[0]; }
  const Faces& GetRibSupportFaces2() const { return m_supportFaces[1]; }
  Faces GetRibSupportFaces() const;
  /// Further faces that touch the rib, and faces of it that the part needs as well.
  const Faces& GetRibOtherFaces() const { return m_otherFaces; }
  const Faces& GetRibSharedFaces() const { return m_sharedFaces; }
  // Along the top, on the shell and on the sides; along the foot; and those of the shared faces.
  const Coedges& GetRibShellCoedges() const { return m_shellCoedges; }
  const Coedges& GetRibEndCoedges() const { return m_endCoedges; }
  const Coedges& GetRibSupportCoedges() const { return m_supportCoedges; }
  const Coedges& GetRibSharedCoedges() const { return m_sharedCoedges; }

  FRRibParam* GetRibParam() const { return m_param.Get(); }
  void SetRibParam(FRRibParam* param) { m_param.Set(param); }
  /// Made when the rib is removed.
  FRRibProfile* GetRibProfile() const { return m_profile.Get(); }
  void SetRibProfile(FRRibProfile* profile) { m_profile.Set(profile); }
  FRBODY GetFeatureSolid() const { return m_solid.Get(); }
  void SetFeatureSolid(const FRBODY& solid) { m_solid.Set(solid); }

  int GetRibFeatureID() const { return m_id; }
  void SetRibFeatureID(int id) { m_id = id; }
  int IsSuppressed() const { return m_suppressed; }
  void SetSuppressed(int suppressed) { m_suppressed = suppressed; }
  /// 1 when the two sides lean differently.
  int UnEqualDraft() const { return m_unequalDraft; }
  void SetUnEqualDraft(int unequal) { m_unequalDraft = unequal; }
  /// A caller's verdict: 0 never removes the rib, a positive one removes it whatever stands around it.
  int GetSuppressFlag() const { return m_suppressFlag; }
  void SetSuppressFlag(int flag) { m_suppressFlag = flag; }

 private:
  Faces m_shellFaces, m_endFaces[2], m_supportFaces[2], m_otherFaces, m_sharedFaces;
  Coedges m_shellCoedges, m_endCoedges, m_supportCoedges, m_sharedCoedges;
  FRRibOwned<FRRibProfile> m_profile;
  FRRibOwned<FRRibParam> m_param;
  FROwnedBody m_solid;
  int m_id = 0;
  int m_suppressed = 0;
  int m_unequalDraft = 0;
  int m_suppressFlag = -1;
};

/// In which order picked faces and those around them are tried.
enum class SelectedFaceType { bySize = 0, pickedFirst = 1, neighboursFirst = 2 };

class FR_API FRRibControls {
  FR_CONTROL_FIELD(double, MaxAllowedRibThickness, 10.0)
  FR_CONTROL_FIELD(double, MaxAllowedDraftAngle, 0.2)
  FR_CONTROL_FIELD(int, AllowAsymmetricSides, 0)
  FR_CONTROL_FIELD(int, AllowFillets, 0)
  FR_CONTROL_FIELD(int, Depression, 0)                         // finds grooves instead
  FR_CONTROL_FIELD(int, ConsiderEndFacesWithInternalLoops, 0)  // what goes through the sides goes with the rib
  FR_CONTROL_FIELD(int, AllowNonPlanarRibs, 0)

 public:
  SelectedFaceType GetSelectectedFaceType() const { return m_selected; }
  void SetSelectedFaceType(SelectedFaceType type) { m_selected = type; }

 private:
  SelectedFaceType m_selected = SelectedFaceType::bySize;
};

// For ribs that cross each other. The library only keeps these.
class FR_API FRRibNetworkControls : public FRRibControls {
 public:
  FRRibNetworkControls() { SetAllowAsymmetricSides(1); }
  FRRibControls& GetRibControls() { return *this; }
  void SetRibControls(const FRRibControls& controls) { FRRibControls::operator=(controls); }

  FR_CONTROL_FIELD(int, PerformEndFaceChecks, 0)
};
class FR_API FRRibNetworkParameterisationControls {};

/// Which ribs without a verdict may be removed.
class FR_API FRRibSuppressionControls {
  FR_CONTROL_FIELD(int, AllowSingleSupportFlag, 0)  // those that stand on one face alone
  FR_CONTROL_FIELD(int, AllowSharedFacesFlag, 0)
  FR_CONTROL_FIELD(int, ForcedSuppressFlag, 0)  // 1: each end of the gap is closed by itself
};
class FR_API FRRibNetworkSuppressionControls : public FRRibSuppressionControls {};

FR_API FROutcome RfrInitialiseSession();
FR_API FROutcome RfrTerminateSession();
/// The list is emptied first; the features in it stay the caller's.
FR_API FROutcome RfrRecognizeRibs(const FRBODY& body, AFRList<FRRibFeature*>& ribs,
                                  const FRRibControls& controls = FRRibControls());
FR_API FROutcome RfrRecognizeRibsLocal(const FRBODY& body, AFREntList<FRFACE>& faces, AFRList<FRRibFeature*>& ribs,
                                       const FRRibControls& controls = FRRibControls());
/// Each rib that went tells so, and has its volume and outline.
FR_API FROutcome RfrSuppressRibs(const FRBODY& body, AFRList<FRRibFeature*>& ribs,
                                 const FRRibSuppressionControls& controls = FRRibSuppressionControls());
FR_API FROutcome RfrCleanupList(AFRList<FRRibFeature*>& ribs);

/// A mark on an edge by which a host finds a rib again: the coedge through which it was met, and whether the host
/// is done with it. Marks go with the session.
class FR_API FRRibAttribute : public MOD_ATTRIB {
 public:
  using MOD_ATTRIB::MOD_ATTRIB;
  ~FRRibAttribute() override;
};
class FR_API FRRibEdgeAttribute : public FRRibAttribute {
 public:
  using FRRibAttribute::FRRibAttribute;
  ~FRRibEdgeAttribute() override;

  MOD_COEDGE GetCoedge() const { return m_coedge; }
  void SetCoedge(const MOD_COEDGE& coedge) { m_coedge = coedge; }
  int GetProcessedFlag() const { return m_processed; }
  void SetProcessedFlag(int processed) { m_processed = processed; }

 private:
  MOD_COEDGE m_coedge;
  int m_processed = 0;
};
FR_API void DefineRibAttribType(const MOD_ENT& anchor);
FR_API void RemoveRibAttribType();
/// Null when the edge carries none.
FR_API FRRibEdgeAttribute* QueryFRRibEdgeAttrib(const MOD_EDGE& edge);
/// The edge's own, made when it has none.
FR_API FRRibEdgeAttribute* AttachFRRibEdgeAttrib(const MOD_EDGE& edge);
FR_API void RemoveFRRibEdgeAttrib(const MOD_ENT& edge);
