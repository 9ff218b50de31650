/*
 * Adds round holes that the feature set doesn't explain yet. The part's holes are recognised and
 * chained afresh, and each round chain with an unexplained section gets a feature with a revolved
 * solid for every such section. Before that, features made up only of the chain's faces are
 * dropped, so that no face is explained twice. Last, the chain is taken off the working body if
 * that adds no more volume than the new features account for.
 */
#include "afr/session/missing_holes.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "afr/model/round_mouth.h"
#include "fr/afr.h"
#include "fr/holes.h"
#include "fr/profiles.h"
#include "holes/model/caps.h"
#include "modeler/edits/trial_edit.h"
#include "topology/body_volume.h"
#include "topology/coedges.h"

namespace {

using Faces = AFREntList<FRFACE>;

/// The holes of a part as the hole module chains them.
class ChainedHoles {
 public:
  explicit ChainedHoles(const MOD_BODY& part) {
    FRHoleRecognizeFeatures(part, m_features, FRHoleRecognizerControls());
    FRHoleChainFeatures(m_features, m_chains, FRHoleChainerControls());
  }
  ~ChainedHoles() {
    // Chains are built from the features, so they go first.
    FRHoleDeleteChains(m_chains);
    FRHoleDeleteFeatures(m_features);
  }
  // A copy would delete the same chains and features a second time.
  ChainedHoles(const ChainedHoles&) = delete;
  ChainedHoles& operator=(const ChainedHoles&) = delete;
  const AFRList<FRHoleChain*>& Chains() const { return m_chains; }

