#pragma once

#include "fr/foundation.h"
#include "fr/modeler.h"

/// The size of a face, where faces are compared by it, is the diagonal of its box.
class FR_API FRFaceUtil {
 public:
  // Coedges of the external loops go to `first`, those of the inner loops to `second`; a null
  // list skips its group. During a recognition run (FRUtilAttrib) each face is asked once.
  static void GetAllCoedges(const MOD_FACE& face, MODENT_LIST* first, MODENT_LIST* second);
  static void GetConcaveCoedges(const MOD_FACE& face, MODENT_LIST* first, MODENT_LIST* second);
  static void GetConvexCoedges(const MOD_FACE& face, MODENT_LIST* first, MODENT_LIST* second);

  /// 1 when something other than a hole stands in an inner loop of the face.
  static int CheckInnerLoopOfFaceForProtusions(const MOD_FACE& face);
  static mil_surf_type GetSimplifiedSurfaceType(const MOD_FACE& face);
  /// The first of equals.
  static MOD_FACE GetLargerFace(const MOD_FACE& a, const MOD_FACE& b);
  /// 1 when a loop meets a vertex twice.
  static int IsDegenerate(const MOD_FACE& face);
  static int IsDegenerate(const MOD_LOOP& loop);
  /// 1 when every face across the first loop stands at a right angle.
  static int AreAllSideFacesVertical(const MOD_FACE& face);
  /// Curves of constant u and of constant v, evenly spaced from the lower bound on. The caller owns them.
  static int generateUVCurvesfromFace(const MOD_FACE& face, int uCount, int vCount, MODENT_LIST& uCurves,
                                      MODENT_LIST& vCurves);
  /// The point's (u, v) within the face's bounds; 0 when they lie beyond the surface's own range.
  static int GetSurfaceParam(const MOD_FACE& face, const FRPosition& point, double uv[2]);

  /// Every adjacent face that is not in `faces`.
  static void GetNeighbourFaces(const MODENT_LIST& faces, MODENT_LIST& neighbours);
  /// Every adjacent face, also those in `faces`.
  static void GetAdjacentFaces(const AFREntList<FRFACE>& faces, AFREntList<FRFACE>& adjacent);
  static FRBox GetUnionBox(const AFREntList<FRFACE>& faces);
  static int AreConnected(const AFREntList<FRFACE>& faces);
  /// Grows `faces` over all neighbours up to the boundary faces.
  static void GetFacesBoundedByFaceList(const AFREntList<FRFACE>& boundary, AFREntList<FRFACE>& faces);
  /// Replaces the coedges by those of the longest loop around the faces, seen by its box.
  static void GetOuterBoundaryCoEdges(const AFREntList<FRFACE>& faces, AFREntList<FRCOEDGE>& coedges);
  static void GetOuterBoundaryEdges(const AFREntList<FRFACE>& faces, AFREntList<FREDGE>& edges);

  /// Smallest first.
  static void SortFacesBasedOnSize(AFREntList<FRFACE>& faces);
  /// The list with most faces first.
  static void SortFaceListBasedOnSize(AFRList<AFREntList<FRFACE>*>& lists);

  // Recognition along a machining direction, which points into the material.

  /// 1 when the face looks against the direction; `sideFace` is set for one that runs along it.
  static int BasicVisibiltyTest(const MOD_FACE& face, const FRUnitVector& direction, int& sideFace);
  /// The faces of the body in the space that each seed's side walls span.
  static void CollectSetupFaces(const MOD_BODY& body, const AFREntList<FRFACE>& seeds, AFREntList<FRFACE>& faces,
                                const FRUnitVector& direction);
  /// Appends every face whose box meets this one, again if it is there; the list's length.
  static int CollectFacesWithinBox(const MOD_BODY& body, const FRBox& box, AFREntList<FRFACE>& faces);
};
