#include "afr/results/axis_and_depth.h"
#include "topology/coedges.h"

namespace {

enum class Place { none, own_wall, own_end, shared_wall, shared_end };

/// A wall to an open side and a base that stayed are the feature's own, whichever list has them.
Place PlaceOf(AFR_FACE_TYPE type, bool isCreated) {
  switch (type) {
    case AFR_FACE_SIMPLE:
      return isCreated ? Place::own_wall : Place::none;
    case AFR_FACE_CLUE:
    case AFR_FACE_CREATED_END:
      return isCreated ? Place::own_end : Place::none;
    case AFR_FACE_WALL_TO_OPEN_SIDE:
      return Place::own_wall;
    case AFR_FACE_SHARED_BASE:
      return Place::own_end;
    case AFR_FACE_OPEN_SIDE:
    case AFR_FACE_OPEN_SIDE_OF_HOST:
      return isCreated ? Place::none : Place::shared_wall;
    case AFR_FACE_COMPLEX:
    case AFR_FACE_UNCLASSIFIED:
      return Place::none;
    default:
      return isCreated ? Place::none : Place::shared_end;
  }
}

bool IsWall(Place place) {
  return place == Place::own_wall || place == Place::shared_wall;
}

struct Faces {
  AFREntList<FRFACE> own_walls, own_ends, shared_walls, shared_ends, wall_fillets, end_fillets;

  AFREntList<FRFACE>& At(Place place) {
    return place == Place::own_wall      ? own_walls
           : place == Place::own_end     ? own_ends
           : place == Place::shared_wall ? shared_walls
                                         : shared_ends;
  }
};

/// The fillets along the walls, or along the ends.
AFREntList<FRFACE> FilletFaces(const ATOMIC_FORM_FEATURE& feature, bool alongWalls) {
  AFREntList<FRFACE> faces;
  for (const FEA_FACE* face = feature.fillet_face(); face; face = face->next) {
    const Place created = PlaceOf(face->type, true), shared = PlaceOf(face->type, false);
    const Place place = created == Place::none ? shared : created;
    if (place != Place::none && IsWall(place) == alongWalls && !face->face.isNULL()) faces.AddUnique(face->face);
  }
  return faces;
}

/// A fillet along the walls lies between two of them; others belong to the ends.
void MoveOddFillets(Faces& faces) {
  const AFREntList<FRFACE> fillets = faces.wall_fillets;
  for (const MOD_FACE fillet : fillets) {
    int numWalls = 0;
    for (const MOD_FACE face : FacesAround(fillet))
      numWalls += faces.own_walls.Contains(face) || faces.shared_walls.Contains(face);
    if (numWalls == 2) continue;
    faces.end_fillets.Append(fillet);
    faces.wall_fillets.Remove(fillet);
  }
}

}  // namespace

FRUtilPocketFeature build_util_pocket_feature(const ATOMIC_FORM_FEATURE& feature) {
  const AFREntList<FRFACE> atWalls = FilletFaces(feature, true), atEnds = FilletFaces(feature, false);
  Faces faces;
  for (const bool isCreated : {true, false}) {
    const FEA_FACE* face = isCreated ? feature.created_face() : feature.shared_face();
    for (; face; face = face->next) {
      const Place place = PlaceOf(face->type, isCreated);
      if (face->second_face.isNULL() || place == Place::none) continue;
      const bool isFillet = !face->face.isNULL() && (IsWall(place) ? atWalls : atEnds).Contains(face->face);
      AFREntList<FRFACE>& fillets = IsWall(place) ? faces.wall_fillets : faces.end_fillets;
      (isFillet ? fillets : faces.At(place)).AddUnique(face->second_face);
    }
  }
  MoveOddFillets(faces);
  return {faces.own_walls,   faces.shared_walls, faces.own_ends,
          faces.shared_ends, faces.wall_fillets, faces.end_fillets};
}
