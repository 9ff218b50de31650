#include <algorithm>
#include <cmath>
#include <iostream>
#include <vector>

#include "fr/afr.h"
#include "print.h"

namespace {

AFREntList<FRFACE> FacesOf(const ATOMIC_FORM_FEATURE& feature) {
  AFREntList<FRFACE> faces;
  for (const FEA_FACE* face = feature.created_face(); face; face = face->next)
    if (!face->face.isNULL()) faces.AddUnique(face->face);
  for (const FEA_FACE* face = feature.shared_face(); face; face = face->next)
    if (face->type == AFR_FACE_WALL_TO_OPEN_SIDE && !face->face.isNULL()) faces.AddUnique(face->face);
  return faces;
}

double VolumeOf(const ATOMIC_FORM_FEATURE& feature) {
  double volume = 0;
  feature.get_solid().volume(volume);
  return volume;
}

MOD_FACE LargestFace(const ATOMIC_FORM_FEATURE& feature) {
  const AFREntList<FRFACE> faces = FacesOf(feature);
  return *std::max_element(faces.begin(), faces.end(),
                           [](const MOD_FACE& a, const MOD_FACE& b) { return a.area(1e-3) < b.area(1e-3); });
}

/// Flat, and less thick than its side is wide.
bool IsThinWall(const ATOMIC_FORM_FEATURE& feature) {
  const MOD_FACE side = LargestFace(feature);
  return side.is_planar() && VolumeOf(feature) < std::pow(side.area(1e-3), 1.5);
}

/// Rounding leaves films that nobody sees.
bool IsFilm(const ATOMIC_FORM_FEATURE& feature) {
  constexpr double kThinnest = 0.05;  // millimetres
  return VolumeOf(feature) < kThinnest * LargestFace(feature).area(1e-3);
}

double AreaOf(const AFREntList<FRFACE>& faces) {
  double area = 0;
  for (const MOD_FACE face : faces) area += face.area(1e-3);
  return area;
}

AFREntList<FRFACE> SidesOf(const ATOMIC_FORM_FEATURE& feature) {
  MODENT_LIST all;
  feature.get_solid().all_faces(all);
  AFREntList<FRFACE> sides;
  for (const MOD_FACE side : all) sides.Append(side);
  return sides;
}

/// The sides of its volume that the part bounds.
AFREntList<FRFACE> BoundedSides(const ATOMIC_FORM_FEATURE& feature) {
  AFREntList<FRFACE> bounded;
  for (const FEA_FACE* list : {feature.created_face(), feature.shared_face()})
    for (const FEA_FACE* face = list; face; face = face->next)
      if (list == feature.created_face() || face->type == AFR_FACE_WALL_TO_OPEN_SIDE)
        bounded.AddUnique(face->second_face);
  return bounded;
}

/// How many sides of its volume, the ends apart, are not bounded by the part.
int CountOpenSides(const ATOMIC_FORM_FEATURE& feature) {
  const int ends = feature.get_feature_sub_type() == FEA_THROUGH ? 2 : 1;
  return feature.get_solid().num_faces() - BoundedSides(feature).Count() - ends;
}

/// A corner of which the part bounds less than a third is room around its shape. One that runs through is seen.
bool IsRoomAround(const ATOMIC_FORM_FEATURE& feature) {
  if (feature.get_feature_sub_type() == FEA_THROUGH || CountOpenSides(feature) < 2) return false;
  return 3 * AreaOf(BoundedSides(feature)) < AreaOf(SidesOf(feature));
}

const char* KindOf(const ATOMIC_FORM_FEATURE& feature) {
  const bool isSlot = feature.get_feature_type() == FEA_SLOT, isCorner = feature.get_feature_type() == FEA_CORNER_SLOT;
  if (feature.get_volume_type() == FEA_PROTRUSION) return (isSlot || isCorner) && IsThinWall(feature) ? "rib" : "boss";
  const int openSides = CountOpenSides(feature);
  return openSides <= 0 ? "pocket" : openSides == 1 ? "slot" : "step";
}

/// A slot or step that comes out at both ends has its axis, and what counts as depth, along its run.
bool RunsAlong(const AFS& shape) {
  return shape.is_through() && shape.get_feature()->get_feature_type() != FEA_HOLE;
}

/// Features that others cut into are only found by the extractors that are off at first.
void LookForCutFeatures() {
  for (const AFR_CONTROL_TYPE control :
       {AFR_CONTROL_NEW_VIRTUAL_FEATURE_TYPE_PREFERENCE, AFR_CONTROL_GEN_THRU_FEATURE_TYPE_PREFERENCE,
        AFR_CONTROL_VIRTUAL_THRU_HOLE_FEATURE_TYPE_PREFERENCE, AFR_CONTROL_GENERIC_BLIND_HOLE_FEATURE_TYPE_PREFERENCE,
        AFR_CONTROL_ALLOW_ADVANCE_RECOGNITION_PHASE})
    afr_set_control_state(control, 1);
}

/// A flat face that meets none at a hollow angle is a side of the part, however much of a corner it takes off.
bool IsPlainSide(const AFREntList<FRFACE>& faces) {
  return std::all_of(faces.begin(), faces.end(), [](const MOD_FACE& face) {
    MODENT_LIST coedges;
    face.all_coedges(&coedges, nullptr);
    return face.is_planar() && std::none_of(coedges.begin(), coedges.end(), [](const MOD_COEDGE& coedge) {
             return coedge.edge_mid_convexity() == mil_ed_convexity::concave;
           });
  });
}

/// The most that two places on the faces look at each other: -1 right at each other, 0 in a right angle.
double MostFacing(const AFREntList<FRFACE>& faces) {
  std::vector<FRUnitVector> normals;
  for (const MOD_FACE face : faces) {
    MODENT_LIST coedges;
    face.all_coedges(&coedges, nullptr);
    for (const MOD_COEDGE coedge : coedges)
      for (const FRPosition& point : {coedge.start_pos(), coedge.mid_pos()}) normals.push_back(face.normal(point));
  }
  double most = 1;
  for (const FRUnitVector& a : normals)
    for (const FRUnitVector& b : normals) most = std::min(most, a % b);
  return most;
}

/// Sides that hardly turn are a bend in the part's outline. For a step a slanted wall will do, as long as the walls
/// are a good part of what bounds its volume.
bool IsBend(const ATOMIC_FORM_FEATURE& feature, const AFREntList<FRFACE>& faces) {
  constexpr double kWidestCorner = 0.35;  // the cosine between its walls, 110 degrees
  if (MostFacing(faces) < kWidestCorner) return false;
  const int openSides = CountOpenSides(feature);
  return openSides == 1 || (openSides > 1 && 3 * AreaOf(faces) < AreaOf(SidesOf(feature)));
}

bool MeetInCorner(const MOD_FACE& face, const AFREntList<FRFACE>& others) {
  MODENT_LIST coedges;
  face.all_coedges(&coedges, nullptr);
  return std::any_of(coedges.begin(), coedges.end(), [&](const MOD_COEDGE& coedge) {
    return coedge.edge_mid_convexity() == mil_ed_convexity::concave && others.Contains(coedge.owner_face_partner());
  });
}

/// A ledge in the walls or the floor of a larger feature is a piece of its shape: it has walls in common with it, or
/// goes on from them in a corner.
/// So is what has no face of its own.
bool IsPieceOfAnother(const AFS& shape, const AFREntList<FRFACE>& faces) {
  const double volume = VolumeOf(*shape.get_feature());
  for (const INTER_FEA* meeting = shape.get_feature()->inter_feature(); meeting; meeting = meeting->next()) {
    const AFREntList<FRFACE> others = FacesOf(*meeting->aff());
    const auto common =
        std::count_if(faces.begin(), faces.end(), [&](const FRFACE& face) { return others.Contains(face); });
    const bool goesOn =
        std::any_of(faces.begin(), faces.end(), [&](const FRFACE& face) { return MeetInCorner(face, others); });
    const double other = VolumeOf(*meeting->aff());
    if ((shape.is_blind() && ((common > 0 && other > 2 * volume) || (goesOn && other > 10 * volume))) ||
        (common == faces.Count() && other > volume))
      return true;
  }
  return false;
}

}  // namespace

