/*
 * Builds the chain of extractors from the controls, and holds the face tests and searches that its
 * entries point to. A test reads numbers kept on the face; a search hands its candidates to
 * `confirm`, whose answer decides whether it looks further. Which entries are in is settled once,
 * when the chain is built, while some tests ask the controls and the current pass again at each
 * call. The place of an entry matters, as the extraction loop hands faces back to those before it.
 */
#include "afr/extraction/extractors.h"

#include "afr/chains/coedge_chains.h"
#include "afr/removal/candidate_order.h"
#include "afr/searches/searches.h"

namespace {

using Confirm = FEA_EXTRACTOR::Confirm;
using Order = FEA_EXTRACTOR::Order;
using Controls = afr_controls;

int Pass() {
  return afr_glob_ptr ? afr_glob_ptr->pass : 0;
}

bool AreHolesAllowed() {
  // Without a type preference holes are in. With one, the hole switch isn't enough by itself:
  // pockets or round holes must be on too.
  return !Controls::m_bFeatureTypePreference ||
         (Controls::m_bHoleFeatureTypePreference &&
          (Controls::m_bHolePocketFeatureType || Controls::m_bHoleRoundFeatureType));
}

Extraction ExtractByClue(AFR_FACE* face, const Confirm& confirm) {
  switch (face->get_clue_type()) {
    case AFR_CLUE_POCKET:
      return HasTwoRims(face) ? Extraction::failed : confirm(search_pocket_feature(face));
    case AFR_CLUE_SLOT:
      return Controls::m_bAllowCornerProtrusion ? confirm(search_slot_feature(face)) : Extraction::failed;
    // `IsPlainClue` lets three clues through, so what arrives here is a corner slot.
    default:
      return Controls::m_bAllowCornerProtrusion ? confirm(search_corner_slot_feature(face)) : Extraction::failed;
  }
}

template <Candidate (*Search)(const AFR_LOOP*)>
Extraction ExtractThroughLoops(AFR_FACE* face, const Confirm& confirm) {
  // Starts at the second loop; a face without loops gives null and fails.
  for (const AFR_LOOP* loop = face->loop() ? face->loop()->next() : nullptr; loop; loop = loop->next()) {
    if (loop->is_external()) continue;
    const Extraction result = confirm(Search(loop));
    // `dropped` ends the walk as `found` does. After `found` faces may have gone from the body, so
    // the walk mustn't go on to `loop->next()`.
    if (result != Extraction::failed) return result;
  }
  return Extraction::failed;
}

Candidate SearchThroughSlot(const CoedgeChain& chain) {
  return build_chain_slot_candidate(chain, ChainSlots::through);
}

Candidate SearchVirtualSlot(const CoedgeChain& chain) {
  return build_chain_slot_candidate(chain, ChainSlots::virtualOnly);
}

/// A feature without a volume mustn't hide the others along the same border.
template <Candidate (*Search)(const CoedgeChain&)>
Extraction ExtractAlongBorder(AFR_FACE* face, const Confirm& confirm) {
  for (const CoedgeChain& chain : walk_loop_chains(face)) {
    const Extraction result = confirm(Search(chain));
    if (result != Extraction::failed) return result;
  }
  return Extraction::failed;
}

Extraction ExtractCornerDepression(AFR_FACE* face, const Confirm& confirm) {
  return confirm(search_corner_slot_depression(face));
}

Extraction ExtractNewVirtual(AFR_FACE* face, const Confirm& confirm) {
  return face->get_dts6() == 0 ? confirm(search_new_virtual_feature(face))
                               : ExtractAlongBorder<SearchVirtualSlot>(face, confirm);
}

Extraction ExtractCutFloor(AFR_FACE* face, const Confirm& confirm) {
  return confirm(search_cut_floor(face));
}

Extraction ExtractBlindHole(AFR_FACE* face, const Confirm& confirm) {
  bool tryAgain = false;
  // `tryAgain` starts out false, so the second search, with the flag off, runs just when the first
  // one asks for it. That holds after `dropped` too, not just after `failed`.
  const Extraction result = confirm(search_blind_hole_feature(face, true, &tryAgain));
  return result == Extraction::found || !tryAgain ? result : confirm(search_blind_hole_feature(face, false, nullptr));
}

bool HasInnerLoopClue(const AFR_FACE* face) {
  return face->get_clue_type() == AFR_CLUE_INNER_LOOPS;
}
bool HasCornerDepressionClue(const AFR_FACE* face) {
  return face->get_clue_type() == AFR_CLUE_CORNER_DEPRESSION;
}
bool HasConcaveBorder(const AFR_FACE* face) {
  return face->get_dts6() >= 1;
}
bool HasInnerLoops(const AFR_FACE* face) {
  return face->get_dts3() != 0;
}

bool MayBeVirtualFloor(const AFR_FACE* face) {
  // Without a concave border, 1 or 2 passes while 0 or 3 doesn't; with one, this number has no
  // say.
  const bool changes = face->get_dts4() != 0 && face->get_dts4() < 3;
  return face->get_dts3() == 0 && face->get_dfs1() >= 1 && (changes || HasConcaveBorder(face));
}

/// Only what nothing else explains, as the rest of a floor may well be a slot or a step.
bool MayBeCutFloor(const AFR_FACE* face) {
  // The pass is asked here although the entry waits for the second one: that flag only keeps a
  // pass from starting with this extractor, while changed faces are offered to it from later ones
  // without a look at the flag.
  return Pass() > 0 && face->get_dts3() == 0 && face->get_dts4() != 0;
}

bool MayBeBlindFloor(const AFR_FACE* face) {
  if (face->get_dts3() != 0 || face->get_dts4() != 0 || !face->loop() || !face->loop()->first_coedge()) return false;
  const bool rises = face->loop()->first_coedge()->get_edge_type() == AFR_EDGE_NOT_CONVEX;
  if (!Controls::m_bVBHPConcaveFeatureTypePreference && !rises && face->get_dts6() != 0) return false;
  return !(face->get_part_face().planar_normal() == FRNullVector);
}

}  // namespace

