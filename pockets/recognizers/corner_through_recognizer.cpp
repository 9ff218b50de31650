/*
 * Looks for notches in the boundary of each planar face and makes a pocket feature of those whose
 * walls all lead to one far face. Each chain is first gathered into a CornerPocket, then
 * translated into a feature record, and is dropped as soon as one step fails.
 */
#include "pockets/recognizers/corner_through_recognizer.h"

#include "pockets/model/attributes.h"
#include "pockets/recognizers/corner_steps.h"
#include "pockets/recognizers/passage.h"

namespace {

using Faces = AFREntList<FRFACE>;

int BelongsToPocket(const FRFACE& face) {
  return QueryMcPocketFeatureFaceAttrib(face) != nullptr;
}

}  // namespace

int McPocketCornerThroughRecognizer::Recognize(const Faces& faces, Features& features) {
  const int before = features.Count();
  for (const MOD_FACE base : faces) {
    if (!base.is_planar()) continue;
    for (const Coedges& chain : FindNotches(base)) {
      // A fresh record for each chain keeps one notch's faces out of the next pocket.
      McPocketFeatureData record;
      if (!RecognizeChain(base, chain, record)) continue;
      FRMcPocketFeature* feature = nullptr;
      m_util.CreatePocketFeature(record, feature);
      features.AddUnique(feature);
    }
  }
  return features.Count() > before;
}

int McPocketCornerThroughRecognizer::RecognizeChain(const MOD_FACE& base, const Coedges& chain,
                                                    McPocketFeatureData& record) const {
  CornerPocket pocket;
  pocket.Base = base;
  pocket.Chain = chain;
  if (!FindFaceBeyondWalls(m_util, pocket)) return 0;
  CollectWallFaces(m_util, pocket);
  if (pocket.Walls.Count() == 0) return 0;

  CornerPocket::Fillets fillets = pocket.WallFillets;
  // Wall blends always count as the pocket's own; edge blends join them only when a near or far
  // blend was flagged.
  if (pocket.HasNearFillet || pocket.HasFarFillet) fillets.AddUniqueList(pocket.EdgeFillets);
  Faces own = pocket.Walls;
  own.AddUniqueList(FacesOfFillets(fillets));
  // The far face shows the same notch: there its walls have their pocket already.
  if (std::any_of(own.begin(), own.end(), BelongsToPocket)) return 0;

  // Filled apart from the caller's record, which stays untouched if no bottom point is found.
  McPocketFeatureData found;
  found.Type = FRMcFeatureType::CornerThrough;
  // Points from the base towards the far face: a base normal of (0, 0, 1) gives (0, 0, -1).
  found.Direction = -base.planar_normal();
  found.SharedEndFaces1.Append(pocket.FarFace);
  found.SharedEndFaces2.Append(base);
  found.CreatedShellFaces = pocket.Walls;
  for (const MOD_FACE& closing : {pocket.FaceBefore, pocket.FaceAfter})
    if (!closing.isNULL()) found.SharedShellFaces.AddUnique(closing);
  found.OrderedShellFaces = OrderedProfileFaces(pocket);
  // Needs the ordered faces set just before, as the edges follow their sequence.
  found.ShellEdges = ProfileEdges(found.OrderedShellFaces, base);
  found.Fillets = fillets;
  found.BottomFilletFlag = pocket.HasFarFillet;
  found.CliffFeatureFlag = pocket.LeansOnBlend;
  if (!FindBottomPoint(PassageOf(found), found)) return 0;
  record = found;
  return 1;
}
