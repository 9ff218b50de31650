#include "afr/session/hidden_features.h"

#include <algorithm>

#include "afr/features/solid_creator.h"
#include "afr/features/widening_holes.h"
#include "afr/part_links.h"
#include "afr/removal/rim_removal.h"
#include "fr/cfl.h"
#include "modeler/booleans/splice.h"
#include "modeler/faces/faces_near.h"
#include "modeler/healing/checks/sound_removal.h"
#include "topology/coedges.h"
#include "values/entries.h"

// The searches see through a blend only where it lies between two faces all along. What meets one in another way, such
// as a slot with a chamfer below its end, shows once the blends are off. That happens on a copy: the working body keeps
// them.

namespace {

/// True when some came off. `onPart` gets the faces that they are there.
bool TakeOffBlends(const MOD_BODY& body, MODENT_LIST& onPart) {
  constexpr double kSharpest = FR_PI * 3 / 4;  // between the supports: the rim of a keyway is no right angle
  const int numFaces = body.num_faces();
  AFRList<CflFeature*> blends;
  AFRList<CflChain*> chains;
  CflFilletControls fillets;
  fillets.SetMaxAngleIsolated(kSharpest);
  CflChamferControls chamfers;
  chamfers.SetMaxAngle(kSharpest);
  CflRecognizeFilletsAndChamfers(body, blends, &fillets, &chamfers);
  for (const CflFeature* blend : blends) {
    const MOD_FACE face = lnk_get_partlink_face(blend->GetFeatureData()->GetFace());
    if (!face.isNULL()) onPart.add(face);
  }
  CflChainChamfils(blends, chains);
  CflSuppressChamfils(body, chains);
  CflDeleteChains(chains);
  CflDeleteFeatures(blends);
  return body.num_faces() < numFaces;
}

AFREntList<FRFACE> SupportsOf(const CflFeature& blend) {
  const CflFeatureData& data = *blend.GetFeatureData();
  AFREntList<FRFACE> supports = data.GetSpringFaces1();
  supports.AddUniqueList(data.GetSpringFaces2());
  return supports.Count() > 0 ? supports : data.GetCrossFaces();
}

/// Blends between a feature's own faces are its own too, and so are those in the corners between these.
void AddBlendsBetween(ATOMIC_FORM_FEATURE& feature) {
  AFREntList<FRFACE> own;
  for (const FEA_FACE* face = feature.created_face(); face; face = face->next)
    if (!face->face.isNULL()) own.AddUnique(face->face);
  for (int i = 0; i < own.Count(); ++i) {
    for (const MOD_FACE near : FacesAround(own[i])) {
      const CflFeature* blend = QueryCflFeatureFaceAttrib(FRFACE(near));
      if (!blend || own.Contains(near) || !own.ContainsAll(SupportsOf(*blend))) continue;
      own.Append(near);
      feature.add_to_crf_list(near, MOD_FACE(), AFR_FACE_SIMPLE);
      feature.add_to_fillet_list(near, AFR_FACE_SIMPLE);
    }
  }
}

/// What is left of a feature's faces, and of the blends beside them, stands for none of the part's any more.
void ForgetPart(const MODENT_LIST& own, const MODENT_LIST& blends) {
  for (const MOD_FACE face : own) {
    for (const MOD_FACE near : FacesAround(face))
      if (blends.find(lnk_get_partlink_face(near))) lnk_cleanup_face_partlink(near);
    lnk_cleanup_face_partlink(face);
  }
}

/// Makes room in the feature's solid for the blends that the body has there, and takes it off. Where that would leave
/// no sound body it stays.
void TakeOff(const ATOMIC_FORM_FEATURE& feature, MOD_BODY& body, const MODENT_LIST& blends) {
  const MODENT_LIST own = OwnFacesOn(body, feature);
  ForgetPart(own, blends);
  const bool fills = feature.get_volume_type() == FEA_DEPRESSION;
  MOD_BODY solid = feature.get_solid();
  const auto takeOffBy = [&](const auto& combine) {
    MOD_BODY copy = solid.copy();
    if (fills) LeaveRoomForHoles(own, copy);
    const bool isGone = ChangeSoundly(body, solid.get_box(), [&] { return combine(copy); });
    if (!isGone) copy.delete_body();
    return isGone;
  };
  const auto splice = [&](const MOD_BODY& copy) {
    MODENT_LIST touched;
    return SpliceIfFits(body, copy, fills, touched) == Fit::exact;
  };
  if (takeOffBy(splice)) return;
  LeaveRoom(solid, body, feature.get_volume_type());
  takeOffBy([&](const MOD_BODY& copy) { return SpliceOrBoolean(body, copy, fills) != 0; });
}

/// Free forms that nearly lie on each other keep a Boolean busy for minutes. Blends cross the sides of the solid.
bool MeetsFreeForm(const MOD_BODY& solid, const MOD_BODY& body, const MODENT_LIST& blends) {
  MODENT_LIST faces;
  FacesNear(body, solid.get_box(), faces);
  return std::any_of(faces.begin(), faces.end(), [&](const MOD_FACE& face) {
    return face.analytic_type() == mil_surf_type::general && !blends.find(lnk_get_partlink_face(face));
  });
}

}  // namespace

bool AddHiddenFeatures(MOD_BODY& rest, AFR_Lin_List& features, Searches searches) {
  bool mayGoOn = true;
  MOD_BODY sharp = rest.copy();
  AFR_Lin_List hidden;
  MODENT_LIST blends;
  if (TakeOffBlends(sharp, blends)) {
    while (TakeOffBlends(sharp, blends)) continue;  // some only go when others are gone
    AFR_BODY view(sharp);
    mayGoOn = view.init() == 1 && run_extractor_chain(view, hidden, searches);
  }
  sharp.delete_body();
  for (ATOMIC_FORM_FEATURE* feature : EntriesOf<ATOMIC_FORM_FEATURE>(hidden)) {
    if (!TakeOffWithRim(*feature, rest, blends)) {
      if (MeetsFreeForm(feature->get_solid(), rest, blends)) {
        delete feature;
        continue;
      }
      AddBlendsBetween(*feature);
      TakeOff(*feature, rest, blends);
    }
    features.push(feature);
  }
  return mayGoOn;
}
