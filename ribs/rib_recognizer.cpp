/*
 * Finds ribs by taking a face as the possible top of one and pairing those of its edges whose side
 * faces stand at about a right angle to it. The entry points for a body and for a selection put
 * the candidate faces in order and pass them to RecognizeRibsOnFaces. For each face, MakeRibs
 * turns the pairs from FindRibCandidates into features through Complete and MakeRibFeature. The
 * order of faces counts, because faces of finished ribs go into a common used list and a used face
 * is not tried as a top again.
 */
#include "ribs/rib_recognizer.h"

#include <cmath>
#include <unordered_map>
#include <unordered_set>

#include "foundation/entity_lists.h"
#include "fr/topology.h"

namespace {

constexpr EdgeKind kConvex{mil_ed_convexity::convex, mil_ed_convexity::smoothConvex};
constexpr EdgeKind kConcave{mil_ed_convexity::concave, mil_ed_convexity::smoothConcave};

int g_next_rib_id = 0;  // ids go on from one run to the next

}  // namespace

std::vector<MOD_COEDGE> OuterCoedges(const MOD_FACE& face) {
  MODENT_LIST outer;
  FRFaceUtil::GetAllCoedges(face, &outer, nullptr);
  return {outer.begin(), outer.end()};
}

std::vector<MOD_COEDGE> InnerCoedges(const MOD_FACE& face) {
  MODENT_LIST inner;
  FRFaceUtil::GetAllCoedges(face, nullptr, &inner);
  return {inner.begin(), inner.end()};
}

RibRecognizer::RibRecognizer(const FRRibControls& controls)
    : m_controls(controls),
      m_endKind(controls.GetDepression() ? kConcave : kConvex),
      m_supportKind(controls.GetDepression() ? kConvex : kConcave) {}

bool EdgeKind::Is(const MOD_EDGE& edge) const {
  const mil_ed_convexity convexity = FREdgeUtil::GetMidConvexity(edge);
  return convexity == sharp || convexity == smooth;
}

MOD_COEDGE RibRecognizer::Cross(const MOD_COEDGE& coedge, const EdgeKind& kind) const {
  // Only a smooth edge can border a fillet, so over a sharp one the partner is taken directly.
  const bool mayLeadToFillet =
      m_controls.GetAllowFillets() && FREdgeUtil::GetMidConvexity(coedge.edge()) == kind.smooth;
  return mayLeadToFillet ? FRCoedgeUtil::GetPartnerIgnoringFillets(coedge, 1, 1) : coedge.partner();
}

bool RibRecognizer::AreAtRightAngle(const MOD_COEDGE& a, const MOD_COEDGE& b) const {
  // With a draft limit of 5 degrees, angles between 85 and 95 degrees pass.
  return std::abs(FRCoedgeUtil::GetAngleBetweenFaces(a, b) - FR_PI_by_2) < m_controls.GetMaxAllowedDraftAngle();
}

AFREntList<FRFACE> RibRecognizer::FacesAcross(const std::vector<MOD_COEDGE>& coedges, const EdgeKind& kind) const {
  Faces faces;
  for (const MOD_COEDGE& coedge : coedges) {
    if (kind.Is(coedge.edge())) faces.AddUnique(Cross(coedge, kind).owner_face());
  }
  return faces;
}

int RibRecognizer::RecognizeRibsOnBody(const MOD_BODY& body) {
  const FRUtilAttribRun attributes(body);
  Faces faces = FacesOf(body);
  FRFaceUtil::SortFacesBasedOnSize(faces);
  return RecognizeRibsOnFaces(faces);
}

