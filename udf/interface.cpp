#include "foundation/guarded_call.h"
#include "fr/udf.h"
#include "udf/recognition.h"

namespace {

template <class Work>
FROutcome UdfCall(const Work& work) {
  return FRReportedCall(FRMsg::UDF_ERROR_exception, work);
}

template <class Object>
void DeleteAll(AFRList<Object*>& objects) {
  for (const Object* const object : objects) delete object;
  objects.Clear();
}

int CompareTemplates(const UdfFacesetTemplate* a, const UdfFacesetTemplate* b) {
  if (!a || !b) return 0;
  return a->GetNumFeatureFaces() < b->GetNumFeatureFaces() ? -1 : 1;
}

}  // namespace

FROutcome UdfDefineFacesetTemplate(const UdfFacesetTemplateData& data, UdfFacesetTemplate*& tmpl) {
  return UdfCall([&]() -> FROutcome {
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
    UdfPart part(body);
    for (UdfFacesetTemplate* const tmpl : templates) {
      if (!tmpl) continue;
      AFRList<UdfFeatureBase*> found;
      tmpl->GetRecognizer()->Recognize(&part, found);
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
