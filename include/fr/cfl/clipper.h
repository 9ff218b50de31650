#pragma once

#include "fr/cfl/feature.h"
#include "fr/control_field.h"
#include "fr/topology/owned_body.h"

class FR_API CflClipperControls {
  FR_CONTROL_FIELD(double, PositionTol, 10 * FR_RESABS)   // within which a point lies on a blend or at a cut
  FR_CONTROL_FIELD(double, GeometryTol, 100 * FR_RESABS)  // kept for hosts only
};

/// What one clip did, which taking it back needs.
class FR_API CflClipperFeat : public FRFeature {
 public:
  /// Between the cut ends of the blend and the sharp stretch.
  const AFREntList<FRFACE>& GetCapFaces() const { return m_CapFaces; }
  /// What is left of the blend.
  const AFREntList<FRFACE>& GetBlendPieces() const { return m_BlendPieces; }
  MOD_EDGE GetSharpEdge() const { return m_SharpEdge; }

  // The blend as it was: its surface, whether its face ran with it, and the curves of the two sides
  // that were cut.
  MOD_SURFACE GetBlendSurface() const { return m_BlendSurface; }
  int GetBlendSense() const { return m_BlendSense; }
  const MODENT_LIST& GetClipCurves() const { return m_ClipCurves; }

 private:
  friend class CflClipper;

  AFREntList<FRFACE> m_CapFaces, m_BlendPieces;
  MOD_EDGE m_SharpEdge;
  MOD_SURFACE m_BlendSurface;
  MODENT_LIST m_ClipCurves;
  int m_BlendSense = 0;
  FROwnedBody m_Volume;  // added to the body, or taken from it
  bool m_IsAdded = false;
};

/// Cuts the middle out of a fillet or chamfer, so that its supports meet in a sharp edge there, and puts
/// it back. Operations answer 1 on success and else leave the body as it was.
class FR_API CflClipper {
 public:
  explicit CflClipper(const CflClipperControls& controls = CflClipperControls()) : m_Controls(controls) {}

  /// The preferred edge tells on which stretch of the blend's side the cut goes; it may be null.
  int ClipChamfil(const FRBODY& body, const CflFeature* feature, const FREDGE& preferred, CflClipperFeat& clip);
  int ClipChamfil(const FRBODY& body, const FRFACE& face, const FREDGE& preferred, CflClipperFeat& clip);
  int UnclipChamfil(const FRBODY& body, const CflClipperFeat& clip);
  /// The same by its other name.
  int UnclipChamfil2(const FRBODY& body, const CflClipperFeat& clip) { return UnclipChamfil(body, clip); }

  // What all operations of this clipper touched, each face once: those that they made, the blends and
  // the faces around them (also when the operation was refused), and those that are no longer in the body.
  const AFREntList<FRFACE>& GetNewFaces() const { return m_NewFaces; }
  const AFREntList<FRFACE>& GetNeighborFaces() const { return m_NeighborFaces; }
  const AFREntList<FRFACE>& GetClippedFaces() const { return m_ClippedFaces; }

 private:
  void RecordChanges(const MODENT_LIST& before, const MODENT_LIST& after);

  CflClipperControls m_Controls;
  AFREntList<FRFACE> m_NewFaces, m_NeighborFaces, m_ClippedFaces;
};
