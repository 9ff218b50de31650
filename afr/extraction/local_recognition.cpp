/*
 * Runs the extraction loop over the clue faces of a local body by overriding its hooks. In
 * confirmation the view judges each feature and takes note of it, and no solid is made for it. The
 * ordinary run follows in either case, with a fresh loop that adds to the same list of features.
 */
#include "afr/extraction/extraction_loop.h"
#include "afr/extraction/recognition.h"

namespace {

/// Starts only from the clue faces, and ends when none is left.
class LocalLoop : public ExtractionLoop {
 public:
  LocalLoop(AFR_LBODY& body, AFR_Lin_List& features) : ExtractionLoop(body, features), m_view(body) {}

  /// Only asks which features there are, with the clues of the last pass. A face may start several.
  void RunConfirmation() {
    afr_glob_ptr->pass = NumPasses() - 1;
    AFR_Lin_List& queue = *afr_glob_ptr->queue;
    for (std::size_t i = 0; i < Chain().size(); ++i) {
      queue = Collect(FacesToStartFrom(), i);
      while (queue.num_entry() > 0 && MayGoOn()) {
        auto* face = static_cast<AFR_FACE*>(queue.pop());
        // From no features, -1 < 0 gives the first round; a find gives 0 < 1 and another round;
        // nothing new gives 1 < 1 and the end.
        for (int numFound = -1; numFound < NumFound() && MayGoOn();) {
          numFound = NumFound();
          Extract(face, i);
        }
      }
      queue.clear();
    }
  }

 protected:
  FaceList FacesToStartFrom() const override {
    FaceList faces;
    for (int i = 0; i < m_view.no_of_clue_faces(); ++i) faces.push(m_view.get_afr_clueface_from_index(i));
    return faces;
  }
  bool IsWanted(AFR_FACE* face) const override { return m_view.is_face_in_cluelist(face); }
  bool IsDone() const override { return NumFound() > 0 && m_view.no_of_clue_faces() == 0; }
  bool AskHost(AFR_FACE* face) const override {
    // The host hears of the face, but its answer doesn't stop the run here.
    ExtractionLoop::AskHost(face);
    return true;
  }
  Extraction Judge(ATOMIC_FORM_FEATURE& feature, bool& isSettled) const override {
    int flags = 0;
    if (!m_view.IsValidFeature(&feature, flags)) return Extraction::failed;
    isSettled = m_view.IsConfirmation();
    if (!isSettled) return Extraction::found;
    // A settled feature takes no faces off, so the same candidate can come again; it must fail
    // then, or the rounds in `RunConfirmation` would count it as new.
    if (!m_view.IsUniqueFeature(&feature)) return Extraction::failed;
    m_view.ConfirmationUpdate(&feature);
    return Extraction::found;
  }

 private:
  AFR_LBODY& m_view;
};

}  // namespace

int run_local_extractor_chain(AFR_LBODY& body, AFR_Lin_List& features) {
  if (!afr_glob_ptr || !afr_glob_ptr->queue || !afr_glob_ptr->stack) return 0;
  if (body.IsConfirmation()) LocalLoop(body, features).RunConfirmation();
  LocalLoop(body, features).Run();
  return 1;
}
