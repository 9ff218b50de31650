/*
 * Entry points that extrude a volume from end faces, one picked face or picked edges. Each wraps
 * its driver in a lambda and passes it to one shared template, which sets up the work record, runs
 * the driver under the guard and copies the result out. The variant for chained edges first turns
 * two picked edges into the run of border between them, then goes the way of plain edges.
 */
#include "foundation/guarded_call.h"
#include "fr/interactive/recognition.h"
#include "interactive/extrusion/extrusion.h"

namespace {

/// The caller's record changes only when everything went well.
template <class Driver>
FROutcome Extrude(VOLUME_TYPE type, const IfrExtrusionControls& controls, IfrExtrusionFeature& feature,
                  const Driver& driver) {
  return FRGuardedCall(FRMsg::IFR_ERROR_boolean_failed, [&] {
    // The driver starts from an empty feature, so nothing already in the caller's record reaches
    // it.
    ExtrusionWork work{type, controls.GetNaturalExtensionProfile(), {}};
    const FROutcome outcome = driver(work);
    if (outcome.ok()) feature = work.feature;
    return outcome;
  });
}

/// The face's edges from one to the other, in the order in which it lists them.
AFREntList<FREDGE> ChainBetween(const MOD_FACE& face, const MOD_EDGE& from, const MOD_EDGE& to) {
  MODENT_LIST edges;
  face.all_edges(edges);
  const int count = edges.num_ents();
  int start = 0;
  if (!edges.find(from, &start)) start = count - 1;
  AFREntList<FREDGE> chain;
  for (int i = 0; i < count; ++i) {
    // The index wraps past the end of the list: with 5 edges, a start at 3 and `to` at 1, the
    // chain is 3, 4, 0, 1.
    const MOD_EDGE edge = edges[(start + i) % count];
    chain.AddUnique(edge);
    // Checked after adding, so `to` is included, and equal picks give one edge. If `to` never
    // turns up, the chain takes in every edge.
    if (edge == to) break;
  }
  return chain;
}

}  // namespace

FROutcome ExtrudeFromEndFaces(FRFACE first, FRFACE second, VOLUME_TYPE type, IfrExtrusionFeature& feature,
                              const IfrExtrusionControls& controls) {
  return Extrude(type, controls, feature,
                 [&](ExtrusionWork& work) { return ExtrudeFeatureFromEndFaces(work, first, second); });
}

FROutcome ExtrudeFromFace(FRFACE picked, VOLUME_TYPE type, IfrExtrusionFeature& feature,
                          const IfrExtrusionControls& controls) {
  return Extrude(type, controls, feature, [&](ExtrusionWork& work) { return ExtrudeFeatureFromFace(work, picked); });
}

FROutcome ExtrudeFromEdges(AFREntList<FREDGE> picked, VOLUME_TYPE type, IfrExtrusionFeature& feature,
                           const IfrExtrusionControls& controls) {
  return Extrude(type, controls, feature, [&](ExtrusionWork& work) { return ExtrudeFeatureFromEdges(work, picked); });
}

FROutcome ExtrudeFromEdgesUptoFace(AFREntList<FREDGE> picked, FRFACE limit, VOLUME_TYPE type,
                                   IfrExtrusionFeature& feature, const IfrExtrusionControls& controls) {
  return Extrude(type, controls, feature,
                 [&](ExtrusionWork& work) { return ExtrudeFeatureFromEdgesUptoFace(work, picked, limit); });
}

FROutcome ExtrudeFromChainedEdgesOfFace(AFREntList<FREDGE> picked, FRFACE face, VOLUME_TYPE type,
                                        IfrExtrusionFeature& feature) {
  // Only the first two picks count; further ones are ignored.
  if (picked.Count() < 2 || face.isNULL()) return {};
  return Extrude(type, {}, feature, [&](ExtrusionWork& work) {
    return ExtrudeFeatureFromEdges(work, ChainBetween(face, picked[0], picked[1]));
  });
}
