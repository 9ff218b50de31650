#include <array>
#include <gp_Ax2.hxx>

#include "modeler/boundary/extremes.h"
#include "modeler/boundary/face_region.h"
#include "modeler/boundary/surface_summits.h"
#include "modeler/faces/external_loops.h"
#include "modeler/faces/framed_box.h"
#include "modeler/faces/turned_box.h"
#include "modeler/geometry/geometry.h"
#include "modeler/records/facts.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

// The tight box of a face: that of its edges, and of the points inside it where the surface
// turns back. Planes, cylinders and swept surfaces have none of those.

namespace {

std::array<FRUnitVector, 3> AxesOf(const gp_Trsf& toFrame) {
  const gp_Trsf back = toFrame.Inverted();
  const auto axis = [&](const gp_Dir& own) { return FromOcct(own.Transformed(back)); };
  return {axis(gp::DX()), axis(gp::DY()), axis(gp::DZ())};
}

class TightBox {
 public:
  /// `edges`: the box of its edges in the frame.
  TightBox(const MDLFace* face, const FRBox& edges, const gp_Trsf& toFrame = {})
      : m_face(face), m_surface(*face->surface), m_toFrame(toFrame), m_box(edges) {}

  FRBox Find() {
    const FaceForm& form = FormOf(m_face);
    switch (form.kind) {
      case MILSurfaceType::cone:
        if (form.b > 0) AddApex(form);
        break;
      case MILSurfaceType::sphere:
        ForDirections([&](const FRUnitVector& d) { AddIfInside(form.point + form.a * d); });
        break;
      case MILSurfaceType::torus:
        ForDirections([&](const FRUnitVector& d) { AddSummitOfTorus(form, d); });
        break;
      case MILSurfaceType::general:
      case MILSurfaceType::revolution:
        AddSummits(SummitSearch(m_surface, RegionOf(m_face)));
        break;
      default:
        break;
    }
    return m_box;
  }

 private:
  template <class Visit>
  void ForDirections(const Visit& visit) {
    for (const FRUnitVector& axis : AxesOf(m_toFrame)) visit(axis), visit(-axis);
  }

  FRPosition PointAt(double u, double v) const { return FromOcct(m_surface.geom->Value(u, v)); }
  FRBox BoxAt(const FRPosition& p) const {
    const FRPosition inFrame = FromOcct(ToPnt(p).Transformed(m_toFrame));
    return {inFrame, inFrame};
  }
  void Add(const FRPosition& p) { m_box |= BoxAt(p); }

  /// Most summits lie within the edges' box already, which spares the search for their place.
  bool WouldGrow(const FRPosition& p) const {
    const FRBox grown = m_box | BoxAt(p);
    return m_box.is_empty() || (grown.low() - m_box.low()).len() + (grown.high() - m_box.high()).len() > 0;
  }
  void AddIfInside(const FRPosition& p) {
    double u, v;
    if (WouldGrow(p) && NearestParameters(m_surface, p, u, v) && RegionOf(m_face).Contains(u, v)) Add(p);
  }

  void AddApex(const FaceForm& cone) {
    const FRPosition apex = cone.point - cone.dir * (cone.a / std::tan(cone.b));
    const FRInterval& reach = RegionOf(m_face).Extent(1);
    for (double v : {reach.low(), reach.high()})
      if (PointAt(0, v) == apex) Add(apex);
  }

  void AddSummits(const SummitSearch& search) {
    ForDirections([&](const FRUnitVector& d) {
      for (const FRParPosition& uv : search.Along(d)) {
        const FRPosition p = PointAt(uv.u(), uv.v());
        if (WouldGrow(p) && RegionOf(m_face).Contains(uv.u(), uv.v())) Add(p);
      }
    });
  }

  /// Seen along the axis the tube is highest on a whole circle, which lies in the face, out
  /// of it, or meets its edges: any point of it will do.
  void AddSummitOfTorus(const FaceForm& torus, const FRUnitVector& d) {
    FRUnitVector out = normalise(d - torus.dir * (torus.dir % d));
    if (out % out == 0) out = FromOcct(gp_Dir(gp_Ax2(gp::Origin(), ToDir(torus.dir)).XDirection()));
    AddIfInside(torus.point + torus.a * out + torus.b * d);
  }

  const MDLFace* m_face;
  const MDLSurface& m_surface;
  const gp_Trsf m_toFrame;
  FRBox m_box;
};

}  // namespace

FRBox BoxOfEdges(const MDLLoop* loop) {
  std::optional<FRBox>& box = loop->facts.box;
  if (box) return *box;
  FRBox all, edge;
  for (MDLCoEdge* coedge : Ring(loop->start))
    if (MOD_EDGE(coedge->edge).GetBox(edge)) all |= edge;
  box = all;
  return all;
}

FRBox BoxIn(const gp_Trsf& toFrame, const MDLLoop* loop) {
  FRBox box;
  for (const MDLCoEdge* coedge : Ring(loop->start))
    for (const FRUnitVector& axis : AxesOf(toFrame)) {
      const Extremes reach = ExtremesOf(coedge->edge, axis);
      box |= FRBox(FromOcct(ToPnt(reach.nearest).Transformed(toFrame)),
                   FromOcct(ToPnt(reach.farthest).Transformed(toFrame)));
    }
  return box;
}

FRBox BoxIn(const gp_Trsf& toFrame, const MDLFace* face) {
  if (!face->surface) return {};
  FRBox edges;
  if (FormOf(face).kind == MILSurfaceType::plane)  // whose holes, of which it may have thousands, lie inside
    for (const MDLLoop* loop : ExternalLoops(face)) edges |= BoxIn(toFrame, loop);
  else
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next) edges |= BoxIn(toFrame, loop);
  return TightBox(face, edges, toFrame).Find();
}

FRBox TurnedBox(const MOD_FACE& face, const FRTransf& toFrame) {
  const MDLFace* live = Live(face);
  return live ? Guarded([&] { return BoxIn(ToTrsf(toFrame), live); }) : FRBox();
}

FRBox MOD_FACE::get_box() const {
  const MDLFace* face = Live(*this);
  if (!face || !face->surface) return {};
  OutlineFacts& outline = OutlineOf(face);
  if (!outline.unplaced.empty()) ExternalLoops(face);  // which forgets the box if the outline is another now
  if (!outline.box) {
    const FRBox found = Guarded([&] {
      FRBox edges;
      for (const MDLLoop* loop = face->loops; loop; loop = loop->next) edges |= BoxOfEdges(loop);
      return TightBox(face, edges).Find();
    });
    OutlineOf(face).box = found;
  }
  return *OutlineOf(face).box;
}
