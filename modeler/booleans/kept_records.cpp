#include "modeler/booleans/kept_records.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepBndLib.hxx>
#include <BRepGProp.hxx>
#include <BRep_Tool.hxx>
#include <Bnd_Box.hxx>
#include <GCPnts_AbscissaPoint.hxx>
#include <GProp_GProps.hxx>
#include <algorithm>

#include "modeler/geometry/geometry.h"
#include "modeler/records/occt_values.h"

// The history calls almost everything modified, also what was only built again. What counts
// is whether an edge still runs the same way between the same vertices, and whether a face
// still has the same ring of them.

namespace {

constexpr double kMoved = 10 * FR_KERN_RESABS;

double LengthOf(const TopoDS_Edge& edge) {
  return GCPnts_AbscissaPoint::Length(BRepAdaptor_Curve(edge));
}

/// The record's curve where the edge has its middle: how far off, and whether both run the same way.
struct Course {
  double gap = HUGE_VAL;
  bool rises = true;
};
Course Compare(const TopoDS_Edge& shape, const MDLEdge* record) {
  double low, high, t;
  const Handle(Geom_Curve) curve = BRep_Tool::Curve(shape, low, high);
  if (curve.IsNull() || !record->curve) return {};
  if (curve == record->curve->geom) return {0, record->along};
  gp_Pnt middle, foot;
  gp_Vec rising, own;
  curve->D1((low + high) / 2, middle, rising);
  if (!NearestParameter(*record->curve, FromOcct(middle), t)) return {};
  record->curve->geom->D1(t, foot, own);
  return {middle.Distance(foot), (rising.Dot(own) > 0) == record->along};
}

}  // namespace

bool HasMoved(const TopoDS_Vertex& shape, const MDLVertex* record) {
  return FromOcct(BRep_Tool::Pnt(shape)).distance(record->point) > std::max(record->tolerance, kMoved);
}

KeptRecords::KeptRecords(const ShapeTopology& tables, const Origins& origins, const Operand& body)
    : m_t(tables), m_origins(origins), m_body(body), m_ends(tables.vertices.size()) {
  for (std::size_t i = 0; i < m_t.edges.size(); ++i)
    for (const int vertex : {m_t.edges[i].start, m_t.edges[i].end})
      if (IsUsed(i) && vertex >= 0) ++m_ends[vertex];
  ClaimEdges();
  ClaimFaces();
  m_unchanged.resize(m_faces.size());
  for (std::size_t i = 0; i < m_faces.size(); ++i) m_unchanged[i] = m_faces[i] && HasSameBoundary(i, m_faces[i]);
}

void KeptRecords::ClaimEdges() {
  m_edges.resize(m_t.edges.size());
  m_intact.resize(m_t.edges.size());
  m_rises.resize(m_t.edges.size(), true);
  std::unordered_map<MDLEdge*, std::vector<int>> pieces;
  for (std::size_t i = 0; i < m_t.edges.size(); ++i)
    if (IsUsed(i) && IsOwn(m_origins.edges[i])) pieces[m_origins.edges[i]].push_back(static_cast<int>(i));
  for (const auto& [edge, own] : pieces) {
    const bool whole = ComesBackWhole(edge, own);
    int longest = own.front();
    for (const int piece : own) {
      if (whole) m_edges[piece] = edge, m_intact[piece] = true;
      if (!whole && piece != longest && LengthOf(m_t.edges[piece].shape) > LengthOf(m_t.edges[longest].shape))
        longest = piece;
    }
    m_edges[longest] = edge;
    for (const int piece : own) m_rises[piece] = !m_edges[piece] || Compare(m_t.edges[piece].shape, edge).rises;
  }
}

bool KeptRecords::ComesBackWhole(const MDLEdge* edge, const std::vector<int>& pieces) const {
  std::unordered_map<int, int> ends;
  for (const int piece : pieces) {
    if (Compare(m_t.edges[piece].shape, edge).gap > std::max(edge->tolerance, kMoved)) return false;
    for (const int vertex : {m_t.edges[piece].start, m_t.edges[piece].end}) ++ends[vertex];
  }
  const bool closed = edge->start == edge->end;
  for (const auto& [vertex, count] : ends) {
    const MDLVertex* origin = vertex < 0 ? nullptr : m_origins.vertices[vertex];
    if (origin && (origin == edge->start || origin == edge->end)) {
      // A closed edge may have been drawn from another point of it. Once others end there, that is its vertex.
      const bool isFree = closed && m_ends[vertex] == 2;
      if (count != (closed ? 2 : 1) || (!isFree && HasMoved(m_t.vertices[vertex].shape, origin))) return false;
    } else if (IsOwn(origin) || vertex < 0 || count != 2 || m_ends[vertex] != 2) {
      return false;  // it ends here, or another edge does
    }
  }
  return true;
}

