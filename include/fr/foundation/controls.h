#pragma once

#include <cstdio>
#include <memory>

#include "fr/export.h"

class AFR_Lin_List;

/// The switches of automatic recognition, by the codes under which a host sets them.
enum AFR_CONTROL_TYPE : int {
  AFR_CONTROL_BREAK_CHAIN = 0,
  AFR_CONTROL_FTREE_CREATION = 1,
  AFR_CONTROL_CHAMFIL_ATTRIB_MIGRATION = 2,
  AFR_CONTROL_VOLUME_INTRUSION_TEST = 3,
  AFR_CONTROL_ESTIMATE_FEATURES = 4,
  AFR_CONTROL_FEATURE_TYPE_PREFERENCE = 100,
  AFR_CONTROL_HOLE_FEATURE_TYPE_PREFERENCE = 101,
  AFR_CONTROL_HOLE_POCKET_FEATURE_TYPE = 102,
  AFR_CONTROL_HOLE_ROUND_FEATURE_TYPE = 103,
  AFR_CONTROL_SLOT_FEATURE_TYPE_PREFERENCE = 104,
  AFR_CONTROL_SLOT_FEATURE_TYPE = 105,
  AFR_CONTROL_CORNER_SLOT_FEATURE_TYPE = 106,
  AFR_CONTROL_FEATURE_SUB_TYPE_PREFERENCE = 150,
  AFR_CONTROL_BLIND_TYPE = 151,
  AFR_CONTROL_DOUBLE_BLIND_TYPE = 152,
  AFR_CONTROL_THROUGH_TYPE = 153,
  AFR_CONTROL_FEATURE_VOLUME_TYPE_PREFERENCE = 200,
  AFR_CONTROL_DEPRESSION_TYPE = 201,
  AFR_CONTROL_PROTRUSION_TYPE = 202,
  AFR_CONTROL_NEW_VIRTUAL_FEATURE_TYPE_PREFERENCE = 300,
  AFR_CONTROL_GENERIC_BLIND_HOLE_FEATURE_TYPE_PREFERENCE = 301,
  AFR_CONTROL_VBHP_CONCAVE_FEATURE_TYPE_PREFERENCE = 302,
  AFR_CONTROL_THRU_SLOT_PROTRUSION_FEATURE_TYPE_PREFERENCE = 303,
  AFR_CONTROL_VBHP_OVERHANG_FEATURE_TYPE_PREFERENCE = 304,
  AFR_CONTROL_GEN_THRU_FEATURE_TYPE_PREFERENCE = 305,
  AFR_CONTROL_VIRTUAL_THRU_HOLE_FEATURE_TYPE_PREFERENCE = 306,
  AFR_CONTROL_RECOGNISE_BASE_FEATURE = 400,
  AFR_CONTROL_MAX_FEATURE_DEPTH = 401,
  AFR_CONTROL_THROUGH_SLOT_WITH_NON_PLANAR_TOP_CSF = 402,
  AFR_CONTROL_FILLETED_FEATURE = 403,
  AFR_CONTROL_SOLID_FACE_NOT_FOUND_CHECK = 404,
  AFR_CONTROL_ENABLE_AFR_ASSERT = 405,
  AFR_CONTROL_ENABLE_FILLETED_FEATURE_AFR_ASSERT = 406,
  AFR_CONTROL_ALLOW_CORNER_PROTRUSION = 407,
  AFR_CONTROL_ALLOW_REMOVE_REDUNDANT_TOPOLOGY = 408,
  AFR_CONTROL_LOCAL_FEATURE_FACE_CHECK = 409,
  AFR_CONTROL_VOL_TOLERANCE_FACTOR = 410,
  AFR_CONTROL_CLOSED_CONTOUR_CHECK = 411,
  AFR_CONTROL_MULTI_CHAIN_CSF_CHECK = 412,
  AFR_CONTROL_ALLOW_ADVANCE_RECOGNITION_PHASE = 413,
};

/// Their values, from loading to unloading the library.
class FR_API afr_controls {
 public:
  static int m_bBreakChain;
  static int m_bFTreeCreation;
  static int m_bChamfilAttribMigration;
  static int m_bAfrVolumeIntrusionTest;
  static int m_bEstimateFeatures;
  static int m_bFeatureTypePreference;
  static int m_bHoleFeatureTypePreference;
  static int m_bHolePocketFeatureType;
  static int m_bHoleRoundFeatureType;
  static int m_bSlotFeatureTypePreference;
  static int m_bSlotFeatureType;
  static int m_bCornerSlotFeatureType;
  static int m_bFeatureSubTypePreference;
  static int m_bBlindType;
  static int m_bDoubleBlindType;
  static int m_bThroughType;
  static int m_bFeatureVolumeTypePreference;
  static int m_bDepressionType;
  static int m_bProtrusionType;
  static int m_bNewVirtualFeatureTypePreference;
  static int m_bGenericBlindHoleFeatureTypePreference;
  static int m_bVBHPConcaveFeatureTypePreference;
  static int m_bThruSlotProtrusionFeatureTypePreference;
  static int m_bVBHPOverhangFeatureTypePreference;
  static int m_bGenThruFeatureTypePreference;
  static int m_bVirtualThruHoleFeatureTypePreference;
  static int m_bRecogniseBaseFeature;
  static int m_bMaxFeatureDepth;
  static int m_bThroughSlotWithNonPlanarTopCSF;
  static int m_bFilletedFeature;
  static int m_bSolidFaceNotFoundCheck;
  static int m_bEnableAfrAssert;
  static int m_bEnableFilletedFeatureAfrAssert;
  static int m_bAllowCornerProtrusion;
  static int m_bAllowRemoveRedundantTopology;
  static int m_bLocalFeatureFaceCheck;
  static double m_bVolToleranceFactor;
  static int m_bClosedContourCheck;
  static int m_bMultiChainCsfCheck;
  static int m_bAllowAdvanceRecognitionPhase;

