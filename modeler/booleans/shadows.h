#pragma once

#include <Geom_Plane.hxx>
#include <TopTools_ListOfShape.hxx>
#include <TopoDS_Edge.hxx>
#include <array>
#include <map>
#include <vector>

#include "modeler/records/records.h"

/// Where edges fall on a plane, as tools that divide it. Edges above one another, as at both ends of a wall, fall
/// together, and count once: the modeler takes longer with doubles, and errs more often.
class Shadows {
 public:
  Shadows(const FRPosition& root, const FRUnitVector& normal, const FRVector& along);

  void Add(const MDLEdge* edge);
  const TopTools_ListOfShape& Edges() const { return m_edges; }

 private:
  using Course = std::array<gp_Pnt, 5>;  // in equal steps

  void Keep(const TopoDS_Edge& shadow);
  gp_Pnt OnPlane(const gp_Pnt& p) const;
  Handle(Geom_Curve) OnPlane(const Handle(Geom_Curve) & curve) const;
  TopoDS_Edge EllipseOnPlane(const Handle(Geom_Curve) & curve, double low, double high) const;
  TopoDS_Edge ArcOfRoundWall(const MDLEdge* edge, double low, double high) const;
  std::vector<double> TurnsOf(const Handle(Geom_Curve) & curve, double low, double high) const;
  bool IsStraight(const Handle(Geom_Curve) & curve, double low, double high, gp_Pnt ends[2]) const;

  Handle(Geom_Plane) m_plane;
  gp_Dir m_along;
  TopTools_ListOfShape m_edges;
  std::multimap<double, Course> m_courses;  // by where the middle lies along a slanting line
};
