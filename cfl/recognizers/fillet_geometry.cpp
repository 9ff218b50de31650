#include <algorithm>
#include <cmath>

#include "cfl/recognizers/fillet_recognizer.h"
#include "fr/topology.h"

// Radii, angles and radius samples of recognised fillets. Radii are negative on concave edges.

namespace {

/// Of the arc that the corner shares with a fillet, which has it more exactly than the corner patch.
double CurvatureAlong(const CflCoedge& end) {
  const CflFace beyond = end.Partner().OwnerFace();
  const bool atFillet = beyond.IsFillet() && beyond.GetTopolType() == CflTopolType::Edge;
  return (atFillet ? end.Partner() : end).GetData()->GetAlongCurvature();
}

/// How far off a ball is that rolls round the corner: it leaves its arc along some of the ends, across the others.
double MisfitOfBall(double curvature, const CflCoedgeList& ends) {
  const auto misfit = [&](double found) {
    return std::abs(std::log(std::max(std::abs(found), FR_RESABS) / std::abs(curvature)));
  };
  double sum = 0;
  for (const CflCoedge& end : ends)
    sum += std::min(misfit(CurvatureAlong(end)), misfit(end.GetData()->GetAcrossCurvature()));
  return sum;
}

/// Of the fillets that meet at the corner, one goes on round it.
CflVertexFillet* VertexFillet(const CflCoedgeList& ends) {
  double radius = 0, least = 0;
  for (const CflCoedge& end : ends) {
    const double curvature = CurvatureAlong(end);
    if (std::abs(curvature) <= FR_RESABS) continue;
    const double misfit = MisfitOfBall(curvature, ends);
    if (radius != 0 && misfit >= least) continue;
    radius = 1 / curvature;
    least = misfit;
  }
  auto* fillet = new CflVertexFillet;
  fillet->SetRadius(radius);
  return fillet;
}

/// Puts the springs in the order of the surface's parameters, so that a fillet is measured at the same places wherever
/// its outline starts and whichever way it runs.
void OrderByParameters(CflCoedgeList& sideA, CflCoedgeList& sideB) {
  if (sideA.empty()) return;
  const bool runsAlongU = sideA.front().GetData()->GetIsoDirection() == 1;
  const auto along = [&](const CflCoedge& spring) {
    const FRPosition point = spring.GetData()->GetParameterPoint();
    return runsAlongU ? point.x() : point.y();
  };
  const auto across = [&](const CflCoedge& spring) {
    const FRPosition point = spring.GetData()->GetParameterPoint();
    return runsAlongU ? point.y() : point.x();
  };
  for (CflCoedgeList* side : {&sideA, &sideB})
    std::stable_sort(side->begin(), side->end(),
                     [&](const CflCoedge& a, const CflCoedge& b) { return along(a) < along(b); });
  if (sideB.empty() || sideA.front().GetCoedgeType() != sideB.front().GetCoedgeType()) return;
  if (across(sideB.front()) < across(sideA.front())) std::swap(sideA, sideB);
}

}  // namespace

CflGeom* CflFilletRecognizer::CreateGeom(const CflFace& face, const CflCoedgeList& springs1,
                                         const CflCoedgeList& springs2, const CflCoedgeList& cross) {
  if (face.GetTopolType() == CflTopolType::Edge) {
    CflCoedgeList sideA = springs1, sideB = springs2;
    OrderByParameters(sideA, sideB);
    CflGeom* geometry = CreateEdgeFilletGeom(face, sideA, sideB);
    // Between the ends of fillets, what has no arc for a section rounds their corner.
    if (geometry || cross.empty() || CountFilletEnds(face.GetOuterLoopCoedges()) < 2) return geometry;
    face.SetTopolType(CflTopolType::Vertex);
  }
  return face.GetTopolType() == CflTopolType::Vertex && !cross.empty() ? VertexFillet(cross) : nullptr;
}

