#include "modeler/healing/requests/edge_blends.h"

#include <algorithm>

#include "modeler/boundary/coedge_samples.h"
#include "modeler/faces/face_moments.h"
#include "modeler/healing/checks/walls.h"
#include "modeler/healing/edges/gap.h"
#include "modeler/healing/requests/face_groups.h"
#include "modeler/healing/requests/quick_removal.h"
#include "modeler/records/facts.h"

// A bevel along the rim of a part turns with the rim where a corner of that is rounded, often in several small pieces.
// When the round goes, no face around can close over these: they have lost the edge that they followed, and go as well.
// Then the bevels before and behind them meet in a mitre. So it is with the strips that break the corners between a
// hole and a slot that it widens.

namespace {

constexpr double kSmall = 0.3;  // of the area that goes

bool IsFreeForm(MDLFace* face) {
  return MOD_FACE(face).analytic_type() == mil_surf_type::general;
}

bool MeetsFreeFormAtAngle(const GapRing& ring) {
  return std::any_of(ring.border.begin(), ring.border.end(),
                     [](MDLCoEdge* side) { return IsFreeForm(side->loop->face) && IsSharp(side); });
}

bool AreOnOneSurface(MDLFace* a, MDLFace* b) {
  return a == b || MOD_FACE(a).geometry_is_same2(MOD_FACE(b));
}

/// Its pieces turn into each other by less than a right angle, also round a corner.
bool IsBlend(const FaceGroup& faces) {
  constexpr double kLeastAlike = 0.2;  // cosine
  const auto turnsSharply = [](const MDLCoEdge* side) {
    return NormalAt(side, MiddleOf(side)) % NormalAt(side->partner[0], MiddleOf(side)) < kLeastAlike;
  };
  const FaceSet set(faces.begin(), faces.end());
  for (const MDLFace* face : faces)
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
      for (const MDLCoEdge* side : Ring(loop->start))
        if (set.count(FaceAcross(side)) && turnsSharply(side)) return false;
  return true;
}

bool IsHole(const FaceGroup& faces) {
  return std::any_of(faces.begin(), faces.end(), IsHollowRound);
}

using MeasureSide = double (*)(MDLCoEdge* side);

double LengthOf(MDLCoEdge* side) {
  return MOD_COEDGE(side).length();
}

double LengthIfSmooth(MDLCoEdge* side) {
  constexpr double kSmooth = 0.02;  // radians
  const double middle = MiddleOf(side);
  return (NormalAt(side, middle) * NormalAt(side->partner[0], middle)).len() < kSmooth ? LengthOf(side) : 0;
}

/// As the floor of a slot does, which may be small beside a hole.
bool LiesBetweenWalls(const MDLFace* face) {
  FaceGroup walls;
  ForEachSide(face, [&](MDLCoEdge* side) {
    if (IsSharp(side) && IsInnerCorner(side)) walls.push_back(FaceAcross(side));
  });
  return std::any_of(walls.begin(), walls.end(), [&](MDLFace* wall) { return !AreOnOneSurface(walls[0], wall); });
}

bool IsStraightRound(const MDLFace* face) {
  return IsRound(face) && FormOf(face).kind == MILSurfaceType::cone;
}

/// What a blend lies between, and what lies at its ends. The first are its longest neighbours; where a round is shorter
/// than wide, those that it runs into.
class Surroundings {
 public:
  Surroundings(const FaceGroup& faces, MeasureSide measure) {
    if (!FindGapRings(faces, FaceSet(faces.begin(), faces.end()), m_rings)) m_rings.clear();
    for (const MDLFace* face : faces) m_area += MomentsOf(face).area;
    FindSupports(measure);
  }

  /// Grown free forms lead anywhere, so nothing is sure beside them. But the smooth patch at the end of a round goes
  /// with it.
  bool AreSure() const {
    return m_supports.size() == 2 && std::none_of(m_supports.begin(), m_supports.end(), IsFreeForm) &&
           std::none_of(m_rings.begin(), m_rings.end(), MeetsFreeFormAtAngle);
  }

