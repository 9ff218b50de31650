/*
 * Holds a ClosingCheck of the live faces for a later verdict, which is false if there were none.
 */
#include "modeler/healing/removal_check.h"

#include "modeler/healing/closing_check.h"
#include "modeler/healing/delete_faces.h"

RemovalCheck::RemovalCheck(const MOD_BODY& body, const MODENT_LIST& list) {
  const std::vector<MDLFace*> faces = body.is_live() ? LiveFaces(body.data(), list) : std::vector<MDLFace*>();
  if (!faces.empty()) m_check = std::make_unique<ClosingCheck>(faces, FaceSet(faces.begin(), faces.end()));
}

// Deleting the check needs the complete ClosingCheck, which the header only declares.
RemovalCheck::~RemovalCheck() = default;

bool RemovalCheck::Passes() const {
  return m_check && m_check->AllowsAll();
}
