#include <BRep_Builder.hxx>
#include <Geom_Plane.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <algorithm>

#include "fr/occt.h"
#include "modeler/boundary/parameter_curve.h"
#include "modeler/faces/external_loops.h"
#include "modeler/faces/face_moments.h"
#include "modeler/records/guarded.h"
#include "modeler/transfer/face_shape.h"
#include "modeler/transfer/solid_around.h"
#include "modeler/transfer/transfer.h"

namespace {

constexpr double kMargin = 1.5;     // on deviations found by samples
constexpr double kRounding = 1e-3;  // in which two ways to work out the same deviation differ

/// Faces that hang together across edges.
struct Shell {
  std::vector<MDLFace*> faces;
  bool closed = true;
};

class Exporter {
 public:
  Exporter(const std::vector<MDLFace*>& faces, const std::unordered_set<const MDLLoop*>& without, Seams seams)
      : m_faces(faces), m_without(without), m_seams(seams) {}

  BodyShape Run() {
    for (const MDLFace* face : m_faces) m_flat.push_back(Flatten(face, m_without));
    for (FlatFace& face : m_flat) CopySurface(face);
    AddEdges();
    for (FlatFace& face : m_flat) PlaceSeams(face, m_edges, m_seams);
    LoosenEdges();
    for (const FlatFace& face : m_flat) m_result.images[face.face].Append(MakeFace(face, m_edges));
    NoteEdges();
    m_result.shape = Assemble();
    return std::move(m_result);
  }

 private:
  /// Parameter curves hang on the surface object, so faces that share one would overwrite each other's: two of this
  /// body, or one of a body that is joined with it. On a plane these are the same.
  static void CopySurface(FlatFace& face) {
    if (!face.IsPlane()) face.surface = Handle(Geom_Surface)::DownCast(face.surface->Copy());
  }

  template <class Visit>
  void VisitSides(const Visit& visit) const {
    for (const FlatFace& face : m_flat)
      for (const FlatLoop& loop : face.loops)
        for (const FlatSide& side : loop.sides) visit(face, side);
  }

  void AddEdges() {
    std::unordered_set<const MDLEdge*> fixed;
    VisitSides([&](const FlatFace& face, const FlatSide& side) {
      if (!face.IsPlane() && !side.IsStraight()) fixed.insert(side.coedge->edge);
    });
    VisitSides([&](const FlatFace&, const FlatSide& side) {
      const MDLEdge* edge = side.coedge->edge;
      const bool closed = edge->start == edge->end && edge->curve->geom->IsPeriodic();
      const bool alone = !edge->start || edge->start->edges.size() == 1;
      m_edges.Add(edge, closed && alone && !fixed.count(edge));
    });
  }

  /// Files hold curves that leave their surfaces between the points where one looks, so
  /// the tolerance is that of the pieces as they will be.
  void LoosenEdges() {
    VisitSides([&](const FlatFace& face, const FlatSide& side) {
      const MDLEdge* edge = side.coedge->edge;
      const std::vector<double>& stops = m_edges.StopsOf(edge);
      double largest = 0;
      for (std::size_t i = 1; i < stops.size(); ++i)
        largest = std::max(largest, WayOff(face, side, stops[i - 1], stops[i]));
      if (largest > (1 - kRounding) * m_edges.ToleranceOf(edge)) m_edges.Loosen(edge, kMargin * largest);
    });
  }

  static double WayOff(const FlatFace& face, const FlatSide& side, double low, double high) {
    const Geom_Curve& curve = *side.coedge->edge->curve->geom;
    if (!face.IsPlane()) return Deviation(curve, *side.curve, *face.surface, low, high);
    constexpr int kSteps = 8;
    const gp_Pln plane = Handle(Geom_Plane)::DownCast(face.surface)->Pln();
    double largest = 0;
    for (int i = 0; i <= kSteps; ++i)
      largest = std::max(largest, plane.Distance(curve.Value(low + (high - low) * i / kSteps)));
    return largest;
  }

  void NoteEdges() {
    VisitSides([&](const FlatFace&, const FlatSide& side) {
      const MDLEdge* edge = side.coedge->edge;
      TopTools_ListOfShape& images = m_result.images[edge];
      if (!images.IsEmpty()) return;
      for (const auto& piece : m_edges.PiecesOf(edge)) images.Append(piece.shape);
      for (const MDLVertex* vertex : {edge->start, edge->end})
        if (vertex && m_result.images[vertex].IsEmpty()) m_result.images[vertex].Append(m_edges.VertexOf(vertex));
    });
  }

  // ---- shells and solids

  std::vector<Shell> Shells() const {
    std::unordered_set<const MDLFace*> open(m_faces.begin(), m_faces.end());
    std::vector<Shell> shells;
    for (MDLFace* seed : m_faces) {
      if (!open.erase(seed)) continue;
      Shell shell{{seed}};
      for (std::size_t i = 0; i < shell.faces.size(); ++i)
        for (const MDLLoop* loop = shell.faces[i]->loops; loop; loop = loop->next) {
          if (m_without.count(loop)) continue;
          for (const MDLCoEdge* coedge : Ring(loop->start)) {
            const MDLCoEdge* partner = coedge->partner[0];
            if (!partner || m_without.count(partner->loop) || !m_result.images.count(partner->loop->face))
              shell.closed = false;
            else if (open.erase(partner->loop->face))
              shell.faces.push_back(partner->loop->face);
          }
        }
      shells.push_back(std::move(shell));
    }
    return shells;
  }

