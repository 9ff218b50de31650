#include "modeler/healing/bumps/cut_off_bump.h"

#include <algorithm>
#include <cmath>

#include "modeler/booleans/splice.h"
#include "modeler/edits/edit.h"
#include "modeler/faces/face_moments.h"
#include "modeler/faces/framed_box.h"
#include "modeler/healing/bumps/bores_in_bump.h"
#include "modeler/healing/bumps/bump_ground.h"
#include "modeler/healing/bumps/bump_piece.h"
#include "modeler/healing/bumps/bump_traces.h"
#include "modeler/healing/checks/closing_check.h"
#include "modeler/healing/checks/walls.h"
#include "modeler/intersections/elementary_intersection.h"
#include "modeler/records/facts.h"
#include "modeler/records/guarded.h"

// A post may be flush with the end of the arm on which it stands, so that one wall goes round both, and it may have a
// hole that goes on below. No edge runs on where these were. But what it stands on parts the post from the rest.

namespace {

double AreaOf(const FaceSet& faces) {
  double area = 0;
  for (const MDLFace* face : faces) area += MomentsOf(face).area;
  return area;
}

/// Another bump that leans on the walls, or stands beside them. The bump's own sides stand on the ground too, but they
/// meet its walls in edges that stick out.
bool IsAnotherBump(const MDLFace* face, const GapSurroundings& gap, const FaceSet& ground) {
  bool stands = false, isOwnSide = false;
  ForEachSide(face, [&](MDLCoEdge* side) {
    const MDLFace* const beyond = FaceAcross(side);
    const mil_ed_convexity bend = MOD_COEDGE(side).edge_mid_convexity();
    isOwnSide |= gap.gone.count(beyond) && bend == mil_ed_convexity::convex;
    stands |= (gap.gone.count(beyond) || ground.count(beyond)) && bend == mil_ed_convexity::concave;
  });
  return stands && !isOwnSide;
}

/// The top of the bump, its sides and holes in it go as well, but hardly anything else.
bool StandAlone(const FaceGroup& others, const GapSurroundings& gap, const FaceSet& ground) {
  constexpr double kHardlyAny = 0.1;  // of the walls
  double area = 0, foreign = 0;
  for (const MDLFace* other : others) {
    const double own = MomentsOf(other).area;
    area += own;
    if (IsAnotherBump(other, gap, ground)) foreign += own;
  }
  const double walls = AreaOf(gap.gone);
  return foreign < kHardlyAny * walls && area < walls;
}

bool IsFreeForm(const MDLFace* face) {
  return FormOf(face).kind >= MILSurfaceType::general;
}

/// Each free form takes its time with the edges of every face: sometimes a second, and nothing can stop that.
int PairsWithFreeForms(const FaceGroup& faces) {
  return static_cast<int>(std::count_if(faces.begin(), faces.end(), IsFreeForm) * faces.size());
}

/// In steps, what the ground takes with round faces that it doesn't meet in lines and conics. Each such pair counts as
/// a single step, but it takes as long as many.
int StepsForRoundFaces(const GapSurroundings& gap, const BumpGround& ground) {
  constexpr int kStepsForPair = 150;
  const auto isGround = [&](const MDLFace* face) { return ground.feet.count(face) || ground.ends.count(face); };
  FaceGroup surfaces;
  int steps = 0;
  for (MDLFace* foot : gap.faces) {
    const auto isSame = [&](MDLFace* other) { return MOD_FACE(other).geometry_is_same(MOD_FACE(foot)); };
    if (!isGround(foot) || std::any_of(surfaces.begin(), surfaces.end(), isSame)) continue;
    surfaces.push_back(foot);
    for (const MDLFace* face : gap.faces)
      if (!isGround(face) && !IsFreeForm(face) && !ElementaryIntersection(foot->surface->geom, face->surface->geom))
        steps += kStepsForPair;
  }
  return steps;
}

/// A free form ends with its face: beyond, it winds about and cuts nothing off, which takes seconds to find.
bool GoesOnBelow(const BumpGround& ground) {
  return std::none_of(ground.feet.begin(), ground.feet.end(), IsFreeForm) &&
         std::none_of(ground.ends.begin(), ground.ends.end(), IsFreeForm);
}

template <class Test>
bool BendsInto(const MDLFace* face, const Test& isMeant) {
  bool bends = false;
  ForEachSide(face, [&](MDLCoEdge* side) {
    bends = bends ||
            (MOD_COEDGE(side).edge_mid_convexity() == mil_ed_convexity::smoothConcave && isMeant(FaceAcross(side)));
  });
  return bends;
}

/// Of a round foot that is a free form, a piece stays. It only touches the ground: nothing is cut off there, and that
/// takes seconds to find.
bool LeavesPieceOfFoot(const GapSurroundings& gap, const FaceSet& feet) {
  const auto isWall = [&](const MDLFace* face) { return gap.gone.count(face) > 0; };
  const auto isGround = [&](MDLFace* face) {
    return !isWall(face) && std::any_of(feet.begin(), feet.end(), [&](const MDLFace* foot) {
      return MOD_FACE(face).geometry_is_same(MOD_FACE(const_cast<MDLFace*>(foot)));
    });
  };
  return std::any_of(gap.neighbours.begin(), gap.neighbours.end(), [&](const MDLFace* face) {
    return IsFreeForm(face) && BendsInto(face, isWall) && BendsInto(face, isGround);
  });
}

/// Tries one ground after the other. Nearly always the first is right, so that all of them together get no more time
/// than one that takes long.
class BumpCutter {
 public:
  bool CutOff(const FaceGroup& walls) {
    if (DirectionOfGap(walls, BorderTells::ifNearlyAllAgree) > 0) return false;  // bevels may end in an inner corner
    std::vector<BumpGround> grounds = GroundsUnder(walls);
    if (grounds.empty()) return false;
    const FaceSet feet = grounds.front().feet;
    if (const auto besideArms = GroundBesideArms(walls)) grounds.insert(grounds.begin(), *besideArms);
    GapSurroundings gap(walls);
    if (LeavesPieceOfFoot(gap, feet)) return false;
    gap.OrderFaces();
    const BumpTraces traces(walls, gap.faces, feet);
    m_tried.clear();
    return std::any_of(grounds.begin(), grounds.end(), [&](const BumpGround& ground) {
      return GoesOnBelow(ground) && Guarded([&] { return CutOffGround(traces, gap, ground); });
    });
  }

