#pragma once

#include "holes/chaining/chainer.h"

/// Drops the rounded edges among toroidal features: those that run out into a cylinder which
/// is no hole.
void FilterToroidalFeatures(HoleFeatures& features);

/// Whether g is a parent, child or cross feature of f.
int AreFeaturesRelated(const FRHoleFeature* f, const FRHoleFeature* g);

/// Inside a chain, an intersecting feature that no end leads to becomes the parent.
void ResolveIntersections(const HoleChains& chains);
