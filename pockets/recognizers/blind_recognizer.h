#pragma once

#include "pockets/recognizers/blind_candidates.h"
#include "pockets/recognizers/blind_steps.h"
#include "pockets/recognizers/recognizer.h"

/// Where around a floor pockets are looked for: an island's pocket is the floor around its foot.
enum class McPocketFloorLoops { OuterAndIslands, Outer };

/// Finds blind pockets: a flat floor, the walls around one of its loops and the faces around the
/// opening; also prismatic ones, by rings of faces around straight edges.
class McPocketBlindRecognizer : public McPocketRecognizer {
 public:
  explicit McPocketBlindRecognizer(const FRMcPocketRecognitionOptions& options) : McPocketRecognizer(options) {}

  int Recognize(const Faces& faces, Features& features) override;
  /// The pockets floored by one face; 1 when there was one.
  int RecognizeFace(const MOD_FACE& face, Features& features, bool isExtrusion, McPocketFloorLoops loops);
  /// Refills a feature from its first created end face; 0 when that shows no pocket.
  int RecognizeFromEndFace(FRMcPocketFeature* feature);
  /// Adds the flat faces that belong to no pocket yet.
  void CollectPlanarFacesByDirections(const Faces& faces, Faces& planar) const;

 private:
  void RecognizeFaces(CandidateFaces& candidates, Features& features);
  void RecognizeNonConcaveFaces(const Faces& faces, Features& features);
  /// Both make or refill a feature; 0 when the loop shows no pocket.
  int RecognizeFromFloor(const PocketFloor& floor, int earlierFeature, FRMcPocketFeature*& feature);
  int RecognizeIsland(const PocketFloor& floor, const MODENT_LIST& loop, FRMcPocketFeature*& feature);
  int RecognizeCandidate(McPocketFeatureData& record, const PocketFloor& floor, const MODENT_LIST& loop,
                         int earlierFeature, FRMcPocketFeature*& feature);
  void RecognizeFromSupportFaces(FRMcPocketFeature* feature, Features& features);

  int m_stopped = 0;         // the face at hand touches non-manifold edges: it gives no more pockets
  Faces m_deferred;          // refused floors; a later pocket that rests on one gives it another chance
  MODENT_LIST m_islandFeet;  // coedges around islands that were found, also on refused floors
};
