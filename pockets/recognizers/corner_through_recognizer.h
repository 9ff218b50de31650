#pragma once

#include "pockets/recognizers/recognizer.h"

/// Finds pockets through a corner of the part: a notch in the boundary of a face, whose walls all
/// run to one far face.
class McPocketCornerThroughRecognizer : public McPocketRecognizer {
 public:
  using Coedges = AFREntList<FRCOEDGE>;

  explicit McPocketCornerThroughRecognizer(const FRMcPocketRecognitionOptions& options) : McPocketRecognizer(options) {}

  /// 1 when there was a new one.
  int Recognize(const Faces& faces, Features& features) override;

 private:
  int RecognizeChain(const MOD_FACE& base, const Coedges& chain, McPocketFeatureData& record) const;
};
