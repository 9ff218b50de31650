#pragma once

#include "fr/cfl.h"

// What somebody measures on fillets and chamfers.

/// The ball that rolls between the supports of a fillet. Its surface is often a spline that comes near it only, but it
/// touches them where the ball does. 0 for other surfaces, which are exact, and where the ball doesn't stay the same.
double RadiusOfBall(const CflFeature& fillet);

struct ChamferSize {
  double width, angle1, angle2;
};

ChamferSize SizeOf(const CflFeature& chamfer);
/// On the support where it is smaller, from the edge that was there. The chamfer has two.
double WidthOnSupport(const CflFeature& feature, const ChamferSize& size);
