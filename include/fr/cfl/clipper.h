#pragma once

#include "fr/cfl/feature.h"
#include "fr/topology/owned_body.h"

/// What one clip did, which taking it back needs.
class FR_API CflClipperFeat : public FRFeature {
 public:
  /// Between the cut ends of the blend and the sharp stretch.
  const AFREntList<FRFACE>& GetCapFaces() const { return m_CapFaces; }
  /// What is left of the blend.
  const AFREntList<FRFACE>& GetBlendPieces() const { return m_BlendPieces; }
  MOD_EDGE GetSharpEdge() const { return m_SharpEdge; }

 private:
  friend class CflClipper;

  AFREntList<FRFACE> m_CapFaces, m_BlendPieces;
  MOD_EDGE m_SharpEdge;
  FROwnedBody m_Volume;  // added to the body, or taken from it
  bool m_IsAdded = false;
};

/// Cuts the middle out of a fillet or chamfer, so that its supports meet in a sharp edge there, and puts
/// it back. Operations answer 1 on success and else leave the body as it was.
class FR_API CflClipper {
 public:
  /// The preferred edge tells on which stretch of the blend's side the cut goes; it may be null.
  int ClipChamfil(const FRBODY& body, const CflFeature* feature, const FREDGE& preferred, CflClipperFeat& clip);
  int ClipChamfil(const FRBODY& body, const FRFACE& face, const FREDGE& preferred, CflClipperFeat& clip);
  int UnclipChamfil(const FRBODY& body, const CflClipperFeat& clip);
  /// The same by its other name.
  int UnclipChamfil2(const FRBODY& body, const CflClipperFeat& clip) { return UnclipChamfil(body, clip); }
};
