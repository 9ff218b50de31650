#include "fr/topology.h"
#include "pockets/pool/blends.h"

// Walls and floors of real parts seldom meet in a sharp edge: a fillet or chamfer stands between
// them. These walks step over it, and judge the edge that it replaces.

namespace {

int IsSharp(const MOD_COEDGE& coedge) {
  return !FREdgeUtil::IsSmooth(coedge.edge());
}

/// From a coedge of a blend's face along one support to that along the other; null when there is none.
MOD_COEDGE SpringCoedgeOpposite(const CflFeature& fillet, const MOD_COEDGE& coedge) {
  const CflFeatureData* where = fillet.GetFeatureData();
  if (!where || where->GetSpringCoedges1().Count() == 0 || where->GetSpringCoedges2().Count() == 0) return {};
  if (where->GetSpringCoedges1().Contains(coedge)) return where->GetSpringCoedges2()[0];
  if (where->GetSpringCoedges2().Contains(coedge)) return where->GetSpringCoedges1()[0];
  return {};
}

/// Whether the two sides of a blend are apart in the boundary of its face.
int HasSeparateSprings(const CflFeature& fillet) {
  const CflFeatureData* where = fillet.GetFeatureData();
  if (!where || where->GetSpringCoedges1().Count() == 0 || where->GetSpringCoedges2().Count() == 0) return 0;
  const MOD_COEDGE first = where->GetSpringCoedges1()[0], second = where->GetSpringCoedges2()[0];
  return second != first.next() && second != first.previous();
}

int IsCliffFillet(const CflFeature* fillet) {
  return fillet && fillet->GetType() == CflFeatureType::Fillet && fillet->GetFeatureData() &&
         fillet->GetFeatureData()->IsCliff();
}

/// Steps over a blend of the given kind that lies across the coedge; 1 when there was one.
int StepsOverFillet(const McPocketUtil& util, const MOD_COEDGE& coedge, CflAngleType kind, MOD_COEDGE& across,
                    CflFeature*& fillet, int& flag) {
  if (!util.Options.GetAllowFilletsFlag()) return 0;
  CflFeature* beside = nullptr;
  util.GetFilletFeature(coedge.owner_face_partner(), beside);
  if (!StandsFor(beside, kind)) return 0;
  across = util.GetCoedgeAcrossFillets(coedge, fillet, flag);
  return fillet != nullptr;
}

/// A flat joint of two faces is no corner.
int IsBent(double angle, double minimum) {
  const double bend = std::fabs(angle);
  return bend >= minimum - FR_RESABS && bend <= 2 * FR_PI - minimum + FR_RESABS;
}

}  // namespace

MOD_COEDGE McPocketUtil::GetCoedgeAcrossFillets(const MOD_COEDGE& coedge, CflFeature*& fillet, int& flag) const {
  fillet = nullptr;
  const MOD_COEDGE partner = coedge.partner();
  CflFeature* beside = nullptr;
  if (!GetFilletFeature(partner.owner_face(), beside) || !beside) return partner;

  // A fillet runs smoothly into the faces that it blends, a chamfer meets them in an edge.
  const int isChamfer = beside->GetType() == CflFeatureType::Chamfer;
  if (!isChamfer && IsSharp(coedge)) return partner;
  if (isChamfer && !LeansOn(*beside, coedge.owner_face())) return partner;

  fillet = beside;
  if (beside->GetFeatureData() && beside->GetFeatureData()->IsCliff()) {
    MOD_COEDGE exit;
    if (GetCoedgeAcrossCliffFillets(coedge, fillet, exit, flag)) return exit.partner();
    if (HasSeparateSprings(*beside)) flag = 1;
    return partner;
  }
  const MOD_COEDGE opposite = SpringCoedgeOpposite(*beside, partner);
  return opposite.isNULL() ? partner : opposite.partner();
}

/// A cliff blend that is cut in two leans on a wall with each of its halves only: the way leads
/// through both.
int McPocketUtil::GetCoedgeAcrossCliffFillets(const MOD_COEDGE& coedge, CflFeature*& fillet, MOD_COEDGE& exit,
                                              int& flag) const {
  if (!IsCliffFillet(fillet)) return 0;
  const MOD_COEDGE entry = coedge.partner();
  const MOD_COEDGE joint = SpringCoedgeOpposite(*fillet, entry);
  if (joint.isNULL()) return 0;
  const MOD_COEDGE beyond = joint.partner();
  if (!beyond.owner_face().geometry_is_same(entry.owner_face())) return 0;

  CflFeature* second = nullptr;
  if (!GetFilletFeature(beyond.owner_face(), second) || IsSharp(joint) || !IsCliffFillet(second)) return 0;
  const MOD_COEDGE last = SpringCoedgeOpposite(*second, beyond);
  if (last.isNULL() || !Convexity.IsConcave(FREdgeUtil::GetMidConvexity(last.edge()))) return 0;
  exit = last;
  fillet = second;
  flag = 0;
  return 1;
}

int McPocketUtil::IsConvexAcrossFillets(const MOD_COEDGE& coedge, MOD_COEDGE& across, CflFeature*& fillet,
                                        int& flag) const {
  fillet = nullptr;
  across = coedge.partner();
  if (across.isNULL()) return 1;
  if (StepsOverFillet(*this, coedge, CflAngleType::Convex, across, fillet, flag)) return 1;
  return Convexity.IsConvex(FREdgeUtil::GetMidConvexity(coedge.edge()));
}

int McPocketUtil::IsConcaveAcrossFillets(const MOD_COEDGE& coedge, MOD_COEDGE& across, CflFeature*& fillet,
                                         int& flag) const {
  fillet = nullptr;
  across = coedge.partner();
  if (StepsOverFillet(*this, coedge, CflAngleType::Concave, across, fillet, flag)) return 1;
  double angle = 0;
  if (!Convexity.IsConcave(FREdgeUtil::GetMidConvexity(coedge.edge(), &angle))) return 0;
  across = coedge.partner();
  return IsBent(angle, Options.GetMinimumConcavityAngle());
}

int McPocketUtil::HasConcaveCoedge(const MODENT_LIST& coedges) const {
  for (const MOD_COEDGE coedge : coedges) {
    MOD_COEDGE across;
    CflFeature* fillet = nullptr;
    int flag = 0;
    if (IsConcaveAcrossFillets(coedge, across, fillet, flag)) return 1;
  }
  return 0;
}

int McPocketUtil::IsConcaveCoedge(const MOD_COEDGE& coedge, MOD_COEDGE& partner) const {
  partner = coedge.partner();
  double angle = 0;
  const mil_ed_convexity kind = FREdgeUtil::GetMidConvexity(coedge.edge(), &angle);
  if (kind == mil_ed_convexity::concave) return IsBent(angle, Options.GetMinimumConcavityAngle());
  return kind == mil_ed_convexity::smoothConcave;
}

void McPocketUtil::GetConvexCoedges(const MOD_FACE& face, MODENT_LIST& coedges) const {
  MODENT_LIST outer;
  face.all_coedges(&outer, nullptr);
  for (const MOD_COEDGE coedge : outer) {
    if (FREdgeUtil::GetMidConvexityType(coedge.edge()) == FRConvexity::convex) coedges.add(coedge);
  }
}
