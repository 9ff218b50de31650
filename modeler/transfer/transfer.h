#pragma once

#include <TopTools_ListOfShape.hxx>
#include <TopoDS_Edge.hxx>
#include <TopoDS_Face.hxx>
#include <TopoDS_Vertex.hxx>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "modeler/records/records.h"

// The way between bodies and Open CASCADE's shapes. Import and export use it, and so does
// every heavy operation: body -> shape, algorithm, result -> tables -> old and new records.

// ---- shape -> tables -> records

/// The topology of a shape in the layer's terms: rings of coedges, face on the left seen
/// from outside, without seams and degenerate edges. Everything is named by its index.
struct ShapeTopology {
  struct Face {
    TopoDS_Face shape;
    std::vector<int> loops;  // a coedge of each
    int into = -1;           // the face that this one was merged into
  };
  struct CoEdge {
    int edge, face, next;
    int across;  // the way on when the edge is gone: the coedge on its other side, or itself
    bool along;  // runs from the edge's start to its end
  };
  struct Edge {
    TopoDS_Edge shape;         // FORWARD
    int start = -1, end = -1;  // vertices
    std::vector<int> coedges;
    bool gone = false;  // seam, degenerate or dropped
  };
  struct Vertex {
    TopoDS_Vertex shape;
    bool stripped = false;  // an edge that is gone ended here
  };
  // Faces, edges and vertices are numbered as in TopExp::MapShapes.
  std::vector<Face> faces;
  std::vector<CoEdge> coedges;
  std::vector<Edge> edges;
  std::vector<Vertex> vertices;
};
ShapeTopology ReadTopology(const TopoDS_Shape& shape);

/// Lets each ring go on to the edge that comes next around the vertex, where several pass
/// one. True when that changes any: the loops have to be found anew.
bool OrderCorners(ShapeTopology& topology);

/// Takes edges out of their rings. The faces on the two sides of each become one, under
/// the lower index.
void DropEdges(ShapeTopology& topology, const std::vector<int>& edges);

/// Geometry of a record as the shape has it, in the layer's exact forms. The range runs
/// with the edge's FORWARD direction; the vertices are the caller's to set.
void TakeGeometry(MDLFace* face, const TopoDS_Face& shape);
void TakeGeometry(MDLEdge* edge, const TopoDS_Edge& shape);
/// The edge's curve in the parameters of the coedge's face, if the shape has one that still
/// fits the geometry of the records.
void TakeParameterCurve(MDLCoEdge* coedge, const TopoDS_Edge& edge, const TopoDS_Face& face);

/// Makes one edge of the two that meet at the vertex when no third does and one continues
/// the other smoothly. The longer one survives, or the one named; an edge that closes keeps
/// its last vertex.
bool JoinEdgesAt(MDLVertex* vertex, const MDLEdge* survivor = nullptr);
/// Between faces a line or circle goes on behind the vertex: some files give every edge in pieces.
bool DividesOneCurve(const MDLVertex* vertex);

// ---- records -> shape

/// A body, or some of its faces, as a shape, and what became of each record.
struct BodyShape {
  TopoDS_Shape shape;  // null on failure
  /// Faces, edges and vertices; more than one piece where the shape had to be split, none
  /// for an entity that was left out. Seams are nobody's image.
  std::unordered_map<const MDLEntity*, TopTools_ListOfShape> images;

  const TopTools_ListOfShape& Images(const MDLEntity* record) const;
};
/// Where closed faces are cut open: where edges have their vertices, or away from them.
enum class Seams { atVertices, elsewhere };
BodyShape ShapeOf(const MDLBody* body);
/// These faces alone, without the loops named: a sheet where their neighbours are missing.
BodyShape ShapeOf(const std::vector<MDLFace*>& faces, const std::unordered_set<const MDLLoop*>& without = {},
                  Seams seams = Seams::atVertices);
