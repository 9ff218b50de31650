/*
 * Extends the faces of a hole or boss by the faces that close it, such as a floor or a top.
 * WithCaps looks across each rim of the walls, gathers the pieces of the face beyond, and takes
 * them together or not at all.
 */
#include "holes/suppressor/caps.h"

#include <algorithm>

#include "topology/coedges.h"

namespace {

/// Round faces often come in pieces.
AFREntList<FRFACE> PiecesOf(const MOD_FACE& face) {
  AFREntList<FRFACE> pieces;
  pieces.Append(face);
  for (int i = 0; i < pieces.Count(); ++i)
    for (const MOD_FACE next : FacesAround(pieces[i]))
      if (face.geometry_is_same(next)) pieces.AddUnique(next);
  return pieces;
}

bool TouchesOnly(const MOD_FACE& face, const AFREntList<FRFACE>& some, const AFREntList<FRFACE>& others) {
  const MODENT_LIST around = FacesAround(face);
  return std::all_of(around.begin(), around.end(),
                     [&](const MOD_FACE& next) { return some.Contains(next) || others.Contains(next); });
}

}  // namespace

AFREntList<FRFACE> WithCaps(const AFREntList<FRFACE>& faces, FRHoleVolumeType type) {
  AFREntList<FRFACE> all = faces;
  for (const MOD_FACE wall : faces)
    for (const MOD_COEDGE& rim : CoedgesOf(wall)) {
      const MOD_FACE beyond = rim.owner_face_partner();
      // A floor meets the wall of a depression in a concave edge, while the top of a boss meets it
      // in a convex one.
      const bool closes = type == FRHoleVolumeType::Depression ? IsConcave(rim) : IsConvex(rim);
      if (!closes || beyond.isNULL() || all.Contains(beyond)) continue;
      const AFREntList<FRFACE> cap = PiecesOf(beyond);
      const auto touchesNothingElse = [&](const MOD_FACE& piece) { return TouchesOnly(piece, faces, cap); };
      // One piece that borders on the rest of the part rules out the whole cap.
      if (std::all_of(cap.begin(), cap.end(), touchesNothingElse)) all.AddUniqueList(cap);
    }
  return all;
}
