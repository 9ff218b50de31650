#include "fr/interactive/utils.h"
#include "fr/topology.h"
#include "modeler/bodies/volume_checks.h"

int InterAFRUtils::GetDelFaceFeatureSolid(const MOD_BODY& before, const MOD_BODY& after, VOLUME_TYPE type,
                                          MOD_BODY& solid, MODENT_LIST* pieces) {
  if (before.isNULL() || after.isNULL() || type == FEA_UNDECIDED) return 0;
  MOD_BODY larger = (type == FEA_DEPRESSION ? after : before).copy();
  MOD_BODY smaller = (type == FEA_DEPRESSION ? before : after).copy();
  MODENT_LIST results;
  const int isCut = larger.subtract(smaller, &results);
  smaller.delete_body();
  if (isCut && results.num_ents() == 1) {
    solid = results[0];
    return 1;
  }
  if (isCut && pieces && results.num_ents() > 0) {
    pieces->add(results);
    return 0;
  }
  for (MOD_BODY piece : results) piece.delete_body();
  larger.delete_body();
  return 0;
}

int InterAFRUtils::ValidateSuppressionResult(const MOD_BODY& feature, const MOD_BODY& change) {
  double changed = 0;
  return !feature.isNULL() && change.volume(changed) && changed > VolumeNoise(change) &&
         FRBodyUtil::IsBody1ContainedInBody2(change, feature);
}
