#pragma once

#include <cstdio>
#include <string>

#include "fr/udf/template.h"

// Templates as tagged text. A faceset template is written as what it looks for, without the body
// on which it was shown: so it can be read where that body isn't known.

/// 0 when the template is one that finds nothing.
int WriteFacesetTemplate(UdfFacesetTemplate& tmpl, FILE* stream);

/// Null for text that isn't a whole and sound template. The recognizer of a grammar template is
/// the host's, and is missing.
std::unique_ptr<UdfTemplateBase> ReadTemplate(std::string text);
