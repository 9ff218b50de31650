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
  const AFREntList<FRFACE>& GetCapFaces() const { return m_capFaces; }
  /// What is left of the blend.
  const AFREntList<FRFACE>& GetBlendPieces() const { return m_blendPieces; }
  MOD_EDGE GetSharpEdge() const { return m_sharpEdge; }

  // The blend as it was: its surface, whether its face ran with it, and the curves of the two sides
  // that were cut.
  MOD_SURFACE GetBlendSurface() const { return m_blendSurface; }
  int GetBlendSense() const { return m_blendSense; }
  const MODENT_LIST& GetClipCurves() const { return m_clipCurves; }

 private:
  friend class CflClipper;

  AFREntList<FRFACE> m_capFaces, m_blendPieces;
  MOD_EDGE m_sharpEdge;
  MOD_SURFACE m_blendSurface;
  MODENT_LIST m_clipCurves;
  int m_blendSense = 0;
  FROwnedBody m_volume;  // added to the body, or taken from it
  bool m_isAdded = false;
};

/// Cuts the middle out of a fillet or chamfer, so that its supports meet in a sharp edge there, and puts
/// it back. Operations answer 1 on success and else leave the body as it was.
class FR_API CflClipper {
 public:
  explicit CflClipper(const CflClipperControls& controls = CflClipperControls()) : m_controls(controls) {}

  /// The preferred edge tells on which stretch of the blend's side the cut goes; it may be null.
  int ClipChamfil(const FRBODY& body, const CflFeature* feature, const FREDGE& preferred, CflClipperFeat& clip);
  int ClipChamfil(const FRBODY& body, const FRFACE& face, const FREDGE& preferred, CflClipperFeat& clip);
  int UnclipChamfil(const FRBODY& body, const CflClipperFeat& clip);
  /// The same by its other name.
  int UnclipChamfil2(const FRBODY& body, const CflClipperFeat& clip) { return UnclipChamfil(body, clip); }

  // What all operations of this clipper touched, each face once: those that they made, the blends and
  // the faces around them (also when the operation was refused), and those that are no longer in the body.
  const AFREntList<FRFACE>& GetNewFaces() const { return m_newFaces; }
  const AFREntList<FRFACE>& GetNeighborFaces() const { return m_neighborFaces; }
  const AFREntList<FRFACE>& GetClippedFaces() const { return m_clippedFaces; }

 private:
  void RecordChanges(const MODENT_LIST& before, const MODENT_LIST& after);

  CflClipperControls m_controls;
  AFREntList<FRFACE> m_newFaces, m_neighborFaces, m_clippedFaces;
};
