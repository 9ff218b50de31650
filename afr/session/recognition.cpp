/*
 * Takes a host's body through recognition to a set of shaped features. The searches work on a copy
 * whose faces are linked to the part's, and Recognise runs the steps that whole and local
 * recognition share, with the view and the search passed in. RecogniseIntoSet wraps either kind in
 * a session, and MakeSet adds interactions, shapes and the tree. Order matters: fillets are marked
 * before the copy is made, the links go only when the steps on the copy are done, and the marks go
 * last, from the copies too.
 */
#include "afr/extraction/recognition.h"

#include "afr/features/confirmation.h"
#include "afr/features/interactions.h"
#include "afr/model/round_mouth.h"
#include "afr/part_links.h"
#include "afr/results/shape_classes.h"
#include "afr/results/wall_pieces.h"
#include "afr/session/fillet_marks.h"
#include "afr/session/guarded.h"
#include "afr/session/hidden_features.h"
#include "afr/session/missing_holes.h"
#include "afr/shapes/extract_shape.h"
#include "fr/afr/session.h"
#include "modeler/healing/changes/whole_faces.h"
#include "topology/coedges.h"
#include "values/entries.h"

namespace {

/// Every second of the faces that may belong to a feature starts one, as a rule.
void TellEstimate(const AFR_BODY& view) {
  if (afr_controls::m_bEstimateFeatures != 1) return;
  int count = 0;
  for (int i = 0; i < view.no_of_faces(); ++i) {
    const AFR_FACE_TYPE type = view.get_afr_face_from_index(i)->get_face_type();
    count += type == AFR_FACE_CLUE || type == AFR_FACE_COMPLEX || type == AFR_FACE_THROUGH_BASE || type == AFR_FACE_END;
  }
  // Rounds up: five candidate faces give an estimate of 3.
  int estimate = (count + 1) / 2;
  afr_notify_application(FRMsg::AFF_POTENTIAL_FEAT_COUNT, &estimate);
}

// One created face that lies on the part is enough. A shared face counts only where it is a wall
// to an open side.
bool HasFaceOfPart(const ATOMIC_FORM_FEATURE& feature) {
  for (const FEA_FACE* list : {feature.created_face(), feature.shared_face()})
    for (const FEA_FACE* face = list; face; face = face->next)
      if (!face->face.isNULL() && (list == feature.created_face() || face->type == AFR_FACE_WALL_TO_OPEN_SIDE))
        return true;
  return false;
}

/// A passage that is filled leaves bars in those that cross it, which come off in turn. They are no features.
void LeaveOutBars(AFR_Lin_List& features) {
  // Runs backwards, as a removal shortens the list and must not shift the entries still to be
  // seen.
  for (int i = features.num_entry() - 1; i >= 0; --i) {
    auto* const feature = static_cast<ATOMIC_FORM_FEATURE*>(features[i]);
    if (HasFaceOfPart(*feature)) continue;
    features.remove(feature);
    delete feature;
  }
}

/// What both kinds of recognition do with the working copy. `picked`: null for the whole body.
template <class MakeView, class Extract>
int Recognise(const MOD_BODY& body, const MODENT_LIST* picked, AFR_Lin_List& features, MOD_BODY& rest,
              const MakeView& makeView, const Extract& extract) {
  // Comes before the copy, so that both start from the same state. The temporary handle is there
  // because `body` is const.
  MOD_BODY(body).fix_transf();
  rest = lnk_copy_body_with_partlinks(body);
  if (afr_controls::m_bAllowRemoveRedundantTopology) MakeFacesWhole(rest);
  // Both objects last until the return, so the view, the search and the steps after it all run
  // within their lifetime. The view is declared later and therefore ends first.
  const afr_globals run;
  const PassingOverRoundMouths seeing;
  const auto view = makeView(rest);
  // Leaves `features` empty, by which RecogniseIntoSet knows that it has to delete the copy.
  if (view->init() != 1) return 0;
  TellEstimate(*view);
  extract(*view);
  for (ATOMIC_FORM_FEATURE* feature : EntriesOf<ATOMIC_FORM_FEATURE>(features)) AddWallPieces(*feature, body);
  LeaveOutBars(features);
  AddMissingHoles(body, picked, features, rest);
  // The host gets to see the working body while its links to the part are still on.
  afr_notify_application(FRMsg::POST_RECOGNITION, &rest);
  // Added after LeaveOutBars, which therefore never judges it. It has a body of its own, and the
  // list takes over the feature.
  if (afr_controls::m_bRecogniseBaseFeature) features.push(make_base_solid_feature(rest.copy()).release());
  lnk_cleanup_partlink_attribs(rest);
  return 1;
}

}  // namespace

