/*
 * Turns the marks that fillet recognition left on part faces into fillet data on an AFR face.
 * BindFillet fetches the feature, turns away cases that don't qualify, translates the feature's
 * part faces into neighbours of the face, and hands the two sides and the cross faces to
 * set_cfl_feature_data. The tests return early, and then no fillet data are set.
 */
#include "afr/fillets/binding.h"

#include <algorithm>
#include <unordered_map>

#include "afr/model/face_list.h"
#include "fr/cfl.h"
#include "values/entries.h"

namespace {

/// The coedges of the list that follow the first one without a gap, once around its loop.
int CountRun(const AFREntList<FRCOEDGE>& coedges) {
  // Counts backwards from the first coedge, then forwards. In a loop a, b, c, d the list c, b, d
  // gives 1, then 2 with b, then 3 with d, which equals its count: no gap. The list a, c gives 1
  // against a count of 2, so it is broken.
  if (coedges.Count() == 0) return 0;
  const MOD_COEDGE first = coedges[0];
  int run = 1;
  MOD_COEDGE coedge = first.previous();
  for (; coedge != first && coedge.data() && coedges.Contains(coedge); coedge = coedge.previous()) ++run;
  // The way back has gone all round; going forwards as well would count the same coedges twice.
  if (coedge == first) return run;
  for (coedge = first.next(); coedge != first && coedge.data() && coedges.Contains(coedge); coedge = coedge.next())
    ++run;
  return run;
}

bool HasBrokenSprings(const CflFeature& feature) {
  const CflFeatureData& data = *feature.GetFeatureData();
  if (data.IsInteracting()) return true;
  // These kinds are accepted without a look at their runs. For the others, an empty list passes
  // with 0 against 0, while springs spread over two loops count as broken, since a run stays in
  // one loop.
  if (feature.GetGeom()->GetType() == CflGeomType::VariableEdgeFillet || data.IsCliff()) return false;
  return CountRun(data.GetSpringCoedges1()) != data.GetSpringCoedges1().Count() ||
         CountRun(data.GetSpringCoedges2()) != data.GetSpringCoedges2().Count();
}

AFR_Lin_List NeighboursOf(const AFR_FACE& face) {
  AFR_Lin_List neighbours;
  face.get_adj_face_list(neighbours, 0, 0);
  return neighbours;
}

bool TouchesFillet(const AFR_FACE& face) {
  const AFR_Lin_List neighbours = NeighboursOf(face);
  for (const AFR_FACE* neighbour : EntriesOf<AFR_FACE>(neighbours))
    if (QueryCflFeatureFaceAttrib(FRFACE(neighbour->get_part_face()))) return true;
  return false;
}

/// Fillets are recognised on the part: the face there that a neighbour stands for is itself,
/// unless it is linked to another.
class NeighboursByPartFace {
 public:
  explicit NeighboursByPartFace(const AFR_FACE& face) {
    const AFR_Lin_List neighbours = NeighboursOf(face);
    for (AFR_FACE* neighbour : EntriesOf<AFR_FACE>(neighbours)) {
      const MOD_FACE linked = lnk_get_partlink_face(neighbour->get_part_face());
      // When two neighbours stand for the same part face, emplace keeps the first.
      m_faces.emplace(linked.data() ? linked.data() : neighbour->get_part_face().data(), neighbour);
    }
  }

  // Part faces that no neighbour stands for are dropped, so the result can be shorter than the
  // list asked for, or empty.
  AFR_Lin_List Find(const AFREntList<FRFACE>& partFaces) const {
    AFR_Lin_List found;
    for (const FRFACE& partFace : partFaces) {
      const auto entry = m_faces.find(partFace.data());
      if (entry != m_faces.end()) found.add(entry->second);
    }
    return found;
  }

 private:
  std::unordered_map<const MDLFace*, AFR_FACE*> m_faces;
};

/// A neighbour that only lies between the blend and its sides would vanish with it: that is the floor of a cut corner,
/// and the blend its wall.
bool StandsOnFloor(const AFR_FACE& blend, const FaceList& sides1, const FaceList& sides2) {
  // The blend itself has to count as a side, because it is among the faces around each of its
  // ends.
  const auto isSide = [&](const AFR_FACE* face) { return face == &blend || sides1.has(face) || sides2.has(face); };
  const FaceList ends = FacesAround(&blend).take_if([&](const AFR_FACE* face) { return !isSide(face); });
  // One such end is enough. An end with at least one other neighbour doesn't count, as it borders
  // on more than the blend and its sides.
  return std::any_of(ends.begin(), ends.end(), [&](const AFR_FACE* end) {
    const FaceList around = FacesAround(end);
    return std::all_of(around.begin(), around.end(), isSide);
  });
}

}  // namespace

void BindFillet(AFR_FACE& face, bool withCliffChamfers) {
  CflFeature* feature = QueryCflFeatureFaceAttrib(FRFACE(face.get_part_face()));
  if (!feature || !feature->GetGeom() || !feature->GetFeatureData()) return;
  const CflFeatureData& data = *feature->GetFeatureData();
  const CflGeomType type = feature->GetGeom()->GetType();
  // Vertex fillets are exempt from the rule for cliffs. Of the rest that lie on one, only edge
  // chamfers go on, and only when the caller asks for them.
  const bool liesOnCliff = data.IsCliff() && type != CflGeomType::VertexFillet;
  if (liesOnCliff && !(withCliffChamfers && type == CflGeomType::EdgeChamfer)) return;

  face.compute_dts3();
  if (face.get_dts3() > 0) return;
  // Without such a chain neither the neighbours nor the springs are examined. With one, the face
  // needs both a marked neighbour and unbroken springs.
  if (face.get_actual_chains_of_cv_verts() >= 1 && (!TouchesFillet(face) || HasBrokenSprings(*feature))) return;

  AFREntList<FRFACE> side1 = data.GetSpringFaces1();
  AFREntList<FRFACE> cross = data.GetCrossFaces();
  // With no second side there is nothing to blend towards, so the faces of the first side are
  // filed as cross faces and both sides stay empty.
  if (liesOnCliff && data.GetSpringFaces2().Count() == 0) {
    cross.AddUniqueList(side1);
    side1.Clear();
  }
  const NeighboursByPartFace neighbours(face);
  const FaceList sides1 = neighbours.Find(side1), sides2 = neighbours.Find(data.GetSpringFaces2());
  if (StandsOnFloor(face, sides1, sides2)) return;
  face.set_cfl_feature_data(feature, sides1, sides2, neighbours.Find(cross));
}

void AFR_FACE::set_cfl_data() {
  BindFillet(*this, true);
}