/// Each face of the body, earlier ones first, takes its largest piece that is still free.
void KeptRecords::ClaimFaces() {
  m_faces.resize(m_t.faces.size());
  m_members.resize(m_t.faces.size());
  std::unordered_map<const MDLFace*, std::vector<int>> pieces;
  for (std::size_t i = 0; i < m_t.faces.size(); ++i) {
    int whole = static_cast<int>(i);
    while (m_t.faces[whole].into >= 0) whole = m_t.faces[whole].into;
    m_members[whole].push_back(static_cast<int>(i));
    if (!IsOwn(m_origins.faces[i])) continue;
    std::vector<int>& own = pieces[m_origins.faces[i]];
    if (std::find(own.begin(), own.end(), whole) == own.end()) own.push_back(whole);
  }
  for (MDLFace* face : m_body.faces) {
    const auto it = pieces.find(face);
    if (it == pieces.end()) continue;
    std::vector<int>& own = it->second;
    own.erase(std::remove_if(own.begin(), own.end(), [this](int i) { return m_faces[i] != nullptr; }), own.end());
    if (!own.empty()) m_faces[own.size() == 1 ? own.front() : Largest(own)] = face;
  }
}

/// By its box, so that a ring comes before what lies inside it; then by its area.
int KeptRecords::Largest(const std::vector<int>& faces) const {
  int largest = -1;
  double diagonal = 0, area = 0;
  for (const int face : faces) {
    Bnd_Box box;
    GProp_GProps surface;
    for (const int member : m_members[face]) {
      GProp_GProps part;
      BRepBndLib::AddOptimal(m_t.faces[member].shape, box, false, false);
      BRepGProp::SurfaceProperties(m_t.faces[member].shape, part);
      surface.Add(part);
    }
    const double length = std::sqrt(box.SquareExtent());
    if (largest >= 0 && length < diagonal + FR_RESABS && (length < diagonal - FR_RESABS || surface.Mass() <= area))
      continue;
    largest = face, diagonal = length, area = surface.Mass();
  }
  return largest;
}

std::vector<RingSide> KeptRecords::SidesOf(int firstCoedge) const {
  const auto isRest = [this](const RingSide& a, const RingSide& b) {
    return m_intact[b.edge] && a.edge != b.edge && m_edges[a.edge] == m_edges[b.edge] && a.along == b.along;
  };
  std::vector<RingSide> sides;
  int c = firstCoedge;
  do {
    const int edge = m_t.coedges[c].edge;
    const RingSide side{edge, m_t.coedges[c].along == m_rises[edge]};
    if (sides.empty() || !isRest(sides.back(), side)) sides.push_back(side);
    c = m_t.coedges[c].next;
  } while (c != firstCoedge);
  if (sides.size() > 1 && isRest(sides.back(), sides.front())) sides.pop_back();
  return sides;
}

const MDLCoEdge* KeptRecords::CoedgeOn(const MDLFace* face, const RingSide& side) const {
  if (!m_intact[side.edge]) return nullptr;
  for (const MDLCoEdge* coedge : m_edges[side.edge]->coedges)
    if (coedge->along == side.along && coedge->loop->face == face) return coedge;
  return nullptr;
}

bool KeptRecords::HasSameBoundary(int face, const MDLFace* record) const {
  int difference = 0;
  for (const int first : m_t.faces[face].loops) {
    const std::vector<RingSide> sides = SidesOf(first);
    for (std::size_t i = 0; i < sides.size(); ++i, ++difference) {
      const MDLCoEdge* coedge = CoedgeOn(record, sides[i]);
      if (!coedge || coedge->next != CoedgeOn(record, sides[(i + 1) % sides.size()])) return false;
    }
  }
  for (const MDLLoop* loop = record->loops; loop; loop = loop->next)
    if (!m_body.without.count(loop))
      for (const MDLCoEdge* coedge : Ring(loop->start)) difference -= coedge != nullptr;
  return difference == 0;
}