int RibRecognizer::RecognizeRibsOnSelection(const Faces& picked) {
  Faces around;
  for (const MOD_FACE face : picked) {
    around.AddList(FacesAcross(OuterCoedges(face), m_endKind));
    around.AddList(FacesAcross(InnerCoedges(face), m_endKind));
  }
  // Set before the recognition starts, because FindRibCandidates checks its edges against the
  // selection.
  m_selected = picked;
  Faces candidates;
  switch (m_controls.GetSelectectedFaceType()) {
    case SelectedFaceType::bySize:
      candidates = picked;
      candidates.AddList(around);
      FRFaceUtil::SortFacesBasedOnSize(candidates);
      break;
    case SelectedFaceType::pickedFirst:
      FRFaceUtil::SortFacesBasedOnSize(around);
      candidates = picked;
      candidates.AddUniqueList(around);
      break;
    default:
      FRFaceUtil::SortFacesBasedOnSize(around);
      candidates = around;
      candidates.AddUniqueList(picked);
  }
  const int result = RecognizeRibsOnFaces(candidates);
  AFRList<FRRibFeature*> kept;
  for (FRRibFeature* rib : m_ribs) {
    Faces own = rib->GetRibShellFaces();
    own.AddUniqueList(rib->GetRibEndFaces());
    // Neighbours of the picked faces were tried as well, so ribs that hold no picked face among
    // their shell or end faces are deleted here. The result stays that of the run, even if no rib
    // is kept.
    if (HoldsAny(own, picked))
      kept.Append(rib);
    else
      delete rib;
  }
  m_ribs = kept;
  return result;
}

/// Hosts know the progress of ribs by these codes, whatever their names say.
int RibRecognizer::RecognizeRibsOnFaces(const Faces& candidates) {
  int count = candidates.Count();
  // A refusal here cancels the run with 0. A stop inside the loop below keeps the ribs found so
  // far and still returns 1.
  if (!afr_notify_application(FRMsg::RFR_POST_SUPPRESS_FEATURE, &count)) return 0;
  Faces used;
  for (const MOD_FACE face : candidates) {
    if (!afr_notify_application(FRMsg::RFR_END, nullptr)) break;
    if (!used.Contains(face)) MakeRibs(face, used);
  }
  return 1;
}

void RibRecognizer::MakeRibs(const MOD_FACE& face, Faces& used) {
  for (RibInfo& info : FindRibCandidates(face)) {
    // A candidate that fails here or in MakeRibFeature marks no faces as used, so they stay free
    // for later ones.
    if (!Complete(info, used)) continue;
    std::unique_ptr<FRRibFeature> rib = MakeRibFeature(info);
    if (!rib) continue;
    rib->SetRibFeatureID(g_next_rib_id);
    // The list takes over the pointer; RecognizeRibsOnSelection deletes the ribs it doesn't keep.
    m_ribs.Append(rib.release());
    used.AddUniqueList(info.ribFaces);
    used.AddUniqueList(info.sideFaces);
    if (!afr_notify_application(FRMsg::RFR_INIT_FACE_COUNT, nullptr)) return;
    ++g_next_rib_id;
  }
}

RibRecognizer::SideEdges RibRecognizer::FindSideEdges(const MOD_FACE& top) const {
  std::vector<MOD_COEDGE> boundary = OuterCoedges(top);
  // Edges of holes count too, since a rib's side may start at an inner loop of the top.
  for (const MOD_COEDGE& coedge : InnerCoedges(top)) boundary.push_back(coedge);
  SideEdges edges;
  for (const MOD_COEDGE& coedge : boundary) {
    if (!m_endKind.Is(coedge.edge())) continue;
    const MOD_COEDGE across = Cross(coedge, m_endKind);
    if (across.isNULL() || !AreAtRightAngle(coedge, across)) continue;
    const bool isFlat = FRFaceUtil::GetSimplifiedSurfaceType(across.owner_face()) == mil_surf_type::plane;
    // Each pair holds the coedge on the top first and its counterpart on the side face second.
    if (isFlat || m_controls.GetAllowNonPlanarRibs()) edges.emplace_back(coedge, across);
  }
  return edges;
}