 private:
  AFRList<FRHoleFeature*> m_features;
  AFRList<FRHoleChain*> m_chains;
};

const ATOMIC_FORM_FEATURE* FeatureAt(const AFR_Lin_List& features, int i) {
  return static_cast<const ATOMIC_FORM_FEATURE*>(features[i]);
}

Faces ExplainedFaces(const AFR_Lin_List& features) {
  Faces faces;
  for (int i = 0; i < features.num_entry(); ++i)
    for (const FEA_FACE* face = FeatureAt(features, i)->created_face(); face; face = face->next)
      faces.AddUnique(face->face);
  return faces;
}

// Ids 3 and 7 give 8, and an empty set gives 1, so new features don't clash with those in the set.
int NextId(const AFR_Lin_List& features) {
  int last = 0;
  for (int i = 0; i < features.num_entry(); ++i) last = std::max(last, FeatureAt(features, i)->get_feature_id());
  return last + 1;
}

// Later code relies on what is checked here: MakeFeature reads the parameters without a null test,
// and others take the first shell face. The type test is a range, so it depends on the order of
// the enumerators.
bool IsStraightHole(const FRHoleFeature* section) {
  return section && section->GetFeatureType() >= FRHoleFeatureType::Cylinder &&
         section->GetFeatureType() <= FRHoleFeatureType::ConeSimplified &&
         section->GetVolumeType() == FRHoleVolumeType::Depression && section->GetParam() &&
         section->GetShellFaces().Count() > 0;
}

/// Something may have cut into a countersink or counterbore from the side. A lone wall that doesn't go all the way
/// round is no hole.
bool IsRound(const FRHoleChain& chain) {
  // The sections are tested first, which makes sure that the first one isn't null when it is asked
  // whether it is partial. With two or more sections, partial walls are accepted.
  const auto& sections = chain.GetFeatures();
  return std::all_of(sections.begin(), sections.end(), IsStraightHole) &&
         (sections.Count() > 1 || !sections[0]->IsPartial());
}

/// One end of a section: its middle, and the radius there.
struct End {
  FRPosition middle;
  double radius;
  bool IsTip() const { return radius < FR_KERN_RESABS; }
};

// Revolves half the outline of the section round its axis. The corners run from the middle of `a`
// out to its rim, along to the rim of `b` and back to the middle there. A tip has no rim, so a
// cylinder gives four corners and a pointed cone three. The result is null when no sheet can be
// made.
MOD_BODY SolidBetween(const End& a, const End& b) {
  const FRUnitVector axis = normalise(b.middle - a.middle);
  FRVector outwards, normal;
  FRParamUtils().GetPerpendicularVector(axis, outwards, normal);
  outwards = normalise(outwards);
  std::vector<FRPosition> corners{a.middle};
  for (const End& end : {a, b})
    if (!end.IsTip()) corners.push_back(end.middle + outwards * end.radius);
  corners.push_back(b.middle);
  MOD_BODY half = mil_modeler->CreateSheetBody(static_cast<int>(corners.size()), corners.data(),
                                               normalise(axis * outwards), nullptr, nullptr, nullptr);
  const MOD_BODY solid = half.isNULL() ? MOD_BODY() : half.face().loop().revolvePlanarLoop(a.middle, axis, 2 * FR_PI);
  // The sheet served only as the outline to revolve.
  half.delete_body();
  return solid;
}

// The first face that holds the point, or a null face when none does.
MOD_FACE FaceOfSolid(const MOD_BODY& solid, const FRPosition& point) {
  MODENT_LIST faces;
  solid.all_faces(faces);
  for (const MOD_FACE face : faces)
    if (face.isOnFace(point)) return face;
  return {};
}

/// Own faces are the wall, which a tip is as well, and a flat floor. Where the section opens, it shares a face.
ATOMIC_FORM_FEATURE* MakeFeature(const FRHoleFeature& section, int id) {
  const FRHoleParam& param = *section.GetParam();
  const FRPosition& onAxis = param.AxisPostion();
  // Both middles are projected on the axis, because the solid is revolved round the line between
  // them.
  const End ends[] = {{param.FirstEndMaxExtent().project(onAxis, param.Axis()), param.GetRadiusAtExtent1()},
                      {param.SecondEndMaxExtent().project(onAxis, param.Axis()), param.GetRadiusAtExtent2()}};
  const MOD_BODY solid = SolidBetween(ends[0], ends[1]);
  if (solid.isNULL()) return nullptr;

  auto* feature = new ATOMIC_FORM_FEATURE(id);
  feature->set_solid(solid);
  feature->set_type(FEA_HOLE);
  feature->set_volumetype(FEA_DEPRESSION);
  const bool isTip = ends[0].IsTip() || ends[1].IsTip();
  const Faces* floors[] = {&section.GetEndFaces1(), &section.GetEndFaces2()};
  // Open means that neither end has a floor or comes to a tip. One floor is enough to make the
  // section blind.
  const bool isOpen = !isTip && floors[0]->Count() + floors[1]->Count() == 0;
  // Each wall of the part is paired with the face of the solid that its own point lies on.
  for (const MOD_FACE wall : section.GetShellFaces())
    feature->add_to_crf_list(wall, FaceOfSolid(solid, wall.get_point_on_face()),
                             isTip ? AFR_FACE_CLUE : AFR_FACE_SIMPLE);
  const Faces* mouths[] = {&section.GetSupportEndFaces1(), &section.GetSupportEndFaces2()};
  for (int end : {0, 1}) {
    // The middle of an end lies on the flat face that closes the solid there. At a tip it is the
    // apex, which lies on the cone itself.
    const MOD_FACE closing = FaceOfSolid(solid, ends[end].middle);
    for (const FRFACE& floor : *floors[end]) feature->add_to_crf_list(floor, closing, AFR_FACE_CLUE);
    // Of an open section only the first end can be the through base; a mouth at the second is an
    // ordinary end.
    for (const FRFACE& mouth : *mouths[end])
      feature->add_to_shf_list(mouth, closing, isOpen && end == 0 ? AFR_FACE_THROUGH_BASE : AFR_FACE_END);
  }
  feature->set_subtype(isOpen ? FEA_THROUGH : FEA_BLIND);
  return feature;
}

bool TouchesOneOf(const FRHoleChain& chain, const MODENT_LIST& picked) {
  for (const FRHoleFeature* section : chain.GetFeatures())
    for (const MOD_FACE wall : section->GetShellFaces())
      if (picked.find(wall)) return true;
  return false;
}

// Looks at the first wall of each section only. One unknown section is enough for the chain to be
// worked on.
bool IsExplained(const FRHoleChain& chain, const Faces& known) {
  const auto& sections = chain.GetFeatures();
  return std::all_of(sections.begin(), sections.end(),
                     [&](const FRHoleFeature* s) { return known.Contains(s->GetShellFaces()[0]); });
}

bool HasOnly(const Faces& faces, const ATOMIC_FORM_FEATURE& feature) {
  for (const FEA_FACE* face = feature.created_face(); face; face = face->next)
    if (!faces.Contains(face->face)) return false;
  // A feature that created no faces would pass the loop above unchecked, so it is ruled out here.
  return feature.num_cr_faces() > 0;
}

/// A bore below a countersink may have come off, but with a cone for a lid: its sections replace it.
void DropSectionsOf(const FRHoleChain& chain, AFR_Lin_List& features, Faces& known) {
  Faces faces;
  chain.GetFeatureFaces(faces, 1);
  faces = WithCaps(faces, FRHoleVolumeType::Depression);
  // Runs backwards, because removing an entry moves the ones after it.
  for (int i = features.num_entry() - 1; i >= 0; --i) {
    auto* const feature = static_cast<ATOMIC_FORM_FEATURE*>(features[i]);
    if (!HasOnly(faces, *feature)) continue;
    // The faces must be forgotten as well, or AddMissingHoles would take their sections for
    // explained and make no new features for them.
    for (const FEA_FACE* face = feature->created_face(); face; face = face->next) known.Remove(face->face);
    features.remove_at(i);
    delete feature;
  }
}

/// What the part's faces are on the working body.
FRMap<FRFACE, FRFACE> FacesOnCopy(const MOD_BODY& rest) {
  FRMap<FRFACE, FRFACE> copies;
  MODENT_LIST faces;
  rest.all_faces(faces);
  // The key is the face of the part, the value its counterpart on the working body.
  for (const MOD_FACE face : faces) copies[FRFACE(lnk_get_partlink_face(face))] = FRFACE(face);
  return copies;
}

/// What an earlier removal closed a bore with stands for no face of the part.
void AddLids(MODENT_LIST& faces) {
  // The list grows while it is walked, so lids that border only on other lids are reached too.
  for (int i = 0; i < faces.num_ents(); ++i) {
    for (const MOD_FACE face : FacesAround(faces[i]))
      if (lnk_get_partlink_face(face).isNULL()) faces.add(face);
  }
}

/// A hole that would take more along than its own volume stays on the working body.
void TakeOff(const FRHoleChain& chain, double ownVolume, const FRMap<FRFACE, FRFACE>& copies, MOD_BODY& rest) {
  constexpr double kOfVolume = 1e-3;
  Faces faces;
  chain.GetFeatureFaces(faces, 1);
  MODENT_LIST left;
  // An earlier chain's removal may have taken a face away already, so only live copies are passed
  // on.
  for (const FRFACE& face : faces)
    if (const FRFACE* copy = copies.Find(face); copy && copy->is_live()) left.add(MOD_FACE(*copy));
  AddLids(left);
  double before = 0, after = 0;
  rest.volume(before);
  TrialEdit trial(rest);
  // Filling a hole makes the body larger. With an own volume of 1000, growth up to 1001 is kept;
  // more means that something else was filled too. When healing or measuring fails, Keep isn't
  // reached.
  if (rest.delete_faces_heal(left) && rest.volume(after) && after - before <= ownVolume * (1 + kOfVolume)) trial.Keep();
}

}  // namespace

