#pragma once

#include "fr/cfl.h"

/// What the parameterisers ask of faces and the fillets and chamfers around them. Only marked fillets and
/// chamfers are seen (CflAddFeatureFaceAttribs). Output lists are appended to.
class FR_API TXPParamUtils {
  using Faces = AFREntList<FRFACE>;

 public:
  virtual ~TXPParamUtils() = default;

  /// 1 when a face on which side 1, or 2, of the blend leans is among the faces.
  int IsSpring1Found(const Faces& faces, const CflFeature* blend) const;
  int IsSpring2Found(const Faces& faces, const CflFeature* blend) const;
  int IsSpringFound(const Faces& faces, const CflFeature* blend) const {
    return IsSpring1Found(faces, blend) || IsSpring2Found(faces, blend);
  }

  // Neighbours across convex edges and across concave ones, as if blends were the sharp edges that they
  // replaced. `blends` receives the faces of blends that were stepped over.
  void GetNeigborFacesIgnoringChamfil(const MOD_FACE& face, Faces& convex, Faces& concave,
                                      Faces* blends = nullptr) const;
  void GetNeigborFacesIgnoringChamfil(const Faces& faces, Faces& convex, Faces& concave) const;

  /// The face's surface cut with that of the first other face that it meets.
  int GetIntersectionCurves(const MOD_FACE& face, const Faces& others, MODENT_LIST& curves) const;
  /// Where the blend's supports would meet without it; the caller owns the curve.
  int GetIntersectionEdgeCurve(const CflFeature* blend, MOD_CURVE& curve) const;
  /// Records the sharp edge on each blend that has none yet.
  void ParameterizeChamfils(const AFRList<CflFeature*>& blends) const;

  /// Whether the solid's faces look the same way as those of the feature on which they lie, or the
  /// opposite way.
  int ValidateFeature(const MOD_BODY& solid, const Faces& faces, int opposite) const;
  /// The face, then the other pieces of its surface. Faces that are in the list already bring theirs, too.
  void CollectSplitFaces(const MOD_FACE& face, Faces& faces) const;
  /// Around the faces, without the openings in them.
  void GetBoundaryCoedges(const Faces& faces, AFREntList<FRCOEDGE>& coedges) const;
  /// The coedge with those of its loop that go on smoothly, or past blends, in loop order.
  void GetSmoothlyConnectedOrderedCoedges(const MOD_COEDGE& coedge, AFREntList<FRCOEDGE>& coedges) const;
};
