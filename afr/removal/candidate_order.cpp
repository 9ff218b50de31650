#include "afr/removal/candidate_order.h"

#include <tuple>

#include "afr/adjacency.h"
#include "afr/extraction/extractors.h"
#include "afr/model/round_mouth.h"
#include "values/entries.h"

namespace {

VolumeKind KindOf(ANGLE_TYPE edge) {
  return edge == AFR_EDGE_CONVEX       ? VolumeKind::protrusion
         : edge == AFR_EDGE_NOT_CONVEX ? VolumeKind::depression
                                       : VolumeKind::undecided;
}

/// All have a say: which of them is the first hangs on where the border starts, and which way round it goes.
VolumeKind KindOfMostWalls(const AFR_FACE* face) {
  int convex = 0, concave = 0;
  for (const AFR_FACE* near : FacesAround(face)) {
    if (!IsSimple(near)) continue;
    const VolumeKind kind = KindOf(get_edge_type_between(face, near));
    convex += kind == VolumeKind::protrusion;
    concave += kind == VolumeKind::depression;
  }
  return convex > concave ? VolumeKind::protrusion : concave > convex ? VolumeKind::depression : VolumeKind::undecided;
}

/// Fillets are best taken after what they lean on.
bool SupportsFilletBesideIt(const AFR_FACE* face) {
  if (!afr_controls::m_bFilletedFeature) return false;
  for (const AFR_FACE* near : FacesAround(face))
    if (near->isFilletFace() && near->get_fillet_data()->other_side(face)) return true;
  return false;
}

/// Where the host wants volumes of one kind, all candidates are of it.
bool IsVolumeChosen() {
  return afr_controls::m_bFeatureVolumeTypePreference &&
         !(afr_controls::m_bProtrusionType == 1 && afr_controls::m_bDepressionType == 1);
}

struct Rank {
  AFR_FACE* face;
  int clue;
  VolumeKind volume = VolumeKind::undecided;
  std::tuple<int, bool, int> rest;  // edges, whether a fillet leans on it, later faces first

  explicit Rank(AFR_FACE* face) : face(face), clue(face->get_clue_type()) {
    const bool isChosen = IsVolumeChosen();
    if (!isChosen) volume = CandidateVolumeKind(face);
    rest = {face->get_dts1(), !isChosen && SupportsFilletBesideIt(face), -face->get_id()};
  }

  bool operator<(const Rank& other) const {
    if (clue != other.clue) return clue < other.clue;
    const bool isDecided = volume != VolumeKind::undecided && other.volume != VolumeKind::undecided;
    if (isDecided && volume != other.volume) return volume == VolumeKind::depression;
    return rest < other.rest;
  }
};

int CompareRanks(void* a, void* b) {
  return *static_cast<Rank*>(a) < *static_cast<Rank*>(b) ? -1 : 1;
}

}  // namespace

VolumeKind CandidateVolumeKind(const AFR_FACE* face) {
  if (!face || (!IsPlainClue(face) && face->get_face_type() == AFR_FACE_CLUE)) return VolumeKind::undecided;
  AFR_COEDGE* first = face->loop() ? face->loop()->first_coedge() : nullptr;
  if (!first) return VolumeKind::undecided;
  if (is_loop_closed_by_single_face(face->loop())) return KindOf(first->get_edge_type());
  return KindOfMostWalls(face);
}

void SortCandidates(FaceList& faces) {
  if (faces.size() < 2) return;
  std::vector<Rank> ranks(faces.begin(), faces.end());
  AFR_Lin_List order;
  for (Rank& rank : ranks) order.push(&rank);
  order.qsort(CompareRanks);  // undecided faces make the order no strict one, which this allows
  faces.clear();
  for (const Rank* rank : EntriesOf<Rank>(order)) faces.push(rank->face);
}
