#include "afr/extraction/extraction_loop.h"

#include <algorithm>

#include "afr/extraction/recognition.h"
#include "afr/features/confirmation.h"
#include "afr/removal/removal.h"
#include "fr/cfl.h"

namespace {

/// Whether blends are all that the part has of these: those of an edge, and no feature. The part is asked, as what is
/// left of a blend beside a feature that went has lost its mark.
bool AreBlendsAlone(const FaceList& faces) {
  if (!afr_controls::m_bFilletedFeature) return false;
  MODENT_LIST onPart;
  for (const AFR_FACE* face : faces) {
    const MOD_FACE partFace = lnk_get_partlink_face(face->get_part_face());
    if (!partFace.isNULL()) onPart.add(partFace);
  }
  return std::all_of(onPart.begin(), onPart.end(),
                     [](const MOD_FACE& face) { return QueryCflFeatureFaceAttrib(FRFACE(face)) != nullptr; });
}

}  // namespace

ExtractionLoop::ExtractionLoop(AFR_BODY& body, AFR_Lin_List& features, Searches searches)
    : m_body(body),
      m_features(features),
      m_chain(build_extractor_chain(searches)),
      m_mostFaces(20 + 2 * body.get_part_body().num_faces()) {}

int ExtractionLoop::Run() {
  if (!afr_glob_ptr || !afr_glob_ptr->queue || !afr_glob_ptr->stack) return 0;
  for (int pass = 0; pass < NumPasses(); ++pass) {
    afr_glob_ptr->pass = pass;
    if (pass > 0) m_body.reclassify_faces();
    for (std::size_t i = 0; i < m_chain.size() && !IsDone(); ++i)
      if (pass > 0 || !m_chain[i].waitsForSecondPass) RunExtractor(i);
  }
  return MayGoOn();
}

FaceList ExtractionLoop::Collect(const FaceList& faces, std::size_t extractor) const {
  FaceList found;
  for (AFR_FACE* face : faces)
    if (IsWanted(face) && m_chain[extractor].accepts(face)) found.push(face);
  OrderCandidates(found, m_chain[extractor].order);
  return found;
}

/// A hole can't be told while others open into its floor: where they nest, the faces are gone over until nothing more
/// comes off.
void ExtractionLoop::RunExtractor(std::size_t extractor) {
  const MOD_BODY& part = m_body.get_part_body();
  int numBefore = 0;
  do {
    numBefore = part.num_faces();
    GoOverFaces(extractor);
  } while (m_chain[extractor].findsNested && part.num_faces() < numBefore && MayGoOn() && !IsDone());
}

void ExtractionLoop::GoOverFaces(std::size_t extractor) {
  AFR_Lin_List &queue = *afr_glob_ptr->queue, &stack = *afr_glob_ptr->stack;
  queue = Collect(FacesToStartFrom(), extractor);
  m_numFaces = m_body.get_part_body().num_faces();
  m_numRepeats = 0;
  while (queue.num_entry() > 0 && MayGoOn() && !IsDone()) {
    Extract(static_cast<AFR_FACE*>(queue.pop()), extractor);
    LookAtChangedFaces(extractor);
    stack.clear();
  }
  queue.clear();
}

/// Whatever a removal changed is offered to the extractors from the first to the present one; they
/// start over with each further feature.
void ExtractionLoop::LookAtChangedFaces(std::size_t lastExtractor) {
  const AFR_Lin_List& stack = *afr_glob_ptr->stack;
  for (std::size_t i = 0; i <= lastExtractor; ++i) {
    FaceList faces = Collect(stack, i);
    while (!faces.empty() && MayGoOn() && !IsDone()) {
      AFR_FACE* face = faces.pop();
      if (!stack.find(face)) continue;
      Extract(face, i);
      if (NumFound() <= m_numSeen) continue;
      m_numSeen = NumFound();
      i = 0;
      faces = Collect(stack, i);
      if (IsStuck()) break;
    }
  }
}

/// Features that leave the body with as many faces could come for ever.
bool ExtractionLoop::IsStuck() {
  constexpr int kMaxRepeats = 5;
  const int count = m_body.get_part_body().num_faces();
  if (count == m_numFaces) return ++m_numRepeats > kMaxRepeats;
  m_numFaces = count;
  return false;
}

bool ExtractionLoop::AskHost(AFR_FACE* face) const {
  MOD_FACE part = face->get_part_face();
  return afr_notify_application(FRMsg::PRE_FEATURE_EXTRACT, &part) != 0;
}

