#include "fr/modeler/operations.h"

namespace {

MIL_MODELER factory;

}  // namespace

// An address constant, so that other static objects may use the factory while they are made.
MIL_MODELER* const mil_modeler = &factory;

void MIL_MODELER::init(const void*) {}
