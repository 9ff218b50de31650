#include "fr/topology.h"
#include "modeler/faces/faces_near.h"
#include "suppression/smart/face_checks.h"
#include "suppression/smart/steps.h"

namespace {

class Sheet {
 public:
  explicit Sheet(const MOD_FACE& face) : m_body(face.make_sheet()) {}
  ~Sheet() { m_body.delete_body(); }
  Sheet(const Sheet&) = delete;
  Sheet& operator=(const Sheet&) = delete;
  const MOD_BODY& Body() const { return m_body; }

 private:
  MOD_BODY m_body;
};

int IsCutBy(const MOD_FACE& face, const AFREntList<FRFACE>& created) {
  const FRBox box = face.get_box();
  for (const MOD_FACE cutter : created) {
    if (!(box && cutter.get_box()) || CheckZeroAreaFace(cutter)) continue;
    if (mil_modeler->CheckImprint(Sheet(face).Body(), Sheet(cutter).Body())) return 1;
  }
  return 0;
}

}  // namespace

int PerformVolumeCheck(const FRSmartRun& run) {
  if (run.createdFaces.Count() == 0) return 1;
  MODENT_LIST near;
  FacesNear(run.body, FRFaceUtil::GetUnionBox(run.createdFaces), near);
  for (int i = 0; i < near.num_ents(); ++i) {
    const MOD_FACE face(near[i]);
    if (run.baseFaces.Contains(face) || run.createdFaces.Contains(face)) continue;
    if (IsCutBy(face, run.createdFaces)) return 0;
  }
  // Holes that are closed one by one may grow into each other.
  AFREntList<FRFACE> others = run.createdFaces;
  for (const MOD_FACE face : run.createdFaces) {
    others.Remove(face);
    if (IsCutBy(face, others)) return 0;
  }
  return 1;
}
