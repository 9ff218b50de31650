#pragma once

#include "fr/cfl.h"
#include "fr/parameterisers/record_body.h"

enum TXPRevolveType : int { TXP_REVOLVE_NONE = 0, TXP_REVOLVE_CUT = 1, TXP_REVOLVE_BOSS = 2 };

/// A revolved feature with what the parameteriser found out about it. The record owns its bodies, not its
/// fillets and chamfers.
struct FR_API TXPRevolveFeature {
  // The caller's.
  AFREntList<FRFACE> m_FeatureFaces, m_OtherFaces, m_SupportFaces;

  AFRList<CflFeature*> m_Chamfils;  // fillets and chamfers that lean on the feature
  TXPRecordBody m_ProfileSheetBody, m_FeatureSolid;
  FRUnitVector m_RevolveAxis;
  FRPosition m_RefPosOnAxis;
  double m_RevolveAngle = 0.0;

  // The caller's.
  TXPRevolveType m_RevolveType = TXP_REVOLVE_NONE;

  virtual ~TXPRevolveFeature() = default;
};

class FR_API TXPRevolveParameterizer {
 public:
  virtual ~TXPRevolveParameterizer() = default;

  /// 1 lets BuildChain look for fillets and chamfers around the picked face; else it sees marked ones only.
  void SetCFLRecognitionFlag(int flag) { m_recogniseBlends = flag; }
  /// Adds the faces revolved about the picked one's axis, and those around them. 0 when there are none.
  int BuildChain(const MOD_FACE& picked, const TXPRevolveType& type, MODENT_LIST& chain, MODENT_LIST& others) const;
  /// 0, with the record as it was, for faces that aren't revolved.
  int ParameterizeFeature(TXPRevolveFeature* feature) const;

 private:
  int m_recogniseBlends = 0;
};
