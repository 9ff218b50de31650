#pragma once

#include "fr/foundation.h"
#include "fr/modeler.h"
#include "fr/topology/owned_body.h"
#include "fr/topology/volume_feature.h"

// A list with its Get, which copies it, and its Set, which replaces it.
#define FR_IFR_LIST(Entity, Name)                      \
 public:                                               \
  AFREntList<Entity> Get##Name() const {               \
    return m_##Name;                                   \
  }                                                    \
  void Set##Name(const AFREntList<Entity>& entities) { \
    m_##Name = entities;                               \
  }                                                    \
                                                       \
 private:                                              \
  AFREntList<Entity> m_##Name;

/// What was recognised from picked faces or edges. Its faces and edges are those of the part; the
/// solid and the sheet from which it was made belong to the record.
class FR_API IfrFeature {
  FR_IFR_LIST(FRFACE, CreatedFaces)  // all that belong to the feature alone
  FR_IFR_LIST(FRFACE, CreatedShellFaces)
  FR_IFR_LIST(FRFACE, CreatedEndFaces)
  FR_IFR_LIST(FRFACE, SupportShellFaces)  // of the part, beside the feature's sides
  FR_IFR_LIST(FRFACE, SupportEndFaces)    // of the part, at the feature's ends
  FR_IFR_LIST(FRFACE, SharedShellFaces)   // of the feature, but going on beyond it
  FR_IFR_LIST(FRFACE, SharedEndFaces)
  FR_IFR_LIST(FREDGE, SweepEdges)  // that leave the profile along the sweep

 public:
  FRBODY GetSolid() const { return m_solid.Get(); }
  void SetSolid(const FRBODY& solid) { m_solid.Set(solid); }
  FRBODY GetSheetBody() const { return m_sheet.Get(); }
  void SetSheetBody(const FRBODY& sheet) { m_sheet.Set(sheet); }

 private:
  FROwnedBody m_solid, m_sheet;
};
#undef FR_IFR_LIST

class FR_API IfrExtrusionFeature : public IfrFeature {
 public:
  /// The direction, as long as the extrusion is deep.
  void GetSweepDir(double* sweep) const { m_sweep.get(sweep); }
  void SetSweepDir(const double* sweep) { m_sweep = FRVector(sweep); }
  double GetDepth() const { return m_sweep.len(); }
  /// Positive where the walls spread along the sweep.
  double GetDraftAngle() const { return m_draft; }
  void SetDraftAngle(const double& angle) { m_draft = angle; }

 private:
  FRVector m_sweep;
  double m_draft = 0.0;
};

class FR_API IfrRevolveFeature : public IfrFeature {
 public:
  // The record's own three values, which may be written to.
  double* GetRevolveAxis() { return m_axis; }
  double* GetRefPosOnAxis() { return m_onAxis; }
  void SetRevolveAxis(const double* axis) { FRVector(axis).get(m_axis); }
  void SetRefPosOnAxis(const double* point) { FRVector(point).get(m_onAxis); }
  double GetRevolveAngle() { return m_angle; }
  void SetRevolveAngle(double angle) { m_angle = angle; }

 private:
  double m_axis[3] = {}, m_onAxis[3] = {};
  double m_angle = 0.0;
};

// A list with its Get, and a Set that adds to it.
#define FR_IFR_CHAIN_LIST(Name)                     \
 public:                                            \
  AFREntList<FRFACE> Get##Name() {                  \
    return m_##Name;                                \
  }                                                 \
  void Set##Name(const AFREntList<FRFACE>& faces) { \
    m_##Name.AddList(faces);                        \
  }                                                 \
                                                    \
 private:                                           \
  AFREntList<FRFACE> m_##Name;

/// The faces of a revolution that was grown from picked ones.
class FR_API IfrRevFaceChain {
  FR_IFR_CHAIN_LIST(RevFaceList)
  FR_IFR_CHAIN_LIST(IntmPlanarFaceList)  // between two revolved faces
  FR_IFR_CHAIN_LIST(CappingFaceList)
  FR_IFR_CHAIN_LIST(RevEndFaceList)  // that bound less than a full turn

 public:
  virtual ~IfrRevFaceChain() = default;
};
#undef FR_IFR_CHAIN_LIST

class FR_API IfrExtrusionControls {
 public:
  /// Whether an outline of arcs of one circle stands for the whole disc.
  int GetNaturalExtensionProfile() const { return m_extend; }
  void SetNaturalExtensionProfile(int extend) { m_extend = extend; }

 private:
  int m_extend = 0;
};
