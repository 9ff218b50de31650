#include <algorithm>

#include "../print.h"
#include "fr/suppression.h"
#include "fr/topology.h"

namespace {

FRBox BoxOf(const FRRegion& region) {
  FRBox box;
  for (const MOD_FACE face : region.GetFaces()) box |= face.get_box();
  return box;
}

bool LiesWithin(const FRBox& inner, const FRBox& outer) {
  const FRVector low = inner.low() - outer.low(), high = outer.high() - inner.high();
  return std::min({low.x(), low.y(), low.z(), high.x(), high.y(), high.z()}) > 0;
}

}  // namespace

void FillClosedHollows(const FRBODY& body) {
  Faces faces;
  for (const MOD_FACE& face : FacesOn(body)) faces.Append(face);
  AFRList<FRRegion*> shells;
  CreateRegions(faces, shells);
  const FRBox whole = MOD_BODY(body).get_box();
  for (const FRRegion* shell : shells) {
    if (!LiesWithin(BoxOf(*shell), whole)) continue;
    const double before = VolumeOf(body);
    MilRollback attempt;
    attempt.SetMark(body);
    Remove(body, shell->GetFaces(), FRVolumeType::depression);
    if (VolumeOf(body) < before) attempt.Rollback(body);  // a solid of its own among others
  }
  DeleteRegions(shells);
}
