#pragma once

#include "fr/export.h"

/// A message as the host prints it: its name and its text.
struct FRMessage {
  const char* name;
  const char* text;
};

/// Every message by name: `afr_notify_application(FRMsg::CFL_FACES_TO_PROCESS, &count)`,
/// `return FROutcome(FRMsg::CFL_ERROR_exception)`.
enum class FRMsg : int {
#define FR_CATALOGUE(object, name)
#define FR_MESSAGE(code, name, text) name = code,
#define FR_CATALOGUE_END()
#include "fr/foundation/messages.def"
#undef FR_CATALOGUE
#undef FR_MESSAGE
#undef FR_CATALOGUE_END
};

/// A named table of messages, ended by a row without a name. Constructing one registers it,
/// and its place in the registry numbers the codes of its rows. A host may add its own.
class FR_API FRMessageModule {
 public:
  FRMessageModule(const char* name, const FRMessage* rows);
  ~FRMessageModule();
  FRMessageModule(const FRMessageModule& other) = default;
  FRMessageModule& operator=(const FRMessageModule& other) = default;

  /// The code of a row. Rows are not checked.
  int MessageCode(int row) const;
  FRMessage GetMsg(int row) const;
  const char* GetModuleName() const { return m_name; }
  int GetMessageCnt() const { return m_count; }

 private:
  int m_index;
  const char* m_name;
  int m_count;
  const FRMessage* m_rows;
};

#define FR_CATALOGUE(object, name) extern FR_API FRMessageModule object;
#define FR_MESSAGE(code, name, text)
#define FR_CATALOGUE_END()
#include "fr/foundation/messages.def"
#undef FR_CATALOGUE
#undef FR_MESSAGE
#undef FR_CATALOGUE_END

/// The code of a message as hosts hear it. Equal to the enumerator, unless the host has added
/// a catalogue of a hundred rows or more, which spreads all codes.
FR_API int FRMessageCode(FRMsg message);

/// What a code stands for: null, or a message without name and text, when no catalogue holds it.
FR_API FRMessageModule* FRGetModule(int code);
FR_API FRMessage FRGetMessage(int code);
FR_API const char* FRGetModuleName(int code);
