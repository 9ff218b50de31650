#pragma once

#include <TopoDS_Shape.hxx>
#include <gp_Trsf.hxx>
#include <initializer_list>
#include <vector>

#include "fr/foundation.h"
#include "fr/modeler.h"

// A small vocabulary that builds parts in one line. Every part hangs below its datum, the
// middle of its top, which lies at the origin: so `Plate(10) - Drill(6, 5)` is a plate
// with a blind hole, and `Plate(10) + Block(8, 8, 5).At(0, 0, 5)` one with a boss.

class Part {
 public:
  explicit Part(const TopoDS_Shape& shape) : m_shape(shape) {}

  /// Moves the datum here.
  Part At(double x, double y, double z = 0) const;
  /// Turns the top, which looks up, this way.
  Part Facing(double x, double y, double z) const;

  TopoDS_Shape Shape() const { return m_shape.Moved(m_place); }
  /// A new body each time; it lives until the test ends.
  MOD_BODY Body() const;
  operator MOD_BODY() const { return Body(); }

 protected:
  TopoDS_Shape m_shape;  // datum at the origin
  gp_Trsf m_place;
};

Part Block(double dx, double dy, double dz);
Part Plate(double thickness, double dx = 100, double dy = 60);
Part Cylinder(double diameter, double height);
Part Cone(double top, double bottom, double height);  // diameters
Part Sphere(double diameter);                         // datum in its centre
Part Torus(double major, double minor);               // radii, datum in its centre

class Drill : public Part {
 public:
  Drill(double diameter, double depth);
  /// With a tip of this angle, in degrees, below its depth.
  Drill Pointed(double angle) const;
  Drill At(double x, double y, double z = 0) const;

 private:
  double m_diameter, m_depth;
};

Part operator-(const Part& part, const Part& tool);
Part operator+(const Part& part, const Part& tool);

/// Blends the edges at these points, or all.
Part Fillet(const Part& part, double radius, std::initializer_list<FRPosition> edges = {});
Part Chamfer(const Part& part, double width, std::initializer_list<FRPosition> edges = {});

/// With each round face in two, as many systems write them.
Part InHalves(const Part& part);
Part InThirds(const Part& part);

double VolumeOf(const MOD_BODY& body);

/// The face or edge nearest to the point.
MOD_FACE FaceAt(const MOD_BODY& body, const FRPosition& point);
MODENT_LIST PickedFaces(const MOD_BODY& body, const std::vector<FRPosition>& points);
MOD_EDGE EdgeAt(const MOD_BODY& body, const FRPosition& point);
AFREntList<FRFACE> FacesAt(const MOD_BODY& body, const std::vector<FRPosition>& points);
