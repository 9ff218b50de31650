#include "modeler/booleans/split.h"

#include <BRepAlgoAPI_Splitter.hxx>

Outcome Split(const TopoDS_Shape& shape, const TopTools_ListOfShape& blades, double play) {
  TopTools_ListOfShape arguments;
  arguments.Append(shape);
  BRepAlgoAPI_Splitter splitter;
  splitter.SetArguments(arguments);
  splitter.SetTools(blades);
  splitter.SetNonDestructive(true);
  splitter.SetFuzzyValue(play);
  splitter.Build();
  if (splitter.HasErrors()) return {};
  return {splitter.Shape(), splitter.History()};
}
