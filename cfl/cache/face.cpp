/*
 * Collects a face's coedges as views, selects them by the marks that earlier tests left on them,
 * and sums up how the face curves along its outer boundary. The curvature summary is stored in the
 * face's attribute and reused. IsDangling and GetPrimarySupportCoedge search for cross and support
 * marks, so they give meaningful answers only after those marks have been set.
 */
#include <algorithm>
#include <cmath>
#include <limits>

#include "cfl/cache/local_geometry.h"
#include "cfl/cache/outer_loop_coedges.h"
#include "fr/cfl/controls.h"

namespace {

CflCoedgeList Views(const MODENT_LIST& coedges) {
  CflCoedgeList views;
  for (const MOD_COEDGE coedge : coedges) views.emplace_back(coedge);
  return views;
}

}  // namespace

void CflGetFaceCoedges(const MOD_FACE& face, MODENT_LIST& coedges) {
  face.GetAllCoedges(coedges);
}

CflCoedgeList CflGetSmoothCoedges(const CflCoedgeList& list) {
  CflCoedgeList smooth;
  std::copy_if(list.begin(), list.end(), std::back_inserter(smooth), [](const CflCoedge& c) { return c.IsSmooth(); });
  return smooth;
}

CflCoedgeList CflFilterCoedgesByType(const CflCoedgeList& list, CflCoedgeType type) {
  CflCoedgeList ofType;
  std::copy_if(list.begin(), list.end(), std::back_inserter(ofType),
               [&](const CflCoedge& coedge) { return coedge.GetCoedgeType() == type; });
  return ofType;
}

AFREntList<FRCOEDGE> CflToEntityList(const CflCoedgeList& list) {
  AFREntList<FRCOEDGE> entities;
  for (const CflCoedge& coedge : list) entities.Append(coedge.Get());
  return entities;
}

int CflFace::IsInList(const std::vector<CflFace>& list) const {
  return std::find(list.begin(), list.end(), *this) != list.end();
}

CflCoedgeList CflFace::GetOuterLoopCoedges() const {
  MODENT_LIST coedges;
  CflGetOuterLoopCoedges(m_face, coedges);
  return Views(coedges);
}

CflCoedgeList CflFace::GetAllCoedges() const {
  MODENT_LIST coedges;
  CflGetFaceCoedges(m_face, coedges);
  return Views(coedges);
}

CflCoedgeList CflFace::GetCoedgesOfType(CflCoedgeType type) const {
  return CflFilterCoedgesByType(GetOuterLoopCoedges(), type);
}

CflCoedgeList CflFace::GetSupportCoedges() const {
  const CflCoedgeList outline = GetOuterLoopCoedges();
  CflCoedgeList supports;
  for (const CflCoedgeType type : {CflCoedgeType::Support1, CflCoedgeType::Support4, CflCoedgeType::Support2,
                                   CflCoedgeType::Support3, CflCoedgeType::Support5}) {
    const CflCoedgeList ofType = CflFilterCoedgesByType(outline, type);
    supports.insert(supports.end(), ofType.begin(), ofType.end());
  }
  return supports;
}

// ---- curvature

int CflFaceCurvatureInfo::GetCircularDirection() const {
  // A single constant direction decides alone. When both or neither are constant, the stronger
  // mean wins whatever its sign: 0.5 in u and -2 in v give 2, and so does a tie.
  if (constantU != constantV) return constantU ? 1 : 2;
  return std::abs(meanU) > std::abs(meanV) ? 1 : 2;
}

