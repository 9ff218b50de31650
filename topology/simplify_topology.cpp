#include "fr/topology/region.h"
#include "fr/topology/sheet_util.h"
#include "topology/coedges.h"
#include "topology/reset_geometry.h"

// Merges the faces of a sheet by removing the edges between them. First each inner edge goes: it
// makes one face of two, or opens a slit when that has happened over another edge. Then the
// border's edges are joined at vertices where only inner edges had made a corner.

namespace {

using Faces = AFREntList<FRFACE>;
using Edges = AFREntList<FREDGE>;
using Vertices = AFREntList<FRVERTEX>;

Edges EdgesBetween(const Faces& faces) {
  Edges between;
  for (const MOD_FACE face : faces) {
    MODENT_LIST edges;
    face.all_edges(edges);
    for (const MOD_EDGE edge : edges) {
      const MOD_COEDGE c = edge.coedge();
      if (faces.Contains(c.owner_face()) && faces.Contains(c.owner_face_partner())) between.AddUnique(edge);
    }
  }
  return between;
}

/// Border vertices at which an edge arrives from inside.
Vertices VerticesWithInnerEdges(const Faces& faces) {
  Vertices vertices;
  const FRRegion region(faces);
  for (const FRBoundary* loop : region.GetOuterLoops()) {
    AFREntList<FRCOEDGE> coedges;
    loop->GetBoundaryCoedges(coedges);
    for (const MOD_COEDGE c : coedges) {
      if (!coedges.Contains(c.next())) vertices.AddUnique(c.GetEndVertex());
    }
  }
  return vertices;
}

/// Strikes the face that this costs off the list. 0 for an edge that has more than two sides.
int RemoveInnerEdge(const MOD_EDGE& edge, Faces& faces) {
  const MOD_FACE gone = edge.coedge().owner_face();
  if (gone == edge.coedge().owner_face_partner()) {
    MOD_LOOP cutOff;
    return MilEulerOperators::DeleteEdgeSplitLoop(edge, cutOff);
  }
  faces.Remove(gone);
  return MilEulerOperators::DeleteEdgeMergeFaces(edge, gone);
}

int ContinuesCurve(const MOD_EDGE& edge, const MOD_EDGE& next) {
  const MOD_CURVE curve = edge.geometry();
  for (const FRPosition& point : {next.start_pos(), next.mid_pos(), next.end_pos()}) {
    if (!curve.TestPointOnCurve(point, 1)) return 0;
  }
  return 1;
}

void JoinBorderEdges(const MOD_FACE& face, const Vertices& useless) {
  for (const MOD_COEDGE& c : CoedgesOf(face)) {
    const MOD_COEDGE next = c.next();
    if (!c.is_live() || !useless.Contains(c.GetEndVertex())) continue;
    if (c.partner().previous() != next.partner() || !ContinuesCurve(next.edge(), c.edge())) continue;
    MilEulerOperators::DeleteVertexMergeEdges(c.GetEndVertex(), next.edge());
  }
}

/// Lets the face's surface reach as far as its new outline, and works out the outline afresh.
int ExtendFace(const MOD_FACE& face, const MOD_BODY& body) {
  MOD_SURFACE surface;
  mil_modeler->CreateExtendedSurface(body, face.geometry(), FRBox(), surface);
  MilSetGeometry::SetFaceGeometry(face, surface, face.sense());

  MODENT_LIST edges, vertices;
  AddBorder(face, edges, vertices);
  return ResetGeometry(edges, vertices);
}

int Simplify(MOD_BODY& sheet) {
  MODENT_LIST changing[3];
  sheet.all_faces(changing[0]);
  sheet.all_edges(changing[1]);
  sheet.all_vertices(changing[2]);
  if (!sheet.Stamp(changing)) return 0;

  Faces faces, remaining;
  for (const MOD_FACE face : changing[0]) faces.Append(face);
  if (!FRSimplifyTopology::MergeFacesOfRegion(faces, remaining)) return 0;
  return remaining.Count() != 1 || ExtendFace(remaining[0], sheet);
}

}  // namespace

int FRSimplifyTopology::SimplifySheetBody(MOD_BODY& sheet) {
  MilRollback rollback;
  rollback.SetMark(sheet);
  const int simplified = Simplify(sheet);
  if (!simplified) rollback.Rollback(sheet);
  rollback.DeleteMark(sheet);
  return simplified;
}

int FRSimplifyTopology::MergeFacesOfRegion(const AFREntList<FRFACE>& faces, AFREntList<FRFACE>& remaining) {
  Faces working = faces;
  const Vertices useless = VerticesWithInnerEdges(working);
  for (const MOD_EDGE edge : EdgesBetween(working)) {
    if (edge.is_live() && !RemoveInnerEdge(edge, working)) return 0;
  }
  for (const MOD_FACE face : working) JoinBorderEdges(face, useless);
  remaining = working;
  return 1;
}

int FRSheetUtil::GetBoxSheetIntersection(const FRBox& box, const MOD_BODY& sheet, MOD_BODY& result) {
  return sheet.isNULL() ? 0 : mil_modeler->CreateSheetFromSurface(box, sheet, result);
}
