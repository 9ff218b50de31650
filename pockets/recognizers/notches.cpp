#include <optional>

#include "fr/topology.h"
#include "pockets/recognizers/corner_steps.h"

// Notches in the boundary of a face. A notch is a run of concave corners; where a smooth piece or a
// few convex corners stand between two runs, both are one notch, unless the face reaches in between.

namespace {

/// The coedge at a place of a loop, and how many follow from there on.
struct Run {
  int first, count;
};

class Boundary {
 public:
  explicit Boundary(const MOD_FACE& face) : m_face(face) {
    MODENT_LIST coedges;
    face.loop().all_coedges(coedges);
    m_coedges.assign(coedges.begin(), coedges.end());
  }

  std::vector<AFREntList<FRCOEDGE>> Notches() const {
    std::vector<Run> runs = ConcaveRuns();
    while (GrowAndJoin(runs)) continue;
    for (Run& run : runs) GrowOverNeck(run);
    std::vector<AFREntList<FRCOEDGE>> notches;
    for (const Run& run : runs) {
      notches.emplace_back();
      for (int i = 0; i < run.count; ++i) notches.back().Append(At(run.first + i));
    }
    return notches;
  }

 private:
  int Length() const { return static_cast<int>(m_coedges.size()); }
  int Place(int i) const { return ((i % Length()) + Length()) % Length(); }
  const MOD_COEDGE& At(int i) const { return m_coedges[static_cast<std::size_t>(Place(i))]; }
  const MOD_COEDGE& LastOf(const Run& run) const { return At(run.first + run.count - 1); }
  bool IsRing(const Run& run) const { return run.count >= Length(); }

  std::vector<Run> ConcaveRuns() const {
    std::vector<char> isConcave;  // the corner where coedge i ends
    for (int i = 0; i < Length(); ++i)
      isConcave.push_back(FRVertexUtil::GetVertexConvexity(At(i), At(i + 1)) == FRConvexity::concave);
    std::vector<Run> runs;
    for (int i = 0; i < Length(); ++i) {
      if (!isConcave[static_cast<std::size_t>(i)] || isConcave[static_cast<std::size_t>(Place(i - 1))]) continue;
      int count = 2;
      while (isConcave[static_cast<std::size_t>(Place(i + count - 1))]) ++count;
      runs.push_back({i, count});
    }
    return runs;
  }

  /// One pass; true when runs were joined, which may let them grow on.
  bool GrowAndJoin(std::vector<Run>& runs) const {
    for (Run& run : runs) GrowAtTangents(run);
    const std::size_t before = runs.size();
    for (std::size_t i = 0; i < runs.size() && runs.size() > 1;) {
      const std::size_t next = (i + 1) % runs.size();
      const std::optional<Run> joined = Joined(runs[i], runs[next]);
      if (joined) {
        runs[i] = *joined;
        runs.erase(runs.begin() + static_cast<std::ptrdiff_t>(next));
        if (next < i) --i;
      } else {
        ++i;
      }
    }
    const bool isJoined = runs.size() < before;
    runs.erase(std::remove_if(runs.begin(), runs.end(), [this](const Run& run) { return IsRing(run); }), runs.end());
    return isJoined;
  }

  void GrowAtTangents(Run& run) const {
    Run grown = run;
    if (parallel(At(run.first - 1).end_dir(), At(run.first).start_dir())) --grown.first, ++grown.count;
    if (parallel(LastOf(run).end_dir(), At(run.first + run.count).start_dir())) ++grown.count;
    if (grown.count > run.count && grown.count <= Length() && IsOpenAcross(grown)) run = grown;
  }

  /// A T-slot is wider than its mouth: the walls of its neck come after convex corners, face to face.
  void GrowOverNeck(Run& run) const {
    const Run grown{run.first - 1, run.count + 2};
    if (grown.count >= Length() || parallel(At(grown.first).end_dir(), LastOf(grown).start_dir()) != -1) return;
    if (IsOpenAcross(grown)) run = grown;
  }

  /// Both runs as one, the second coming next in the loop.
  std::optional<Run> Joined(const Run& a, const Run& b) const {
    const int start = Place(b.first - a.first);
    const Run both{a.first, std::max(a.count, start + b.count)};
    const int gap = start - a.count;
    if (gap < 0) return both;
    if (gap > 0) {
      // The shorter way round is the one between them; a boundary that runs on along the mouth of the
      // first notch ends it.
      const FRUnitVector mouth = normalise(LastOf(a).end_pos() - At(a.first).start_pos());
      if (gap >= Length() - both.count || parallel(mouth, At(a.first + a.count).start_dir())) return {};
    }
    if (!IsOpenAcross(both)) return {};
    return both;
  }

  /// Whether nothing of the face lies on the straight line over a run's mouth.
  bool IsOpenAcross(const Run& run) const {
    const FRPosition start = At(run.first).start_pos(), end = LastOf(run).end_pos();
    for (const double part : {0.5, 0.25, 0.75})
      if (m_face.isOnFace(interpolate(start, end, part))) return false;
    MOD_CURVE mouth = mil_modeler->CreateLineSegment(start, end, 0);
    bool isCut = false;
    for (int i = 0; i < run.count && !isCut; ++i) isCut = CutsBetweenEnds(mouth, At(run.first + i).edge(), start, end);
    mouth.delete_curve();
    return !isCut;
  }

  static bool CutsBetweenEnds(const MOD_CURVE& mouth, const MOD_EDGE& edge, const FRPosition& start,
                              const FRPosition& end) {
    int count = 0;
    FRPosition* points = nullptr;
    if (!MilIntersectors::IntersectCurveWithCurve(mouth, edge.geometry(), count, points)) return false;
    const std::unique_ptr<FRPosition[]> owned(points);
    return std::any_of(points, points + count, [&](const FRPosition& point) {
      return edge.is_on_edge(point) && point != start && point != end && parallel(start - point, end - point) == -1;
    });
  }

  MOD_FACE m_face;
  std::vector<MOD_COEDGE> m_coedges;  // of the loop that starts the face
};

}  // namespace

std::vector<AFREntList<FRCOEDGE>> FindNotches(const MOD_FACE& base) {
  return Boundary(base).Notches();
}
