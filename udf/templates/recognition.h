#pragma once

#include "fr/udf/recognition.h"

/// Runs each template's recognizer over the part and appends what it finds.
void RunUdfRecognition(UdfPart& part, const AFRList<UdfTemplateBase*>& templates, AFRList<UdfFeatureBase*>& features);
