#include <BRepAlgoAPI_Section.hxx>
#include <TopExp.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS.hxx>

#include "fr/occt.h"
#include "modeler/records/guarded.h"
#include "modeler/transfer/transfer.h"

namespace {

/// The faces that meet in an edge; null where one only touches the other with its border.
struct FacePair {
  TopoDS_Shape first, second;
  bool operator==(const FacePair& other) const { return first.IsSame(other.first) && second.IsSame(other.second); }
};

/// One edge for each smooth stretch on one pair of faces, whatever seams lie across it.
void JoinStretches(MDLBody* wire, const std::unordered_map<const MDLEdge*, FacePair>& pairs) {
  std::vector<MDLVertex*> vertices;
  for (MDLVertex* vertex : InOrder(wire->vertices)) vertices.push_back(vertex);
  for (MDLVertex* vertex : vertices)
    if (vertex->edges.size() == 2 && pairs.at(vertex->edges[0]) == pairs.at(vertex->edges[1])) JoinEdgesAt(vertex);
}

}  // namespace

int MOD_BODY::GetIntersectionEdges(const MOD_BODY& other, MODENT_LIST& edges, MOD_BODY& result) const {
  const MDLBody *first = Live(*this), *second = Live(other);
  result = MOD_BODY();
  if (!first || !second) return 0;
  return Guarded([&] {
    const TopoDS_Shape shapes[] = {ShapeOf(first).shape, ShapeOf(second).shape};
    if (shapes[0].IsNull() || shapes[1].IsNull()) return 0;
    BRepAlgoAPI_Section section(shapes[0], shapes[1], false);
    section.SetNonDestructive(true);
    section.Build();
    if (section.HasErrors()) return 0;

    const MOD_BODY wire = BodyFromShape(section.Shape());
    if (wire.isNULL()) return 1;
    TopTools_IndexedMapOfShape pieces;
    TopExp::MapShapes(section.Shape(), TopAbs_EDGE, pieces);
    std::unordered_map<const MDLEdge*, FacePair> pairs;
    int i = 0;
    for (const MDLEdge* edge : InOrder(wire.data()->edges)) {
      FacePair& pair = pairs[edge];
      section.HasAncestorFaceOn1(pieces(++i), pair.first);
      section.HasAncestorFaceOn2(pieces(i), pair.second);
    }
    JoinStretches(wire.data(), pairs);
    wire.all_edges(edges);
    result = wire;
    return 1;
  });
}
