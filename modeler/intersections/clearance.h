#pragma once

#include <Geom_Surface.hxx>
#include <functional>
#include <gp_Pnt.hxx>
#include <gp_Vec.hxx>

/// Signed distance from an elementary surface, and the direction in which it grows.
struct Clearance {
  double distance;
  gp_Vec away;
};
using ClearanceOf = std::function<Clearance(const gp_Pnt&)>;

/// Null for a surface that has no such simple form.
ClearanceOf ElementaryClearance(const Handle(Geom_Surface) & geom);
