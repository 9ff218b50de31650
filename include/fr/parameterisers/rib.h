#pragma once

#include "fr/cfl.h"
#include "fr/parameterisers/record_body.h"
#include "fr/profiles/profile_segment.h"

/// A rib with what the parameteriser found out about it. The record owns its body and its segments, not
/// its fillets and chamfers.
struct FR_API TXPRibFeature {
  using Faces = AFREntList<FRFACE>;
  using Blends = AFRList<CflFeature*>;

  // The caller's. The first feature face is a side of the rib.
  Faces m_FeatureFaces, m_OtherFaces, m_SupportFaces;

  Faces m_EndFaces1, m_EndFaces2;  // the sides
  Faces m_ShellFaces;              // between them
  Faces m_AdjacentSupportFaces;    // on which the rib stands or ends
  Blends m_EndFillets1, m_EndFillets2;
  Blends m_SupportFillets;
  Blends m_TriTangentFillets;   // that reach from side to side
  TXPRecordBody m_ProfileBody;  // the outline in the middle, as a wire, without what stands on the part
  AFREntList<FREDGE> m_ProfileEdges;
  FRUnitVector m_MidPlaneNormal;
  FRPosition m_MidPlanePoint;
  FRUnitVector m_DraftPlaneNormal;  // across the rib at its top; null when it isn't drafted, as are these
  FRPosition m_DraftPlanePoint;
  FRFACE m_DraftPlaneFace;
  double m_Thickness = 0.0;   // of a drafted rib, at its top
  double m_DraftAngle = 0.0;  // of each side
  AFRList<FRProfileSegment*> m_ProfileSegments;

  TXPRibFeature() = default;
  TXPRibFeature(const TXPRibFeature& other);
  TXPRibFeature& operator=(const TXPRibFeature& other);
  virtual ~TXPRibFeature();
};

class FR_API TXPRibParameterizer {
 public:
  virtual ~TXPRibParameterizer() = default;

  /// Adds the faces of the rib that has the picked side, its sides first, and the faces around it. 0 when
  /// there is none.
  int BuildChain(const MOD_FACE& picked, MODENT_LIST& rib, MODENT_LIST& others) const;
  /// 0 when the faces are no rib.
  int ParameterizeFeature(TXPRibFeature* feature) const;
};
