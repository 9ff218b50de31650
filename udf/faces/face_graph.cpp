#include "udf/faces/face_graph.h"

#include <algorithm>
#include <cmath>
#include <deque>
#include <tuple>

#include "fr/topology.h"
#include "udf/faces/entity_ids.h"

namespace {

/// The number of each face's node, kept on the faces while a graph is built.
class FaceNumbers {
 public:
  explicit FaceNumbers(const MODENT_LIST& faces) : m_faces(faces) {
    int number = 0;
    for (const MOD_ENT& face : faces) AttachUdfEntityIdAttrib(face, number++);
  }
  ~FaceNumbers() {
    for (const MOD_ENT& face : m_faces) RemoveUdfEntityIdAttrib(face);
  }
  FaceNumbers(const FaceNumbers&) = delete;
  FaceNumbers& operator=(const FaceNumbers&) = delete;

 private:
  const MODENT_LIST& m_faces;
};

int NumberOf(const MOD_FACE& face) {
  const UdfEntityIdAttrib* const attrib = FindUdfEntityIdAttrib(face);
  return attrib ? attrib->Id : -1;
}

/// Whether the coedge is the first of its run in the order of the face with the smaller number. A
/// run all round a loop, such as the rim of a hole in several edges, starts where the loop does.
bool StartsRun(const MOD_COEDGE& coedge, int own, int other) {
  const MOD_COEDGE next = coedge.next();
  if (next == coedge) return true;
  const MOD_COEDGE before = own < other ? coedge.previous() : next;
  if (before.owner_face_partner() != coedge.owner_face_partner()) return true;
  const MOD_COEDGE first = own < other ? coedge : coedge.partner();
  return first == first.loop().start() && UdfBordersOneFace(first.loop());
}

MOD_COEDGE CoedgeEndingAt(const MOD_EDGE& edge, const MOD_VERTEX& vertex) {
  const MOD_COEDGE coedge = edge.coedge();
  return (edge.end_vertex() == vertex) == (coedge.sense() == 1) ? coedge : coedge.partner();
}

/// Rounding decides to which side a smooth edge seems to bend.
mil_ed_convexity BendOf(const MOD_EDGE& edge) {
  const mil_ed_convexity convexity = FREdgeUtil::GetMidConvexity(edge);
  return IsSmooth(convexity) ? mil_ed_convexity::smooth : convexity;
}

/// On the face that lies diagonally opposite at a corner of four edges.
MOD_COEDGE Opposite(const MOD_COEDGE& ending) {
  return ending.next().partner().next().partner();
}

/// The coedge from which a corner of four edges is read. It decides which two of the four faces get
/// an arc, so it must lie alike on every copy of the corner: at the edge that is convex, concave or
/// smooth unlike the others or, of two and two, the one that comes before its like. Where all are alike, as at the end
/// of a bevelled corner, on one of the two faces that look farther apart.
MOD_COEDGE LeadingCoedge(const MODENT_LIST& edges, const MOD_VERTEX& vertex) {
  const auto rank = [&](const MOD_COEDGE& ending) {
    const mil_ed_convexity bend = BendOf(ending.edge()), next = BendOf(ending.next().edge());
    const auto alike =
        std::count_if(edges.begin(), edges.end(), [&](const MOD_ENT& other) { return BendOf(other) == bend; });
    const double facing = ending.end_norm() % Opposite(ending).end_norm();
    return std::make_tuple(alike, bend, next != bend, next, std::round(facing / FR_RESANG));
  };
  MOD_COEDGE leading = CoedgeEndingAt(edges[0], vertex);
  for (const MOD_EDGE edge : edges) {
    const MOD_COEDGE ending = CoedgeEndingAt(edge, vertex);
    if (rank(ending) < rank(leading)) leading = ending;
  }
  return leading;
}

/// Whether the border of a face runs smoothly past the end of its coedge.
bool RunsOn(const MOD_COEDGE& ending) {
  return ending.end_dir() == ending.next().start_dir();
}

/// One of a face's two coedges at a corner, and how far it runs along the line in which the face would meet the one
/// diagonally opposite.
struct CornerSide {
  MOD_COEDGE coedge;
  double along;
  bool endsThere;
  bool IsConvex() const { return along > -FR_RESABS; }
};

/// Of equals the convex one, then the one that ends in the corner, so that it is always the same.
bool IsClearer(const CornerSide& side, const CornerSide& than) {
  const double difference = std::fabs(side.along) - std::fabs(than.along);
  return difference > FR_RESANG || (difference > -FR_RESANG && std::make_pair(side.IsConvex(), side.endsThere) >
                                                                   std::make_pair(than.IsConvex(), than.endsThere));
}

CornerSide SideOf(const MOD_COEDGE& ending, const MOD_COEDGE& opposite) {
  const FRUnitVector line = normalise(ending.end_norm() * opposite.end_norm());
  const CornerSide before{ending, ending.end_dir() % line, true},
      after{ending.next(), ending.next().start_dir() % line, false};
  return IsClearer(after, before) ? after : before;
}

MODENT_LIST FacesOf(const MOD_BODY& body) {
  MODENT_LIST faces;
  body.all_faces(faces);
  return faces;
}

/// An empty one for elements of another graph.
template <class Record>
const Record& RecordOf(const std::deque<Record>& records, int id) {
  static const Record none{};
  return id >= 0 && id < static_cast<int>(records.size()) ? records[static_cast<std::size_t>(id)] : none;
}

}  // namespace

