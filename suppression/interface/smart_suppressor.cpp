#include "fr/suppression/smart_suppressor.h"

#include "fr/topology/face_util.h"
#include "modeler/faces/closed_rings.h"
#include "modeler/healing/removal_request.h"
#include "suppression/interface/feature_of_body.h"
#include "suppression/smart/single_shell.h"
#include "suppression/smart/steps.h"
#include "suppression/undo_mark.h"

FRSmartSuppressor::FRSmartSuppressor() : m_run(new FRSmartRun) {}
FRSmartSuppressor::FRSmartSuppressor(const FRSmartSuppressor& other) : m_run(new FRSmartRun(*other.m_run)) {}
FRSmartSuppressor& FRSmartSuppressor::operator=(const FRSmartSuppressor& other) {
  *m_run = *other.m_run;
  return *this;
}
FRSmartSuppressor::~FRSmartSuppressor() = default;

void FRSmartSuppressor::Init() {
  const FRSmartSuppressorControls controls = m_run->controls;
  m_run = std::make_unique<FRSmartRun>();
  m_run->controls = controls;
}

const FRVolumeFeature* FRSmartSuppressor::GetVolumeFeature() const {
  return m_run->feature;
}
const FRSmartSuppressorControls& FRSmartSuppressor::GetSmartSuppressionControls() const {
  return m_run->controls;
}
const AFREntList<FRFACE>& FRSmartSuppressor::GetCreatedFaces() const {
  return m_run->createdFaces;
}
const AFREntList<FRFACE>& FRSmartSuppressor::GetBaseFaces() const {
  return m_run->baseFaces;
}

int FRSmartSuppressor::DeleteFaces(const MOD_BODY& body, const AFREntList<FRFACE>& faces) {
  if (!AreFacesOf(body, faces)) return 0;
  m_run->body = body;
  return ::DeleteFaces(*m_run, faces);
}
int FRSmartSuppressor::SetExternalEdgeGeometry() {
  ::SetExternalEdgeGeometry(*m_run);
  return 1;
}
int FRSmartSuppressor::MergeCreatedFaces(const MOD_BODY&) {
  return ::MergeCreatedFaces(*m_run);
}
int FRSmartSuppressor::SetGeometryAfterMerging(const MOD_BODY&) {
  return ::SetGeometryAfterMerging(*m_run);
}
int FRSmartSuppressor::MergeInnerFaces(const MOD_BODY&, const AFREntList<FRFACE>& faces, AFREntList<FRFACE>& covers,
                                       int perGroup) {
  return ::MergeInnerFaces(faces, covers, perGroup);
}

namespace {

/// Copies of the removed and of the created faces, for the feature's solid.
struct Sheets {
  MODENT_LIST removed, created;
  Sheets() = default;
  Sheets(const Sheets&) = delete;
  Sheets& operator=(const Sheets&) = delete;
  ~Sheets() {
    DeleteSheetBodies(removed);
    DeleteSheetBodies(created);
  }
};

void SetUp(FRSmartRun& run, const MOD_BODY& body, FRVolumeFeature* feature, const FRSmartSuppressorControls& controls) {
  run.controls = controls;
  run.feature = feature;
  run.body = body;
}

/// A hole that closes in a way that nobody meant may link loops which never come back.
bool HaveClosedRings(const AFREntList<FRFACE>& faces) {
  for (const MOD_FACE face : faces)
    if (!HasClosedRings(face)) return false;
  return true;
}

int CloseHole(FRSmartRun& run, const AFREntList<FRFACE>& faces) {
  if (!DeleteFaces(run, faces) || !HaveClosedRings(run.baseFaces) || !HaveClosedRings(run.createdFaces)) return 0;
  if (!SetGeometryBeforeMerging(run)) return 0;
  const bool areDiscs = run.externalEdges.Count() == 0;  // that just fill their rims
  return areDiscs || run.controls.CreatedFaceCheckFlag != 1 || PerformLocalCheckCreatedFaces(run);
}

int MakeSolid(const FRSmartRun& run, Sheets& sheets, MOD_BODY& solid) {
  MakeSheetBodies(run.createdFaces, sheets.created);
  return CreateFeatureSolid(*run.feature, sheets.removed, sheets.created, solid);
}

/// Taking the outside off a hollow part leaves its hollows, inside out. All that lies around the gap is then
/// within the room of the faces that went, which is rarely so: only then is the whole body looked at.
bool IsInsideOut(const FRSmartRun& run, const FRBox& removed) {
  for (const auto* faces : {&run.baseFaces, &run.reshapedFaces, &run.createdFaces})
    for (const MOD_FACE face : *faces)
      if (face.is_live() && !(removed >> face.get_box())) return false;
  double volume = 0;
  run.body.volume(volume);
  return volume < -FR_RESABS;
}

/// Closing a hole beside another feature can leave a face that took in a new one with a border that runs out and
/// back along itself. New faces that stay are always checked.
int FinishBody(FRSmartRun& run) {
  if (run.controls.MergeCreatedFacesFlag == 1) {
    SetExternalEdgeGeometry(run);
    if (!MergeCreatedFaces(run)) return 0;
  }
  return SetGeometryAfterMerging(run) && run.body.Stamp(nullptr) &&
         (run.controls.BaseFaceCheckFlag != 1 || CheckFaces(run.reshapedFaces)) && CheckFaces(run.createdFaces);
}

/// What of the controls decides whether the faces come off.
unsigned WayOf(const FRSmartSuppressorControls& controls) {
  unsigned way = 1;
  for (const int flag : {controls.MergeCreatedFacesFlag, controls.LoopIndependentFlag, controls.CreatedFaceCheckFlag,
                         controls.VolumeCheckFlag, controls.ComputeExternalEdgeFlag, controls.SingleShellCheckFlag})
    way = 2 * way + (flag == 1);
  return way;
}

}  // namespace

