#include "fr/foundation/controls.h"
#include "fr/values.h"

afr_globals* afr_glob_ptr = nullptr;
FILE* glob_afr_debug_file = nullptr;

afr_globals::afr_globals() : queue(std::make_unique<AFR_Lin_List>()), stack(std::make_unique<AFR_Lin_List>()) {
  afr_glob_ptr = this;
}

afr_globals::~afr_globals() {
  afr_glob_ptr = nullptr;
}
