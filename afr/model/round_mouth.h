#pragma once

#include "fr/afr.h"

/// A round mouth, which holes have.
bool is_loop_closed_by_single_face(const AFR_LOOP* loop);

/// Whether the host asks for round holes by type.
bool AreRoundHolesWanted();

/// While this lives, faces count as if they had no drilled holes and round pins, so that these hide no pocket: unless
/// the host asks for round holes, or for blind ones of any form.
class PassingOverRoundMouths {
 public:
  PassingOverRoundMouths();
  ~PassingOverRoundMouths();
  PassingOverRoundMouths(const PassingOverRoundMouths&) = delete;
  PassingOverRoundMouths& operator=(const PassingOverRoundMouths&) = delete;
};
bool IsPassedOver(const AFR_LOOP* loop);
