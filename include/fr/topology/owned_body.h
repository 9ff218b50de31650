#pragma once

#include "fr/modeler.h"

/// A body that belongs to a record. Each copy of the record gets a copy of it; a body that is
/// replaced is the caller's from then on.
class FR_API FROwnedBody {
 public:
  FROwnedBody() = default;
  FROwnedBody(const FROwnedBody& other) : m_body(other.m_body.copy()) {}
  FROwnedBody& operator=(const FROwnedBody& other) {
    if (this != &other) m_body = other.m_body.copy();
    return *this;
  }
  ~FROwnedBody() { m_body.delete_body(); }

  operator const MOD_BODY&() const { return m_body; }
  const MOD_BODY& Get() const { return m_body; }
  void Set(const MOD_BODY& body) { m_body = body; }
  /// Ends the body as well.
  void Delete() {
    m_body.delete_body();
    m_body = MOD_BODY();
  }

 private:
  MOD_BODY m_body;
};
