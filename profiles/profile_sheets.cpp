/*
 * Turns profiles into sheet bodies. CreateSheetBodyFromProfile filters, orders and arranges the
 * segments, AddSides collects them in an Outline, and the modeler builds the sheet from its
 * curves, starts and runs. CreateSheetBodyFromProfile2 skips the preparation and takes the
 * segments as they come, while CreatePositionAndCurveArray hands out the same data as plain
 * arrays. GetFirstEdgeDiplacementID finds the first segment again among the edges of a body.
 */
#include <algorithm>
#include <vector>

#include "profiles/profile_chains.h"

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
  // The three lists grow together: entry i of each belongs to side i, and MakeSheet relies on
  // their equal length.
  void Add(const MOD_CURVE& curve, const FRPosition& start, MILGeomOrientation run) {
    m_curves.push_back(curve);
    m_starts.push_back(start);
    m_runs.push_back(run);
  }
  const std::vector<FRPosition>& Starts() const { return m_starts; }
  const MOD_CURVE& LastCurve() const { return m_curves.back(); }

  /// Three for each start.
  std::vector<double> Coordinates() const {
    std::vector<double> coordinates;
    for (const FRPosition& start : m_starts) coordinates.insert(coordinates.end(), {start.x(), start.y(), start.z()});
    return coordinates;
  }
  std::vector<XOMEdgeCurve*> Curves() const {
    std::vector<XOMEdgeCurve*> curves;
    // These are bare pointers; the curves stay with the outline, which has to outlive the call
    // that uses them.
    for (const MOD_CURVE& curve : m_curves) curves.push_back(curve.data());
    return curves;
  }

  MOD_BODY MakeSheet(const FRUnitVector& normal) {
    std::vector<XOMEdgeCurve*> curves = Curves();
    std::vector<double> starts = Coordinates();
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
  const FRProfileSegment *first = nullptr, *before = nullptr;
  for (const FRProfileSegment* segment : profile) {
    if (!segment) continue;
    // Compared by FRPosition's own operator, not by the tolerance that ArrangeProfileList was
    // given.
    if (before && before->EndPos() != segment->StartPos()) return 0;
    outline.Add(segment->GetCurve(), segment->StartPos(), RunOf(*segment));
    if (!first) first = segment;
    before = segment;
  }
  if (!first) return 0;
  if (isClosed) return 1;
  // An open chain gets a straight side from its last end back to its first start.
  const MOD_CURVE closer = mil_modeler->CreateLineSegment(before->EndPos(), first->StartPos(), 0);
  outline.Add(closer, before->EndPos(), MILGeomOrientation::unknown);
  return 1;
}

}  // namespace

int FRParamUtils::CreatePositionAndCurveArray(const FRProfile& profile, double*& starts, XOMEdgeCurve**& curves,
                                              int isClosed) {
  starts = nullptr;
  curves = nullptr;
  Outline outline;
  if (!AddSides(profile, isClosed, outline)) return 0;
  // The closing line belongs to no segment, so it is held here after the outline has gone. The
  // next successful call replaces it.
  m_closer = isClosed ? MOD_CURVE() : outline.LastCurve();
  const std::vector<double> coordinates = outline.Coordinates();
  const std::vector<XOMEdgeCurve*> sides = outline.Curves();
  // std::copy returns the end of what it wrote, hence the step back to the beginning. Three sides
  // and a closing line give 12 numbers and 4 curves. Both arrays come from new[] and pass to the
  // caller; after a failure both pointers are null.
  starts = std::copy(coordinates.begin(), coordinates.end(), new double[coordinates.size()]) - coordinates.size();
  curves = std::copy(sides.begin(), sides.end(), new XOMEdgeCurve*[sides.size()]) - sides.size();
  return 1;
}

int FRParamUtils::CreateSheetBodyFromProfile(FRProfile& profile, const FRUnitVector& normal, MOD_BODY& sheet,
                                             int mayBeOpen, int, double tolerance) {
  // Works on the caller's profile: segments dropped here are deleted for the caller as well.
  FilterProfileList(profile);
  // The order changes in this list alone, but the segments are shared, so those that
  // ArrangeProfileList turns are turned in the caller's profile too.
  FRProfile chain = profile;
  if (chain.Count() == 0 || !PutInOrder(*this, chain)) return 0;
  const bool isClosed = ArrangeProfileList(chain, tolerance);
  Outline outline;
  if ((!isClosed && !mayBeOpen) || !AddSides(chain, isClosed, outline)) return 0;
  const std::vector<FRPosition>& corners = outline.Starts();
  // The starts are taken as a polygon. A square of side 2 that runs clockwise about the normal has
  // an area of -4, so the sheet gets the opposite normal. One or two corners enclose nothing and
  // leave the normal as given.
  const bool runsClockwise =
      GetSignedAreaOfPolygon(static_cast<int>(corners.size()), corners.data(), normal) < -FR_RESABS;
  sheet = outline.MakeSheet(runsClockwise ? -normal : normal);
  return !sheet.isNULL();
}

int FRParamUtils::CreateSheetBodyFromProfile2(const FRProfile& profile, const FRUnitVector& normal,
                                              MOD_BODY& sheet) const {
  if (profile.Count() == 0) return 0;
  Outline outline;
  // Order, direction and closure are the caller's business here; null entries are passed over.
  for (const FRProfileSegment* segment : profile)
    if (segment) outline.Add(segment->GetCurve(), segment->StartPos(), RunOf(*segment));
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
  // The middle tells apart two edges that join the same points, such as the two arcs of a circle.
  curve.eval_position((t0 + t1) * 0.5, middle);
  MODENT_LIST edges;
  body.all_edges(edges);
  for (int i = 0; i < edges.num_ents(); ++i) {
    const MOD_EDGE edge(edges[i]);
    const bool sameEnds =
        (edge.start_pos() == start && edge.end_pos() == end) || (edge.start_pos() == end && edge.end_pos() == start);
    // The result is a place in the order of all_edges, so it is of use only with that same order;
    // -1 means that no edge fits.
    if (sameEnds && edge.mid_pos() == middle) return i;
  }
  return -1;
}
