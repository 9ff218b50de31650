#pragma once

#include "modeler/booleans/operand.h"

/// A stretch of a ring: an edge of the result, or all the pieces in which an unchanged edge
/// of the body came back.
struct RingSide {
  int edge;    // in the tables
  bool along;  // the way that the record runs
};

/// Which record of the body each entity of a result keeps, and what is as it was. Worked
/// out before anything is written. Indices are those of the tables.
class KeptRecords {
 public:
  KeptRecords(const ShapeTopology& tables, const Origins& origins, const Operand& body);

  MDLFace* FaceOf(int face) const { return m_faces[face]; }  // null for a new one
  MDLEdge* EdgeOf(int edge) const { return m_edges[edge]; }
  /// The faces of the shape that make up this one.
  const std::vector<int>& MembersOf(int face) const { return m_members[face]; }

  /// The whole edge came back, along the curve and between the vertices that it had.
  bool IsIntact(int edge) const { return m_intact[edge]; }
  /// The face has the boundary that it had, coedge for coedge.
  bool IsUnchanged(int face) const { return m_unchanged[face]; }
  /// The edge's parameter in the shape rises in the direction of its record.
  bool Rises(int edge) const { return m_rises[edge]; }

  std::vector<RingSide> SidesOf(int firstCoedge) const;

 private:
  bool IsOwn(const MDLEntity* record) const { return record && record->body == m_body.body; }
  bool IsUsed(std::size_t edge) const { return !m_t.edges[edge].gone && !m_t.edges[edge].coedges.empty(); }
  void ClaimEdges();
  void ClaimFaces();
  bool ComesBackWhole(const MDLEdge* edge, const std::vector<int>& pieces) const;
  bool HasSameBoundary(int face, const MDLFace* record) const;
  const MDLCoEdge* CoedgeOn(const MDLFace* face, const RingSide& side) const;
  int Largest(const std::vector<int>& faces) const;

  const ShapeTopology& m_t;
  const Origins& m_origins;
  const Operand& m_body;
  std::vector<int> m_ends;  // of edges at each vertex
  std::vector<MDLFace*> m_faces;
  std::vector<MDLEdge*> m_edges;
  std::vector<std::vector<int>> m_members;
  std::vector<bool> m_intact, m_rises, m_unchanged;
};

/// Whether the shape's vertex lies elsewhere than the record.
bool HasMoved(const TopoDS_Vertex& shape, const MDLVertex* record);
