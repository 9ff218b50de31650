#include "fr/foundation/controls.h"

namespace {

constexpr double kDefaultVolToleranceFactor = 0.01;  // of the volume

}  // namespace

int afr_controls::m_bBreakChain = 1;
int afr_controls::m_bFTreeCreation = 1;
int afr_controls::m_bChamfilAttribMigration = 0;
int afr_controls::m_bAfrVolumeIntrusionTest = 0;
int afr_controls::m_bEstimateFeatures = 0;
int afr_controls::m_bFeatureTypePreference = 0;
int afr_controls::m_bHoleFeatureTypePreference = 0;
int afr_controls::m_bHolePocketFeatureType = 0;
int afr_controls::m_bHoleRoundFeatureType = 0;
int afr_controls::m_bSlotFeatureTypePreference = 0;
int afr_controls::m_bSlotFeatureType = 0;
int afr_controls::m_bCornerSlotFeatureType = 0;
int afr_controls::m_bFeatureSubTypePreference = 0;
int afr_controls::m_bBlindType = 0;
int afr_controls::m_bDoubleBlindType = 0;
int afr_controls::m_bThroughType = 0;
int afr_controls::m_bFeatureVolumeTypePreference = 0;
int afr_controls::m_bDepressionType = 0;
int afr_controls::m_bProtrusionType = 0;
int afr_controls::m_bNewVirtualFeatureTypePreference = 0;
int afr_controls::m_bGenericBlindHoleFeatureTypePreference = 0;
int afr_controls::m_bVBHPConcaveFeatureTypePreference = 0;
int afr_controls::m_bThruSlotProtrusionFeatureTypePreference = 0;
int afr_controls::m_bVBHPOverhangFeatureTypePreference = 0;
int afr_controls::m_bGenThruFeatureTypePreference = 0;
int afr_controls::m_bVirtualThruHoleFeatureTypePreference = 0;
int afr_controls::m_bRecogniseBaseFeature = 0;
int afr_controls::m_bMaxFeatureDepth = 1;
int afr_controls::m_bThroughSlotWithNonPlanarTopCSF = 0;
int afr_controls::m_bFilletedFeature = 0;
int afr_controls::m_bSolidFaceNotFoundCheck = 1;
int afr_controls::m_bEnableAfrAssert = 0;
int afr_controls::m_bEnableFilletedFeatureAfrAssert = 0;
int afr_controls::m_bAllowCornerProtrusion = 1;
int afr_controls::m_bAllowRemoveRedundantTopology = 1;
int afr_controls::m_bLocalFeatureFaceCheck = 0;
double afr_controls::m_bVolToleranceFactor = kDefaultVolToleranceFactor;
int afr_controls::m_bClosedContourCheck = 0;
int afr_controls::m_bMultiChainCsfCheck = 1;
int afr_controls::m_bAllowAdvanceRecognitionPhase = 0;

