/*
 * Translates the typed faces of a feature into the six face lists of an FRUtilPocketFeature.
 * PlaceOf turns a type into a place, and build_util_pocket_feature puts each face's second_face
 * there, or into a fillet list if its `face` is a known fillet. MoveOddFillets corrects the fillet
 * lists at the end, since it needs both wall lists complete.
 */
#include "afr/results/axis_and_depth.h"
#include "topology/coedges.h"

namespace {

enum class Place { none, ownWall, ownEnd, sharedWall, sharedEnd };

/// A wall to an open side and a base that stayed are the feature's own, whichever list has them.
Place PlaceOf(AFR_FACE_TYPE type, bool isCreated) {
  switch (type) {
    case AFR_FACE_SIMPLE:
      return isCreated ? Place::ownWall : Place::none;
    case AFR_FACE_CLUE:
    case AFR_FACE_CREATED_END:
      return isCreated ? Place::ownEnd : Place::none;
    case AFR_FACE_WALL_TO_OPEN_SIDE:
      return Place::ownWall;
    case AFR_FACE_SHARED_BASE:
      return Place::ownEnd;
    case AFR_FACE_OPEN_SIDE:
    case AFR_FACE_OPEN_SIDE_OF_HOST:
      return isCreated ? Place::none : Place::sharedWall;
    case AFR_FACE_COMPLEX:
    case AFR_FACE_UNCLASSIFIED:
      return Place::none;
    default:
      // Takes the types not named above, among them AFR_FACE_THROUGH_BASE and AFR_FACE_END.
      return isCreated ? Place::none : Place::sharedEnd;
  }
}

bool IsWall(Place place) {
  return place == Place::ownWall || place == Place::sharedWall;
}

struct Faces {
  AFREntList<FRFACE> ownWalls, ownEnds, sharedWalls, sharedEnds, wallFillets, endFillets;

  // Place::none must be ruled out before the call, as it would end up in sharedEnds.
  AFREntList<FRFACE>& At(Place place) {
    return place == Place::ownWall      ? ownWalls
           : place == Place::ownEnd     ? ownEnds
           : place == Place::sharedWall ? sharedWalls
                                        : sharedEnds;
  }
};

/// The fillets along the walls, or along the ends.
AFREntList<FRFACE> FilletFaces(const ATOMIC_FORM_FEATURE& feature, bool alongWalls) {
  AFREntList<FRFACE> faces;
  for (const FEA_FACE* face = feature.fillet_face(); face; face = face->next) {
    // A fillet's entry doesn't tell whether it is created or shared, so both are tried, created
    // first. AFR_FACE_OPEN_SIDE has no place as created but is a shared wall, so such a fillet
    // runs along walls.
    const Place created = PlaceOf(face->type, true), shared = PlaceOf(face->type, false);
    const Place place = created == Place::none ? shared : created;
    if (place != Place::none && IsWall(place) == alongWalls && !face->face.isNULL()) faces.AddUnique(face->face);
  }
  return faces;
}

/// A fillet along the walls lies between two of them; others belong to the ends.
void MoveOddFillets(Faces& faces) {
  // A copy, because fillets are removed from the list during the loop.
  const AFREntList<FRFACE> fillets = faces.wallFillets;
  for (const MOD_FACE fillet : fillets) {
    int numWalls = 0;
    for (const MOD_FACE face : FacesAround(fillet))
      numWalls += faces.ownWalls.Contains(face) || faces.sharedWalls.Contains(face);
    // A fillet between a wall and a floor counts one wall and moves to the ends; so does one that
    // touches three.
    if (numWalls == 2) continue;
    faces.endFillets.Append(fillet);
    faces.wallFillets.Remove(fillet);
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
      // The test goes by `face`, while second_face is what gets collected.
      const bool isFillet = !face->face.isNULL() && (IsWall(place) ? atWalls : atEnds).Contains(face->face);
      AFREntList<FRFACE>& fillets = IsWall(place) ? faces.wallFillets : faces.endFillets;
      (isFillet ? fillets : faces.At(place)).AddUnique(face->second_face);
    }
  }
  MoveOddFillets(faces);
  // Walls come before ends here, unlike in Faces. All six have the same type, so a swap would
  // still compile.
  return {faces.ownWalls, faces.sharedWalls, faces.ownEnds, faces.sharedEnds, faces.wallFillets, faces.endFillets};
}
