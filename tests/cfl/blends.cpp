/*
 * Builds test parts with Open CASCADE directly, where one call must round several edges or split
 * them, and checks bodies for leftover attributes. Edges are named by a point on them, so callers
 * need no topology. The results are wrapped as parts again.
 */
#include "tests/cfl/blends.h"

#include <BRepAlgoAPI_BuilderAlgo.hxx>
#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRepExtrema_DistShapeShape.hxx>
#include <BRepFilletAPI_MakeFillet.hxx>
#include <TColgp_Array1OfPnt2d.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>

Part Rounded(const Part& part, const std::vector<Rounding>& rounds) {
  const TopoDS_Shape shape = part.Shape();
  BRepFilletAPI_MakeFillet fillet(shape);
  for (const Rounding& round : rounds) {
    const TopoDS_Vertex point = BRepBuilderAPI_MakeVertex(gp_Pnt(round.edge.x(), round.edge.y(), round.edge.z()));
    // The first edge within 1e-6 of the point wins. A point at a corner would match several, so
    // callers should name one inside the edge.
    TopoDS_Edge edge;
    for (TopExp_Explorer it(shape, TopAbs_EDGE); it.More() && edge.IsNull(); it.Next())
      if (BRepExtrema_DistShapeShape(point, it.Current()).Value() < 1e-6) edge = TopoDS::Edge(it.Current());
    const int count = static_cast<int>(round.radii.size());
    if (count == 1) {
      fillet.Add(round.radii[0], edge);
      continue;
    }
    // The law pairs a position from 0 to 1 with a radius: three radii sit at 0, 0.5 and 1. A
    // single radius has left the loop by now, as it would divide by zero here.
    TColgp_Array1OfPnt2d law(1, count);
    for (int i = 0; i < count; ++i) law(i + 1) = gp_Pnt2d(double(i) / (count - 1), round.radii[std::size_t(i)]);
    fillet.Add(law, edge);
  }
  return Part(fillet.Shape());
}

Part Cut(const Part& part, const std::vector<FRPosition>& edges) {
  TopTools_ListOfShape pieces;
  pieces.Append(part.Shape());
  for (const FRPosition& point : edges)
    pieces.Append(BRepBuilderAPI_MakeVertex(gp_Pnt(point.x(), point.y(), point.z())).Shape());
  // The general fuse splits each edge at the vertices that lie on it. Its result is a compound,
  // from which the solid is taken out again.
  BRepAlgoAPI_BuilderAlgo cut;
  cut.SetArguments(pieces);
  cut.Build();
  return Part(TopExp_Explorer(cut.Shape(), TopAbs_SOLID).Current());
}

bool IsClean(const MOD_BODY& body) {
  MODENT_LIST entities, edges;
  body.all_faces(entities);
  body.all_edges(edges);
  // One list serves both kinds, so each attribute type is looked for on faces and edges alike.
  entities.add(edges);
  for (int i = 0; i < entities.num_ents(); ++i)
    for (const AnyAttributeType* type : std::initializer_list<const AnyAttributeType*>{
             &g_cflEdgeAttribType, &g_cflFaceAttribType, &g_cflFeatureFaceAttribType, &g_cflChainAttribType})
      if (type->IsOn(entities[i])) return false;
  return true;
}
