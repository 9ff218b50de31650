#pragma once

#include "pockets/pool/pocket_util.h"

/// The frame of the recognizers of pockets. One lives for one run inside one call of the host.
class McPocketRecognizer {
 public:
  using Faces = AFREntList<FRFACE>;
  using Edges = AFREntList<FREDGE>;
  using Features = AFRList<FRMcPocketFeature*>;

  virtual ~McPocketRecognizer();
  /// Adds a feature for every pocket found among the faces.
  virtual int Recognize(const Faces& faces, Features& features) = 0;

  int RecognizeBody(const FRBODY& body, Features& features);
  int RecognizeOnFaces(const FRBODY& body, const Faces& faces, Features& features);
  const FRMcPocketRecognitionOptions& GetOptions() const { return m_util.Options; }

 protected:
  explicit McPocketRecognizer(const FRMcPocketRecognitionOptions& options) : m_util(options) {}

  MOD_BODY m_body;  // null until a run starts
  McPocketUtil::DirectionMap m_directions;
  const McPocketUtil m_util;
  mutable Faces m_manifold;  // faces that are known to touch no non-manifold edge
};
