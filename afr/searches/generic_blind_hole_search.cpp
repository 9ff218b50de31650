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

/// Everything behind the mouth, layer by layer, the deepest one apart.
bool collect_generic_blind_hole_faces(const AFR_LOOP* mouth, VOLUME_TYPE volume, FaceList& around, FaceList& bottom) {
  const AFR_FACE* face = mouth->get_owner();
  const ANGLE_TYPE entrance = volume == FEA_DEPRESSION ? AFR_EDGE_CONVEX : AFR_EDGE_NOT_CONVEX;
  mouth->get_adj_face_list(around, 1, IsWithoutInnerLoops);
  FaceList layer = around;
  for (bool isFirst = true; !layer.empty(); isFirst = false) {
    FaceList next;
    for (const AFR_FACE* reached : layer) {
      for (AFR_FACE* beyond : FacesAround(reached, Around::allLoopsAndCorners)) {
        if (beyond == face && !isFirst) return false;
        if (beyond == face || around.has(beyond) || beyond->get_dts3() > 1) continue;
        if (beyond->get_dts3() == 1 && !IsEnteredInside(beyond, reached, entrance)) return false;
        around.push(beyond);
        next.push(beyond);
      }
    }
    if (next.empty()) break;
    layer = next;
  }
  bottom = layer;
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
  if (!IsAllowed(volume) || !collect_generic_blind_hole_faces(mouth, volume, around, bottom)) return nullptr;
  return std::make_unique<FEATURE_CANDIDATE>(
      FEATURE_CANDIDATE{bottom, {face}, around, {}, {FEA_GENERIC_HOLE, FEA_BLIND, volume}});
}
