#include "afr/extraction/extraction_loop.h"
#include "afr/extraction/recognition.h"

namespace {

/// Starts only from the clue faces, and ends when none is left.
class LocalLoop : public EXTRACTION_LOOP {
 public:
  LocalLoop(AFR_LBODY& body, AFR_Lin_List& features) : EXTRACTION_LOOP(body, features), view_(body) {}

  /// Only asks which features there are, with the clues of the last pass. A face may start several.
  void RunConfirmation() {
    afr_glob_ptr->pass = NumPasses() - 1;
    AFR_Lin_List& queue = *afr_glob_ptr->queue;
    for (std::size_t i = 0; i < Chain().size(); ++i) {
      queue = Collect(FacesToStartFrom(), i);
      while (queue.num_entry() > 0 && MayGoOn()) {
        auto* face = static_cast<AFR_FACE*>(queue.pop());
        for (int num_found = -1; num_found < NumFound() && MayGoOn();) {
          num_found = NumFound();
          Extract(face, i);
        }
      }
      queue.clear();
    }
  }

 protected:
  FaceList FacesToStartFrom() const override {
    FaceList faces;
    for (int i = 0; i < view_.no_of_clue_faces(); ++i) faces.push(view_.get_afr_clueface_from_index(i));
    return faces;
  }
  bool IsWanted(AFR_FACE* face) const override { return view_.is_face_in_cluelist(face); }
  bool IsDone() const override { return NumFound() > 0 && view_.no_of_clue_faces() == 0; }
  bool AskHost(AFR_FACE* face) const override {
    EXTRACTION_LOOP::AskHost(face);
    return true;
  }
  Extraction Judge(ATOMIC_FORM_FEATURE& feature, bool& is_settled) const override {
    int flags = 0;
    if (!view_.IsValidFeature(&feature, flags)) return Extraction::failed;
    is_settled = view_.IsConfirmation();
    if (!is_settled) return Extraction::found;
    if (!view_.IsUniqueFeature(&feature)) return Extraction::failed;
    view_.ConfirmationUpdate(&feature);
    return Extraction::found;
  }

 private:
  AFR_LBODY& view_;
};

}  // namespace

int run_local_extractor_chain(AFR_LBODY& body, AFR_Lin_List& features) {
  if (!afr_glob_ptr || !afr_glob_ptr->queue || !afr_glob_ptr->stack) return 0;
  if (body.IsConfirmation()) LocalLoop(body, features).RunConfirmation();
  LocalLoop(body, features).Run();
  return 1;
}
