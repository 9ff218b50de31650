#pragma once

#include <vector>

#include "udf/faces/kinds.h"

/// One object of each kind that graphs carry, in the order in which they are compared. Filled
/// while a template session is open.
struct UdfKindRegistry {
  std::vector<UdfAttribKind<UdfNodeRecord>> nodeAttributes;
  std::vector<UdfAttribKind<UdfArcRecord>> arcAttributes;
  std::vector<UdfRelationKind<UdfNodeRecord>> nodeRelations;
  std::vector<UdfRelationKind<UdfArcRecord>> arcRelations;
};
extern UdfKindRegistry udf_kinds;

void RegisterAttributeKinds();
void ClearAttributeKinds();

// All kinds there are, also those that no graph carries.
const std::vector<UdfAttribDefinition<UdfNodeRecord>>& UdfNodeAttributes();
const std::vector<UdfAttribDefinition<UdfArcRecord>>& UdfArcAttributes();
const std::vector<UdfRelationDefinition<UdfNodeRecord>>& UdfNodeRelations();
const std::vector<UdfRelationDefinition<UdfArcRecord>>& UdfArcRelations();
