/*
 * Answers from a blend's geometry which way its edge bends, and from its two spring-face lists
 * whether it runs along a face.
 */
#include "cfl/model/leaning.h"

#include <algorithm>

bool StandsFor(const CflFeature* blend, CflAngleType edge) {
  return blend && blend->GetGeom() && blend->GetGeom()->GetAngleType() == edge;
}

bool LeansOn(const CflFeature& blend, const MOD_FACE& face) {
  const CflFeatureData* const where = blend.GetFeatureData();
  return where && (where->GetSpringFaces1().Contains(face) || where->GetSpringFaces2().Contains(face));
}

bool LeansOn(const CflFeature& blend, const AFREntList<FRFACE>& faces) {
  return std::any_of(faces.begin(), faces.end(), [&](const MOD_FACE& face) { return LeansOn(blend, face); });
}

// StandsFor is false for null, so it has to come first to guard the dereference. A blend without
// feature data counts as ending here.
bool EndsAt(const CflFeature* blend, CflAngleType edge, const MOD_FACE& face) {
  return StandsFor(blend, edge) && !LeansOn(*blend, face);
}
