#pragma once

#include "fr/topology.h"
#include "tests/solids.h"

// What the tests of this module say about bodies.

/// A point at 45 degrees on a circle of radius 10.
const double kHalf = 10 * std::sqrt(0.5);

/// The side of the edge at `point` that belongs to the face.
inline MOD_COEDGE CoedgeAt(const MOD_BODY& body, const MOD_FACE& face, const FRPosition& point) {
  const MOD_COEDGE c = EdgeAt(body, point).coedge();
  return c.owner_face() == face ? c : c.partner();
}

template <class Handle>
AFREntList<Handle> ListOf(const MODENT_LIST& entities) {
  AFREntList<Handle> list;
  for (int i = 0; i < entities.num_ents(); ++i) list.Append(entities[i]);
  return list;
}

template <class Handle>
int HoldSame(const AFREntList<Handle>& a, const AFREntList<Handle>& b) {
  return a.Count() == b.Count() && a.ContainsAll(b);
}

/// A quarter of a round bar, in the quadrant of this point.
inline Part Quarter(double diameter, double height, int x, int y) {
  const double r = diameter;
  return Cylinder(diameter, height) - Block(r, 2 * r, height).At(-x * r / 2, 0) -
         Block(2 * r, r, height).At(0, -y * r / 2);
}
