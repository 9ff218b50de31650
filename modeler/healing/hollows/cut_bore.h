#pragma once

#include "modeler/records/records.h"

FRPosition MiddleOf(const MDLLoop* loop);
/// Leaves the bore open that has this mouth, above it and below.
bool CutBore(MOD_BODY& filling, const MDLLoop* mouth, double reach);
