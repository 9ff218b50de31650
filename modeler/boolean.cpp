#include <BRepAlgoAPI_Cut.hxx>
#include <BRepAlgoAPI_Fuse.hxx>

#include "modeler/edit.h"
#include "modeler/guarded.h"
#include "modeler/write_back.h"

namespace {

/// Runs the algorithm on shapes of both bodies; a null outcome when it reports errors.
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

template <class Operation>
int Change(const MOD_BODY& target, const MOD_BODY& other, bool turned, MODENT_LIST* touched) {
  MDLBody *body = Live(target), *tool = Live(other);
  if (!body || !tool || body == tool) return 0;
  return Guarded([&] {
    const Operand whole = WholeBody(body), cutter = WholeBody(tool);
    if (whole.shape.shape.IsNull() || cutter.shape.shape.IsNull()) return 0;
    Operation operation;
    const Outcome outcome = Run(operation, whole.shape.shape, cutter.shape.shape);
    if (outcome.shape.IsNull()) return 0;

    EditScope scope(body);
    std::vector<MDLFace*> changed;
    if (!WriteBack(whole, outcome, &cutter, turned, changed)) return 0;
    for (MDLFace* face : changed)
      if (touched) touched->add(MOD_FACE(face));
    KillBody(tool);
    return scope.Keep();
  });
}

}  // namespace

int MOD_BODY::unite(const MOD_BODY& tool, MODENT_LIST* touched) {
  return Change<BRepAlgoAPI_Fuse>(*this, tool, false, touched);
}

int MOD_BODY::subtract(const MOD_BODY& tool, MODENT_LIST* results, MODENT_LIST* touched) {
  if (!Change<BRepAlgoAPI_Cut>(*this, tool, true, touched)) return 0;
  if (results) results->add(*this);
  return 1;
}
