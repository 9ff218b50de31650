#pragma once

#include "fr/modeler.h"

/// The lengths of the turns of a surface in u and v; 0 in a direction in which it does not close.
struct Periods {
  double u = 0.0;
  double v = 0.0;
};

Periods PeriodsOf(const MOD_SURFACE& surface);
/// Only of the directions in which the face itself goes all the way round.
Periods PeriodsOf(const MOD_FACE& face);

/// The whole turns that bring a parameter nearest to another.
double TurnsTowards(double target, double from, double period);
