#include <vector>

#include "fr/profiles/param_utils.h"

namespace {

MILGeomOrientation RunOf(const FRProfileSegment& segment) {
  switch (segment.GetCurveOrientation()) {
    case ProfileOrientation::Along:
      return MILGeomOrientation::along;
    case ProfileOrientation::Against:
      return MILGeomOrientation::against;
    default:
      return MILGeomOrientation::unknown;
  }
}

/// The sides of a sheet, as the modeler layer takes them.
class Outline {
 public:
  void Add(const MOD_CURVE& curve, const FRPosition& start, MILGeomOrientation run) {
    m_curves.push_back(curve);
    m_starts.push_back(start);
    m_runs.push_back(run);
  }
  const std::vector<FRPosition>& Starts() const { return m_starts; }

  MOD_BODY MakeSheet(const FRUnitVector& normal) {
    std::vector<MDLCurve*> curves;
    for (const MOD_CURVE& curve : m_curves) curves.push_back(curve.data());
    std::vector<double> starts;
    for (const FRPosition& start : m_starts) starts.insert(starts.end(), {start.x(), start.y(), start.z()});
    return mil_modeler->CreateSheetBody(static_cast<int>(curves.size()), curves.data(), starts.data(), normal, 0,
                                        m_runs.data());
  }

 private:
  std::vector<MOD_CURVE> m_curves;
  std::vector<FRPosition> m_starts;
  std::vector<MILGeomOrientation> m_runs;
};

/// 0 when a segment doesn't start where the one before it ends.
int AddSides(const FRProfile& profile, bool isClosed, Outline& outline) {
  const FRProfileSegment* before = nullptr;
  for (const FRProfileSegment* segment : profile) {
    if (before && before->EndPos() != segment->StartPos()) return 0;
    outline.Add(segment->GetCurve(), segment->StartPos(), RunOf(*segment));
    before = segment;
  }
  if (isClosed) return 1;
  const MOD_CURVE closer = mil_modeler->CreateLineSegment(before->EndPos(), profile[0]->StartPos(), 0);
  outline.Add(closer, before->EndPos(), MILGeomOrientation::unknown);
  return 1;
}

}  // namespace

int FRParamUtils::CreateSheetBodyFromProfile(FRProfile& profile, const FRUnitVector& normal, MOD_BODY& sheet,
                                             int mayBeOpen, int, double tolerance) {
  FilterProfileList(profile);
  AFR_Lin_List ordered;
  if (profile.Count() == 0 || !OrderProfileList(profile, ordered)) return 0;
  FRProfile chain;
  for (int i = 0; i < ordered.num_entry(); ++i) chain.Append(static_cast<FRProfileSegment*>(ordered[i]));
  const bool isClosed = ArrangeProfileList(chain, tolerance);
  Outline outline;
  if ((!isClosed && !mayBeOpen) || !AddSides(chain, isClosed, outline)) return 0;
  const std::vector<FRPosition>& corners = outline.Starts();
  const bool runsClockwise =
      GetSignedAreaOfPolygon(static_cast<int>(corners.size()), corners.data(), normal) < -FR_RESABS;
  sheet = outline.MakeSheet(runsClockwise ? -normal : normal);
  return !sheet.isNULL();
}

int FRParamUtils::CreateSheetBodyFromProfile2(const FRProfile& profile, const FRUnitVector& normal,
                                              MOD_BODY& sheet) const {
  if (profile.Count() == 0) return 0;
  Outline outline;
  for (const FRProfileSegment* segment : profile)
    outline.Add(segment->GetCurve(), segment->StartPos(), RunOf(*segment));
  sheet = outline.MakeSheet(normal);
  return !sheet.isNULL();
}

int FRParamUtils::GetFirstEdgeDiplacementID(const FRProfile& profile, const MOD_BODY& body) const {
  const FRProfileSegment* const first = profile[0];
  if (!first) return -1;
  const FRPosition start = first->StartPos(), end = first->EndPos();
  double t0 = 0, t1 = 0;
  FRPosition middle;
  const MOD_CURVE curve = first->GetCurve();
  curve.GetParam(start, t0);
  curve.GetParam(end, t1);
  curve.eval_position((t0 + t1) * 0.5, middle);
  MODENT_LIST edges;
  body.all_edges(edges);
  for (int i = 0; i < edges.num_ents(); ++i) {
    const MOD_EDGE edge(edges[i]);
    const bool sameEnds =
        (edge.start_pos() == start && edge.end_pos() == end) || (edge.start_pos() == end && edge.end_pos() == start);
    if (sameEnds && edge.mid_pos() == middle) return i;
  }
  return -1;
}
