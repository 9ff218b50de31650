/*
 * Recognizes pockets as seen from one set-up direction, on a whole body or on picked faces. Both
 * entry points empty the clusters and call RecognizeAlongSetup, where the sheet recognizer fills a
 * View, the sheet tree works on its sheets, and the set-up recognizer makes a cluster from sheets
 * and model. The clusters stay empty without a direction or when the sheet recognizer fails.
 */
#include "foundation/entity_lists.h"
#include "foundation/guarded_call.h"

#include "fr/pockets.h"
#include "fr/topology.h"
#include "pockets/interface/partners_across_air.h"
#include "pockets/pool/body_sense.h"
#include "pockets/pool/fillet_tags.h"
#include "pockets/setup/setup_recognizer.h"
#include "pockets/setup/sheet_recognizer.h"
#include "pockets/setup/sheet_tree.h"

// Recognition along a set-up direction: the levels that show from there, nested into each other,
// become the pockets of one cluster.

namespace {

using Options = FRMcPocketRecognitionOptions;
using Faces = AFREntList<FRFACE>;
using Clusters = AFRList<FRMcPocketCluster*>;

// Owns the sheets and the model, on an early return too. The model is reset by hand because
// members are destroyed only after the destructor's body, when the sheets are already gone. A copy
// would delete the same sheets twice.
struct View {
  View() = default;
  ~View() {
    model.reset();
    for (McPocketSheetFeature* sheet : sheets) delete sheet;
  }
  View(const View&) = delete;
  View& operator=(const View&) = delete;

  AFRList<McPocketSheetFeature*> sheets;
  std::unique_ptr<McPocketVisibilityModel> model;
};

bool HasSetup(const Options& options) {
  double direction[3];
  options.GetSetup(direction);
  return FRUnitVector(direction) != FRNullUnitVector;
}

void RecognizeAlongSetup(const FRBODY& body, const Faces& faces, const Options& options, Clusters& clusters) {
  if (!HasSetup(options)) return;
  ClearFilletFaceTags();  // only blends that show from the set-up count
  const McPocketPartnersAcrossAir partners(options);
  const McPocketBodySense sense(options.GetBodySenseFlag());
  const FRUtilAttribRun memory(body);
  McPocketSheetRecognizer recognizer(options);
  // Declared after the settings above, so sheets and model are freed while these still hold.
  View view;
  if (!recognizer.Recognize(body, faces, view.sheets, view.model)) return;
  McPocketSheetTree().Build(view.sheets);
  McPocketSetupRecognizer(options).CreateCluster(view.sheets, *view.model, clusters);
}

}  // namespace

FROutcome FRMcPocketRecognizeFeaturesAlongSetup(FRBODY body, Clusters& clusters, const Options& options) {
  return FRGuardedCall(FRMsg::MCPOCKET_ERROR_exception, [&] {
    clusters.Clear();
    RecognizeAlongSetup(body, FacesOf(body), options, clusters);
  });
}

FROutcome FRMcPocketRecognizeLocalFeaturesAlongSetup(FRBODY body, Faces& faces, Clusters& clusters,
                                                     const Options& options) {
  return FRGuardedCall(FRMsg::MCPOCKET_ERROR_exception, [&] {
    clusters.Clear();
    RecognizeAlongSetup(body, faces, options, clusters);
  });
}