  /// The holes of which only a groove would be left.
  const FaceSet& Opened() const { return m_opened; }

 private:
  bool CutOffGround(const BumpTraces& traces, const GapSurroundings& gap, const BumpGround& ground) {
    const int pairs = PairsWithFreeForms(gap.faces);
    m_pairsLeft -= pairs;
    m_stepsLeft -= StepsForRoundFaces(gap, ground);
    if (pairs > kMostPairs || m_pairsLeft < 0 || m_stepsLeft <= 0) return false;
    MDLBody* const body = gap.faces.front()->body;
    EditScope scope(body);
    BumpPiece bump(gap, ground);
    MOD_BODY piece = bump.Make(m_stepsLeft);
    m_stepsLeft -= bump.StepsTaken();
    if (piece.isNULL()) return false;
    MODENT_LIST around = bump.Touched(), changed;
    if (StandAlone(bump.Others(), gap, ground.feet) && !WasTried(piece) &&
        Splice(MOD_BODY(body), around, piece, false, changed)) {
      if (traces.AreGone(ground)) return scope.Keep();
      m_opened.merge(traces.BoresLaidOpen());
      return false;
    }
    piece.delete_body();
    return false;
  }

  /// Several grounds may cut off the same.
  bool WasTried(const MOD_BODY& piece) {
    constexpr double kSame = 1e-4;
    double volume = 0;
    piece.volume(volume);
    const bool isKnown = std::any_of(m_tried.begin(), m_tried.end(), [&](double other) {
      return std::fabs(volume - other) < kSame * std::fabs(volume);
    });
    m_tried.push_back(volume);
    return isKnown;
  }

  static constexpr int kMostPairs = 150;  // with free forms, for one ground
  int m_stepsLeft = 20000;
  int m_pairsLeft = 200;
  std::vector<double> m_tried;  // volumes of the pieces that these walls were cut off with
  FaceSet m_opened;
};

/// Of a face's outline, as much as is shared with these in edges that stick out.
double ShareAround(const MDLFace* face, const FaceSet& walls) {
  double shared = 0, whole = 0;
  for (MDLCoEdge* side : Ring(face->loops->start)) {
    const double length = MOD_COEDGE(side).length();
    whole += length;
    if (side->partner[0] && walls.count(side->partner[0]->loop->face) &&
        MOD_COEDGE(side).edge_mid_convexity() == mil_ed_convexity::convex)
      shared += length;
  }
  return shared / whole;
}

bool IsRoundedFootOf(const FaceSet& walls, MDLFace* face) {
  bool isSmooth = false;
  ForEachSide(face, [&](MDLCoEdge* side) {
    isSmooth |= side->partner[0] && walls.count(side->partner[0]->loop->face) &&
                MOD_COEDGE(side).edge_mid_convexity() == mil_ed_convexity::smoothConcave;
  });
  return isSmooth && IsHollowRound(face);
}

/// What tells an ear from its ground is its round, but its flat sides and the rounds at its foot stand there as well.
FaceGroup WithSides(const FaceGroup& walls) {
  constexpr double kMost = 0.5;
  const GapSurroundings gap(walls);
  const auto isSide = [&](MDLFace* face) {
    return face->loops && (gap.region >> BoxIn(gap.toFrame, face)) &&
           (ShareAround(face, gap.gone) > kMost || IsRoundedFootOf(gap.gone, face));
  };
  FaceGroup all = walls;
  for (MDLFace* face : gap.faces)
    if (gap.neighbours.count(face) && isSide(face)) all.push_back(face);
  return all;
}

FaceGroup Left(const FaceGroup& walls) {
  FaceGroup left;
  std::copy_if(walls.begin(), walls.end(), std::back_inserter(left), [](const MDLFace* wall) { return wall->live; });
  return left;
}

/// A hole through a lug or a hinge's eye may reach into the ground, and goes with it.
bool CutOffWithBores(const FaceGroup& walls, const FaceSet& bores) {
  EditScope scope(walls.front()->body);
  if (bores.empty() || !FillBoresIn(GapSurroundings(walls), bores)) return false;
  const FaceGroup left = Left(walls);
  return !left.empty() && BumpCutter().CutOff(left) && scope.Keep();
}

}  // namespace

bool CutOffBump(const FaceGroup& walls) {
  if (!SurroundMaterial(walls)) return false;
  BumpCutter cutter;
  if (cutter.CutOff(walls)) return true;
  const FaceGroup all = WithSides(walls);
  return (all.size() > walls.size() && cutter.CutOff(all)) || CutOffWithBores(all, cutter.Opened());
}
