#include "afr/adjacency.h"
#include "afr/model/walk.h"
#include "fr/afr.h"
#include "values/entries.h"

// Which feature a face hints at. The floor of a pocket has only simple faces around it, that of
// a slot one that is not, that of a corner slot two that meet. Later passes over a body also take
// faces with concave corners, which features that were removed before may have left.

namespace {

constexpr int kFirstPass = 0;
constexpr int kAdvancedPass = 2;

int Pass() {
  return afr_glob_ptr ? afr_glob_ptr->pass : kFirstPass;
}

struct Role {
  AFR_FACE_TYPE type;
  GENERIC_CLUE clue;
};

/// The face stands in a corner between two complex faces that meet in a clear edge.
bool IsCornerFace(const AFR_FACE& face) {
  AFR_Lin_List neighbours;
  face.loop()->get_nonfillet_adj_face_list(neighbours, 0);
  std::vector<const AFR_FACE*> complex;
  for (int i = 0; i < neighbours.num_entry() && complex.size() < 2; ++i) {
    const auto* neighbour = static_cast<const AFR_FACE*>(neighbours[i]);
    if (neighbour->get_dfs0() == 0) complex.push_back(neighbour);
  }
  if (complex.size() < 2 || !is_nonfillet_adjacent_face(complex[0], complex[1])) return false;

  AFR_COEDGE* first = get_adjacency_coedge(&face, complex[0]);
  AFR_COEDGE* second = get_adjacency_coedge(&face, complex[1]);
  AFR_COEDGE* between = get_adjacency_coedge(complex[0], complex[1]);
  if (!first || !second || !between) return false;
  const ANGLE_TYPE type = first->get_fillet_edge_type();
  return between->get_fillet_edge_type() != AFR_ANGLE_UNKNOWN ||
         (type != AFR_ANGLE_UNKNOWN && type == second->get_fillet_edge_type());
}

/// The face has concave corners, but none of the faces that rise from it has.
bool IsCornerDepression(const AFR_FACE& face) {
  if (face.get_dts3() > 0 || face.get_dts6() < 1) return false;
  AFR_Lin_List neighbours;
  if (face.loop()) face.loop()->get_adj_face_list(neighbours, 0);
  for (const AFR_FACE* neighbour : EntriesOf<AFR_FACE>(neighbours)) {
    if (neighbour->isFilletFace() || neighbour->get_dts6() <= 0) continue;
    if (get_edge_type_between(&face, neighbour) == AFR_EDGE_NOT_CONVEX) return false;
  }
  return true;
}

bool StartsConcave(const AFR_FACE& face) {
  AFR_COEDGE* first = face.loop() ? face.loop()->first_coedge() : nullptr;
  return first && first->get_edge_type() == AFR_EDGE_NOT_CONVEX;
}

/// The first row that fits.
Role RoleOf(const AFR_FACE& face) {
  const int dts4 = face.get_dts4(), dfs1 = face.get_dfs1();
  const bool hasInnerLoops = face.get_dts3() > 0;
  const bool hasConcaveRuns = face.get_dts6() != 0;
  const bool mayBeSlot = !hasInnerLoops && dts4 <= 2 && (!hasConcaveRuns || Pass() != kFirstPass);

  if (dfs1 == 0 && dts4 == 0 && !hasInnerLoops) return {AFR_FACE_CLUE, AFR_CLUE_POCKET};
  if (dfs1 == 1 && mayBeSlot && face.get_dts5() <= 2) return {AFR_FACE_CLUE, AFR_CLUE_SLOT};
  if (dfs1 == 2 && mayBeSlot && IsCornerFace(face)) return {AFR_FACE_CLUE, AFR_CLUE_CORNER_SLOT};
  if (hasInnerLoops) return {AFR_FACE_COMPLEX, AFR_CLUE_INNER_LOOPS};
  if (dfs1 >= 2 && dts4 == 0 && StartsConcave(face)) return {AFR_FACE_CLUE, AFR_CLUE_CONCAVE_BORDER};
  if (face.get_dfs0() == 1) return {AFR_FACE_SIMPLE, AFR_CLUE_NONE};
  if (hasConcaveRuns) return {AFR_FACE_COMPLEX, AFR_CLUE_CONCAVE_CORNERS};
  return {AFR_FACE_UNCLASSIFIED, AFR_CLUE_NONE};
}

bool IsLateCornerSlot(const AFR_FACE& face) {
  return Pass() == kAdvancedPass && (face.get_dfs0() != 0 || face.get_dts6() > 0) && face.get_dts4() >= 2 &&
         IsCornerDepression(face);
}

}  // namespace

void AFR_FACE::classify_face() {
  m_previousClue = m_clue;
  if (m_isFillet) return;
  const Role role = IsLateCornerSlot(*this) ? Role{AFR_FACE_CLUE, AFR_CLUE_CORNER_DEPRESSION} : RoleOf(*this);
  m_faceType = role.type;
  m_clue = role.clue;
}