// Hands over up to two shapes that the caller then owns. An end that is missing or has no known
// shape gives null, so one may be set without the other.
void find_shapes(const ATOMIC_FORM_FEATURE* feature, SHAPE*& first, SHAPE*& second) {
  first = second = nullptr;
  if (!feature) return;
  const FEA_FACE *const firstEnd = feature->fir_end_feaface(), *const secondEnd = feature->sec_end_feaface();
  if (firstEnd) first = extract_shape(firstEnd->second_face).release();
  if (secondEnd) second = extract_shape(secondEnd->second_face).release();
}

namespace {

/// The pieces of a face are one on the working copy, whichever of them was picked.
MODENT_LIST WithPieces(const MODENT_LIST& picked) {
  MODENT_LIST faces = picked;
  // Without that control MakeFacesWhole doesn't run, the pieces stay apart on the copy, and the
  // picks hold as they are.
  if (!afr_controls::m_bAllowRemoveRedundantTopology) return faces;
  // The list grows while it is walked, so pieces are reached through each other: with A, B and C
  // in a row on one plane, a pick of A brings B, and B brings C. It ends because a face already in
  // the list isn't added again.
  for (int i = 0; i < faces.num_ents(); ++i) {
    const MOD_FACE face(faces[i]);
    for (const MOD_FACE near : FacesAround(face))
      if (near.geometry_is_same(face)) faces.add(near);
  }
  return faces;
}

/// What meets blends may look like a feature that another cut. So these are only looked for when all plain ones are
/// off.
void ExtractThroughBlends(AFR_BODY& view, MOD_BODY& rest, AFR_Lin_List& features) {
  constexpr Searches kPlain = Searches::forPlainFeatures, kAll = Searches::all;
  // Either step may answer that the host stopped the run; nothing further is searched then, and
  // the features found so far stay in the list.
  if (!run_extractor_chain(view, features, kPlain) || !AddHiddenFeatures(rest, features, kPlain)) return;
  // AddHiddenFeatures changes `rest` without telling the first view, so the second pass needs a
  // new one.
  AFR_BODY changed(rest);
  if (changed.init() == 1 && run_extractor_chain(changed, features, kAll)) AddHiddenFeatures(rest, features, kAll);
}

/// The features in shapes, with the tree. What can't be shaped is left out.
FEAT_SET* MakeSet(const AFR_Lin_List& features, const MOD_BODY& rest) {
  // Interactions, shapes and tree each have a guard of their own, so a failure in one still leaves
  // the host a set with what the others achieved.
  AfrGuarded(0, [&] {
    build_feature_interactions(features);
    return 1;
  });
  auto* const set = new FEAT_SET(rest);
  AfrGuarded(0, [&] {
    for (ATOMIC_FORM_FEATURE* feature : EntriesOf<ATOMIC_FORM_FEATURE>(features)) {
      SHAPE *first = nullptr, *second = nullptr;
      find_shapes(feature, first, second);
      set->add_feature(make_afs_for_shapes(feature, first, second));
    }
    return 1;
  });
  if (afr_controls::m_bFTreeCreation == 1)
    AfrGuarded(0, [&] {
      set->build_feature_tree();
      return 1;
    });
  return set;
}

/// Takes the fillet marks off the part and off all bodies that were copied from it.
void RemoveFilletMarks(const MOD_BODY& body, const FEAT_SET* set) {
  DeleteFilletFeatures(body);
  if (!set) return;
  // Copies only lose their marks. The features behind these were deleted through the part just
  // before, and a mark left on a copy would still refer to them.
  DetachFilletMarks(set->get_part_body());
  for (int i = 0; i < set->num_feat(); ++i) DetachFilletMarks(set->get_afs(i)->get_feature()->get_solid());
}

/// From the host's body to the set, whatever `recognise` throws.
template <class Work>
int RecogniseIntoSet(const FRBODY& handle, FRBODY& outRest, void*& outSet, const Work& recognise) {
  const MOD_BODY body(handle);
  AFR_Lin_List features;
  // Filled through a reference, so the body and the features found so far are kept even when
  // `recognise` throws halfway.
  MOD_BODY* rest = nullptr;
  CflInitializeSession();  // of its own: the host's must not end with the run
  AfrGuarded(0, [&] { return recognise(body, features, rest); });
  // Owns only the handle object. The body behind it is deleted below or goes on to the host.
  const std::unique_ptr<MOD_BODY> owner(rest);
  outRest = MOD_BODY();
  outSet = nullptr;
  // Also the way out for a null body, a view that didn't start and an exception before the first
  // feature.
  if (features.num_entry() == 0) {
    RemoveFilletMarks(body, nullptr);
    if (rest) rest->delete_body();
  } else {
    // `rest` can't be null here, as both recognisers allocate it before any feature is added.
    FEAT_SET* const set = MakeSet(features, *rest);
    RemoveFilletMarks(body, set);
    outRest = *rest;
    outSet = set;
  }
  CflTerminateSession();
  // Counts the features found. The set may hold fewer, as MakeSet leaves out what it can't shape.
  return features.num_entry();
}

// Compares the faces on the part, which are what the host picks, and not those on the solids.
bool Touches(const ATOMIC_FORM_FEATURE& feature, const AFREntList<FRFACE>& faces) {
  for (const FEA_FACE* list : {feature.created_face(), feature.shared_face()})
    for (const FEA_FACE* face = list; face; face = face->next)
      if (faces.Contains(face->face)) return true;
  return false;
}

}  // namespace