namespace {

CflConstEdgeFillet* ConstantFillet(double curvature, double angle) {
  auto* fillet = new CflConstEdgeFillet;
  fillet->SetRadius(std::abs(curvature) > FR_KERN_RESABS * 0.01 ? 1 / curvature : 0.0);
  fillet->SetAngle(angle);
  return fillet;
}

/// The one in the middle when put in order: the ends of a fillet are often fitted badly.
double MedianRadius(const CflVariableEdgeFillet& fillet) {
  std::vector<double> radii(fillet.GetRadiusSamples(), fillet.GetRadiusSamples() + fillet.GetNumSamples());
  const auto middle = radii.begin() + radii.size() / 2;
  std::nth_element(radii.begin(), middle, radii.end());
  return *middle;
}

bool Varies(const CflVariableEdgeFillet& fillet, double relativeTolerance) {
  const double* radii = fillet.GetRadiusSamples();
  const double median = MedianRadius(fillet), tolerance = std::abs(relativeTolerance * median);
  return std::any_of(radii, radii + fillet.GetNumSamples(),
                     [&](double radius) { return std::abs(radius - median) > tolerance; });
}

}  // namespace

/// Curvatures of a free-form fillet are only as good as its approximation; the arc of its
/// section is better.
double CflFilletRecognizer::ConstantCurvature(const CflFace& face, const CflCoedge& spring, int direction) const {
  const double mean =
      face.GetCurvatureInfo(m_controls.GetFilletTol(), m_controls.GetNumCurvatureSamples()).GetMeanCurvature(direction);
  double radius = 0;
  if (face.Get().geometry().type() != mil_surf_type::general ||
      !spring.GetSectionArc(m_controls.GetFilletTol(), m_controls.GetNumCurvatureSamples(), spring.GetData()->position,
                            radius))
    return mean;
  const bool agrees = std::abs(std::abs(mean) * radius - 1) < m_controls.GetFilletTol();
  return agrees ? std::copysign(1 / radius, mean) : mean;
}

CflGeom* CflFilletRecognizer::CreateEdgeFilletGeom(const CflFace& face, const CflCoedgeList& sideA,
                                                   const CflCoedgeList& sideB) const {
  if (sideA.empty()) return nullptr;
  const int along = sideA.front().GetData()->GetIsoDirection(), across = along == 1 ? 2 : 1;
  const CflFaceCurvatureInfo& info =
      face.GetCurvatureInfo(m_controls.GetFilletTol(), m_controls.GetNumCurvatureSamples());
  const double angle = sideB.empty() ? 0.0 : CflGetFilletAngle(sideA.front(), sideB);
  if (info.IsConstant(across)) return ConstantFillet(ConstantCurvature(face, sideA.front(), across), angle);
  if (info.IsConstant(along)) return ConstantFillet(ConstantCurvature(face, sideA.front(), along), angle);

  std::unique_ptr<CflVariableEdgeFillet> fillet(CreateVariableFilletGeom(sideA, sideB, angle));
  if (!fillet || Varies(*fillet, m_controls.GetFilletTol())) return fillet.release();
  const double radius = MedianRadius(*fillet);
  return ConstantFillet(radius != 0.0 ? 1 / radius : info.GetMeanCurvature(along), angle);
}

namespace {

struct RadiusSample {
  double Radius() const {
    const bool isFromCurvature = radius == 0.0 && std::abs(curvature) > FR_RESABS;
    return isFromCurvature ? std::abs(1 / curvature) : radius;
  }