void AddMissingHoles(const MOD_BODY& part, const MODENT_LIST* picked, AFR_Lin_List& features, MOD_BODY& rest) {
  if (!AreRoundHolesWanted()) return;
  Faces known = ExplainedFaces(features);
  int id = NextId(features);
  const ChainedHoles holes(part);
  // Made once, before anything is removed, which is why TakeOff has to ask whether a copy is still
  // live.
  const FRMap<FRFACE, FRFACE> copies = FacesOnCopy(rest);
  for (const FRHoleChain* chain : holes.Chains()) {
    // IsRound has to come before IsExplained, which reads the first shell face of each section
    // untested.
    if (!chain || !IsRound(*chain) || IsExplained(*chain, known)) continue;
    // Without picked faces every chain counts.
    if (picked && !TouchesOneOf(*chain, *picked)) continue;
    // Has to come before the loop: it takes faces out of `known`, and with that decides which
    // sections are made anew.
    DropSectionsOf(*chain, features, known);
    double volume = 0;
    for (const FRHoleFeature* section : chain->GetFeatures()) {
      // This section still belongs to a feature that stays in the set.
      if (known.Contains(section->GetShellFaces()[0])) continue;
      ATOMIC_FORM_FEATURE* const feature = MakeFeature(*section, id++);
      if (!feature) continue;
      features.push(feature);
      // Only new features count towards the volume that TakeOff allows.
      volume += BodyVolume(feature->get_solid());
    }
    TakeOff(*chain, volume, copies, rest);
  }
}
