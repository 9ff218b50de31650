#include "interactive/extrusion/input_checks.h"

#include <algorithm>
#include <cmath>

#include "fr/topology.h"
#include "interactive/meeting_edges.h"
#include "topology/coedges.h"

namespace {

/// The face of a single edge: the flat one of its two, or the one in which it bounds an opening.
MOD_FACE FaceOfLoneEdge(const MOD_EDGE& edge) {
  MOD_FACE first, second;
  edge.adjacent_faces(first, second);
  if (first.is_planar() != second.is_planar()) return first.is_planar() ? first : second;
  MODENT_LIST coedges;
  edge.GetAllCoEdges(coedges);
  for (const MOD_COEDGE coedge : coedges) {
    if (!coedge.loop().external()) return coedge.owner_face();
  }
  return {};
}

/// A face of the first two edges.
MOD_FACE CommonFace(const MODENT_LIST& edges) {
  MOD_FACE a1, a2, b1, b2;
  MOD_EDGE(edges[0]).adjacent_faces(a1, a2);
  MOD_EDGE(edges[1]).adjacent_faces(b1, b2);
  if (a1 == b1 || a1 == b2) return a1;
  return a2 == b1 || a2 == b2 ? a2 : MOD_FACE();
}

/// The end of the first edge that isn't shared with the second.
FRPosition FreeEnd(const MOD_EDGE& edge, const MOD_EDGE& next) {
  const FRPosition start = edge.start_pos(), end = edge.end_pos();
  const auto isShared = [&](const FRPosition& p) { return p == next.start_pos() || p == next.end_pos(); };
  return isShared(start) ? end : start;
}

/// Whether two edges lie between the same two surfaces, of which one is curved.
bool LieBetweenSameSurfaces(const MOD_EDGE& edge, const MOD_EDGE& other) {
  MOD_FACE a, b, c, d;
  edge.adjacent_faces(a, b);
  other.adjacent_faces(c, d);
  if (a.isNULL() || b.isNULL() || c.isNULL() || d.isNULL() || (a.is_planar() && b.is_planar())) return false;
  return (a.geometry_is_same(c) && b.geometry_is_same(d)) || (a.geometry_is_same(d) && b.geometry_is_same(c));
}

/// The rim of a round face that comes in pieces is one edge for the user.
std::vector<MOD_EDGE> WithPieces(const AFREntList<FREDGE>& picked) {
  std::vector<MOD_EDGE> edges(picked.begin(), picked.end());
  for (std::size_t i = 0; i < edges.size(); ++i) {
    for (const MOD_VERTEX& end : {edges[i].start_vertex(), edges[i].end_vertex()}) {
      MODENT_LIST around;
      end.all_edges(around);
      for (const MOD_EDGE next : around) {
        if (std::find(edges.begin(), edges.end(), next) == edges.end() && LieBetweenSameSurfaces(edges[i], next))
          edges.push_back(next);
      }
    }
  }
  return edges;
}

}  // namespace

bool OrderProfileEdges(const AFREntList<FREDGE>& picked, MODENT_LIST& ordered) {
  const auto meet = [](const MOD_EDGE& a, const MOD_EDGE& b) { return AreConnected(a, b) != 0; };
  return PutInMeetingOrder(WithPieces(picked), meet, ordered);
}

MOD_FACE FindProfileFace(const MODENT_LIST& edges) {
  if (edges.num_ents() == 0) return {};
  const MOD_FACE face = edges.num_ents() == 1 ? FaceOfLoneEdge(edges[0]) : CommonFace(edges);
  if (face.isNULL()) return {};
  const std::vector<MOD_COEDGE> coedges = GetCoedgesOnFace(edges, face);
  const MOD_LOOP loop = coedges[0].loop();
  const bool inOneOpening =
      std::all_of(coedges.begin(), coedges.end(), [&](const MOD_COEDGE& coedge) { return coedge.loop() == loop; });
  return loop.external() || inOneOpening ? face : MOD_FACE();
}

std::vector<MOD_COEDGE> GetCoedgesOnFace(const MODENT_LIST& edges, const MOD_FACE& face) {
  std::vector<MOD_COEDGE> coedges;
  for (const MOD_EDGE edge : edges) coedges.push_back(CoedgeOn(face, edge));
  return coedges;
}

