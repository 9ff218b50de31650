#pragma once

#include "fr/compound/template.h"

/// Appends a new COMPOUND_FEATURE for every run of holes that a template fits; the first that
/// does wins. A null direction leaves it to the holes how they are read. 0 without holes to ask
/// about or without templates.
int extract_compound_holes(TXHoleInfoInterface* info, const FRUnitVector& direction, const AFR_Lin_List& templates,
                           AFR_Lin_List& compholes);
