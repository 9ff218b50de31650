#pragma once

#include <gp_Trsf.hxx>

#include "modeler/healing/requests/face_groups.h"

/// The solid between those of the faces that face each other along `way`. Null when there is none, or Open CASCADE
/// can't find it.
MOD_BODY SpaceBetween(const FaceGroup& walls, const FRUnitVector& way);