namespace {

/// The frames at which a coedge speaks for the face: its middle, or as many points inside
/// as asked for; a closed one always at several.
std::vector<CflEdgePointFrame> FramesAlong(const CflCoedge& coedge, int samples) {
  if (samples <= 1) return coedge.GetSampleFrames();
  double t0 = 0, t1 = 0;
  coedge.Get().start_end_params_pos(t0, t1);
  std::vector<CflEdgePointFrame> frames;
  // Dividing by samples + 1 leaves out both ends: 3 samples lie at 1/4, 1/2 and 3/4 of the range.
  for (int i = 1; i <= samples; ++i) frames.push_back(coedge.GetPointFrameAt(t0 + (t1 - t0) * i / (samples + 1)));
  return frames;
}

/// Curvatures in one direction. They are compared with the middle between the least and the greatest, so that it
/// doesn't matter where an outline starts.
struct Curvatures {
  void Add(double curvature) {
    least = std::min(least, curvature);
    greatest = std::max(greatest, curvature);
    sum += curvature;
    ++count;
  }
  double Mean() const { return sum / count; }
  /// A flat direction is never an arc.
  bool AreEqual(double relativeTolerance) const {
    const double zero = CflGlobals::GetZeroTol(), middle = (least + greatest) / 2;
    // Half the spread is compared with the tolerance: 0.98 to 1.02 has middle 1 and half spread
    // 0.02, which passes at a relative tolerance of 0.05. Curvatures from -1 to 1 have middle 0
    // and fail as flat. The zero tolerance is the least spread allowed, even when the relative one
    // is 0.
    return std::abs(middle) >= zero && greatest - middle <= std::max(std::abs(middle * relativeTolerance), zero);
  }

  double least = std::numeric_limits<double>::max(), greatest = std::numeric_limits<double>::lowest(), sum = 0;
  int count = 0;
};

}  // namespace

void CflFace::ComputeCurvatureInfo(double relativeTolerance, int samples, CflFaceCurvatureInfo& info) const {
  Curvatures alongU, alongV;
  for (const CflCoedge& coedge : GetOuterLoopCoedges())
    for (const CflEdgePointFrame& frame : FramesAlong(coedge, samples)) {
      alongU.Add(frame.GetUCurvature());
      alongV.Add(frame.GetVCurvature());
    }
  // Keeps Mean from dividing by zero. `computed` stays 0, so the next request tries again.
  if (alongU.count == 0) return;
  info = {alongU.Mean(), alongV.Mean(), alongU.AreEqual(relativeTolerance), alongV.AreEqual(relativeTolerance), 1};
}

const CflFaceCurvatureInfo& CflFace::GetCurvatureInfo(double relativeTolerance, int samples) const {
  // Needs a view built from a face, as a default one has no cache. Later calls with another
  // tolerance or sample count still get the first result, until CflDropCaches removes the
  // attribute.
  if (!m_cache->curvature.computed) ComputeCurvatureInfo(relativeTolerance, samples, m_cache->curvature);
  return m_cache->curvature;
}

// ---- what a new feature asks

int CflFace::IsDangling() const {
  for (const CflCoedge& cross : GetCoedgesOfType(CflCoedgeType::Cross)) {
    const CflFace beyond = cross.Partner().OwnerFace();
    // An untested face counts as neither fillet nor chamfer, so the faces on both sides of the
    // cross edge should have been tested before.
    if (beyond.IsChamfer() != IsChamfer() || beyond.IsFillet() != IsFillet()) return 1;
  }
  return 0;
}

namespace {

/// Two springs on the two sides of a cross edge that lean on one support.
bool ShareSupport(const CflCoedge& a, const CflCoedge& b) {
  return a.IsSupportType1() && b.IsSupportType1() && a.Get().owner_face_partner() == b.Get().owner_face_partner();
}

}  // namespace

CflCoedge CflFace::GetPrimarySupportCoedge() const {
  for (const CflCoedge& cross : GetCoedgesOfType(CflCoedgeType::Cross)) {
    // The partner runs the other way, so its next coedge starts at the vertex where this face's
    // previous one ends; the two springs meet there.
    if (ShareSupport(cross.Previous(), cross.Partner().Next())) return cross.Previous();
    if (ShareSupport(cross.Next(), cross.Partner().Previous())) return cross.Next();
  }
  CflCoedge simplest;
  mil_surf_type kind = mil_surf_type::none;
  for (const CflCoedge& spring : GetCoedgesOfType(CflCoedgeType::Support1)) {
    const mil_surf_type support = spring.Get().owner_face_partner().geometry().type();
    // Surface types are ranked by their enum value, lower being simpler, and the first of equals
    // stays. The null test lets the first spring in whatever value `none` has.
    if (!simplest.IsNull() && support >= kind) continue;
    kind = support;
    simplest = spring;
  }
  return simplest;
}
