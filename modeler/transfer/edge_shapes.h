#pragma once

#include <TopoDS_Edge.hxx>
#include <TopoDS_Vertex.hxx>
#include <unordered_map>
#include <vector>

#include "modeler/records/records.h"

/// The edges and vertices of a shape to be. Seams of closed faces end on edges, which get
/// vertices there; so an edge may come in several pieces.
class EdgeShapes {
 public:
  /// `movable`: a closed edge may start anywhere, as nothing else ends in its vertex.
  void Add(const MDLEdge* edge, bool movable);
  /// Parameters of its vertices, rising.
  const std::vector<double>& StopsOf(const MDLEdge* edge) const { return m_edges.at(edge).stops; }

  enum class Cost { none, piece, sliver };
  /// What it would take to have a vertex at this parameter.
  Cost CostAt(const MDLEdge* edge, double t) const;
  void SplitAt(const MDLEdge* edge, double t);

  double ToleranceOf(const MDLEdge* edge) const { return m_edges.at(edge).tolerance; }
  /// At least this, whatever the edge says of itself.
  void Loosen(const MDLEdge* edge, double tolerance);

  struct Piece {
    TopoDS_Edge shape;  // FORWARD along the curve
    double low, high;
  };
  /// Rising. The first call for an edge makes them; it can't be split after that.
  const std::vector<Piece>& PiecesOf(const MDLEdge* edge);
  TopoDS_Vertex VertexOf(const MDLVertex* vertex);

 private:
  struct Entry {
    bool movable;
    double tolerance;
    std::vector<double> stops;  // rising, ends included
    std::vector<Piece> pieces;
  };
  std::unordered_map<const MDLEdge*, Entry> m_edges;
  std::unordered_map<const MDLVertex*, TopoDS_Vertex> m_vertices;
};
