#include "modeler/healing/cells/gap_surroundings.h"

#include <Geom_ElementarySurface.hxx>
#include <Geom_SphericalSurface.hxx>
#include <algorithm>

#include "modeler/faces/faces_near.h"
#include "modeler/faces/framed_box.h"
#include "modeler/records/occt_values.h"

namespace {

constexpr double kMargin = 0.2;     // of the gap's size, in which its neighbours may grow
constexpr double kSameAxis = 0.01;  // radians

/// Turns the part so that the surfaces of the gap's neighbours lie along the axes, or else those of the faces that go.
/// Open CASCADE's answers hang on how a shape lies in space, and boxes do: turned like this, a part gives the same ones
/// wherever it lies.
gp_Trsf TurnAlong(const std::vector<FaceGroup>& sheets, const FaceGroup& gone) {
  std::vector<const MDLFace*> faces;
  for (const FaceGroup& sheet : sheets) faces.push_back(sheet.front());
  faces.insert(faces.end(), gone.begin(), gone.end());
  gp_Ax3 frame;
  bool hasMain = false;
  for (const MDLFace* face : faces) {
    const auto geom = Handle(Geom_ElementarySurface)::DownCast(face->surface->geom);
    if (geom.IsNull() || geom->IsKind(STANDARD_TYPE(Geom_SphericalSurface))) continue;
    const gp_Dir axis = geom->Axis().Direction();  // the normal of a plane
    if (!hasMain) {
      frame = gp_Ax3(gp::Origin(), axis, geom->Position().XDirection());
      hasMain = true;
    } else if (!axis.IsParallel(frame.Direction(), kSameAxis)) {
      frame = gp_Ax3(gp::Origin(), frame.Direction(), axis);
      break;
    }
  }
  gp_Trsf turn;
  turn.SetTransformation(frame);
  return turn;
}

}  // namespace

FRBox BoxBefore(const gp_Trsf& motion, const FRBox& box) {
  return FromOcct(ToBndBox(box).Transformed(motion.Inverted()));
}

GapSurroundings::GapSurroundings(const FaceGroup& list) : gone(list.begin(), list.end()) {
  MODENT_LIST around;
  for (MDLFace* face : list) MOD_FACE(face).get_edge_and_vertex_adjacent_faces(around);
  for (const MOD_FACE face : around)
    if (!gone.count(Live(face))) AddNeighbour(Live(face));
  PlaceRegion(TurnAlong(sheets, list));
  FindFaces(MOD_BODY(list.front()->body));
}

void GapSurroundings::AddNeighbour(MDLFace* face) {
  if (!neighbours.insert(face).second) return;
  const auto known = std::find_if(sheets.begin(), sheets.end(), [&](const FaceGroup& sheet) {
    return MOD_FACE(sheet.front()).geometry_is_same(MOD_FACE(face));
  });
  known == sheets.end() ? sheets.push_back({face}) : known->push_back(face);
}

void GapSurroundings::PlaceRegion(const gp_Trsf& turn) {
  for (const MDLFace* face : gone) region |= BoxIn(turn, face);
  const FRVector half = (region.high() - region.low()) / 2;
  gp_Trsf toMiddle;
  toMiddle.SetTranslation(ToPnt(region.low() + half), gp::Origin());
  toFrame = toMiddle * turn;
  region = FRBox(FRPosition() - half, FRPosition() + half);
  region.expand(kMargin * 2 * half.len());
}

void GapSurroundings::FindFaces(const MOD_BODY& body) {
  MODENT_LIST near;
  FacesNear(body, BoxBefore(toFrame, region), near);
  for (const MOD_FACE face : near)
    if (BoxIn(toFrame, face.data()) && region) faces.push_back(face.data());
}

void GapSurroundings::OrderFaces() {
  const FaceSet inside(faces.begin(), faces.end());
  const MDLBody* const body = faces.front()->body;
  faces.clear();
  for (MDLFace* face : InOrder(body->faces))
    if (inside.count(face)) faces.push_back(face);
}
