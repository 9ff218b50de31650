/*
 * Looks among the planar faces of a feature for the one from which its walls are swept. For each
 * candidate, choose_base_face gathers the walls around it and the ends beyond them, then has the
 * parameterizer check them as an extrusion along the candidate's normal. Faces whose walls have
 * one uniform draft go before the others.
 */
#include "afr/searches/base_face.h"

#include "fr/profiles.h"

namespace {

AFREntList<FRFACE> PartFaces(const FaceList& faces) {
  AFREntList<FRFACE> parts;
  for (const AFR_FACE* face : faces) parts.AddUnique(face->get_part_face());
  return parts;
}

/// Parallel planes; `direction` gets the normal of the first.
bool are_planar_faces_parallel(const FaceList& faces, FRUnitVector& direction) {
  // `direction` has to come in as the null vector to be set here; otherwise the faces are compared
  // with the given one. No faces at all gives false.
  for (const AFR_FACE* face : faces) {
    const FRUnitVector normal = face->get_part_face().planar_normal();
    if (direction == FRNullVector) direction = normal;
    if (!parallel(normal, direction)) return false;
  }
  return !faces.empty();
}

/// Whether the walls run straight from the faces on one side of them.
bool is_extrusion_base_face(const FaceList& ends, const FaceList& walls) {
  if (ends.empty() || walls.empty()) return false;
  // Has to come before the parallel test, which reads planar normals.
  for (const AFR_FACE* end : ends)
    if (!IsPlane(end)) return false;
  FRUnitVector axis(0, 0, 0);
  if (!are_planar_faces_parallel(ends, axis)) return false;
  const FRUtilPocketFeature none;
  const FRPocketExtrusionType type = FRPocketParameterizer().CheckIsExtrude(PartFaces(walls), &none, axis);
  return type == FRPocketExtrusionType::Planar || type == FRPocketExtrusionType::Swept;
}

bool has_uniform_draft(const FaceList& walls, const FRUnitVector& axis) {
  FRUtilPocketFeature pocket;
  pocket.SetCreatedShellFaces(PartFaces(walls));
  FRPocketTaperInfo taper;
  return FRPocketParameterizer().GetPocketTaperInfo(&pocket, axis, &taper) &&
         taper.GetFaceTaperInfoList().Count() > 0 && taper.IsUniformDraft();
}

}  // namespace

AFR_FACE* choose_base_face(AFR_FACE* floor, const FaceList& faces) {
  FaceList extruded, drafted;
  for (AFR_FACE* face : faces) {
    if (!IsPlane(face) || face->get_face_type() != AFR_FACE_CLUE) continue;
    FaceList walls, ends;
    for (AFR_FACE* wall : FacesBeyondFillets(face)) {
      ends.add(FacesBeyondFillets(wall));
      if (wall != face && faces.has(wall)) walls.push(wall);
    }
    // Only faces of the feature that aren't walls count as ends. The candidate itself is added
    // next, so the list is never empty.
    ends = ends.take_if([&](const AFR_FACE* end) { return faces.has(end) && !walls.has(end); });
    ends.add(face);
    if (!is_extrusion_base_face(ends, walls)) continue;
    extruded.push(face);
    if (has_uniform_draft(walls, face->get_part_face().planar_normal())) drafted.push(face);
  }
  const FaceList& found = drafted.empty() ? extruded : drafted;
  // The floor wins without passing the tests in the loop below.
  if (found.has(floor)) return floor;
  AFR_FACE* best = nullptr;
  for (AFR_FACE* face : found) {
    if (face->get_face_type() != AFR_FACE_CLUE || face->get_dts3() > 0) continue;
    // A later face has to have at least as many dts1 and fewer dts4. After 4 and 2, a face with 6
    // and 1 takes over, but one with 6 and 2 does not.
    if (!best || (best->get_dts1() <= face->get_dts1() && best->get_dts4() > face->get_dts4())) best = face;
  }
  return best;
}
