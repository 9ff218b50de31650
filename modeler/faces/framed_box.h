#pragma once

#include <gp_Trsf.hxx>

#include "modeler/records/records.h"

/// The tight boxes of a face and of a loop's edges as they lie after this motion. What is measured in a frame of the
/// part's own is the same wherever the part lies.
FRBox BoxIn(const gp_Trsf& toFrame, const MDLFace* face);
FRBox BoxIn(const gp_Trsf& toFrame, const MDLLoop* loop);
