#include <algorithm>

#include "afr/model/walk.h"
#include "afr/searches/searches.h"
#include "afr/searches/shared_tests.h"

namespace {

int IsWithoutInnerLoops(AFR_FACE*& face, int& goOn) {
  goOn = face->get_dts3() == 0;
  return goOn;
}

/// A face with an inner loop belongs to the hole when the hole comes in through that loop.
bool IsEnteredInside(const AFR_FACE* face, const AFR_FACE* from, ANGLE_TYPE edge) {
  AFR_COEDGE* common = face->coedge_towards(from);
  return common && !common->get_afrloop()->is_external() && common->get_edge_type() == edge;
}

/// Whether a hole comes out of the part there, across from where it goes in: no wall stands on the face's border. One
/// that comes out beside its mouth is two that meet.
bool IsExit(const AFR_FACE* face, const AFR_FACE* from, const AFR_FACE* entered) {
  const auto isConvex = [](AFR_COEDGE* coedge) { return coedge->get_edge_type() == AFR_EDGE_CONVEX; };
  const Ring border(face->loop());
  const bool isAcross = face->get_part_face().planar_normal() % entered->get_part_face().planar_normal() < -0.5;
  return isAcross && face->get_dts3() > 0 && IsEnteredInside(face, from, AFR_EDGE_CONVEX) &&
         std::all_of(border.begin(), border.end(), isConvex);
}

/// Everything behind the mouth, layer by layer, and apart from it where it ends: the deepest layer, or the face in
/// which it comes out.
bool collect_generic_blind_hole_faces(const AFR_LOOP* mouth, VOLUME_TYPE volume, FaceList& around, FaceList& bottom,
                                      FEA_SUB_TYPE& subType) {
  FaceList exits;
  const AFR_FACE* face = mouth->get_owner();
  const ANGLE_TYPE entrance = volume == FEA_DEPRESSION ? AFR_EDGE_CONVEX : AFR_EDGE_NOT_CONVEX;
  mouth->get_adj_face_list(around, 1, IsWithoutInnerLoops);
  FaceList layer = around;
  for (bool isFirst = true; !layer.empty(); isFirst = false) {
    FaceList next;
    for (const AFR_FACE* reached : layer) {
      for (AFR_FACE* beyond : FacesAround(reached, Around::allLoopsAndCorners)) {
        if (beyond == face && !isFirst) return false;
        if (beyond == face || around.has(beyond)) continue;
        const bool comesOut = volume == FEA_DEPRESSION && IsExit(beyond, reached, face);
        if (comesOut) exits.add(beyond);
        if (comesOut || beyond->get_dts3() > 1) continue;
        if (beyond->get_dts3() == 1 && !IsEnteredInside(beyond, reached, entrance)) return false;
        around.push(beyond);
        next.push(beyond);
      }
    }
    if (next.empty()) break;
    layer = next;
  }
  subType = exits.size() == 1 ? FEA_THROUGH : FEA_BLIND;
  bottom = subType == FEA_THROUGH ? exits : layer;
  around.take_if([&](const AFR_FACE* found) { return bottom.has(found); });
  return !bottom.empty();
}

}  // namespace

Candidate search_generic_blind_hole_feature(const AFR_LOOP* mouth) {
  AFR_FACE* face = mouth ? mouth->get_owner() : nullptr;
  if (!face || !mouth->first_coedge()) return nullptr;
  const ANGLE_TYPE edge = mouth->first_coedge()->get_edge_type();
  for (AFR_COEDGE* coedge : Ring(mouth))
    if (coedge->get_edge_type() != edge) return nullptr;
  const VOLUME_TYPE volume = edge == AFR_EDGE_NOT_CONVEX ? FEA_PROTRUSION : FEA_DEPRESSION;
  FaceList around, bottom;
  FEA_SUB_TYPE subType = FEA_BLIND;
  if (!IsAllowed(volume) || !collect_generic_blind_hole_faces(mouth, volume, around, bottom, subType)) return nullptr;
  return std::make_unique<FEATURE_CANDIDATE>(
      FEATURE_CANDIDATE{bottom, {face}, around, {}, {FEA_GENERIC_HOLE, subType, volume}});
}