/// By id. Objects of the kinds point to them.
struct UdfFaceGraph::Records {
  std::deque<UdfNodeRecord> nodes;
  std::deque<UdfArcRecord> arcs;
};

UdfFaceGraph::UdfFaceGraph(const MODENT_LIST& faces) : m_records(std::make_unique<Records>()) {
  make_undirected();
  if (faces.num_ents() == 0) return;
  const MOD_BODY body = MOD_FACE(faces[0]).body();
  const FRUtilAttribRun run(body);
  const FaceNumbers numbers(faces);

  for (const MOD_FACE face : faces) AddFace({face, ComputeFaceData(face)});

  MODENT_LIST edges, vertices;
  body.all_edges(edges);
  for (const MOD_EDGE edge : edges) {
    AddEdgeArc(edge);
    vertices.add(edge.start_vertex());
    vertices.add(edge.end_vertex());
  }
  for (const MOD_VERTEX vertex : vertices) AddVertexArc(vertex);
}

UdfFaceGraph::~UdfFaceGraph() = default;

UdfNodeRecord& UdfFaceGraph::Editable(const GTL::node& n) {
  return m_records->nodes[static_cast<std::size_t>(n.id())];
}
UdfArcRecord& UdfFaceGraph::Editable(const GTL::edge& e) {
  return m_records->arcs[static_cast<std::size_t>(e.id())];
}
const UdfNodeRecord& UdfFaceGraph::Record(const GTL::node& n) const {
  return RecordOf(m_records->nodes, n.id());
}
const UdfArcRecord& UdfFaceGraph::Record(const GTL::edge& e) const {
  return RecordOf(m_records->arcs, e.id());
}
const MOD_FACE& UdfFaceGraph::Face(const GTL::node& n) const {
  return Record(n).Face.Face;
}

UdfNodeRecord& UdfFaceGraph::AddFace(const UdfFace& face) {
  m_records->nodes.push_back({new_node(), face, {}, {}});
  return m_records->nodes.back();
}

UdfArcRecord& UdfFaceGraph::AddArc(const GTL::node& a, const GTL::node& b, const UdfArc& arc) {
  m_records->arcs.push_back({new_edge(a, b), arc, {}, {}});
  return m_records->arcs.back();
}

UdfArcRecord& UdfFaceGraph::AddContact(const MOD_COEDGE& coedge, int first, int second) {
  const UdfNodeRecord& a = m_records->nodes[static_cast<std::size_t>(first)];
  const UdfNodeRecord& b = m_records->nodes[static_cast<std::size_t>(second)];
  const UdfArcGeometry geometry = ComputeArcGeometry(coedge, a.Face.Data, b.Face.Data);
  return AddArc(a.Node, b.Node, {{coedge, a.Face.Face}, {coedge.partner(), b.Face.Face}, geometry});
}

void UdfFaceGraph::AddEdgeArc(const MOD_EDGE& edge) {
  const MOD_COEDGE coedge = edge.coedge();
  const int own = NumberOf(coedge.owner_face()), other = NumberOf(coedge.owner_face_partner());
  if (own >= 0 && other >= 0 && StartsRun(coedge, own, other)) AddContact(coedge, own, other);
}

void UdfFaceGraph::AddVertexArc(const MOD_VERTEX& vertex) {
  MODENT_LIST edges;
  if (vertex.all_edges(edges) != 4) return;
  MOD_COEDGE ending = LeadingCoedge(edges, vertex);
  if (RunsOn(ending) || RunsOn(Opposite(ending))) ending = ending.next().partner();
  const MOD_COEDGE opposite = Opposite(ending);
  const int own = NumberOf(ending.owner_face()), other = NumberOf(opposite.owner_face());
  if (own < 0 || other < 0 || parallel(ending.end_norm(), opposite.end_norm())) return;

  const CornerSide a = SideOf(ending, opposite), b = SideOf(opposite, ending);
  const CornerSide& side = IsClearer(b, a) ? b : a;
  const bool isOwn = &side == &a;
  AddContact(side.coedge, isOwn ? own : other, isOwn ? other : own).Arc.Geometry.Convexity = side.IsConvex() ? 0 : 1;
}

UdfPartGraph::UdfPartGraph(const MOD_BODY& body) : UdfFaceGraph(FacesOf(body)) {}

void UdfPartGraph::MarkNodes(const FRStlList<GTL::node>& nodes) {
  for (const GTL::node& n : nodes) m_marks[n] = 1;
}

bool UdfPartGraph::IsWanted(const FRStlList<GTL::node>& featureNodes) const {
  const auto isInFocus = [&](const GTL::node& n) { return m_focus.Contains(Face(n)); };
  return m_focus.Count() == 0 || std::any_of(featureNodes.begin(), featureNodes.end(), isInFocus);
}
