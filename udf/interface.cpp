/*
 * Offers a host the calls that define, store and delete templates, recognize features in a body or
 * part, and suppress them. The work runs through UdfCall, which gives FRReportedCall one common
 * error message, while foreseen refusals return an outcome of their own. Templates, parts and
 * features go out as plain pointers that belong to the caller until passed to the matching delete
 * call. Recognition appends to the caller's feature list, and suppression then works on the
 * features found.
 */
#include "foundation/delete_all.h"
#include "foundation/guarded_call.h"
#include "fr/udf.h"
#include "udf/suppression.h"
#include "udf/templates/new_file.h"
#include "udf/templates/recognition.h"
#include "udf/templates/template_text.h"

namespace {

template <class Work>
FROutcome UdfCall(const Work& work) {
  return FRReportedCall(FRMsg::UDF_ERROR_exception, work);
}

int CompareTemplates(const UdfFacesetTemplate* a, const UdfFacesetTemplate* b) {
  if (!a || !b) return 0;
  return a->GetNumFeatureFaces() < b->GetNumFeatureFaces() ? -1 : 1;
}

}  // namespace

FROutcome UdfDefineFacesetTemplate(const UdfFacesetTemplateData& data, UdfFacesetTemplate*& tmpl) {
  return UdfCall([&]() -> FROutcome {
    // Checked before anything is made, so for invalid data tmpl keeps the value it came with.
    if (!data.IsValid()) return FRMsg::UDF_ERROR_invalid_part;
    tmpl = new UdfFacesetTemplate(data);
    return {};
  });
}
FROutcome UdfCreateFeatureTemplate(const UdfFacesetTemplateData& data, UdfFacesetTemplate*& tmpl) {
  return UdfDefineFacesetTemplate(data, tmpl);
}

FROutcome UdfSortTemplates(AFRList<UdfFacesetTemplate*>& templates) {
  return UdfCall([&] { templates.Sort(CompareTemplates); });
}

FROutcome UdfRecognizeFacesetFeatures(const FRBODY& body, AFRList<UdfFacesetTemplate*>& templates,
                                      AFRList<UdfFacesetFeature*>& features) {
  return UdfCall([&] {
    // Ends with this call while the features go on to the caller, so they must not point to it.
    UdfPart part(body);
    for (UdfFacesetTemplate* const tmpl : templates) {
      if (!tmpl || !tmpl->GetRecognizer()) continue;
      AFRList<UdfFeatureBase*> found;
      tmpl->GetRecognizer()->Recognize(&part, found);
      // The cast is unchecked: it relies on the recognizer of a faceset template making nothing
      // but faceset features.
      for (UdfFeatureBase* const feature : found) features.Append(static_cast<UdfFacesetFeature*>(feature));
    }
  });
}
FROutcome UdfRecognizeFeatures(const FRBODY& body, AFRList<UdfFacesetTemplate*>& templates,
                               AFRList<UdfFacesetFeature*>& features) {
  return UdfRecognizeFacesetFeatures(body, templates, features);
}

FROutcome UdfRecognizeFeatures(const FRBODY& body, const AFRList<UdfTemplateBase*>& templates,
                               AFRList<UdfFeatureBase*>& features, const UdfRecognizeOptions&) {
  return UdfCall([&] {
    UdfPart part(body);
    RunUdfRecognition(part, templates, features);
  });
}

FROutcome UdfRecognizeFeaturesLocal(UdfPart* part, const AFREntList<FRFACE>& faces,
                                    const AFRList<UdfTemplateBase*>& templates, AFRList<UdfFeatureBase*>& features,
                                    const UdfRecognizeOptions&) {
  return UdfCall([&]() -> FROutcome {
    if (!part || !part->graph()) return FRMsg::UDF_ERROR_invalid_part;
    // No faces means success with nothing found. The empty list must not reach SetFocus, where it
    // is what the reset below uses.
    if (faces.Count() == 0) return {};
    part->graph()->SetFocus(faces);
    RunUdfRecognition(*part, templates, features);
    // The part is the caller's and outlives this call, so neither the focus nor the marks may
    // carry over to the next recognition.
    part->graph()->SetFocus({});
    part->graph()->ClearMarks();
    return {};
  });
}

