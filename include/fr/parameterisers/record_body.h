#pragma once

#include "fr/modeler.h"

/// A body of a measured feature's record, used like any other handle. It ends with the record, or when another
/// record's is copied over it; one that the host replaces is the host's from then on.
class FR_API TXPRecordBody : public MOD_BODY {
 public:
  TXPRecordBody() = default;
  TXPRecordBody(const TXPRecordBody& other) : MOD_BODY(other.copy()) {}
  TXPRecordBody& operator=(const TXPRecordBody& other) {
    if (this == &other) return *this;
    delete_body();
    return *this = other.copy();
  }
  TXPRecordBody& operator=(const MOD_BODY& body) {
    MOD_BODY::operator=(body);
    return *this;
  }
  ~TXPRecordBody() { delete_body(); }

  const MOD_BODY& Get() const { return *this; }
};