  FRPosition position;
  double radius = 0;
  double curvature = 0;  // used where no arc was found
};

constexpr int kSamplesOfClosedSpring = 4;  // its middle alone says nothing about the rest

bool IsClosed(const CflCoedge& coedge) {
  return coedge.Next() == coedge;
}

/// The fillet's section through a place of a spring.
RadiusSample SectionAt(const CflCoedge& spring, double fraction, const CflFilletControls& controls) {
  double start = 0, end = 0;
  spring.Get().start_end_params_pos(start, end);
  RadiusSample sample;
  sample.position = spring.Get().param_pos(start + (end - start) * fraction);
  if (spring.GetSectionArc(controls.GetFilletTol(), controls.GetNumCurvatureSamples(), sample.position, sample.radius))
    return sample;
  FRCoedgeCrvt curvatures;
  FRCoedgeUtil::GetCoedgeCrvts(spring.Get(), fraction, &curvatures);
  sample.curvature =
      curvatures.GetPrincipal() == 1 ? curvatures.PrincipalCurvature2() : curvatures.PrincipalCurvature1();
  return sample;
}

RadiusSample ArcOfEnd(const CflCoedge& end, const CflFilletControls& controls) {
  double radius = 0;
  FRPosition point;
  if (end.GetEdgeArcRadius(controls.GetFilletTol(), controls.GetNumCurvatureSamples(), radius, point) && radius != 0.0)
    return {point, radius, 0};
  return {end.GetData()->position, 0, end.GetData()->GetAlongCurvature()};
}

/// At one end of a spring, which `next` follows there.
RadiusSample EndOf(const CflCoedge& spring, const CflCoedge& next, bool atStart, const CflFilletControls& controls) {
  if (IsClosed(spring)) return SectionAt(spring, 0, controls);
  if (!IsCflSupportCoedgeType(next.GetCoedgeType())) return ArcOfEnd(next, controls);
  // Both sides run together in a tip, where there is no section.
  constexpr double kBesideTip = 0.1;
  RadiusSample sample = SectionAt(spring, atStart ? kBesideTip : 1 - kBesideTip, controls);
  sample.position = atStart ? spring.Get().start_pos() : spring.Get().end_pos();
  return sample;
}

/// From one end of the springs to the other.
std::vector<RadiusSample> SamplesAlong(const CflCoedgeList& springs, const CflFilletControls& controls) {
  const CflCoedge &first = springs.front(), &last = springs.back();
  std::vector<RadiusSample> samples{EndOf(first, first.Previous(), true, controls)};
  for (const CflCoedge& spring : springs) {
    const int count =
        IsClosed(spring) ? std::max(controls.GetNumSamples(), kSamplesOfClosedSpring) : controls.GetNumSamples();
    for (int i = 1; i <= count; ++i) samples.push_back(SectionAt(spring, double(i) / (count + 1), controls));
  }
  samples.push_back(EndOf(last, last.Next(), false, controls));
  return samples;
}

}  // namespace

CflVariableEdgeFillet* CflFilletRecognizer::CreateVariableFilletGeom(const CflCoedgeList& sideA,
                                                                     const CflCoedgeList& sideB, double angle) const {
  CflCoedge opposite;
  if (!sideB.empty())
    opposite = sideB.front();
  else if (!sideA.front().FindOppositeCoedge(sideA.front().OwnerFace().GetAllCoedges(), opposite))
    return nullptr;
  CflCoedgeList springs = sideA;
  CflOrderCoedgesAlongLoop(springs, opposite);
  if (!IsCentreOnSupportNormal(sideA, sideB) && !IsCentreOnSupportNormal(sideB, sideA)) return nullptr;

  const CflEdgePointFrame& start = *springs.front().GetData();
  const double sign = start.GetAcrossCurvature() < 0 ? -1 : 1;
  std::vector<double> radii;
  std::vector<std::array<double, 3>> positions;
  std::vector<const double*> rows;
  for (const RadiusSample& sample : SamplesAlong(springs, m_controls)) {
    radii.push_back(sign * sample.Radius());
    positions.push_back({sample.position.x(), sample.position.y(), sample.position.z()});
  }
  for (const auto& position : positions) rows.push_back(position.data());
  double direction[3];
  start.tangent.get(direction);
  auto* fillet = new CflVariableEdgeFillet(radii.data(), rows.data(), static_cast<int>(radii.size()), direction);
  fillet->SetAngle(angle);
  return fillet;
}

/// Beside a straight spring, the centre of the section lies on the support's normal.
bool CflFilletRecognizer::IsCentreOnSupportNormal(const CflCoedgeList& first, const CflCoedgeList& second) const {
  if (first.empty()) return false;
  const auto leansOnPlane = [](const CflCoedge& c) { return c.Get().owner_face_partner().is_planar() != 0; };
  CflCoedge spring = first.front();
  for (const CflCoedgeList* side : {&second, &first}) {
    const auto it = std::find_if(side->begin(), side->end(), leansOnPlane);
    if (it != side->end()) spring = *it;
  }
  const CflEdgePointFrame& frame = *spring.GetData();
  double radius = 0;
  FRPosition centre;
  FRUnitVector axis;
  spring.GetSectionArc(m_controls.GetFilletTol(), m_controls.GetNumCurvatureSamples(), frame.position, radius, &centre,
                       &axis);
  const bool isStraight = std::abs(frame.GetAlongCurvature()) < CflGlobals::GetZeroTol();
  if (m_controls.GetRelaxForBendsFlag() || radius <= FR_KERN_RESABS || axis.len() == 0 || !isStraight) return true;
  const FRUnitVector outwards = normalise(frame.position - centre);
  return (spring.Partner().GetData()->normal * outwards).len() <= CflGlobals::GetTangentTol();
}