FROutcome PrintFormFeatures(const FRBODY& body, const Numbering& number, const Blends& blends) {
  LookForCutFeatures();
  FRBODY rest;
  void* set = nullptr;
  AFREntList<FRFACE> known;
  const int count = afr_recog_atomic_features(body, rest, set);
  for (int i = 0; i < count; ++i) {
    const AFS& shape = *static_cast<const FEAT_SET*>(set)->get_afs(i);
    const bool isDepression = shape.is_negative_vol();
    AFREntList<FRFACE> faces = FacesOf(*shape.get_feature());
    if (isDepression) blends.AddThoseBetween(faces);
    known.AddUniqueList(faces);
    if (IsFilm(*shape.get_feature())) continue;
    if (isDepression && (IsPlainSide(faces) || IsPieceOfAnother(shape, faces) || IsRoomAround(*shape.get_feature()) ||
                         IsBend(*shape.get_feature(), faces) || IsBentSheet(faces)))
      continue;
    std::cout << KindOf(*shape.get_feature()) << " faces=" << number(faces)
              << (RunsAlong(shape) ? " length=" : " depth=") << shape.get_depth()
              << " axis=" << Text(isDepression ? -shape.get_axis() : shape.get_axis()) << std::endl;
  }
  afr_delete_atomic_features(set);
  PrintOpenHollows(body, number, known);
  return {};
}