namespace {

struct Switch {
  AFR_CONTROL_TYPE code;
  int* value;
};

const Switch kSwitches[] = {
    {AFR_CONTROL_BREAK_CHAIN, &afr_controls::m_bBreakChain},
    {AFR_CONTROL_FTREE_CREATION, &afr_controls::m_bFTreeCreation},
    {AFR_CONTROL_CHAMFIL_ATTRIB_MIGRATION, &afr_controls::m_bChamfilAttribMigration},
    {AFR_CONTROL_VOLUME_INTRUSION_TEST, &afr_controls::m_bAfrVolumeIntrusionTest},
    {AFR_CONTROL_ESTIMATE_FEATURES, &afr_controls::m_bEstimateFeatures},
    {AFR_CONTROL_FEATURE_TYPE_PREFERENCE, &afr_controls::m_bFeatureTypePreference},
    {AFR_CONTROL_HOLE_FEATURE_TYPE_PREFERENCE, &afr_controls::m_bHoleFeatureTypePreference},
    {AFR_CONTROL_HOLE_POCKET_FEATURE_TYPE, &afr_controls::m_bHolePocketFeatureType},
    {AFR_CONTROL_HOLE_ROUND_FEATURE_TYPE, &afr_controls::m_bHoleRoundFeatureType},
    {AFR_CONTROL_SLOT_FEATURE_TYPE_PREFERENCE, &afr_controls::m_bSlotFeatureTypePreference},
    {AFR_CONTROL_SLOT_FEATURE_TYPE, &afr_controls::m_bSlotFeatureType},
    {AFR_CONTROL_CORNER_SLOT_FEATURE_TYPE, &afr_controls::m_bCornerSlotFeatureType},
    {AFR_CONTROL_FEATURE_SUB_TYPE_PREFERENCE, &afr_controls::m_bFeatureSubTypePreference},
    {AFR_CONTROL_BLIND_TYPE, &afr_controls::m_bBlindType},
    {AFR_CONTROL_DOUBLE_BLIND_TYPE, &afr_controls::m_bDoubleBlindType},
    {AFR_CONTROL_THROUGH_TYPE, &afr_controls::m_bThroughType},
    {AFR_CONTROL_FEATURE_VOLUME_TYPE_PREFERENCE, &afr_controls::m_bFeatureVolumeTypePreference},
    {AFR_CONTROL_DEPRESSION_TYPE, &afr_controls::m_bDepressionType},
    {AFR_CONTROL_PROTRUSION_TYPE, &afr_controls::m_bProtrusionType},
    {AFR_CONTROL_NEW_VIRTUAL_FEATURE_TYPE_PREFERENCE, &afr_controls::m_bNewVirtualFeatureTypePreference},
    {AFR_CONTROL_GENERIC_BLIND_HOLE_FEATURE_TYPE_PREFERENCE, &afr_controls::m_bGenericBlindHoleFeatureTypePreference},
    {AFR_CONTROL_VBHP_CONCAVE_FEATURE_TYPE_PREFERENCE, &afr_controls::m_bVBHPConcaveFeatureTypePreference},
    {AFR_CONTROL_THRU_SLOT_PROTRUSION_FEATURE_TYPE_PREFERENCE,
     &afr_controls::m_bThruSlotProtrusionFeatureTypePreference},
    {AFR_CONTROL_VBHP_OVERHANG_FEATURE_TYPE_PREFERENCE, &afr_controls::m_bVBHPOverhangFeatureTypePreference},
    {AFR_CONTROL_GEN_THRU_FEATURE_TYPE_PREFERENCE, &afr_controls::m_bGenThruFeatureTypePreference},
    {AFR_CONTROL_VIRTUAL_THRU_HOLE_FEATURE_TYPE_PREFERENCE, &afr_controls::m_bVirtualThruHoleFeatureTypePreference},
    {AFR_CONTROL_RECOGNISE_BASE_FEATURE, &afr_controls::m_bRecogniseBaseFeature},
    {AFR_CONTROL_MAX_FEATURE_DEPTH, &afr_controls::m_bMaxFeatureDepth},
    {AFR_CONTROL_THROUGH_SLOT_WITH_NON_PLANAR_TOP_CSF, &afr_controls::m_bThroughSlotWithNonPlanarTopCSF},
    {AFR_CONTROL_FILLETED_FEATURE, &afr_controls::m_bFilletedFeature},
    {AFR_CONTROL_SOLID_FACE_NOT_FOUND_CHECK, &afr_controls::m_bSolidFaceNotFoundCheck},
    {AFR_CONTROL_ENABLE_AFR_ASSERT, &afr_controls::m_bEnableAfrAssert},
    {AFR_CONTROL_ENABLE_FILLETED_FEATURE_AFR_ASSERT, &afr_controls::m_bEnableFilletedFeatureAfrAssert},
    {AFR_CONTROL_ALLOW_CORNER_PROTRUSION, &afr_controls::m_bAllowCornerProtrusion},
    {AFR_CONTROL_ALLOW_REMOVE_REDUNDANT_TOPOLOGY, &afr_controls::m_bAllowRemoveRedundantTopology},
    {AFR_CONTROL_LOCAL_FEATURE_FACE_CHECK, &afr_controls::m_bLocalFeatureFaceCheck},
    {AFR_CONTROL_CLOSED_CONTOUR_CHECK, &afr_controls::m_bClosedContourCheck},
    {AFR_CONTROL_MULTI_CHAIN_CSF_CHECK, &afr_controls::m_bMultiChainCsfCheck},
    {AFR_CONTROL_ALLOW_ADVANCE_RECOGNITION_PHASE, &afr_controls::m_bAllowAdvanceRecognitionPhase},
};

int* FindSwitch(AFR_CONTROL_TYPE code) {
  for (const Switch& known : kSwitches) {
    if (known.code == code) return known.value;
  }
  return nullptr;
}

}  // namespace

int afr_controls::afr_ctrl_get_set_state(AFR_CONTROL_TYPE code, int& value, int set, int newValue) {
  int* const known = FindSwitch(code);
  if (!known) return 0;
  value = *known;
  if (set == 1) *known = newValue;
  return 1;
}

double afr_controls::afr_ctrl_get_value(AFR_CONTROL_TYPE code) {
  return code == AFR_CONTROL_VOL_TOLERANCE_FACTOR ? m_bVolToleranceFactor : 0.0;
}

void afr_controls::afr_ctrl_set_value(AFR_CONTROL_TYPE code, double value) {
  m_bVolToleranceFactor = code == AFR_CONTROL_VOL_TOLERANCE_FACTOR ? value : kDefaultVolToleranceFactor;
}

int afr_set_control_state(AFR_CONTROL_TYPE code, int value) {
  int before = 0;
  return afr_controls::afr_ctrl_get_set_state(code, before, 1, value);
}

int afr_get_control_state(AFR_CONTROL_TYPE code, int& value) {
  return afr_controls::afr_ctrl_get_set_state(code, value, 0, 0);
}

int afr_set_control_value(AFR_CONTROL_TYPE code, double value) {
  afr_controls::afr_ctrl_set_value(code, value);
  return 1;
}

int afr_get_control_value(AFR_CONTROL_TYPE code, double& value) {
  value = afr_controls::afr_ctrl_get_value(code);
  return 1;
}
