#include "modeler/healing/hollows/put_cast.h"

#include <algorithm>

#include "modeler/edits/edit.h"
#include "modeler/euler/euler_rings.h"
#include "modeler/faces/face_moments.h"
#include "modeler/faces/framed_box.h"
#include "modeler/geometry/geometry.h"
#include "modeler/healing/changes/bounded_faces.h"
#include "modeler/healing/changes/join_over.h"
#include "modeler/healing/changes/replace_faces.h"
#include "modeler/healing/checks/closing_check.h"
#include "modeler/healing/hollows/hollow_cast.h"
#include "modeler/transfer/transfer.h"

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

/// What the filling stands on is no longer there to see. False when that is all of a face: nobody asked for it to go.
bool TakeFootprint(const HollowCast::Footprint& print) {
  Border own;
  for (const MDLLoop* loop = print.face->loops; loop; loop = loop->next) {
    const Border sides = BorderOf(loop);
    own.insert(own.end(), sides.begin(), sides.end());
  }
  std::vector<Border> left;
  if (!BorderChange(own, print.border, left) || left.empty()) return false;
  std::vector<MDLEdge*> edges;
  for (const MDLLoop* loop = print.face->loops; loop; loop = loop->next)
    for (const MDLCoEdge* coedge : Ring(loop->start)) edges.push_back(coedge->edge);
  while (print.face->loops) Kill(print.face->loops);
  for (MDLEdge* edge : edges)
    if (edge->live && edge->coedges.empty()) KillWithFreeEnds(edge);
  for (const Border& border : left) AddLoop(print.face, border);
  ChooseWindow(print.face);
  return true;
}

double AreaOf(const MODENT_LIST& faces) {
  double area = 0;
  for (const MOD_FACE face : faces)
    if (Live(face)) area += MomentsOf(face.data()).area;
  return area;
}

}  // namespace

bool PutCast(const FaceGroup& faces, const FacesBeyond& beyond, const GapSurroundings& gap) {
  HollowCast cast(faces, beyond);
  MOD_BODY sheets = cast.MakeSheets();
  if (sheets.isNULL()) return false;
  MODENT_LIST list, put;
  for (MDLFace* face : faces) list.add(MOD_FACE(face));
  const double mostCover = kMostCover * AreaOf(list);
  const ClosingCheck check(faces, 1);
  const bool isClosed = IsWithin(gap, sheets) && !SticksOut(faces, sheets) &&
                        std::all_of(cast.Footprints().begin(), cast.Footprints().end(), TakeFootprint) &&
                        ReplaceFaces(MOD_BODY(faces.front()->body), list, sheets, put);
  sheets.delete_body();
  if (!isClosed) return false;
  JoinLids(put);
  if (AreaOf(put) > mostCover) return false;
  for (const MDLFace* face : gap.neighbours) put.add(MOD_FACE(const_cast<MDLFace*>(face)));
  const FaceGroup touched = LiveFaces(check.Body(), put);
  return check.IsClear(touched) && AreValid(touched);
}
