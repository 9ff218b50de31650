#include <algorithm>
#include <cmath>
#include <iostream>

#include "fr/suppression.h"
#include "print.h"

namespace {

/// One edge of a band's top, the side below it, and what that stands on.
struct Flank {
  MOD_COEDGE edge;
  MOD_FACE side, ground;
};

FRUnitVector DirectionOf(const MOD_COEDGE& edge) {
  return normalise(edge.end_pos() - edge.start_pos());
}

bool AreParallel(const MOD_COEDGE& a, const MOD_COEDGE& b) {
  return std::abs(DirectionOf(a) % DirectionOf(b)) > 0.999;
}

std::vector<MOD_COEDGE> StraightBorder(const MOD_FACE& face) {
  MODENT_LIST coedges;
  face.all_coedges(&coedges, nullptr);
  std::vector<MOD_COEDGE> straight;
  for (const MOD_COEDGE coedge : coedges) {
    const FRVector way = coedge.end_pos() - coedge.start_pos();
    const FRVector half = coedge.mid_pos() - coedge.start_pos();
    if (way.len() > FR_KERN_RESABS && (way * half).len() < FR_KERN_RESABS * way.len()) straight.push_back(coedge);
  }
  return straight;
}

std::vector<Flank> FlanksOf(const MOD_FACE& top) {
  std::vector<Flank> flanks;
  for (const MOD_COEDGE& edge : StraightBorder(top)) {
    const MOD_FACE side = edge.owner_face_partner();
    if (edge.edge_mid_convexity() != mil_ed_convexity::convex || !side.is_planar()) continue;
    for (const MOD_COEDGE& foot : StraightBorder(side)) {
      const MOD_FACE ground = foot.owner_face_partner();
      if (foot.edge_mid_convexity() == mil_ed_convexity::concave && AreParallel(edge, foot) && ground.is_planar() &&
          ground.planar_normal() % top.planar_normal() > 0.999)
        flanks.push_back({edge, side, ground});
    }
  }
  return flanks;
}

/// At most half as high as wide, and with much more ground beside it: otherwise it is what two steps left.
bool IsBand(const MOD_FACE& top, const Flank& a, const Flank& b) {
  constexpr double kMuchMore = 3;
  if (a.side == b.side || !AreParallel(a.edge, b.edge) || !a.ground.geometry_is_same(b.ground)) return false;
  const FRVector across = b.edge.mid_pos() - a.edge.mid_pos();
  const double width = (across * DirectionOf(a.edge)).len();
  const double height = (a.edge.mid_pos() - a.ground.get_point_on_face()) % top.planar_normal();
  const double ground = a.ground.area(1e-3) + (a.ground == b.ground ? 0 : b.ground.area(1e-3));
  return 2 * height < width && kMuchMore * top.area(1e-3) < ground;
}

}  // namespace

void PrintRaisedBands(const FRBODY& body, const Numbering& number) {
  MODENT_LIST all;
  MOD_BODY(body).all_faces(all);
  for (const MOD_FACE top : all) {
    if (!top.is_planar()) continue;
    const std::vector<Flank> flanks = FlanksOf(top);
    if (flanks.size() != 2 || !IsBand(top, flanks[0], flanks[1])) continue;
    AFREntList<FRFACE> faces;
    for (const MOD_FACE& face : {top, flanks[0].side, flanks[1].side}) faces.Append(face);
    const std::string numbers = number(faces);
    FRVolumeFeature band(faces, {}, FRVolumeType::protrusion);
    if (FRSuppressor().DeleteFaces(body, &band, FRDeleteFacesControls()))
      std::cout << "boss faces=" << numbers << std::endl;
  }
}