std::vector<MOD_FACE> GetSideFaces(const std::vector<MOD_COEDGE>& coedges, VOLUME_TYPE& side, bool maySwitch) {
  if (coedges.empty()) return {};  // a datum plane has no outline
  MODENT_LIST all, fitting;
  FRConvexity last = FRConvexity::undetermined;
  for (const MOD_COEDGE& coedge : coedges) {
    const MOD_FACE across = coedge.owner_face_partner();
    all.add(across);
    last = ConvexityOf(coedge.edge_mid_convexity());
    if (last != (side == FEA_DEPRESSION ? FRConvexity::convex : FRConvexity::concave)) fitting.add(across);
  }
  const MOD_LOOP loop = coedges[0].loop();
  const bool isWholeFace = loop.external() && loop.num_coedges() == static_cast<int>(coedges.size());
  if (fitting.num_ents() == 0 && maySwitch && !isWholeFace) {
    side = last == FRConvexity::convex ? FEA_PROTRUSION : FEA_DEPRESSION;
    fitting = all;
  }
  return std::vector<MOD_FACE>(fitting.begin(), fitting.end());
}

std::vector<MOD_COEDGE> SharedCoedges(const MOD_FACE& face, const std::vector<MOD_FACE>& sides) {
  MODENT_LIST shared;
  for (const MOD_FACE& side : sides) shared.add(face.find_common_coedge_list(side));
  return std::vector<MOD_COEDGE>(shared.begin(), shared.end());
}

/// Walls that lean alike meet the profile's face at one angle where they rise, and at that angle and
/// a half turn where they fall.
std::optional<double> ComputeDraftAngle(const std::vector<MOD_COEDGE>& coedges, VOLUME_TYPE type) {
  std::optional<mil_ed_convexity> first, reference;
  double angle = 0;
  for (const MOD_COEDGE& coedge : coedges) {
    if (coedge.owner_face().geometry_is_same(coedge.owner_face_partner())) continue;
    double own = 0;
    const mil_ed_convexity convexity = coedge.edge_mid_convexity(&own);
    if (!first) {
      first = reference = convexity;
      angle = own;
      continue;
    }
    const double expected = convexity == reference ? 0 : FR_PI;
    if (std::abs(std::abs(angle - own) - expected) > FR_RESABS) return std::nullopt;
    if (convexity == reference || (*first == mil_ed_convexity::concave) != (type == FEA_PROTRUSION)) continue;
    reference = convexity;
    angle = own;
  }
  const double upright = reference == mil_ed_convexity::concave ? 3 * FR_PI_by_2 : FR_PI_by_2;
  return type == FEA_DEPRESSION ? angle - upright : upright - angle;
}

bool CheckProfileChord(const ExtrusionProfile& profile, VOLUME_TYPE type, VOLUME_TYPE side) {
  const std::vector<MOD_COEDGE>& coedges = profile.coedges;
  const MOD_LOOP loop = coedges.front().loop();
  if (loop.num_coedges() == static_cast<int>(coedges.size())) {
    const FRConvexity wrong = type == FEA_PROTRUSION ? FRConvexity::convex : FRConvexity::concave;
    return loop.external() || ConvexityOf(coedges.front().edge_mid_convexity()) != wrong;
  }
  const MOD_EDGE first = coedges.front().edge(), last = coedges.back().edge();
  const bool isLone = coedges.size() == 1;
  const FRPosition from = isLone ? first.start_pos() : FreeEnd(first, coedges[1].edge());
  const FRPosition to = isLone ? first.end_pos() : FreeEnd(last, coedges[coedges.size() - 2].edge());
  return (profile.face.isOnFace(interpolate(from, to, 0.5)) != 0) == (side == type);
}

bool FindOppositeEndFaces(const MOD_FACE& face, const MODENT_LIST& excluded, MOD_FACE& first, MOD_FACE& second) {
  first = second = MOD_FACE();
  MODENT_LIST around;
  face.GetAdjFaces(around);
  for (const MOD_FACE candidate : around) {
    if (excluded.find(candidate) || !candidate.is_planar()) continue;
    if (first.isNULL())
      first = candidate;
    else if (second.isNULL() && !first.IsAdjoining(candidate))
      second = candidate;
  }
  return !second.isNULL();
}
