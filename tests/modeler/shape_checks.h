#pragma once

#include <TopoDS_Shape.hxx>

#include "fr/modeler.h"

// What Open CASCADE says of a result: measures that owe nothing to the layer's own.

double OcctVolumeOf(const TopoDS_Shape& shape);
double OcctVolumeOf(const MOD_BODY& body);
bool IsValid(const MOD_BODY& body);
