#pragma once

// Feature templates that users define: pick the faces of a feature on one part, and find all that
// look like it on another. Open the session first and close it last; hand features back before
// their templates.

#include <fstream>

#include "fr/udf/attributes.h"
#include "fr/udf/entity_map.h"
#include "fr/udf/feature.h"
#include "fr/udf/graph.h"
#include "fr/udf/matcher.h"
#include "fr/udf/part_graph.h"
#include "fr/udf/recognition.h"
#include "fr/udf/template.h"
#include "fr/udf/tolerances.h"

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
  int GetAllowFillets() const { return m_allowFillets; }
  void SetAllowFillets(int allow) { m_allowFillets = allow; }

 private:
  int m_allowFillets = 0;
};
class FR_API UdfTemplateOptionsBase {};
class FR_API UdfSuppressOptions {};

/// Fails while a session is open.
FR_API FROutcome UdfInitializeSession();
FR_API FROutcome UdfTerminateSession();

/// Makes a template; fails, with `tmpl` untouched, unless the feature faces hang together.
FR_API FROutcome UdfDefineFacesetTemplate(const UdfFacesetTemplateData& data, UdfFacesetTemplate*& tmpl);
FR_API FROutcome UdfCreateFeatureTemplate(const UdfFacesetTemplateData& data, UdfFacesetTemplate*& tmpl);
/// Those with most feature faces first. A face belongs to one feature only, and small templates
/// also match pieces of large features: so recognition wants the large ones first.
FR_API FROutcome UdfSortTemplates(AFRList<UdfFacesetTemplate*>& templates);

// Recognition appends to the list, template by template.
FR_API FROutcome UdfRecognizeFacesetFeatures(const FRBODY& body, AFRList<UdfFacesetTemplate*>& templates,
                                             AFRList<UdfFacesetFeature*>& features);
FR_API FROutcome UdfRecognizeFeatures(const FRBODY& body, AFRList<UdfFacesetTemplate*>& templates,
                                      AFRList<UdfFacesetFeature*>& features);
FR_API FROutcome UdfRecognizeFeatures(const FRBODY& body, const AFRList<UdfTemplateBase*>& templates,
                                      AFRList<UdfFeatureBase*>& features, const UdfRecognizeOptions& options);
/// Looks all over a part that the host keeps, but only for features with one of the faces.
FR_API FROutcome UdfRecognizeFeaturesLocal(UdfPart* part, const AFREntList<FRFACE>& faces,
                                           const AFRList<UdfTemplateBase*>& templates,
                                           AFRList<UdfFeatureBase*>& features, const UdfRecognizeOptions& options);
FR_API FROutcome UdfCreatePart(const FRBODY& body, UdfPart*& part);
/// Nulls the pointer.
FR_API FROutcome UdfDeletePart(UdfPart*& part);

/// Removes the features from the body and closes the gaps. Each that went tells so, and has its
/// volume, a body that the host deletes. Fails when one of them stays.
FR_API FROutcome UdfSuppressFeatures(const FRBODY& body, AFRList<UdfFeatureBase*>& features,
                                     const UdfSuppressOptions& options);
/// Removes only what it recognises, not what the list held before.
FR_API FROutcome UdfRecognizeAndSuppressFeatures(const FRBODY& body, const AFRList<UdfTemplateBase*>& templates,
                                                 AFRList<UdfFeatureBase*>& features,
                                                 const UdfRecognizeOptions& options);

/// Writes a template to a file. A faceset template keeps what it looks for, and the host's numbers,
/// but not the body on which it was shown.
FR_API FROutcome UdfSaveTemplate(UdfTemplateBase* tmpl, const char* path);
/// Fails, with `tmpl` untouched, for a file that doesn't hold a sound template. A grammar template
/// comes without a recognizer.
FR_API FROutcome UdfRestoreTemplate(const char* path, UdfTemplateBase*& tmpl);

FR_API FROutcome UdfDeleteTemplate(UdfTemplateBase* tmpl);
FR_API FROutcome UdfDeleteFeature(UdfFeatureBase* feature);
// These empty the list.
FR_API FROutcome UdfDeleteTemplates(AFRList<UdfFacesetTemplate*>& templates);
FR_API FROutcome UdfDeleteFeatures(AFRList<UdfFacesetFeature*>& features);
