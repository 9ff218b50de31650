#pragma once

#include "../shapes.h"

/// A slot or step that comes out at both ends has its axis, and what counts as depth, along its run.
bool RunsAlong(const Shape& shape);
/// Its walls may wind on their way through the part, so that it is measured by its mouth.
bool IsPassage(const Shape& shape);
/// Its kind and sizes, with the faces that are seen as its own.
void PrintLine(const Shape& shape, const Faces& faces, const Part& part);
