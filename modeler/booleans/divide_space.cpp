#include "modeler/booleans/divide_space.h"

#include <TopExp_Explorer.hxx>

#include "fr/occt.h"
#include "modeler/booleans/split.h"
#include "modeler/records/guarded.h"

void DivideSpace(const MOD_BODY& solid, const MOD_BODY& body, MODENT_LIST& pieces) {
  if (!Live(solid) || !Live(body)) return;
  Guarded([&] {
    TopTools_ListOfShape faces;
    faces.Append(PartNear(body.data(), solid.get_box()).shape.shape);
    const Outcome divided = Split(WholeBody(solid.data()).shape.shape, faces);
    if (divided.shape.IsNull()) return false;
    for (TopExp_Explorer piece(divided.shape, TopAbs_SOLID); piece.More(); piece.Next())
      pieces.add(BodyFromShape(piece.Current()));
    return true;
  });
}
