#pragma once

#include "fr/cfl.h"
#include "fr/parameterisers/record_body.h"

enum TXPExtrudeFeatType : int { TXP_BLIND = 1, TXP_THROUGH = 2 };
enum TXPExtrudeType : int { TXP_BOSS = 1, TXP_CUT = 2 };

/// An extruded feature with what the parameteriser found out about it. The bottom is the end that the
/// feature closes, the floor of a pocket or the cap of a boss; the top is where it meets the part. The
/// record owns its bodies, not its fillets and chamfers.
struct FR_API TXPExtrudeRecord {
  using Faces = AFREntList<FRFACE>;

  // The caller's. The first face of a blind feature is its end face.
  Faces FeatureFaces;
  Faces ExcludedFaces;  // left out when neighbours are looked for
  Faces OtherFaces;     // around the feature; looked for when empty

  Faces EndFaces, ShellFaces;
  Faces SupportFaces, EndSupportFaces;  // of the part: at the top, and beside the walls
  AFRList<CflFeature*> TopFillets, BottomFillets, ShellFillets;
  TXPRecordBody TopProfileSheet, BottomProfileSheet, FeatureSolid;
  FRUnitVector Axis;  // from the top to the bottom
  FRPosition TopPosition, BottomPosition;
  double Depth = 0.0;

  // The caller's.
  TXPExtrudeFeatType FeatType = TXPExtrudeFeatType(0);
  TXPExtrudeType ExtrudeType = TXPExtrudeType(0);

  virtual ~TXPExtrudeRecord() = default;
};

/// The record as hosts hold it: they know its members by a second name each.
struct FR_API TXPExtrudeFeature : TXPExtrudeRecord {
  Faces &m_FeatureFaces = FeatureFaces, &m_OtherFaces = ExcludedFaces, &m_SupportFaces = OtherFaces;
  Faces &m_CreatedEndFaces = EndFaces, &m_CreatedShellFaces = ShellFaces;
  Faces &m_SharedEndFaces = SupportFaces, &m_SharedShellFaces = EndSupportFaces;
  AFRList<CflFeature*>&m_TopFillets = TopFillets, &m_BottomFillets = BottomFillets, &m_ShellFillets = ShellFillets;
  TXPRecordBody &m_TopProfileSheet = TopProfileSheet, &m_BottomProfileSheet = BottomProfileSheet;
  TXPRecordBody& m_FeatureSolid = FeatureSolid;
  FRUnitVector& m_Axis = Axis;
  FRPosition &m_TopPosition = TopPosition, &m_BottomPosition = BottomPosition;
  double& m_Depth = Depth;
  TXPExtrudeFeatType& m_FeatType = FeatType;
  TXPExtrudeType& m_ExtrudeType = ExtrudeType;

  TXPExtrudeFeature() = default;
  TXPExtrudeFeature(const TXPExtrudeFeature& other) : TXPExtrudeRecord(other) {}
  TXPExtrudeFeature& operator=(const TXPExtrudeFeature& other) {
    TXPExtrudeRecord::operator=(other);
    return *this;
  }
};

class FR_API TXPExtrudeParameterizer {
  using Faces = AFREntList<FRFACE>;

 public:
  virtual ~TXPExtrudeParameterizer() = default;

  /// 1 lets BuildChain look for fillets and chamfers around the picked face; else it sees marked ones only.
  void SetCFLRecognitionFlag(int flag) { m_recogniseBlends = flag; }
  /// Adds the feature's faces, the end face of a blind one first, and the faces around it. 0 when the picked
  /// face belongs to none.
  int BuildChain(const MOD_FACE& picked, TXPExtrudeFeatType featType, TXPExtrudeType type, Faces& feature,
                 Faces& others) const;
  /// Fills the record from what the caller put into it, and records the sharp edges of marked fillets and
  /// chamfers. 0, with the record reset, for faces that aren't extruded.
  int ParameterizeFeature(TXPExtrudeFeature* feature) const;
  /// Leaves only what the caller put into the record.
  void ResetExtrudeFeatData(TXPExtrudeFeature* feature) const;
  /// 1 when a fillet or chamfer at an end leans on an edge, not on a face.
  int IsCliffPocket(const TXPExtrudeFeature* feature) const;

 private:
  int m_recogniseBlends = 0;
};
