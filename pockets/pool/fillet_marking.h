#pragma once

#include "fr/foundation.h"
#include "fr/modeler.h"
#include "fr/pockets/options.h"

// Fillets and chamfers are recognised in one run for many questions, and leave marks on the faces. Faces that are
// marked already keep their marks.

void MarkFilletsOfBody(const MOD_BODY& body, const FRMcPocketRecognitionOptions& options);
void MarkFilletsOnFaces(AFREntList<FRFACE> faces, const FRMcPocketRecognitionOptions& options);
