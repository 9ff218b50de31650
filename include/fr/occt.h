#pragma once

#include <TopoDS_Shape.hxx>

#include "fr/modeler.h"

// The host's door: the only exported header that needs Open CASCADE.

/// The host's model as a body of ours. Face i of `all_faces` is face i of
/// `TopExp::MapShapes`. Null when the shape has no faces or edges.
FR_API MOD_BODY BodyFromShape(const TopoDS_Shape& shape);

/// The reverse; a null shape on failure.
FR_API TopoDS_Shape ShapeFromBody(const MOD_BODY& body);
