#include "pockets/pool/fillet_marking.h"

#include "foundation/entity_lists.h"
#include "pockets/pool/body_sense.h"
#include "pockets/pool/fillet_tags.h"
#include "pockets/pool/pocket_util.h"

namespace {

using Faces = AFREntList<FRFACE>;
using Fillets = AFRList<CflFeature*>;

/// Blends are recognised on a body that faces outwards. Where it faces inwards for the caller, their radii are negated,
/// but hosts that bring fillets of their own have them the way they want them.
template <class Recognise>
void Mark(const Faces& faces, const FRMcPocketRecognitionOptions& options, const Recognise& recognise) {
  if (!CanTagFilletFaces() || AreFilletFacesTagged(faces)) return;
  const McPocketBodySense outwards(1);
  const McPocketUtil util;
  Fillets fillets, known;
  recognise(fillets, PocketFilletControls());
  util.CollectFeaturesOnTaggedFaces(fillets, known);
  fillets.RemoveList(known);
  CflDeleteFeatures(known);
  TagFilletFaces(faces, fillets);
  if (!options.GetBodySenseFlag() && !options.GetFilletRecognizedFlag()) util.NegateFilletRadii(fillets);
}

}  // namespace

void MarkFilletsOfBody(const MOD_BODY& body, const FRMcPocketRecognitionOptions& options) {
  Mark(FacesOf(body), options, [&](Fillets& fillets, const CflFilletControls& controls) {
    CflRecognizeFilletsAndChamfers(body, fillets, &controls);
  });
}

void MarkFilletsOnFaces(Faces faces, const FRMcPocketRecognitionOptions& options) {
  Mark(faces, options, [&](Fillets& fillets, const CflFilletControls& controls) {
    CflRecognizeFilletsAndChamfersLocal(faces, fillets, &controls);
  });
}
