#pragma once

#include "fr/afr.h"

/// Makes the face a fillet face if the marks of fillet and chamfer recognition say that it is
/// one, and if it can be seen through: without holes in it, and with springs that run unbroken.
/// Chamfers along a cliff only end at a face: they are bound where the whole body is looked at.
void BindFillet(AFR_FACE& face, bool withCliffChamfers);
