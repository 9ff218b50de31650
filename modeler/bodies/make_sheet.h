#pragma once

#include <vector>

#include "fr/modeler.h"

/// Of a face that is to be checked after an edit, the loops that may have suffered from changes since the last undo
/// mark, or from what went in the given room: so one with thousands of loops takes no time.
std::vector<const MDLLoop*> LoopsNearChanges(const MDLFace* face, const FRBox& gone);

/// The face with these loops only. Where that is all of them, it is the face itself, which remembers what it was found
/// to be.
class ChangedPart {
 public:
  explicit ChangedPart(const MOD_FACE& face, const FRBox& gone = FRBox());
  ~ChangedPart();
  ChangedPart(const ChangedPart&) = delete;
  ChangedPart& operator=(const ChangedPart&) = delete;
  /// Null when it can't be made.
  MDLFace* Face() const { return m_face; }

 private:
  MOD_BODY m_sheet;
  MDLFace* m_face = nullptr;
};
