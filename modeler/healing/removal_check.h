#pragma once

#include <memory>

#include "fr/modeler.h"

class ClosingCheck;

/// Judges a gap that somebody else closed as strictly as the layer's own ones. To be made before the faces go.
class RemovalCheck {
 public:
  RemovalCheck(const MOD_BODY& body, const MODENT_LIST& faces);
  ~RemovalCheck();
  RemovalCheck(const RemovalCheck&) = delete;
  RemovalCheck& operator=(const RemovalCheck&) = delete;

  bool Passes() const;

 private:
  std::unique_ptr<const ClosingCheck> m_check;  // null when there is nothing to remove
};
