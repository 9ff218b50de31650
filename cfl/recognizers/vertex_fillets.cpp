#include <algorithm>
#include <cmath>

#include "cfl/recognizers/fillet_recognizer.h"

// Faces that round a corner: curved both ways along the ends of neighbouring fillets.

namespace {

struct Circle {
  bool exists = false;
  FRPosition centre;
  double radius = 0;

  explicit Circle(const CflCoedge& coedge) {
    FRUnitVector axis;
    exists = coedge.Get().edge().getAnalyticCircleParams(centre, axis, radius) != 0;
  }
  bool operator==(const Circle& other) const {
    return exists && other.exists && centre == other.centre && std::abs(radius - other.radius) < FR_RESABS;
  }
};

bool LieOnOneCircle(const CflCoedgeList& coedges) {
  const Circle first(coedges.front());
  for (const CflCoedge& coedge : coedges)
    if (!(first == Circle(coedge))) return false;
  return true;
}

/// An edge fillet stays one unless it meets three fillet ends, or has three sides at most
/// when edges that continue each other smoothly count as one.
bool RemainsEdgeFillet(const CflCoedge& first, int ends, int sides) {
  CflCoedge at = first;
  for (int i = 1; i <= sides; ++i) {
    const CflCoedge next = at.Next();
    if (FRVector(at.Get().end_dir()) == next.Get().start_dir()) {
      --ends;
      --sides;
    }
    at = next;
  }
  return ends < 3 && sides > 3;
}

constexpr double kCornerKink = 0.2;  // radians: modelers fit no other faces as badly as corner patches

/// The edge runs along the arc of a fillet that ends there.
bool EndsFillet(const CflCoedge& coedge, double minCurvature) {
  const CflCoedge partner = coedge.Partner();
  if (partner.IsNull() || std::abs(coedge.GetMidAngle()) > kCornerKink) return false;
  const CflFace neighbour = partner.OwnerFace();
  const CflEdgePointFrame& frame = *partner.GetData();
  return neighbour.IsFillet() && neighbour.GetTopolType() == CflTopolType::Edge &&
         std::abs(frame.GetAlongCurvature()) >= minCurvature &&
         std::abs(frame.GetAcrossCurvature()) < std::abs(frame.GetAlongCurvature());
}

int AcceptVertexFillet(const CflFace& face) {
  face.SetFillet(1);
  face.SetTopolType(CflTopolType::Vertex);
  for (const CflCoedge& spring : face.GetCoedgesOfType(CflCoedgeType::Support1)) spring.ClearCoedgeType();
  CflNotifyRecognized(FRMsg::CFL_POST_FILLET_RECOG, face);
  return 1;
}

}  // namespace

int CflFilletRecognizer::CountFilletEnds(const CflCoedgeList& outline) const {
  return static_cast<int>(std::count_if(outline.begin(), outline.end(), [&](const CflCoedge& coedge) {
    return EndsFillet(coedge, m_controls.GetMinCurvature());
  }));
}

/// A patch that only fillets run into. Where it curves more tightly than they do, it looks
/// like a fillet that leans on their ends; a real one has a constant section.
bool CflFilletRecognizer::JoinsFilletsOnly(const CflFace& face, const CflCoedgeList& outline) const {
  const int sides = static_cast<int>(outline.size());
  if (sides < 3 || CountFilletEnds(outline) < sides) return false;
  const CflFaceCurvatureInfo& info =
      face.GetCurvatureInfo(m_controls.GetFilletTol(), m_controls.GetNumCurvatureSamples());
  return !info.constantU && !info.constantV;
}

int CflFilletRecognizer::RecognizeVertexFace(const CflFace& face) {
  if (face.IsChamfer()) return 0;
  const bool isEdgeFillet = RecognizeFace(face) != 0;
  const CflCoedgeList outline = face.GetOuterLoopCoedges();
  if (outline.empty() || CflHasSingleNeighbourFace(outline)) return 0;
  if (CflHasNonManifoldEdge(outline) && !CflGlobals::GetRecognizeFilletAtNonManifoldEdgeFlag()) return 0;

  CflCoedgeList ends;
  for (const CflCoedge& coedge : outline) {
    if (coedge.Partner().IsNull()) continue;
    RecognizeFace(coedge.Partner().OwnerFace());  // leaves the types of its coedges
    if (!coedge.IsCrossCoedge()) continue;
    const CflEdgePointFrame& frame = *coedge.GetData();
    if (std::abs(frame.GetAcrossCurvature()) > m_controls.GetMinCurvature() &&
        std::abs(frame.GetAlongCurvature()) > m_controls.GetMinCurvature())
      ends.push_back(coedge);
  }
  if (JoinsFilletsOnly(face, outline)) {
    for (const CflCoedge& coedge : outline) coedge.SetCrossCoedge();
    return AcceptVertexFillet(face);
  }
  if (ends.empty()) return 0;
  if (isEdgeFillet && RemainsEdgeFillet(ends.front(), static_cast<int>(ends.size()), static_cast<int>(outline.size())))
    return 0;
  if (ends.size() < 2 && !LieOnOneCircle(outline)) return 0;
  return AcceptVertexFillet(face);
}
