#pragma once

#include "fr/topology/owned_body.h"

/// A body of a measured feature's record. One that an assignment replaces ends.
class FR_API TXPRecordBody : public FROwnedBody {
 public:
  TXPRecordBody() = default;
  TXPRecordBody(const TXPRecordBody&) = default;
  TXPRecordBody& operator=(const TXPRecordBody& other) {
    if (this == &other) return *this;
    Delete();
    FROwnedBody::operator=(other);
    return *this;
  }
};
