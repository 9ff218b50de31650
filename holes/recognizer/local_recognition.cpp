#include "holes/model/attribute_types.h"
#include "holes/recognizer/recognizer.h"
#include "holes/recognizer/wall_geometry.h"
#include "modeler/faces/concave_edges.h"

// Recognition around picked faces. It costs what the holes there cost, whatever the size of
// the body.

namespace {

AFREntList<FRFACE> FacesOf(const FRHoleFeature* feature) {
  AFREntList<FRFACE> faces;
  feature->GetFeatureFaces(faces, 0);
  return faces;
}

/// The faces next to the features, beyond the planes with concave edges that they share.
AFREntList<FRFACE> FacesAroundFeatures(const AFRList<FRHoleFeature*>& features) {
  AFREntList<FRFACE> own, around;
  for (FRHoleFeature* feature : features) {
    own.AddUniqueList(FacesOf(feature));
    for (const FRFACE& shared : feature->GetSharedFaces())
      if (MOD_FACE(shared).analytic_type() == mil_surf_type::plane && HasConcaveEdge(shared)) own.AddUnique(shared);
  }
  FRRegion(own).GetAdjacentFacesAndCoedges(around);
  return around;
}

bool AreFeaturesAdjacent(const FRHoleFeature* a, const FRHoleFeature* b) {
  const AFREntList<FRFACE> ofA = FacesOf(a), ofB = FacesOf(b);
  AFREntList<FRFACE> around;
  FRFaceUtil::GetAdjacentFaces(ofA, around);
  around.RemoveList(ofA);
  for (const FRFACE& face : around)
    if (ofB.Contains(face)) return true;
  return false;
}

/// The candidates that touch a seed, or another that does.
AFRList<FRHoleFeature*> CollectRelatedFeatures(const AFRList<FRHoleFeature*>& seeds,
                                               AFRList<FRHoleFeature*> candidates) {
  AFRList<FRHoleFeature*> reached = seeds;
  for (int i = 0; i < reached.Count(); ++i) {
    const AFRList<FRHoleFeature*> remaining = candidates;
    for (FRHoleFeature* candidate : remaining) {
      if (!AreFeaturesAdjacent(reached[i], candidate)) continue;
      reached.Append(candidate);
      candidates.Remove(candidate);
    }
  }
  AFRList<FRHoleFeature*> related;
  for (int i = seeds.Count(); i < reached.Count(); ++i) related.Append(reached[i]);
  return related;
}

}  // namespace

int FRHoleRecognizer::RecognizeLocal(AFREntList<FRFACE> faces, AFRList<FRHoleFeature*>& features,
                                     const FRHoleInteractiveControls& spread) {
  if (faces.Count() == 0) return 0;
  if (spread.GetIncludeNeighbourhoodFlag()) {
    AFREntList<FRFACE> adjacent;
    FRFaceUtil::GetAdjacentFaces(faces, adjacent);
    faces.AddUniqueList(adjacent);
  }
  while (faces.Count() != 0) {
    AFREntList<FRFACE> one;
    one.Append(faces[0]);
    AFRList<FRHoleFeature*> found;
    RecognizeFaces(one, found);
    faces.RemoveAt(0);
    if (found.Count() == 0) continue;
    features.AddUniqueList(found);
    PropagateLocalRecognition(found, features, faces, spread.GetLocalPropagation());
    for (const FRHoleFeature* feature : features) faces.RemoveList(FacesOf(feature));
  }
  if (m_controls.GetCombineDisconnectedHolesFlag()) CombineDisconnectedHoles(features);
  g_holeAttribType.DeleteAttributes();  // without a walk over the body
  return 1;
}

/// A face stays when it is coaxial with every feature. A sphere is when its centre lies on
/// their axes.
void FRHoleRecognizer::KeepCoaxialFaces(const AFRList<FRHoleFeature*>& found, AFREntList<FRFACE>& faces) const {
  AFREntList<FRFACE> kept;
  for (const FRFACE& entity : faces) {
    mil_surf_type kind = mil_surf_type::none;
    int fitted = 0;
    FRPosition point;
    FRUnitVector direction;
    double a = 0, b = 0;
    MOD_FACE(entity).surf_params(kind, fitted, point, direction, a, b);
    if (kind == mil_surf_type::sphere && !m_controls.GetRecognizeSphericalHolesFlag()) continue;
    bool coaxial = true;
    for (const FRHoleFeature* feature : found) {
      const FRHoleParam* param = feature->GetParam();
      if (!param) continue;
      if (kind == mil_surf_type::sphere && point.is_on_line(param->Axis(), param->AxisPostion()))
        direction = param->Axis();
      const double tolerance = fitted ? FR_SPLINE_POS_TOL : FR_RESABS;
      coaxial = coaxial && IdenticalAxis(point, direction, param->AxisPostion(), param->Axis(), tolerance);
    }
    if (coaxial) kept.Append(entity);
  }
  faces = kept;
}

void FRHoleRecognizer::PropagateLocalRecognition(const AFRList<FRHoleFeature*>& seeds,
                                                 AFRList<FRHoleFeature*>& features, const AFREntList<FRFACE>& picked,
                                                 QvbLocalPropagation spread) {
  AFRList<FRHoleFeature*> found = seeds;
  while (found.Count() != 0 && spread != QvbLocalPropagation::None) {
    AFREntList<FRFACE> around = FacesAroundFeatures(found);
    if (spread == QvbLocalPropagation::Coaxial) KeepCoaxialFaces(found, around);
    around.RemoveList(picked);
    for (const FRHoleFeature* feature : features) around.RemoveList(feature->GetShellFaces());
    if (around.Count() == 0) return;

    AFRList<FRHoleFeature*> next;
    RecognizeFaces(around, next);
    if (spread == QvbLocalPropagation::ThroughFeatures) {
      const AFRList<FRHoleFeature*> related = CollectRelatedFeatures(found, next);
      for (FRHoleFeature* feature : next)
        if (!related.Contains(feature)) delete feature;
      next = related;
    }
    features.AddUniqueList(next);
    found = next;
  }
}