/// Whatever is thrown at one face, by the host too, doesn't cost the features of the others.
void ExtractionLoop::Extract(AFR_FACE* face, std::size_t extractor) {
  try {
    TryExtractors(face, extractor);
  } catch (...) {
    return;
  }
}

void ExtractionLoop::TryExtractors(AFR_FACE* face, std::size_t extractor) {
  if (!AskHost(face)) {
    m_isStopped = true;
    return;
  }
  const auto confirm = [&](Candidate candidate) { return Confirm(std::move(candidate), face, extractor); };
  for (std::size_t i = extractor + 1; i-- > 0;)
    if (m_chain[i].accepts(face) && (m_chain[i].extract(face, confirm) != Extraction::failed || m_isStopped)) return;
}

Extraction ExtractionLoop::Judge(ATOMIC_FORM_FEATURE&, bool& isSettled) const {
  isSettled = false;
  return Extraction::found;
}

/// Each feature takes faces with it. Some may leave more than they take, as on a damaged body, or the same one comes
/// again and again, and they never end.
bool ExtractionLoop::HasGrownWild() const {
  return m_body.get_part_body().num_faces() > m_mostFaces || NumFound() > m_mostFaces;
}

Extraction ExtractionLoop::Confirm(Candidate candidate, AFR_FACE* seed, std::size_t extractor) {
  if (!candidate || m_isStopped || HasGrownWild()) return Extraction::failed;
  distribute_candidate_faces(*candidate);
  if (AreBlendsAlone(candidate->created)) return Extraction::failed;
  std::unique_ptr<ATOMIC_FORM_FEATURE> feature = build_atomic_feature(*candidate);
  if (!feature) return Extraction::failed;
  bool isSettled = false;
  if (Judge(*feature, isSettled) != Extraction::found) return Extraction::failed;
  if (isSettled) {
    Accept(std::move(feature));
    return Extraction::found;
  }
  const FailedAttempts::Attempt attempt = m_failed.Describe(*candidate);
  if (const Extraction* outcome = m_failed.Find(attempt)) return *outcome;
  const MOD_BODY solid = create_feature_solid(*feature, candidate->removal);
  if (solid.isNULL()) {
    m_failed.Note(*candidate, attempt, Extraction::failed);
    return Extraction::failed;
  }
  feature->set_solid(solid);
  candidate->method = feature->get_solid_creation_method();
  if (!relink_feature_to_part(*feature)) return Extraction::dropped;
  if (!afr_notify_application(FRMsg::PRESUPPRESS_ATOMIC_FORM_FEATURE, feature.get())) return Extraction::failed;
  if (!TakeOff(*candidate, *feature, seed, extractor)) {
    m_failed.Note(*candidate, attempt, Extraction::dropped);
    return Extraction::dropped;
  }
  Accept(std::move(feature));
  return Extraction::found;
}

bool ExtractionLoop::TakeOff(FEATURE_CANDIDATE& candidate, const ATOMIC_FORM_FEATURE& feature, AFR_FACE* seed,
                             std::size_t extractor) {
  MOD_BODY solid = feature.get_solid();
  MODENT_LIST changed = PartFaces(candidate.created);
  changed.add(PartFaces(candidate.shared));
  if (!suppress_feature_volume(candidate, solid.copy(), m_body)) {
    m_isStopped = !afr_notify_application(FRMsg::AFR_UPDATION_FAILURE, &solid);
    return false;
  }
  const auto isAccepted = [&](const AFR_FACE* face) {
    for (std::size_t i = 0; i <= extractor; ++i)
      if (m_chain[i].accepts(face)) return true;
    return false;
  };
  update_afr_body(candidate, m_body, isAccepted, seed);
  changed.add(PartFaces(candidate.shared));
  changed.add(PartFaces(candidate.neighbours));
  m_failed.ForgetThoseWith(changed);
  m_isStopped = !afr_notify_application(FRMsg::POST_ONE_FEATURE_EXTRACT, &solid);
  return true;
}

void ExtractionLoop::Accept(std::unique_ptr<ATOMIC_FORM_FEATURE> feature) {
  constexpr int kKeptWhole = -1;
  if (afr_controls::m_bBreakChain == 1 && is_coax_hole_chain(feature.get())) feature->set_brkchain_id(kKeptWhole);
  m_features.push(feature.release());
}

int run_extractor_chain(AFR_BODY& body, AFR_Lin_List& features, Searches searches) {
  return ExtractionLoop(body, features, searches).Run();
}
