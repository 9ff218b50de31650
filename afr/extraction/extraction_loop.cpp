#include "afr/extraction/extraction_loop.h"

#include "afr/extraction/recognition.h"
#include "afr/features/confirmation.h"
#include "afr/removal/removal.h"

EXTRACTION_LOOP::EXTRACTION_LOOP(AFR_BODY& body, AFR_Lin_List& features)
    : body_(body), features_(features), chain_(build_extractor_chain()) {}

int EXTRACTION_LOOP::Run() {
  if (!afr_glob_ptr || !afr_glob_ptr->queue || !afr_glob_ptr->stack) return 0;
  for (int pass = 0; pass < NumPasses(); ++pass) {
    afr_glob_ptr->pass = pass;
    if (pass > 0) body_.reclassify_faces();
    for (std::size_t i = 0; i < chain_.size() && !IsDone(); ++i)
      if (pass > 0 || !chain_[i].waits_for_second_pass) RunExtractor(i);
  }
  return MayGoOn();
}

FaceList EXTRACTION_LOOP::Collect(const FaceList& faces, std::size_t extractor) const {
  FaceList found;
  for (AFR_FACE* face : faces)
    if (IsWanted(face) && chain_[extractor].accepts(face)) found.push(face);
  OrderCandidates(found, chain_[extractor].order);
  return found;
}

/// A hole can't be told while others open into its floor: where they nest, the faces are gone over until nothing more
/// comes off.
void EXTRACTION_LOOP::RunExtractor(std::size_t extractor) {
  const MOD_BODY& part = body_.get_part_body();
  int num_before = 0;
  do {
    num_before = part.num_faces();
    GoOverFaces(extractor);
  } while (chain_[extractor].finds_nested && part.num_faces() < num_before && MayGoOn() && !IsDone());
}

void EXTRACTION_LOOP::GoOverFaces(std::size_t extractor) {
  AFR_Lin_List &queue = *afr_glob_ptr->queue, &stack = *afr_glob_ptr->stack;
  queue = Collect(FacesToStartFrom(), extractor);
  num_faces_ = body_.get_part_body().num_faces();
  num_repeats_ = 0;
  while (queue.num_entry() > 0 && MayGoOn() && !IsDone()) {
    Extract(static_cast<AFR_FACE*>(queue.pop()), extractor);
    LookAtChangedFaces(extractor);
    stack.clear();
  }
  queue.clear();
}

/// Whatever a removal changed is offered to the extractors from the first to the present one; they
/// start over with each further feature.
void EXTRACTION_LOOP::LookAtChangedFaces(std::size_t last_extractor) {
  const AFR_Lin_List& stack = *afr_glob_ptr->stack;
  for (std::size_t i = 0; i <= last_extractor; ++i) {
    FaceList faces = Collect(stack, i);
    while (!faces.empty() && MayGoOn() && !IsDone()) {
      AFR_FACE* face = faces.pop();
      if (!stack.find(face)) continue;
      Extract(face, i);
      if (NumFound() <= num_seen_) continue;
      num_seen_ = NumFound();
      i = 0;
      faces = Collect(stack, i);
      if (IsStuck()) break;
    }
  }
}

/// Features that leave the body with as many faces could come for ever.
bool EXTRACTION_LOOP::IsStuck() {
  constexpr int kMaxRepeats = 5;
  const int count = body_.get_part_body().num_faces();
  if (count == num_faces_) return ++num_repeats_ > kMaxRepeats;
  num_faces_ = count;
  return false;
}

bool EXTRACTION_LOOP::AskHost(AFR_FACE* face) const {
  MOD_FACE part = face->get_part_face();
  return afr_notify_application(FRMsg::PRE_FEATURE_EXTRACT, &part) != 0;
}

void EXTRACTION_LOOP::Extract(AFR_FACE* face, std::size_t extractor) {
  if (!AskHost(face)) {
    is_stopped_ = true;
    return;
  }
  const auto confirm = [&](Candidate candidate) { return Confirm(std::move(candidate), face, extractor); };
  for (std::size_t i = extractor + 1; i-- > 0;)
    if (chain_[i].accepts(face) && (chain_[i].extract(face, confirm) != Extraction::failed || is_stopped_)) return;
}

Extraction EXTRACTION_LOOP::Judge(ATOMIC_FORM_FEATURE&, bool& is_settled) const {
  is_settled = false;
  return Extraction::found;
}

Extraction EXTRACTION_LOOP::Confirm(Candidate candidate, AFR_FACE* seed, std::size_t extractor) {
  if (!candidate || is_stopped_) return Extraction::failed;
  distribute_candidate_faces(*candidate);
  std::unique_ptr<ATOMIC_FORM_FEATURE> feature = build_atomic_feature(*candidate);
  if (!feature) return Extraction::failed;
  bool is_settled = false;
  if (Judge(*feature, is_settled) != Extraction::found) return Extraction::failed;
  if (is_settled) {
    Accept(std::move(feature));
    return Extraction::found;
  }
  const FAILED_ATTEMPTS::Attempt attempt = failed_.Describe(*candidate);
  if (const Extraction* outcome = failed_.Find(attempt)) return *outcome;
  const MOD_BODY solid = create_feature_solid(*feature, candidate->removal);
  if (solid.isNULL()) {
    failed_.Note(*candidate, attempt, Extraction::failed);
    return Extraction::failed;
  }
  feature->set_solid(solid);
  candidate->method = feature->get_solid_creation_method();
  if (!relink_feature_to_part(*feature)) return Extraction::dropped;
  if (!afr_notify_application(FRMsg::PRESUPPRESS_ATOMIC_FORM_FEATURE, feature.get())) return Extraction::failed;
  if (!TakeOff(*candidate, *feature, seed, extractor)) {
    failed_.Note(*candidate, attempt, Extraction::dropped);
    return Extraction::dropped;
  }
  Accept(std::move(feature));
  return Extraction::found;
}

bool EXTRACTION_LOOP::TakeOff(FEATURE_CANDIDATE& candidate, const ATOMIC_FORM_FEATURE& feature, AFR_FACE* seed,
                              std::size_t extractor) {
  MOD_BODY solid = feature.get_solid();
  MODENT_LIST changed = PartFaces(candidate.created);
  changed.add(PartFaces(candidate.shared));
  if (!suppress_feature_volume(candidate, solid.copy(), body_)) {
    is_stopped_ = !afr_notify_application(FRMsg::AFR_UPDATION_FAILURE, &solid);
    return false;
  }
  const auto is_accepted = [&](const AFR_FACE* face) {
    for (std::size_t i = 0; i <= extractor; ++i)
      if (chain_[i].accepts(face)) return true;
    return false;
  };
  update_afr_body(candidate, body_, is_accepted, seed);
  changed.add(PartFaces(candidate.shared));
  changed.add(PartFaces(candidate.neighbours));
  failed_.ForgetThoseWith(changed);
  is_stopped_ = !afr_notify_application(FRMsg::POST_ONE_FEATURE_EXTRACT, &solid);
  return true;
}

void EXTRACTION_LOOP::Accept(std::unique_ptr<ATOMIC_FORM_FEATURE> feature) {
  constexpr int kKeptWhole = -1;
  if (afr_controls::m_bBreakChain == 1 && is_coax_hole_chain(feature.get())) feature->set_brkchain_id(kKeptWhole);
  features_.push(feature.release());
}

int run_extractor_chain(AFR_BODY& body, AFR_Lin_List& features) {
  return EXTRACTION_LOOP(body, features).Run();
}
