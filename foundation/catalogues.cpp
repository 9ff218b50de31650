#include "fr/foundation/messages.h"

// The exported catalogues with their rows. They stand in one file, as the order in which they
// are registered numbers the codes.

// clang-format off
#define FR_CATALOGUE(object, name)             \
  extern const FRMessage object##Rows[];       \
  FRMessageModule object(name, object##Rows);  \
  const FRMessage object##Rows[] = {
#define FR_MESSAGE(code, name, text) {#name, text},
#define FR_CATALOGUE_END() {nullptr, nullptr}};
// clang-format on
#include "fr/foundation/messages.def"