FROutcome UdfCreatePart(const FRBODY& body, UdfPart*& part) {
  return UdfCall([&]() -> FROutcome {
    if (body.isNULL()) return FRMsg::UDF_ERROR_invalid_part;
    part = new UdfPart(body);
    return {};
  });
}
FROutcome UdfDeletePart(UdfPart*& part) {
  return UdfCall([&] {
    delete part;
    // The pointer comes by reference, so a second call with it deletes null, which does nothing.
    part = nullptr;
  });
}

FROutcome UdfSuppressFeatures(const FRBODY& body, AFRList<UdfFeatureBase*>& features, const UdfSuppressOptions&) {
  return UdfCall([&]() -> FROutcome {
    bool allWent = true;
    for (UdfFeatureBase* const feature : features) {
      // A failure doesn't stop the loop: if the second of three features fails, the third is still
      // tried and the outcome is the failure. Null and already suppressed features are passed over
      // and don't count as failures.
      if (feature && !feature->IsSuppressed()) allWent &= SuppressUdfFeature(body, *feature);
    }
    return allWent ? FROutcome() : FRMsg::UDF_ERROR_feature_suppress_failed;
  });
}

FROutcome UdfRecognizeAndSuppressFeatures(const FRBODY& body, const AFRList<UdfTemplateBase*>& templates,
                                          AFRList<UdfFeatureBase*>& features, const UdfRecognizeOptions& options) {
  // A list of its own, so that features the caller's list already held are not suppressed too.
  AFRList<UdfFeatureBase*> found;
  const FROutcome outcome = UdfRecognizeFeatures(body, templates, found, options);
  // Added before the outcome is looked at, so the caller gets hold of what was found, and can
  // delete it, even if a step fails.
  features.AddList(found);
  return outcome.ok() ? UdfSuppressFeatures(body, found, {}) : outcome;
}

FROutcome UdfSaveTemplate(UdfTemplateBase* tmpl, const char* path) {
  return UdfCall([&]() -> FROutcome {
    if (!tmpl || !path) return FRMsg::UDF_ERROR_exception;
    NewFile file(path);
    if (!file.stream()) return FRMsg::UDF_ERROR_exception;
    // Faceset templates are written by a function that reports failure; other kinds write
    // themselves.
    if (auto* const faceset = dynamic_cast<UdfFacesetTemplate*>(tmpl)) {
      if (!WriteFacesetTemplate(*faceset, file.stream())) return FRMsg::UDF_ERROR_exception;
    } else {
      tmpl->save(file.stream());
    }
    // Comes last, so a return for a failed write above never gets to TakePlace.
    return file.TakePlace() ? FROutcome() : FRMsg::UDF_ERROR_exception;
  });
}

FROutcome UdfRestoreTemplate(const char* path, UdfTemplateBase*& tmpl) {
  return UdfCall([&]() -> FROutcome {
    // A path that is null or can't be opened isn't refused here: it gives an empty text, and
    // ReadTemplate decides.
    std::ifstream file(path ? path : "");
    const std::string text{std::istreambuf_iterator<char>(file), std::istreambuf_iterator<char>()};
    std::unique_ptr<UdfTemplateBase> read = ReadTemplate(text);
    if (!read) return FRMsg::UDF_ERROR_cannot_create_template;
    // From here on the caller owns the template; on failure tmpl is left as it was.
    tmpl = read.release();
    return {};
  });
}

// The pointer comes by value, so the caller's own copy still holds the old address and must not be
// used again.
FROutcome UdfDeleteTemplate(UdfTemplateBase* tmpl) {
  return UdfCall([&] { delete tmpl; });
}
FROutcome UdfDeleteFeature(UdfFeatureBase* feature) {
  return UdfCall([&] { delete feature; });
}
FROutcome UdfDeleteTemplates(AFRList<UdfFacesetTemplate*>& templates) {
  return UdfCall([&] { DeleteAll(templates); });
}
FROutcome UdfDeleteFeatures(AFRList<UdfFacesetFeature*>& features) {
  return UdfCall([&] { DeleteAll(features); });
}