bool IsPlainClue(const AFR_FACE* face) {
  // A slot clue with `get_dts6()` of 2 is refused in pass 0 and taken in pass 1; pockets don't
  // wait.
  const bool isTime = face->get_dts6() == 0 || Pass() != 0;
  switch (face->get_clue_type()) {
    case AFR_CLUE_POCKET:
      return AreHolesAllowed();
    case AFR_CLUE_SLOT:
      return AreSlotsAllowed() && isTime;
    case AFR_CLUE_CORNER_SLOT:
      return AreCornerSlotsAllowed() && isTime;
    default:
      return false;
  }
}

std::vector<FEA_EXTRACTOR> build_extractor_chain(Searches searches) {
  const bool slots = AreSlotsAllowed() || AreCornerSlotsAllowed();
  const bool holes = AreHolesAllowed();
  const bool anyEnd = !Controls::m_bFeatureSubTypePreference;
  const bool blind = anyEnd || Controls::m_bBlindType;
  // With the subtype preference on and just `m_bDoubleBlindType` set, this is true but `blind` and
  // `through` are false: plain clues stay in the chain, blind and through holes drop out.
  const bool blindAtAll = blind || Controls::m_bDoubleBlindType;
  const bool through = anyEnd || Controls::m_bThroughType;
  const bool ofCut = searches == Searches::all;
  const struct {
    bool isWanted;
    FEA_EXTRACTOR extractor;
  } all[] = {
      {blindAtAll, {IsPlainClue, ExtractByClue, Order::chosenVolumesSorted}},
      {slots && through && blindAtAll, {HasCornerDepressionClue, ExtractCornerDepression}},
      {holes && through, {HasInnerLoopClue, ExtractThroughLoops<search_thru_hole_feature>}},
      {slots && through, {HasConcaveBorder, ExtractAlongBorder<SearchThroughSlot>}},
      {ofCut && Controls::m_bGenThruFeatureTypePreference && through,
       {HasConcaveBorder, ExtractAlongBorder<generic_thru_chain_handler>}},
      {ofCut && holes && through && Controls::m_bVirtualThruHoleFeatureTypePreference,
       {HasInnerLoopClue, ExtractThroughLoops<search_virtual_thru_hole_feature>}},
      {ofCut && Controls::m_bNewVirtualFeatureTypePreference && slots && blindAtAll,
       {MayBeVirtualFloor, ExtractNewVirtual, Order::sorted}},
      {ofCut && Controls::m_bNewVirtualFeatureTypePreference && slots && blindAtAll,
       {MayBeCutFloor, ExtractCutFloor, Order::sorted, true}},
      {holes && blind, {MayBeBlindFloor, ExtractBlindHole, Order::chosenVolumesSorted, true}},
      {ofCut && Controls::m_bGenericBlindHoleFeatureTypePreference && holes && blind,
       {HasInnerLoops, ExtractThroughLoops<search_generic_blind_hole_feature>, Order::asFound, false, true}},
  };
  std::vector<FEA_EXTRACTOR> chain;
  // The order is kept, but indices count the kept entries: with slots off and plain clues in,
  // through holes move from index 2 to 1.
  for (const auto& entry : all)
    if (entry.isWanted) chain.push_back(entry.extractor);
  return chain;
}

void OrderCandidates(FaceList& faces, Order order) {
  if (order == Order::asFound) return;
  // The test is true for faces to be left out: with just depressions wanted, protrusions and
  // undecided faces go. Without the volume preference nothing is left out before the sorting.
  if (order == Order::chosenVolumesSorted && Controls::m_bFeatureVolumeTypePreference)
    faces.take_if([](const AFR_FACE* face) {
      const VolumeKind kind = CandidateVolumeKind(face);
      return kind == VolumeKind::undecided || (kind == VolumeKind::depression && !Controls::m_bDepressionType) ||
             (kind == VolumeKind::protrusion && !Controls::m_bProtrusionType);
    });
  SortCandidates(faces);
}
