#include <algorithm>
#include <deque>
#include <vector>

#include "fr/suppression/smart_suppressor.h"
#include "fr/topology/region.h"
#include "suppression/interface/feature_of_body.h"
#include "topology/coedges.h"

namespace {

/// Neighbours on the border that also follow each other around the face outside.
bool ContinuesAlongFace(const MOD_COEDGE& coedge, const MOD_COEDGE& next) {
  return next.partner() == coedge.partner().previous();
}

/// Edges in a row that border one outside face.
using Stretch = std::vector<MOD_COEDGE>;

std::deque<Stretch> StretchesOf(const FRBoundary& border) {
  AFREntList<FRCOEDGE> coedges;
  border.GetBoundaryCoedges(coedges);
  std::deque<Stretch> stretches;
  for (const MOD_COEDGE coedge : coedges) {
    if (stretches.empty() || !ContinuesAlongFace(stretches.back().back(), coedge)) stretches.emplace_back();
    stretches.back().push_back(coedge);
  }
  const bool runsOn = stretches.size() > 1 && ContinuesAlongFace(stretches.back().back(), stretches.front().front());
  if (runsOn) {
    stretches.front().insert(stretches.front().begin(), stretches.back().begin(), stretches.back().end());
    stretches.pop_back();
  }
  return stretches;
}

bool IsStraight(const Stretch& stretch) {
  return stretch.size() == 1 && stretch.front().edge().geometry().type() == mil_curve_type::line;
}

/// Brings a stretch to the front that encloses something with a straight closer.
void StartWithBentStretch(std::deque<Stretch>& stretches) {
  const auto bent = std::find_if_not(stretches.begin(), stretches.end(), IsStraight);
  if (bent != stretches.end()) std::rotate(stretches.begin(), bent, stretches.end());
}

void AddCurves(const Stretch& stretch, MODENT_LIST& chain) {
  for (const MOD_COEDGE& coedge : stretch) chain.push(mil_modeler->GetTrimmedCurve(coedge.edge()).entity());
}

/// A patch looks out of the material, as the face did to which this coedge of its border belongs.
void TurnOutwards(MOD_BODY& patch, const MOD_COEDGE& border) {
  for (const MOD_COEDGE& coedge : CoedgesOf(patch.face())) {
    if (!POSEQ(coedge.mid_pos(), border.mid_pos(), FR_SPLINE_POS_TOL)) continue;
    if (coedge.mid_tangent() % border.mid_tangent() < 0) patch.reverse();
    return;
  }
}

/// Covers a border with surfaces spanned between its edges. The first patch lies along one
/// outside face. Each further one starts at the straight closer of the one before and takes
/// the next stretch at both ends of it. On 0 the patches made until then are in the list.
int FillBorder(const FRBoundary& border, MODENT_LIST& patches) {
  std::deque<Stretch> left = StretchesOf(border);
  StartWithBentStretch(left);
  MOD_CURVE closer;
  while (!left.empty()) {
    MODENT_LIST chain;
    const Stretch forward = left.front();
    left.pop_front();
    Stretch backward;
    if (!closer.isNULL() && !left.empty()) {
      backward = left.back();
      left.pop_back();
    }
    AddCurves(backward, chain);
    if (!closer.isNULL()) chain.push(closer.entity());
    AddCurves(forward, chain);
    if (left.size() == 1 && IsStraight(left.front())) {
      AddCurves(left.front(), chain);
      left.clear();
    }
    const MOD_COEDGE& start = backward.empty() ? forward.front() : backward.front();
    closer =
        left.empty() ? MOD_CURVE() : mil_modeler->CreateLineSegment(forward.back().end_pos(), start.start_pos(), 1);
    if (!closer.isNULL()) chain.push(closer.entity());
    MOD_BODY patch = mil_modeler->CreateFillupSurface(chain);
    if (patch.isNULL()) return 0;
    TurnOutwards(patch, forward.front());
    patches.push(patch.entity());
  }
  return 1;
}

void DeleteBodies(const MODENT_LIST& bodies) {
  for (int i = 0; i < bodies.num_ents(); ++i) MOD_BODY(bodies[i]).delete_body();
}

}  // namespace

int FRSmartSuppressor::SuppressFeatureByPatching(const MOD_BODY& body, FRVolumeFeature* feature, MOD_BODY*) {
  if (!IsFeatureOf(body, feature)) return 0;
  const FRRegion region(feature->GetFeatureFaces());
  if (region.GetOuterLoops().Count() > 1) return 0;
  MOD_BODY solid = body;
  for (const FRBoundary* border : region.GetOuterLoops()) {
    MODENT_LIST patches;
    MOD_BODY patch;
    int sewn = FillBorder(*border, patches);
    if (sewn && patches.num_ents() == 1) patch = MOD_BODY(patches[0]);
    if (sewn && patches.num_ents() > 1) {
      sewn = mil_modeler->StitchBodies(patches, patch, 0);
      patches.push(patch.entity());
    }
    sewn = sewn && mil_modeler->SewSheet(solid, patch);
    DeleteBodies(patches);
    if (!sewn) return 0;
  }
  return 1;
}