int afr_recognise_features(const MOD_BODY& body, AFR_Lin_List& features, MOD_BODY*& rest) {
  rest = new MOD_BODY;
  if (body.isNULL()) return 0;
  // Has to come before the copy, which takes the marks along. That is why RemoveFilletMarks cleans
  // copies as well.
  MarkFillets(body);
  return Recognise(
      body, nullptr, features, *rest, [](const MOD_BODY& copy) { return std::make_unique<AFR_BODY>(copy); },
      [&](AFR_BODY& view) {
        if (afr_controls::m_bFilletedFeature)
          ExtractThroughBlends(view, *rest, features);
        else
          run_extractor_chain(view, features);
      });
}

int afr_recognise_local_features(const MOD_BODY& body, MODENT_LIST& seeds, int algorithm, int level,
                                 AFR_Lin_List& features, MOD_BODY*& rest) {
  rest = new MOD_BODY;
  if (body.isNULL()) return 0;
  MarkFilletsAround(seeds);
  const auto makeView = [&](const MOD_BODY& copy) {
    // The picks are widened because the copy may show several of the part's faces as one.
    auto view = std::make_unique<AFR_LBODY>(copy, WithPieces(seeds), 0);
    view->SetAlgo(algorithm);
    view->SetLevel(level);
    view->SetFeatureList(&features);
    return view;
  };
  return Recognise(body, &seeds, features, *rest, makeView,
                   [&](AFR_LBODY& view) { run_local_extractor_chain(view, features); });
}

int afr_recog_atomic_features(const FRBODY& body, FRBODY& rest, void*& set) {
  return RecogniseIntoSet(body, rest, set, afr_recognise_features);
}

int afr_recog_local_atomic_features(const FRBODY& body, AFREntList<FRFACE>& picked, FRBODY& rest, void*& set,
                                    int algorithm, int level) {
  MODENT_LIST seeds;
  for (const MOD_FACE face : picked) seeds.push(face);
  const int count =
      RecogniseIntoSet(body, rest, set, [&](const MOD_BODY& part, AFR_Lin_List& features, MOD_BODY*& left) {
        return afr_recognise_local_features(part, seeds, algorithm, level, features, left);
      });
  if (count == 0) return 0;
  const auto* const found = static_cast<const FEAT_SET*>(set);
  // One feature that touches a pick is enough to keep the whole result, including features that
  // lie elsewhere.
  for (int i = 0; i < found->num_feat(); ++i)
    if (Touches(*found->get_afs(i)->get_feature(), picked)) return count;
  // Nothing touches the picks, so the host gets the same answer as after a run without features:
  // 0, a null body and no set.
  afr_delete_atomic_features(set);
  rest = MOD_BODY();
  set = nullptr;
  return 0;
}

int afr_delete_atomic_features(void* set) {
  AfrGuarded(0, [&] {
    delete static_cast<FEAT_SET*>(set);
    return 1;
  });
  return 1;
}

FEAT_SET* generate_feature_volumes_shapes(const MOD_BODY&) {
  return nullptr;
}
