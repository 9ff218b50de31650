#pragma once

#include <memory>
#include <vector>

#include "fr/profiles/param_utils.h"
#include "fr/topology/pocket_feature.h"

enum class FRPocketExtrusionType {
  None = 0,
  Planar = 1,    // every wall is a plane
  Swept = 2,     // the curved walls run along the axis
  Crossing = 3,  // a curved wall runs another way
};

/// The draft of one wall, in radians, positive where the wall looks along the axis.
class FR_API FRFaceTaperInfo {
 public:
  FRFaceTaperInfo() = default;
  FRFaceTaperInfo(const MOD_FACE& face, double angle, int extrude) : m_face(face), m_angle(angle), m_extrude(extrude) {}
  virtual ~FRFaceTaperInfo();

  MOD_FACE GetFace() const { return m_face; }
  void SetFace(const MOD_FACE& face) { m_face = face; }
  double GetAngle() const { return m_angle; }
  void SetAngle(double angle) { m_angle = angle; }
  /// Whether the wall is a plane or swept along the axis; only then has it an angle.
  int IsExtrude() const { return m_extrude; }
  void SetExtrude(int extrude) { m_extrude = extrude; }

 private:
  MOD_FACE m_face;
  double m_angle = 0;
  int m_extrude = 0;
};

/// The draft of a pocket. Owns the records of its walls.
class FR_API FRPocketTaperInfo {
 public:
  using Records = AFRList<FRFaceTaperInfo*>;

  FRPocketTaperInfo() = default;
  FRPocketTaperInfo(const FRPocketTaperInfo& other);
  FRPocketTaperInfo& operator=(const FRPocketTaperInfo& other);
  virtual ~FRPocketTaperInfo();

  /// Whether all walls have one draft.
  int IsUniformDraft() const { return m_uniform; }
  void SetUniformDraft(int uniform) { m_uniform = uniform; }
  double GetUniformDraftAngle() const { return m_angle; }
  void SetUniformDraftAngle(double angle) { m_angle = angle; }
  const Records& GetFaceTaperInfoList() const { return m_records; }
  // These take ownership.
  void PushToFaceTaperInfoList(FRFaceTaperInfo* record) { m_records.Append(record); }
  void AddToFaceTaperInfoList(FRFaceTaperInfo* record) { m_records.AddUnique(record); }
  /// Appends copies.
  void SetFaceTaperInfoList(const Records& records);
  void DeleteFaceTaperInfoList(Records& records);

 private:
  double m_angle = 0;
  int m_uniform = 0;
  Records m_records;
};

/// Finds the axis, depth, draft and outline of a pocket-like feature. Keeps no state.
/// Operations answer 1 on success.
class FR_API FRPocketParameterizer {
  using Faces = AFREntList<FRFACE>;

 public:
  virtual ~FRPocketParameterizer();

  /// Whether the faces are swept along the axis. Shared shell faces don't count.
  FRPocketExtrusionType CheckIsExtrude(const Faces& faces, const FRUtilPocketFeature* feature, FRUnitVector axis) const;
  /// Finds the axis when it is null. The walls must also run along it beside one another and
  /// across it at the feature's ends.
  FRPocketExtrusionType CheckIsExtrude(const Faces& faces, const FRUtilPocketFeature* feature,
                                       FRUnitVector* axis) const;
  /// Down onto the floor: against the way it looks.
  int GetPocketAxis(const FRUtilPocketFeature* feature, FRUnitVector* axis) const;
  /// The points, both or none, bound the depth; the first lies lower along the axis.
  int GetPocketDepth(const FRUtilPocketFeature* feature, const FRUnitVector& axis, double& depth,
                     FRPosition* first = nullptr, FRPosition* second = nullptr) const;
  int GetPocketTaperInfo(const FRUtilPocketFeature* feature, const FRUnitVector& axis, FRPocketTaperInfo* taper) const;

  /// One edge for each wall of a closed ring, in walking order.
  int GetShellEdges(const FRUtilPocketFeature* feature, AFREntList<FREDGE>& edges) const;
  /// The section of the walls in a plane, and the wall behind each of its edges.
  int CreateProfileSheetBody(const FRUtilPocketFeature* feature, const FRPosition& onPlane, const FRUnitVector& normal,
                             MOD_BODY& sheet, FRMap<FREDGE, FRFACE>& wallOfEdge, int unused = 0) const;
  void CreateEdgeFaceMapForProfile(const FRParamUtils& utils, const FRProfile* profile, const AFR_Lin_List& unused,
                                   const MOD_BODY& sheet, FRMap<FREDGE, FRFACE>& wallOfEdge) const;

 protected:
  // ---- what the axis rests on

  /// Two planes at least, which may look opposite ways.
  int AreAllPlanarFacesParallel(const Faces& faces) const;
  /// Whether the walls lean to one side only against each end.
  int CheckShellFaceEndFaceAngle(const Faces& walls, const Faces& ends) const;
  /// The mean direction in which the walls look; 0 when one is curved.
  int ComputeNormalSumForPlanarShellFaces(const FRUtilPocketFeature* feature, FRUnitVector* axis) const;
  /// The mean direction of the edges between walls, away from where the ends look.
  int ComputeCoedgeSum(const FRUtilPocketFeature* feature, FRUnitVector* axis) const;

  // ---- the ways to measure the depth. Each replaces `depth` only by a larger one, and answers 0 otherwise.

  /// Between flat ends square to the axis; with any other end the depth becomes 0.
  int GetDistanceBetweenPlanarEndFaces(const Faces& ends, const Faces& walls, const FRUnitVector& axis, double& depth,
                                       FRPosition* lower, FRPosition* higher) const;
  /// Between flat ends that look against the axis. The depth becomes 0 when a wall between them is interrupted.
  int GetDistanceBetweenPlanarAndParallelEndFaces(const Faces& first, const Faces& second, const Faces& walls,
                                                  const FRUnitVector& axis, double& depth, FRPosition* lower,
                                                  FRPosition* higher) const;
  /// Whether a wall between the two ends is interrupted along the axis.
  int CheckForProtrusion(const Faces& walls, const MOD_FACE& top, const MOD_FACE& bottom,
                         const FRUnitVector& axis) const;
  int GetDistanceBetweenCoedges(const AFREntList<FRCOEDGE>& coedges, const FRUnitVector& axis, double& depth,
                                FRPosition* lower, FRPosition* higher) const;
  /// The border of the walls of a sheet's pocket; none on a solid.
  AFREntList<FRCOEDGE> CollectCoedgesForSurfacePocket(const Faces& faces) const;
};
