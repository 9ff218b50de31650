#pragma once

#include <map>
#include <optional>
#include <tuple>

#include "modeler/healing/checks/line_of_sight.h"
#include "modeler/healing/edges/gap.h"

/// Where two neighbouring arms may end together.
struct ArmMeeting {
  double first = HUGE_VAL, second = HUGE_VAL;  // how far each has to go
  FRPosition point;
  bool joins = false;  // they are one edge
  bool Exists() const { return first < HUGE_VAL; }
};

struct Ball {
  FRPosition centre;
  double radius = 0;
};

/// The surfaces round a gap and the ways that arms take on them. Where surfaces and curves meet takes time to find out
/// and is kept, also from one try of closing the gap to the next.
class GapGeometry {
 public:
  GapGeometry(const MDLBody* body, const Ball& gap);
  void Grant(GapFreedom freedom) { m_freedom = freedom; }

  /// The face's surface, grown over the gap where it ends.
  const MOD_SURFACE& SurfaceOf(MDLFace* face);
  const std::unordered_map<MDLFace*, MOD_SURFACE>& Extended() const { return m_extended; }
  /// They can be one face: on one surface, and not divided on purpose.
  bool AreOne(MDLFace* a, MDLFace* b);

  /// Gives the arm its curve and, when it goes on from an edge, its way.
  bool Begin(GapArm& arm);
  /// Where two arms have met, a new one starts between their outer faces. Of its curve's two
  /// ways it takes the one that keeps these faces on their side. Either may be null.
  void ChooseWay(GapArm& arm, const GapArm* first, const GapArm* second);
  /// Some arm could have gone on beyond the end of its edge.
  bool StopsAtEnd() const { return m_stopsAtEnd; }
  /// The new arm takes the way of its curve along the sides of the border that it is to replace.
  void FollowBorder(GapArm& arm);
  /// The point nearest to this one in which the first three faces meet.
  bool FindCorner(const FaceGroup& faces, const FRPosition& near, FRPosition& corner);
  /// The arm ends here.
  void Settle(GapArm& arm, const FRPosition& end) const;

  ArmMeeting Meet(const GapArm& a, const GapArm& b);
  /// The nearest point in which the arm runs into the face.
  ArmMeeting RunInto(const GapArm& arm, MDLFace* face);
  /// How far the face at a border has to grow, or to draw back if that may be, until it meets the other one.
  double DistanceToLid(const GapRing& hole, MDLFace* lid);
  /// The closed edge in which the faces all round two borders meet. One of them may have no border yet.
  bool MeetAllRound(const GapRing& first, const GapRing& second, GapPlan::ClosedEdge& edge);

 private:
  bool MayRetreat() const { return m_freedom != GapFreedom::none && m_freedom != GapFreedom::join; }
  FRUnitVector NormalOf(MDLFace* face, const FRPosition& p);
  bool TouchAt(MDLFace* a, MDLFace* b, const FRPosition& p);
  bool ShowsItsForm(const GapArm& arm);
  bool IsOnSurfaces(const GapArm& arm, const FRPosition& p);
  int VoteOnWay(const GapArm& arm, const GapArm* first, const GapArm* second);
  int TakeOtherBranch(GapArm& arm, const GapArm& first, const GapArm& second);
  MOD_CURVE FindCurve(const GapArm& arm);
  MOD_CURVE FindSmoothCurve(const GapArm& arm);
  const std::vector<FRPosition>& CrossingsOf(const MOD_CURVE& curve, MDLFace* face);
  double DistanceAlong(const GapArm& arm, const FRPosition& p, int way) const;
  double AdvanceTo(const GapArm& arm, const FRPosition& p) const;
  double RetreatTo(const GapArm& arm, const FRPosition& p) const;
  double DistanceTo(const GapArm& arm, const FRPosition& p) const;
  double DistanceEitherWay(GapArm arm, const FRPosition& p) const;
  void TryMeeting(const GapArm& a, const GapArm& b, const GapArm& runner, MDLFace* face, ArmMeeting& meeting);
  void Consider(const GapArm& a, const GapArm& b, const std::vector<FRPosition>& points, ArmMeeting& meeting) const;

  /// What is known of an arm between two faces that starts there.
  struct Branch {
    FRPosition through;
    std::optional<MOD_CURVE> curve;  // null where the surfaces don't meet
  };
  Branch& BranchOf(const GapArm& arm);

  /// Curves are known by their address, which stays theirs as long as they are held here.
  using Stretch = std::tuple<const MDLCurve*, double, int, double, double, double>;  // from, which way, and where to
  struct Crossings {
    MOD_CURVE curve;
    std::vector<FRPosition> points;
  };

  MOD_BODY m_body;
  FRBox m_around;
  double m_reach;
  Ball m_room;
  GapFreedom m_freedom = GapFreedom::none;
  mutable bool m_stopsAtEnd = false;
  std::unordered_map<MDLFace*, MOD_SURFACE> m_surfaces, m_extended;
  std::map<std::pair<const MDLFace*, const MDLFace*>, std::vector<Branch>> m_branches;
  mutable std::map<Stretch, std::pair<MOD_CURVE, double>> m_lengths;
  std::map<std::pair<const MDLFace*, const MDLCurve*>, Crossings> m_crossings;  // of faces with curves
  std::unordered_map<const MDLCoEdge*, LineAhead> m_ahead;                      // of holes, by their first side
};