  TopoDS_Shape ShapeOfShell(const Shell& from) const {
    BRep_Builder builder;
    TopoDS_Shell shell;
    builder.MakeShell(shell);
    for (const MDLFace* face : from.faces) builder.Add(shell, m_result.images.at(face).First());
    shell.Closed(from.closed);
    return shell;
  }

  static TopoDS_Solid SolidOf(const TopoDS_Shape& shell) {
    BRep_Builder builder;
    TopoDS_Solid solid;
    builder.MakeSolid(solid);
    builder.Add(solid, shell);
    return solid;
  }

  TopoDS_Shape Assemble() const {
    const std::vector<Shell> shells = Shells();
    std::vector<TopoDS_Shape> parts;
    if (shells.size() == 1) {
      parts.push_back(ShapeOfShell(shells.front()));
      if (shells.front().closed) parts.front() = SolidOf(parts.front());
    } else {
      parts = AssembleSeveral(shells);
    }
    if (parts.size() == 1) return parts.front();
    BRep_Builder builder;
    TopoDS_Compound all;
    builder.MakeCompound(all);
    for (const TopoDS_Shape& part : parts) builder.Add(all, part);
    return all;
  }

  /// A closed shell that looks inwards is a void of the solid around it.
  std::vector<TopoDS_Shape> AssembleSeveral(const std::vector<Shell>& shells) const {
    std::vector<TopoDS_Shape> sheets, solids, voids;
    SolidsAround around;
    for (const Shell& from : shells) {
      const TopoDS_Shape shell = ShapeOfShell(from);
      if (!from.closed) {
        sheets.push_back(shell);
      } else if (LooksInwards(from, shell)) {
        voids.push_back(shell);
      } else {
        solids.push_back(SolidOf(shell));
        around.Add(solids.back());
      }
    }
    std::vector<int> places;  // of all voids before the first one goes into its solid, which is then another shape
    for (const TopoDS_Shape& hollow : voids)
      places.push_back(
          around.IndexOf(BRep_Tool::Pnt(TopoDS::Vertex(TopExp_Explorer(hollow, TopAbs_VERTEX).Current()))));
    for (std::size_t i = 0; i < voids.size(); ++i) {
      if (places[i] < 0)
        solids.push_back(SolidOf(voids[i]));
      else
        BRep_Builder().Add(solids[places[i]], voids[i]);
    }
    solids.insert(solids.end(), sheets.begin(), sheets.end());
    return solids;
  }

  /// By its volume, which is known. Where loops are left out it isn't.
  bool LooksInwards(const Shell& from, const TopoDS_Shape& shell) const {
    if (!m_without.empty()) {
      BRepClass3d_SolidClassifier classifier(SolidOf(shell));
      classifier.PerformInfinitePoint(FR_KERN_RESABS);
      return classifier.State() == TopAbs_IN;
    }
    const FRPosition apex = MomentsOf(from.faces.front()).origin;
    double volume = 0;
    for (const MDLFace* face : from.faces) volume += MomentsOf(face).Volume(apex);
    return volume < 0;
  }

  const std::vector<MDLFace*>& m_faces;
  const std::unordered_set<const MDLLoop*>& m_without;
  const Seams m_seams;
  std::vector<FlatFace> m_flat;
  EdgeShapes m_edges;
  BodyShape m_result;
};

/// Bodies without faces.
BodyShape ShapeOfWire(const MDLBody* body) {
  BodyShape result;
  EdgeShapes edges;
  BRep_Builder builder;
  TopoDS_Compound all;
  builder.MakeCompound(all);
  for (const MDLEdge* edge : InOrder(body->edges)) {
    if (!edge->curve) throw Standard_Failure("an edge without a curve");
    edges.Add(edge, false);
    const TopoDS_Edge shape = edges.PiecesOf(edge).front().shape;
    result.images[edge].Append(shape);
    builder.Add(all, shape);
  }
  for (const MDLVertex* vertex : InOrder(body->vertices)) result.images[vertex].Append(edges.VertexOf(vertex));
  result.shape = all;
  return result;
}

}  // namespace

const TopTools_ListOfShape& BodyShape::Images(const MDLEntity* record) const {
  static const TopTools_ListOfShape none;
  const auto it = images.find(record);
  return it == images.end() ? none : it->second;
}

BodyShape ShapeOf(const std::vector<MDLFace*>& faces, const std::unordered_set<const MDLLoop*>& without, Seams seams) {
  return Guarded([&] { return Exporter(faces, without, seams).Run(); });
}

BodyShape ShapeOf(const MDLBody* body) {
  std::vector<MDLFace*> faces;
  for (MDLFace* face : InOrder(body->faces)) faces.push_back(face);
  return faces.empty() ? Guarded([&] { return ShapeOfWire(body); }) : ShapeOf(faces);
}

TopoDS_Shape ShapeFromBody(const MOD_BODY& body) {
  const MDLBody* record = Live(body);
  return record ? ShapeOf(record).shape : TopoDS_Shape();
}
