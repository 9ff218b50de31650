/*
 * Turns lists of faces into vectors without duplicates, sorts them by id, and computes the numbers
 * of a set of faces in passes, each of which is finished for all faces before the next begins.
 */
#include "afr/model/face_lists.h"

#include <algorithm>
#include <unordered_set>

#include "values/entries.h"

namespace {

/// A face without loops, like a whole sphere, has none to miss.
bool MissesNumbers(const AFR_FACE& face) {
  return face.loop() && (face.get_dts4() == -1 || face.get_dts6() == -1);
}

}  // namespace

std::vector<AFR_FACE*> FacesOf(const AFR_Lin_List& list) {
  std::vector<AFR_FACE*> faces;
  std::unordered_set<const AFR_FACE*> seen;
  for (AFR_FACE* face : EntriesOf<AFR_FACE>(list)) {
    // Keeps the first occurrence: A, B, null, A becomes A, B.
    if (face && seen.insert(face).second) faces.push_back(face);
  }
  return faces;
}

std::vector<AFR_FACE*> FacesInOrder(const AFR_Lin_List& list) {
  std::vector<AFR_FACE*> faces = FacesOf(list);
  std::sort(faces.begin(), faces.end(), [](const AFR_FACE* a, const AFR_FACE* b) { return a->get_id() < b->get_id(); });
  return faces;
}

void PutInOrder(AFR_Lin_List& list) {
  // The faces must be copied out before the list is cleared.
  const std::vector<AFR_FACE*> faces = FacesInOrder(list);
  list.clear();
  for (AFR_FACE* face : faces) list.push(face);
}

bool NumberFaces(const std::vector<AFR_FACE*>& faces, bool (*mayGoOn)()) {
  for (AFR_FACE* face : faces) {
    if (mayGoOn && !mayGoOn()) return false;
    face->compute_dts1();
    face->compute_dts3();
  }
  // A second pass, so that dts1 and dts3 are there for neighbours that come later in the vector
  // too.
  for (AFR_FACE* face : faces) {
    if (mayGoOn && !mayGoOn()) return false;
    face->compute_dts4();
    face->compute_dts5();
    face->compute_dts6();
    // Ends the whole run, so faces after this one keep what they had.
    if (MissesNumbers(*face)) return false;
    face->compute_dfs0();
  }
  // From here on the run isn't interrupted: mayGoOn is no longer asked.
  for (AFR_FACE* face : faces) {
    face->compute_dfs1();
    face->classify_face();
  }
  return true;
}
