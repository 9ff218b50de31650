#include <iostream>

#include "fr/interactive.h"
#include "fr/topology.h"
#include "print.h"

namespace {

/// The round bottom of a groove meets a ring at each end, in a corner.
bool IsGrooveBottom(const MOD_FACE& face) {
  MODENT_LIST coedges;
  face.all_coedges(&coedges, nullptr);
  int corners = 0;
  for (const MOD_COEDGE coedge : coedges) {
    const bool isCorner = coedge.edge_mid_convexity() == mil_ed_convexity::concave;
    if (isCorner ? coedge.owner_face_partner().num_loops() != 2 : !FREdgeUtil::IsSmooth(coedge.edge())) return false;
    corners += isCorner;
  }
  return corners >= 2 && !face.is_planar();
}

}  // namespace

void PrintGrooves(const FRBODY& body, const Numbering& number) {
  MODENT_LIST all;
  MOD_BODY(body).all_faces(all);
  AFREntList<FRFACE> known;
  for (const MOD_FACE face : all) {
    IfrRevolveFeature groove;
    if (known.Contains(face) || !IsGrooveBottom(face) || !RecognizeGroove(face, FEA_DEPRESSION, groove).ok()) continue;
    const FRUnitVector axis(groove.GetRevolveAxis());
    FRPosition end1, end2;
    double radius1 = 0, radius2 = 0;
    InterAFRUtils::GetAxialExtentsOfSplitHoleFaces(face, axis, end1, end2, radius1, radius2);
    const double width = end1.distance(end2);
    if (width > 2 * radius1) continue;  // the neck of a shaft
    MODENT_LIST around;
    face.get_adjacent_faces(around);
    AFREntList<FRFACE> faces;
    faces.Append(face);
    for (const MOD_FACE side : around) faces.Append(side);
    known.AddUniqueList(faces);
    std::cout << "groove faces=" << number(faces) << " width=" << width << " axis=" << Text(axis) << std::endl;
  }
}
