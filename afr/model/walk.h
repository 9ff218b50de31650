#pragma once

#include <vector>

#include "fr/afr/boundary.h"

/// The coedges of a ring, from the loop's first.
std::vector<AFR_COEDGE*> Ring(const AFR_LOOP* loop);
/// The same seen through fillets: without coedges that are there only because of one.
std::vector<AFR_COEDGE*> RingThroughFillets(const AFR_LOOP* loop);
