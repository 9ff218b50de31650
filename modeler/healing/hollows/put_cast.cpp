#include "modeler/healing/hollows/put_cast.h"

#include <algorithm>

#include "modeler/faces/framed_box.h"
#include "modeler/healing/changes/join_over.h"
#include "modeler/healing/changes/replace_faces.h"
#include "modeler/healing/checks/closing_check.h"
#include "modeler/healing/hollows/hollow_cast.h"

namespace {

/// The lids become part of the faces in which they close a mouth.
void JoinLids(const MODENT_LIST& sheets) {
  FaceSet lids;
  MODENT_LIST edges;
  for (const MOD_FACE sheet : sheets) {
    lids.insert(sheet.data());
    sheet.all_edges(edges);
  }
  JoinPieces(edges, lids);
}

/// A hollow grows no spikes beyond where it was.
bool IsWithin(const GapSurroundings& gap, const MOD_BODY& sheets) {
  for (const MDLFace* face : InOrder(sheets.data()->faces))
    if (!(gap.region >> BoxIn(gap.toFrame, face))) return false;
  return true;
}

/// Covers end it where other hollows run in. Two with the filling between them are the sides of a wall that would stand
/// out of the part, as where one side of a slit is higher than the other.
bool SticksOut(const FaceGroup& walls, const MOD_BODY& sheets) {
  std::vector<MOD_FACE> covers;
  for (MDLFace* sheet : InOrder(sheets.data()->faces))
    if (MOD_FACE(sheet).is_planar() && std::any_of(walls.begin(), walls.end(), [sheet](MDLFace* wall) {
          return MOD_FACE(wall).geometry_is_same(MOD_FACE(sheet));
        }))
      covers.emplace_back(sheet);
  return std::any_of(covers.begin(), covers.end(), [&](const MOD_FACE& a) {
    return std::any_of(covers.begin(), covers.end(), [&, out = a.planar_normal()](const MOD_FACE& b) {
      return out % b.planar_normal() < -0.999 && (b.get_point_on_face() - a.get_point_on_face()) % out < -FR_RESABS;
    });
  });
}

}  // namespace

bool PutCast(const FaceGroup& faces, const FacesBeyond& beyond, const GapSurroundings& gap) {
  HollowCast cast(faces, beyond);
  MOD_BODY sheets = cast.MakeSheets();
  if (sheets.isNULL()) return false;
  const MODENT_LIST list = ListOf(faces);
  MODENT_LIST put;
  const double mostCover = kMostCover * AreaOf(faces);
  const ClosingCheck check(faces, 1);
  const bool isClosed = IsWithin(gap, sheets) && !SticksOut(faces, sheets) &&
                        ReplaceFaces(MOD_BODY(faces.front()->body), list, sheets, put);
  sheets.delete_body();
  if (!isClosed) return false;
  JoinLids(put);
  if (AreaOf(LiveFaces(check.Body(), put)) > mostCover) return false;
  for (const MDLFace* face : gap.neighbours) put.add(MOD_FACE(const_cast<MDLFace*>(face)));
  const FaceGroup touched = LiveFaces(check.Body(), put);
  return check.IsClear(touched) && AreValid(touched);
}