  static int getBreakChain() { return m_bBreakChain; }
  static int getFTreeCreation() { return m_bFTreeCreation; }
  static int getChamfilAttribMigration() { return m_bChamfilAttribMigration; }
  static int getAfrVolumeIntrusionTest() { return m_bAfrVolumeIntrusionTest; }
  static int getEstimateFeatures() { return m_bEstimateFeatures; }
  static int getFeatureTypePreference() { return m_bFeatureTypePreference; }
  static int getHoleFeatureTypePreference() { return m_bHoleFeatureTypePreference; }
  static int getHolePocketFeatureType() { return m_bHolePocketFeatureType; }
  static int getHoleRoundFeatureType() { return m_bHoleRoundFeatureType; }
  static int getSlotFeatureTypePreference() { return m_bSlotFeatureTypePreference; }
  static int getSlotFeatureType() { return m_bSlotFeatureType; }
  static int getCornerSlotFeatureType() { return m_bCornerSlotFeatureType; }
  static int getFeatureSubTypePreference() { return m_bFeatureSubTypePreference; }
  static int getBlindType() { return m_bBlindType; }
  static int getDoubleBlindType() { return m_bDoubleBlindType; }
  static int getThroughType() { return m_bThroughType; }
  static int getFeatureVolumeTypePreference() { return m_bFeatureVolumeTypePreference; }
  static int getDepressionType() { return m_bDepressionType; }
  static int getProtrusionType() { return m_bProtrusionType; }
  static int getNewVirtualFeatureTypePreference() { return m_bNewVirtualFeatureTypePreference; }
  static int getGenericBlindHoleFeatureTypePreference() { return m_bGenericBlindHoleFeatureTypePreference; }
  static int getVBHPConcaveFeatureTypePreference() { return m_bVBHPConcaveFeatureTypePreference; }
  static int getThruSlotProtrusionFeatureTypePreference() { return m_bThruSlotProtrusionFeatureTypePreference; }
  static int getVBHPOverhangFeatureTypePreference() { return m_bVBHPOverhangFeatureTypePreference; }
  static int getGenThruFeatureTypePreference() { return m_bGenThruFeatureTypePreference; }
  static int getVirtualThruHoleFeatureTypePreference() { return m_bVirtualThruHoleFeatureTypePreference; }
  static int getRecogniseBaseFeature() { return m_bRecogniseBaseFeature; }
  static int getMaxFeatureDepth() { return m_bMaxFeatureDepth; }
  static int getThroughSlotWithNonPlanarTopCSF() { return m_bThroughSlotWithNonPlanarTopCSF; }
  static int getFilletedFeature() { return m_bFilletedFeature; }
  static int getSolidFaceNotFoundCheck() { return m_bSolidFaceNotFoundCheck; }
  static int getEnableAfrAssert() { return m_bEnableAfrAssert; }
  static int getEnableFilletedFeatureAfrAssert() { return m_bEnableFilletedFeatureAfrAssert; }
  static int getAllowCornerProtrusion() { return m_bAllowCornerProtrusion; }
  static int getAllowRemoveRedundantTopology() { return m_bAllowRemoveRedundantTopology; }
  static int getLocalFeatureFaceCheck() { return m_bLocalFeatureFaceCheck; }
  static double getVolToleranceFactor() { return m_bVolToleranceFactor; }
  static int getClosedContourCheck() { return m_bClosedContourCheck; }
  static int getMultiChainCsfCheck() { return m_bMultiChainCsfCheck; }
  static int getAdvanceRecognitionPhase() { return m_bAllowAdvanceRecognitionPhase; }

  /// Reads a switch, and sets it when `set` is 1. 0 for a code that is not one of an int.
  static int afr_ctrl_get_set_state(AFR_CONTROL_TYPE code, int& value, int set, int newValue);
  static double afr_ctrl_get_value(AFR_CONTROL_TYPE code);
  static void afr_ctrl_set_value(AFR_CONTROL_TYPE code, double value);
};

/// 0 for an unknown code, which changes nothing.
FR_API int afr_set_control_state(AFR_CONTROL_TYPE code, int value);
FR_API int afr_get_control_state(AFR_CONTROL_TYPE code, int& value);

/// For AFR_CONTROL_VOL_TOLERANCE_FACTOR. Setting any other code puts that factor back to its default,
/// reading any other gives 0; both answer 1 in every case.
FR_API int afr_set_control_value(AFR_CONTROL_TYPE code, double value);
FR_API int afr_get_control_value(AFR_CONTROL_TYPE code, double& value);

/// The state of one recognition run. The driver of the run keeps one on its stack; all others
/// reach it through afr_glob_ptr.
class FR_API afr_globals {
 public:
  afr_globals();
  ~afr_globals();
  afr_globals(const afr_globals&) = delete;
  afr_globals& operator=(const afr_globals&) = delete;

  /// The next feature id: 1, 2, 3...
  int afr_get_fea_id() { return ++last_feature_id; }

  int pass = 0;
  int last_feature_id = 0;
  std::unique_ptr<AFR_Lin_List> queue;
  std::unique_ptr<AFR_Lin_List> stack;
};

/// Null between runs.
extern FR_API afr_globals* afr_glob_ptr;

/// Where automatic recognition writes what it does; null to keep quiet.
extern FR_API FILE* glob_afr_debug_file;
