#pragma once

#include <TopoDS_Shape.hxx>
#include <gp_Trsf.hxx>

#include "modeler/records/records.h"

/// The face's surface over a region of the frame, as far as it goes there; closed directions go all round. Null when it
/// can't be made.
TopoDS_Shape SheetOver(MDLFace* face, const gp_Trsf& toFrame, const FRBox& region);
