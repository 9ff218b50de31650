#pragma once

// Feature templates that users define: pick the faces of a feature on one part, and find all that
// look like it on another. Open the session first and close it last; hand features back before
// their templates.

#include "fr/udf/attributes.h"
#include "fr/udf/entity_map.h"
#include "fr/udf/feature.h"
#include "fr/udf/graph.h"
#include "fr/udf/matcher.h"
#include "fr/udf/recognition.h"
#include "fr/udf/template.h"
#include "fr/udf/tolerances.h"

#include <fstream>

/// Streams for the host's own use, which end with the session.
class FR_API udf_globals {
 public:
  static void set_log_file(std::ofstream* stream) { UdfLogFile = stream; }
  static void set_debug_file(std::ofstream* stream) { UdfDebugFile = stream; }
  static std::ofstream* get_log_file() { return UdfLogFile; }
  static std::ofstream* get_debug_file() { return UdfDebugFile; }

  static std::ofstream* UdfLogFile;
  static std::ofstream* UdfDebugFile;
};

class FR_API UdfRecognizeOptions {
 public:
  /// Changes no result.
  int GetAllowFillets() const { return m_allow_fillets; }
  void SetAllowFillets(int allow) { m_allow_fillets = allow; }

 private:
  int m_allow_fillets = 0;
};
class FR_API UdfTemplateOptionsBase {};
class FR_API UdfSuppressOptions {};

/// Fails while a session is open.
FR_API FROutcome UdfInitializeSession();
FR_API FROutcome UdfTerminateSession();

/// Makes a template; fails, with `tmpl` untouched, unless the feature faces hang together.
FR_API FROutcome UdfDefineFacesetTemplate(const UdfFacesetTemplateData& data, UdfFacesetTemplate*& tmpl);
FR_API FROutcome UdfCreateFeatureTemplate(const UdfFacesetTemplateData& data, UdfFacesetTemplate*& tmpl);
/// Those with most feature faces first. A face serves in one feature of a template only, but small
/// templates also match parts of large features.
FR_API FROutcome UdfSortTemplates(AFRList<UdfFacesetTemplate*>& templates);

// Recognition appends to the list, template by template.
FR_API FROutcome UdfRecognizeFacesetFeatures(const FRBODY& body, AFRList<UdfFacesetTemplate*>& templates,
                                             AFRList<UdfFacesetFeature*>& features);
FR_API FROutcome UdfRecognizeFeatures(const FRBODY& body, AFRList<UdfFacesetTemplate*>& templates,
                                      AFRList<UdfFacesetFeature*>& features);
FR_API FROutcome UdfRecognizeFeatures(const FRBODY& body, const AFRList<UdfTemplateBase*>& templates,
                                      AFRList<UdfFeatureBase*>& features, const UdfRecognizeOptions& options);

FR_API FROutcome UdfDeleteTemplate(UdfTemplateBase* tmpl);
FR_API FROutcome UdfDeleteFeature(UdfFeatureBase* feature);
// These empty the list.
FR_API FROutcome UdfDeleteTemplates(AFRList<UdfFacesetTemplate*>& templates);
FR_API FROutcome UdfDeleteFeatures(AFRList<UdfFacesetFeature*>& features);
