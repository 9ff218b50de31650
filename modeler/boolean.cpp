#include <BRepAlgoAPI_Cut.hxx>
#include <BRepAlgoAPI_Fuse.hxx>
#include <algorithm>

#include "modeler/edit.h"
#include "modeler/guarded.h"
#include "modeler/lumps.h"
#include "modeler/write_back.h"

namespace {

constexpr double kNarrow = 100 * FR_RESABS;  // a piece of a sheet that nobody meant

Outcome Run(BRepAlgoAPI_BooleanOperation& operation, const TopoDS_Shape& body, const TopoDS_Shape& tool) {
  TopTools_ListOfShape arguments, tools;
  arguments.Append(body);
  tools.Append(tool);
  operation.SetArguments(arguments);
  operation.SetTools(tools);
  operation.SetNonDestructive(true);
  operation.Build();
  if (operation.HasErrors()) return {};
  return {operation.Shape(), operation.History()};
}

bool IsNarrow(const MOD_FACE& face) {
  MODENT_LIST edges;
  face.all_edges(edges);
  double border = 0;
  for (int i = 0; i < edges.num_ents(); ++i) border += MOD_EDGE(edges[i]).length();
  return 2 * face.area(FR_RESANG) < kNarrow * border;
}

/// Takes a face out of a sheet; its neighbours end there.
void DropFace(MDLFace* face) {
  std::vector<MDLEdge*> edges;
  for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
    for (const MDLCoEdge* coedge : Ring(loop->start)) edges.push_back(coedge->edge);
  Kill(face);
  for (MDLEdge* edge : edges) {
    if (!edge->live || !edge->coedges.empty()) continue;
    MDLVertex* const ends[] = {edge->start, edge->end};
    Kill(edge);
    for (MDLVertex* vertex : ends)
      if (vertex && vertex->live && vertex->edges.empty()) Kill(vertex);
  }
}

/// Sheets that meet above one another never have quite the same outline.
void DropNarrowFaces(MDLBody* sheet, std::vector<MDLFace*>& touched) {
  std::vector<MDLFace*> narrow;
  for (MDLFace* face : InOrder(sheet->faces))
    if (IsNarrow(MOD_FACE(face))) narrow.push_back(face);
  for (MDLFace* face : narrow) {
    touched.erase(std::remove(touched.begin(), touched.end(), face), touched.end());
    DropFace(face);
  }
}

template <class Operation>
int Change(const MOD_BODY& target, const MOD_BODY& other, bool cuts, std::vector<MOD_BODY>* lumps,
           MODENT_LIST* touched) {
  MDLBody *body = Live(target), *tool = Live(other);
  if (!body || !tool || body == tool) return 0;
  return Guarded([&] {
    const Operand whole = WholeBody(body), second = WholeBody(tool);
    if (whole.shape.shape.IsNull() || second.shape.shape.IsNull()) return 0;
    Operation operation;
    const Outcome outcome = Run(operation, whole.shape.shape, second.shape.shape);
    if (outcome.shape.IsNull()) return 0;

    EditScope scope(body);
    std::vector<MDLFace*> changed;
    if (!WriteBack(whole, outcome, &second, cuts, changed)) return 0;
    if (cuts && !IsSolid(whole)) DropNarrowFaces(body, changed);
    if (lumps && CountShells(body) > 1) *lumps = CopyLumps(body);
    if (touched)
      for (MDLFace* face : changed) touched->add(MOD_FACE(face));
    KillBody(tool);
    return scope.Keep();
  });
}

}  // namespace

int MOD_BODY::unite(const MOD_BODY& tool, MODENT_LIST* touched) {
  return Change<BRepAlgoAPI_Fuse>(*this, tool, false, nullptr, touched);
}

int MOD_BODY::subtract(const MOD_BODY& tool, MODENT_LIST* results, MODENT_LIST* touched) {
  std::vector<MOD_BODY> lumps;
  if (!Change<BRepAlgoAPI_Cut>(*this, tool, true, results ? &lumps : nullptr, touched)) return 0;
  if (lumps.size() > 1) {
    for (const MOD_BODY& lump : lumps) results->add(lump);
    delete_body();
  } else if (results && num_faces() > 0) {
    results->add(*this);
    for (MOD_BODY& lump : lumps) lump.delete_body();  // a void is no lump of its own
  }
  return 1;
}
