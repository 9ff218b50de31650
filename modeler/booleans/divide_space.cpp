#include "modeler/booleans/divide_space.h"

#include <BRepAlgoAPI_Splitter.hxx>
#include <TopExp_Explorer.hxx>

#include "fr/occt.h"
#include "modeler/booleans/operand.h"
#include "modeler/records/guarded.h"

void DivideSpace(const MOD_BODY& solid, const MOD_BODY& body, MODENT_LIST& pieces) {
  if (!Live(solid) || !Live(body)) return;
  Guarded([&] {
    TopTools_ListOfShape space, faces;
    space.Append(WholeBody(solid.data()).shape.shape);
    faces.Append(PartNear(body.data(), solid.get_box()).shape.shape);
    BRepAlgoAPI_Splitter splitter;
    splitter.SetArguments(space);
    splitter.SetTools(faces);
    splitter.SetNonDestructive(true);
    splitter.Build();
    if (splitter.HasErrors()) return false;
    for (TopExp_Explorer piece(splitter.Shape(), TopAbs_SOLID); piece.More(); piece.Next())
      pieces.add(BodyFromShape(piece.Current()));
    return true;
  });
}
