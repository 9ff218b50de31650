#pragma once

#include <Geom_Plane.hxx>
#include <TopTools_ListOfShape.hxx>
#include <TopoDS_Edge.hxx>

#include "modeler/records/records.h"

/// Where edges fall on a plane, as tools that divide it.
class Shadows {
 public:
  Shadows(const FRPosition& root, const FRUnitVector& normal, const FRVector& along);

  void Add(const MDLEdge* edge);
  const TopTools_ListOfShape& Edges() const { return m_edges; }

 private:
  gp_Pnt OnPlane(const gp_Pnt& p) const;
  Handle(Geom_Curve) OnPlane(const Handle(Geom_Curve) & curve) const;
  TopoDS_Edge EllipseOnPlane(const Handle(Geom_Curve) & curve, double low, double high) const;
  TopoDS_Edge ArcOfRoundWall(const MDLEdge* edge, double low, double high) const;
  bool IsStraight(const Handle(Geom_Curve) & curve, double low, double high, gp_Pnt ends[2]) const;

  Handle(Geom_Plane) m_plane;
  gp_Dir m_along;
  TopTools_ListOfShape m_edges;
};