MOD_COEDGE RibRecognizer::FindOppositeEdge(const MOD_COEDGE& edge, double& distance) const {
  MODENT_LIST facing;
  FRCoedgeUtil::GetOppositeFacingCoedges(edge, &facing, 1);
  FRPosition opposite;
  const MOD_COEDGE other = FRCoedgeUtil::GetClosestCoedgeIn3D(edge, facing, &distance, &opposite);
  if (other.isNULL() || distance > m_controls.GetMaxAllowedRibThickness()) return {};
  const FRUnitVector over = normalise(opposite - edge.mid_pos());
  // Accepts an opposite edge only on the inner side of the coedge. With the tangent along x and
  // the normal along z, an edge towards +y gives 1 and passes, while one towards -y gives -1 and
  // is refused, as it lies across a gap and not across the face.
  return (edge.mid_tangent() * over) % edge.mid_norm() >= 0 ? other : MOD_COEDGE();
}

bool RibRecognizer::LookAwayFromEachOther(const MOD_COEDGE& side, const MOD_COEDGE& other) const {
  return FRFaceUtil::GetSimplifiedSurfaceType(side.owner_face()) ==
             FRFaceUtil::GetSimplifiedSurfaceType(other.owner_face()) &&
         std::abs(FRCoedgeUtil::GetAngleBetweenFaces(side, other) - FR_PI) < 2 * m_controls.GetMaxAllowedDraftAngle();
}

std::vector<RibInfo> RibRecognizer::FindRibCandidates(const MOD_FACE& face) const {
  std::vector<RibInfo> found;
  const SideEdges edges = FindSideEdges(face);
  if (edges.size() < 2) return found;
  std::unordered_map<const MDLEntity*, MOD_COEDGE> sides;
  // Keyed by the edge's entity, so the opposite coedge found later leads back to its side face. An
  // edge missing here has no suitable side.
  for (const auto& [edge, side] : edges) sides[edge.edge().entity().data()] = side;

  std::unordered_set<const MDLEntity*> used;
  for (const auto& [edge, side] : edges) {
    const MOD_FACE beyond = FRCoedgeUtil::GetPartnerIgnoringFillets(edge, m_controls.GetAllowFillets(), 1).owner_face();
    // This test comes before the edge is marked as used. If only the opposite side was picked, the
    // pair can still be found when the loop reaches that edge.
    if (IsLocal() && !m_selected.Contains(face) && !m_selected.Contains(beyond)) continue;
    if (!used.insert(edge.edge().entity().data()).second) continue;
    double distance = -1;
    const MOD_COEDGE opposite = FindOppositeEdge(edge, distance);
    const auto other = sides.find(opposite.edge().entity().data());
    if (opposite.isNULL() || other == sides.end() || !LookAwayFromEachOther(side, other->second)) continue;
    // Marks the opposite edge too, so that the same pair isn't reported again from its other end.
    used.insert(other->first);
    RibInfo info;
    info.thickness = distance;
    info.sideFaces.AddUnique(side.owner_face());
    info.sideFaces.AddUnique(other->second.owner_face());
    found.push_back(info);
  }
  return found;
}

bool RibRecognizer::Complete(RibInfo& info, const Faces& used) const {
  if (!SortEndFaces(info)) return false;
  // Needs the end faces that SortEndFaces has sorted out. One used side is allowed, so two ribs
  // may share a side; only a candidate with both sides taken is dropped.
  if (used.Contains(info.endFaces[0][0]) && used.Contains(info.endFaces[1][0])) return false;
  ExtendEndFaces(info);
  if (!CollectSupportFaces(info)) return false;
  if (!m_controls.GetAllowAsymmetricSides() && !CheckSupportSymmetry(info)) return false;
  if (!CollectShellFaces(info)) return false;
  CollectRibCoedges(info);
  info.isAsymmetric = LeansToOneSide(info);
  CollectSharedFaces(info);
  ExtendShellFaces(info);
  if (IsLocal()) CollectEndSupportFaces(info);
  CollectOtherFaces(info);
  // Outside local mode a rib with faces that fit no other group is refused; in local mode they are
  // kept in otherFaces.
  return IsLocal() || info.otherFaces.Count() == 0;
}