  /// Small faces at the ends. One that bounds an end by itself may stay there.
  MODENT_LIST PiecesAtEnds(bool alsoSingle) const {
    MODENT_LIST pieces;
    for (const GapRing& ring : m_rings)
      for (const std::vector<MDLCoEdge*>& end : EndsIn(ring))
        if (alsoSingle || end.size() > 3 || !IsPlainCorner(ring, end[0]) || !IsPlainCorner(ring, end[1]))
          for (std::size_t i = 1; i + 1 < end.size(); ++i) pieces.add(MOD_FACE(end[i]->loop->face));
    double area = 0;
    for (const MOD_FACE piece : pieces) area += MomentsOf(piece.data()).area;
    return area < kSmall * m_area ? pieces : MODENT_LIST();
  }

 private:
  void FindSupports(MeasureSide measure) {
    std::vector<std::pair<double, MDLFace*>> lengths;
    for (const GapRing& ring : m_rings)
      for (MDLCoEdge* side : ring.border) {
        const auto known = std::find_if(lengths.begin(), lengths.end(),
                                        [side](const auto& other) { return other.second == side->loop->face; });
        (known == lengths.end() ? *lengths.insert(known, {0, side->loop->face}) : *known).first += measure(side);
      }
    std::stable_sort(lengths.begin(), lengths.end(), [](const auto& a, const auto& b) { return a.first > b.first; });
    for (std::size_t i = 0; i < std::min<std::size_t>(2, lengths.size()); ++i) m_supports.push_back(lengths[i].second);
  }

  /// A bevel along another edge only ends at the faces, and goes on without them. So does a straight round, however
  /// short it is.
  bool OnlyEndsHere(const MDLFace* face) const {
    constexpr double kNarrow = 0.2;  // against its length
    double width = 0;
    bool isEnd = IsStraightRound(face);
    for (const GapRing& ring : m_rings)
      for (MDLCoEdge* side : ring.border)
        if (side->loop->face == face) width += LengthOf(side), isEnd = isEnd && IsSharp(side);
    return isEnd || width * width < kNarrow * MomentsOf(face).area;
  }

  bool IsSmall(MDLFace* face) const {
    return MomentsOf(face).area < kSmall * m_area && !OnlyEndsHere(face) && !LiesBetweenWalls(face) &&
           std::find(m_supports.begin(), m_supports.end(), face) == m_supports.end();
  }

  /// Stretches of the border along small faces, with the side before and the one behind, which belong to larger ones.
  std::vector<std::vector<MDLCoEdge*>> EndsIn(const GapRing& ring) const {
    std::vector<std::vector<MDLCoEdge*>> ends;
    std::vector<MDLCoEdge*> sides = ring.border;
    const auto isLarge = [this](const MDLCoEdge* side) { return !IsSmall(side->loop->face); };
    const auto first = std::find_if(sides.begin(), sides.end(), isLarge);
    if (first == sides.end()) return ends;
    std::rotate(sides.begin(), first, sides.end());
    sides.push_back(sides.front());
    for (auto before = sides.begin(); before + 1 != sides.end();) {
      const auto behind = std::find_if(before + 1, sides.end(), isLarge);
      if (behind > before + 1 && !AreOnOneSurface((*before)->loop->face, (*behind)->loop->face))
        ends.emplace_back(before, behind + 1);
      before = behind;
    }
    return ends;
  }

  /// Three faces meet at the end of the side, with the one that goes.
  static bool IsPlainCorner(const GapRing& ring, const MDLCoEdge* side) {
    return std::count_if(ring.arms.begin(), ring.arms.end(),
                         [side](const GapArm& arm) { return arm.arriving == side; }) == 1;
  }

  std::vector<GapRing> m_rings;
  std::vector<MDLFace*> m_supports;
  double m_area = 0;
};

}  // namespace

bool RemoveWithEdgeBlends(const MOD_BODY& body, const MODENT_LIST& list) {
  MDLBody* const record = Live(body);
  const FaceGroup faces = record ? LiveFaces(record, list) : FaceGroup();
  if (GroupsOf(faces).size() != 1 || !(IsHole(faces) || IsBlend(faces))) return false;
  int tried = 0;
  for (const MeasureSide measure : {LengthOf, LengthIfSmooth}) {
    const Surroundings around(faces, measure);
    for (const bool alsoSingle : {false, true}) {
      MODENT_LIST all = around.AreSure() ? around.PiecesAtEnds(alsoSingle) : MODENT_LIST();
      if (all.num_ents() == tried) continue;
      tried = all.num_ents();
      for (MDLFace* face : faces) all.add(MOD_FACE(face));
      if (DeleteFacesQuickly(body, all)) return true;
    }
  }
  return false;
}
