#include "fr/suppression/smart_suppressor.h"

#include <algorithm>

#include "foundation/entity_lists.h"
#include "modeler/healing/changes/removal_volume.h"
#include "modeler/healing/changes/replace_faces.h"
#include "modeler/healing/requests/quick_removal.h"
#include "suppression/interface/feature_of_body.h"
#include "suppression/undo_mark.h"
#include "topology/coedges.h"

// The modeler layer closes the gap. Here are the wishes of the caller: which closings he takes, what he wants to know
// of them, and whether the pieces by which the faces grew are to stay faces of their own.

struct FRSmartRun {
  const FRVolumeFeature* feature = nullptr;
  FRSmartSuppressorControls controls;
  AFREntList<FRFACE> createdFaces, baseFaces;
};

FRSmartSuppressor::FRSmartSuppressor() : m_run(new FRSmartRun) {}
FRSmartSuppressor::FRSmartSuppressor(const FRSmartSuppressor& other) : m_run(new FRSmartRun(*other.m_run)) {}
FRSmartSuppressor& FRSmartSuppressor::operator=(const FRSmartSuppressor& other) {
  *m_run = *other.m_run;
  return *this;
}
FRSmartSuppressor::~FRSmartSuppressor() = default;

void FRSmartSuppressor::Init() {
  m_run->feature = nullptr;
  m_run->createdFaces.Clear();
  m_run->baseFaces.Clear();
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

namespace {

/// With backtracking the host judges every complete solution. As long as faces of the feature are left, it isn't one.
JudgeClosing JudgeFor(const FRSmartRun& run, const AFREntList<FRFACE>& faces) {
  if (run.controls.BacktrackFlag != 1) return {};
  return [&faces] {
    const auto isLeft = [](const MOD_FACE& face) { return face.is_live(); };
    return std::any_of(faces.begin(), faces.end(), isLeft) ||
           afr_notify_application(FRMsg::FR_SUPPRESSION_POST_SUPPRESS, nullptr);
  };
}

AFREntList<FRFACE> NeighboursOf(const AFREntList<FRFACE>& faces) {
  AFREntList<FRFACE> neighbours;
  for (const MOD_FACE face : faces)
    for (const MOD_FACE next : FacesAround(face))
      if (!faces.Contains(next)) neighbours.AddUnique(next);
  return neighbours;
}

/// Lets the faces around the feature grow until they meet.
int CloseGap(FRSmartRun& run, const MOD_BODY& body, const AFREntList<FRFACE>& faces) {
  const AFREntList<FRFACE> around = NeighboursOf(faces);
  const bool keepsShells = run.controls.SingleShellCheckFlag == 1 && run.controls.LoopIndependentFlag == 1;
  const Pieces pieces = keepsShells ? Pieces::asBefore : Pieces::any;
  if (!DeleteFacesQuickly(body, EntitiesOf(faces), JudgeFor(run, faces), pieces)) return 0;
  run.baseFaces.Clear();
  for (const MOD_FACE face : around)
    if (face.is_live()) run.baseFaces.Append(face);
  return 1;
}

/// Puts the pieces by which they grow in the place of the feature.
int PutNewFaces(FRSmartRun& run, const MOD_BODY& body, const AFREntList<FRFACE>& faces) {
  const MODENT_LIST removed = EntitiesOf(faces);
  const RemovalVolume removal(removed);
  MOD_BODY pieces;
  {
    const FRUndoMark justToLook(body);
    if (CloseGap(run, body, faces)) pieces = removal.MakeGrowth();
  }
  MODENT_LIST put;
  const int done = ReplaceFaces(body, removed, pieces, put);
  pieces.delete_body();
  for (int i = 0; i < put.num_ents(); ++i) run.createdFaces.Append(put[i]);
  return done;
}

/// Null when the body lost material where the feature should have been a hollow, or the reverse.
MOD_BODY SolidOf(const RemovalVolume& removal, FRVolumeType type) {
  const FRVolumeType made = removal.Gained() > 0 ? FRVolumeType::depression : FRVolumeType::protrusion;
  return type == FRVolumeType::neither || type == made ? removal.Make() : MOD_BODY();
}

}  // namespace

int FRSmartSuppressor::DeleteFaces(const MOD_BODY& body, const AFREntList<FRFACE>& faces) {
  return AreFacesOf(body, faces) && PutNewFaces(*m_run, body, faces);
}

// New faces have their geometry as soon as they are there, and edges get theirs when these are merged.
int FRSmartSuppressor::SetExternalEdgeGeometry() {
  return 1;
}
int FRSmartSuppressor::SetGeometryAfterMerging(const MOD_BODY&) {
  return 1;
}

int FRSmartSuppressor::MergeCreatedFaces(const MOD_BODY& body) {
  const MODENT_LIST created = EntitiesOf(m_run->createdFaces);
  if (created.num_ents() > 0 && !DeleteFacesQuickly(body, created)) return 0;
  m_run->createdFaces.Clear();
  return 1;
}

int FRSmartSuppressor::SuppressFeature(const MOD_BODY& body, FRVolumeFeature* feature,
                                       const FRSmartSuppressorControls& controls, MOD_BODY& solid) {
  if (!IsFeatureOf(body, feature)) return 0;
  Init();
  FRSmartRun& run = *m_run;
  run.controls = controls;
  run.feature = feature;
  MDLGeometryUtils::m_resolution = controls.ModelerResolution;
  const AFREntList<FRFACE>& faces = feature->GetFeatureFaces();
  const RemovalVolume removal(controls.CreateFeatureSolidFlag == 1 ? EntitiesOf(faces) : MODENT_LIST());

  {
    FRUndoMark undo(body);
    if (!Guarded([&] { return CloseGap(run, body, faces); })) return 0;
    if (controls.CreateFeatureSolidFlag == 1) solid = SolidOf(removal, feature->GetVolumeType());
    if (controls.MergeCreatedFacesFlag == 1) return undo.Keep();
  }
  return PutNewFaces(run, body, faces);
}

int FRSmartSuppressor::CreateSolidFromFaces(const MOD_BODY& body, FRVolumeFeature* feature,
                                            const FRSmartSuppressorControls& controls, MOD_BODY& solid) {
  if (!IsFeatureOf(body, feature)) return 0;
  FRSmartSuppressorControls wishes = controls;
  wishes.CreateFeatureSolidFlag = 1;
  const FRUndoMark justToLook(body);
  MOD_BODY made;
  if (!SuppressFeature(body, feature, wishes, made) || made.isNULL()) return 0;
  solid = made;
  return 1;
}
