#pragma once

#include <memory>

#include "fr/compound/template.h"

constexpr int kDefaultTemplates = 12;

/// Default template 1 to 12, null for other numbers. Without a name it gets its own.
std::unique_ptr<COMPFEAT_TEMPLATE> MakeDefaultTemplate(int number, const char* name = nullptr);
