#pragma once

#include "modeler/records/records.h"

constexpr std::size_t kMostBores = 40;  // in one filling: each is cut out of it

FRPosition MiddleOf(const MDLLoop* loop);
/// Leaves the bore open that has this mouth, above it and below.
bool CutBore(MOD_BODY& filling, const MDLLoop* mouth, double reach);
