#include "modeler/healing/cells/shared_axes.h"

#include <BRep_Tool.hxx>
#include <Geom_ElementarySurface.hxx>
#include <Geom_Plane.hxx>
#include <Geom_SphericalSurface.hxx>
#include <TopExp_Explorer.hxx>
#include <TopLoc_Location.hxx>
#include <TopoDS.hxx>
#include <algorithm>
#include <gp_Lin.hxx>

namespace {

// Far less than the tolerance of edges, which stay where they are.
constexpr double kSamePlace = 1e-8;
constexpr double kSameDirection = 1e-10;  // radians

bool IsBall(const Handle(Geom_ElementarySurface) & surface) {
  return surface->IsKind(STANDARD_TYPE(Geom_SphericalSurface));
}

bool TurnsRound(const gp_Ax1& axis, const Handle(Geom_ElementarySurface) & surface) {
  return gp_Lin(axis).Distance(surface->Location()) < kSamePlace &&
         (IsBall(surface) || axis.IsParallel(surface->Axis(), kSameDirection));
}

void PutOnAxis(const gp_Ax1& axis, const Handle(Geom_ElementarySurface) & surface) {
  gp_Ax3 frame = surface->Position();
  const gp_Vec along(axis.Direction());
  frame.SetLocation(axis.Location().Translated(along * along.Dot(gp_Vec(axis.Location(), frame.Location()))));
  if (!IsBall(surface)) frame.SetDirection(along.Dot(frame.Direction()) > 0 ? along : -along);
  surface->SetPosition(frame);
}

}  // namespace

void SharedAxes::PutOn(const TopoDS_Shape& shape) {
  for (TopExp_Explorer face(shape, TopAbs_FACE); face.More(); face.Next()) {
    TopLoc_Location place;
    const auto surface =
        Handle(Geom_ElementarySurface)::DownCast(BRep_Tool::Surface(TopoDS::Face(face.Current()), place));
    if (surface.IsNull() || surface->IsKind(STANDARD_TYPE(Geom_Plane))) continue;
    const auto axis =
        std::find_if(m_axes.begin(), m_axes.end(), [&](const gp_Ax1& known) { return TurnsRound(known, surface); });
    if (axis != m_axes.end())
      PutOnAxis(*axis, surface);
    else if (!IsBall(surface))
      m_axes.push_back(surface->Axis());
  }
}
