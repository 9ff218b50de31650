#pragma once

#include <unordered_map>
#include <vector>

#include "modeler/healing/edges/choices.h"
#include "modeler/healing/edges/drop_loops.h"

// Closing the gap that removed faces leave: the edges that end at it run on until they
// meet, and the faces between them grow along. Travelling round a gap means along the edges
// of the faces that stay, so that those lie on the left and the gap on the right.

/// An edge between two neighbours of the gap, on its way into it.
struct GapArm {
  MDLFace *before = nullptr, *after = nullptr;        // the neighbours, in the order of travel
  MDLCoEdge* out = nullptr;                           // on `before`, leading away from the gap; null for a new edge
  MDLCoEdge *arriving = nullptr, *leaving = nullptr;  // the sides of the border that it lies between
  int origins[2] = {-1, -1};                          // the arms that met where a new edge starts
  double length = 0;                                  // of the edge outside
  bool vanishes = false;                              // that edge, as the arm retreats over all of it
  bool turns = false;                                 // it does so and goes on: the faces change sides

  MOD_CURVE curve;   // in its natural extent; null where the faces only touch in a point
  FRPosition from;   // where it enters the gap
  double start = 0;  // the same on the curve
  int way = 0;       // 1 with the curve's parameter, -1 against it, 0 not known yet
};

inline bool AreEndsOfOneEdge(const GapArm& a, const GapArm& b) {
  return a.out && b.out && a.out->edge == b.out->edge;
}

/// A border of the gap: the arms that end there, or the one face all round it.
struct GapRing {
  std::vector<GapArm> arms;  // in the order of travel, without curves
  MDLFace* face = nullptr;
  std::vector<MDLCoEdge*> border;  // of the neighbours, along the gap
};
/// False when the faces have open borders, or lie among so many free forms that nothing closes: each takes its time.
bool FindGapRings(const FaceGroup& gone, const FaceSet& set, std::vector<GapRing>& rings);

/// Where blends of a chain meet. Each lies between two sides of the border, of which one leads to the knot and one
/// away from it, on the face that the blend's other support is. A patch in the knot may have a side of its own.
struct GapKnot {
  struct Blend {
    MDLCoEdge *in, *out;
    std::vector<MDLCoEdge*> patches;  // the sides behind `in`, which end with the knot
  };
  std::vector<Blend> blends;  // against the order of travel
};
std::vector<GapKnot> FindGapKnots(const std::vector<GapRing>& rings);

/// How a gap closes.
struct GapPlan {
  std::vector<GapArm> arms;

  /// The arms that end in a point and those that start there, in turn round it. Where there are only two, they become
  /// one edge.
  struct Corner {
    FRPosition point;
    std::vector<int> arms;
  };
  std::vector<Corner> corners;

  /// Borders without arms: the two faces meet in a closed edge, or are one in the end.
  struct ClosedEdge {
    MDLFace *first, *second;
    MOD_CURVE curve;
    bool along;  // the first one's coedge runs with the curve
  };
  std::vector<ClosedEdge> closed;
  std::vector<std::pair<MDLFace*, MDLFace*>> merged;

  std::unordered_map<MDLFace*, MOD_SURFACE> extended;  // surfaces that had to grow first
};
/// What else may happen than that edges run on.
enum class GapFreedom {
  none,
  retreat,  // edges may also end before the gap, as beside a fillet that widened its end, and new ones may leave their
            // corner the other way when they meet one there
  turn,     // so they may, and go on beyond the end of the edge, as beside a fillet that is wider than the ledge on
            // which it stands
  join,     // neighbours on one surface become one face, though they touch elsewhere, as the halves of a shaft
};

class GapGeometry;

/// `geometry` keeps what it has found out for the next try, and `choices` lead to another plan.
bool PlanGap(const std::vector<GapRing>& rings, GapGeometry& geometry, GapFreedom freedom, Choices& choices,
             GapPlan& plan);
/// The same for borders of which none closes by itself, though it may seem so.
bool PlanGapAcross(const std::vector<GapRing>& rings, GapGeometry& geometry, Choices& choices, GapPlan& plan);
/// The same from the corners that the knots become.
bool PlanGap(const std::vector<GapRing>& rings, const std::vector<GapKnot>& knots, GapGeometry& geometry,
             Choices& choices, GapPlan& plan);

/// Removes the faces and lets their neighbours grow as planned. Call it inside an EditScope.
bool CloseGap(const FaceGroup& gone, const std::vector<GapRing>& rings, const GapPlan& plan, FaceGroup& touched);
