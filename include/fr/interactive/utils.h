#pragma once

#include "fr/interactive/records.h"

// ---- faces that the modeler keeps in pieces

/// 1 when two faces lie on one surface.
FR_API int CompareSplitHoles(const MOD_FACE& a, const MOD_FACE& b);
FR_API int IsFacePresentInList(const MOD_FACE& face, const AFREntList<FRFACE>& faces);
/// Adds the face and what continues it across its outline; 0 when it hasn't exactly one.
FR_API int CollectSplitPlanarFaces(const MOD_FACE& face, AFREntList<FRFACE>& pieces);
/// Adds the face and all pieces of its surface that touch each other, if only in a point.
FR_API int CollectSplitHolesFaces(const MOD_FACE& face, AFREntList<FRFACE>& pieces);

// ---- surfaces of revolution

/// The kind of the simplified surface, as a number.
FR_API int GetFaceSurfaceClass(const FRFACE& face);
/// False, with nothing written, for a face without an axis.
FR_API bool GetFaceRevolveAxis(const FRFACE& face, FRUnitVector& axis, FRPosition* onAxis);
/// Adds the coedges at the two ends of the face along the axis; of a flat face, its whole boundary. 0 when
/// the face has no such ends.
FR_API unsigned char GetEndCoedgesOfFace(const MOD_FACE& face, MODENT_LIST& ends, FRPosition onAxis,
                                         const FRUnitVector& axis);

/// Measures and orders the faces of revolutions. Operations answer 1 on success.
class FR_API InterAFRUtils {
 public:
  /// The faces that meet the face in a vertex; beyond its openings none.
  static void GetExternalVertexAdjacentFaces(const MOD_FACE& face, AFREntList<FRFACE>& faces);
  /// The two ends on the axis of a face with all its pieces, and the radii there.
  static int GetAxialExtentsOfSplitHoleFaces(const MOD_FACE& face, const FRUnitVector& axis, FRPosition& end1,
                                             FRPosition& end2, double& radius1, double& radius2);
  /// Adds the feature's faces that border a face in neither list; 1 when there are none. Without an
  /// output it stops at the first.
  static int GetVirtualFaces(const AFREntList<FRFACE>& feature, const AFREntList<FRFACE>& supports,
                             const AFREntList<FREDGE>& ignored, AFREntList<FRFACE>* goingOn);

  /// How far the faces turn about the axis, up to a full turn, and where that turn starts, ends and
  /// passes its middle.
  static int CalculateRevolveAngle(const AFREntList<FRFACE>& faces, double& angle, const FRPosition& onAxis,
                                   const FRUnitVector& axis, FRPosition& start, FRPosition& end, FRPosition& middle);
  /// 0 for a ring that doesn't go all the way round: its angle is better told by the next operation.
  static int IsLoopPiercingAxis(const AFREntList<FRFACE>& faces, const FRPosition& onAxis, const FRUnitVector& axis,
                                double& angle);
  static int ComputeRevolveAngleForNonLoopPiercingCase(const AFREntList<FRFACE>& faces, const FRPosition& onAxis,
                                                       const FRUnitVector& axis, double& angle, FRPosition& start,
                                                       FRPosition& end, FRPosition& middle);

  /// A rectangle from the axis outwards, through the middle of the faces' turn. The caller owns it.
  /// `face_sheet` comes back null: no sheet of the faces outlives the call.
  static unsigned char GetCuttingPlaneSheet(const AFREntList<FRFACE>& faces, const FRUnitVector& axis,
                                            const FRPosition& onAxis, MOD_BODY& plane, MOD_BODY& faceSheet);
  /// Puts the edges into one chain; 0 when they don't form one.
  static int OrderProfileEdgeList(const MODENT_LIST& edges, MODENT_LIST& ordered);
  /// The same order for the faces, of which number i was cut in edge i.
  static int OrderChainedFacesFromProfileEdges(const AFREntList<FRFACE>& faces, const MODENT_LIST& edges,
                                               const MODENT_LIST& orderedEdges, AFREntList<FRFACE>& ordered);

  /// Tells which part each face around a revolution plays.
  static void ClassifyRevolveFetureFaces(IfrRevolveFeature& feature, const AFREntList<FRFACE>& picked,
                                         VOLUME_TYPE type);

  /// What a removal changed: `after` less `before` for a cut, the reverse for a boss. 0 unless that is one
  /// body; several go to the list, or are deleted.
  static int GetDelFaceFeatureSolid(const MOD_BODY& before, const MOD_BODY& after, VOLUME_TYPE type, MOD_BODY& solid,
                                    MODENT_LIST* pieces = nullptr);
  /// 1 when the change lies inside the feature.
  static int ValidateSuppressionResult(const MOD_BODY& feature, const MOD_BODY& change);
};