int FRSmartSuppressor::SuppressFeature(const MOD_BODY& body, FRVolumeFeature* feature,
                                       const FRSmartSuppressorControls& controls, MOD_BODY& solid) {
  if (!IsFeatureOf(body, feature)) return 0;
  Init();
  FRSmartRun& run = *m_run;
  SetUp(run, body, feature, controls);
  MDLGeometryUtils::m_resolution = controls.ModelerResolution;
  const AFREntList<FRFACE> faces = feature->GetFeatureFaces();
  MODENT_LIST asked;
  FaceListToModentList(faces, asked);
  const RemovalRequest request(body, asked, WayOf(controls));
  if (request.WasRefused()) return 0;
  const bool keepsShells = controls.SingleShellCheckFlag == 1 && controls.LoopIndependentFlag == 1;
  const FRSingleShellCheck shells(keepsShells ? faces : AFREntList<FRFACE>());

  const FRBox room = FRFaceUtil::GetUnionBox(faces);
  FRUndoMark undo(body);
  Sheets sheets;
  const int done = Guarded([&] {
    if (controls.CreateFeatureSolidFlag == 1) MakeSheetBodies(faces, sheets.removed);
    if (!CloseHole(run, faces) || !shells.Passes()) return 0;
    if (controls.CreateFeatureSolidFlag == 1) MakeSolid(run, sheets, solid);
    if (controls.VolumeCheckFlag == 1 && !PerformVolumeCheck(run)) return 0;
    return int(FinishBody(run) && !IsInsideOut(run, room));
  });
  if (done) return undo.Keep();
  // A host that judged the outcome may do otherwise next time, and a solid may be asked for again.
  if (controls.BacktrackFlag != 1 && solid.isNULL()) request.NoteRefusal();
  return 0;
}

int FRSmartSuppressor::CreateSolidFromFaces(const MOD_BODY& body, FRVolumeFeature* feature,
                                            const FRSmartSuppressorControls& controls, MOD_BODY& solid) {
  if (!IsFeatureOf(body, feature)) return 0;
  Init();
  FRSmartRun& run = *m_run;
  SetUp(run, body, feature, controls);
  const AFREntList<FRFACE> faces = feature->GetFeatureFaces();
  const FRSingleShellCheck shells(controls.SingleShellCheckFlag == 1 ? faces : AFREntList<FRFACE>());

  const FRUndoMark undo(body);
  Sheets sheets;
  MOD_BODY made;
  const int done = Guarded([&] {
    MakeSheetBodies(faces, sheets.removed);
    if (!CloseHole(run, faces) || !shells.Passes() || !MakeSolid(run, sheets, made)) return 0;
    return controls.VolumeCheckFlag == 1 ? PerformVolumeCheck(run) : 1;
  });
  if (done) {
    solid = made;
  } else {
    made.delete_body();
  }
  return done;
}
