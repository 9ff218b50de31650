#pragma once

#include <vector>

#include "../shapes.h"

/// What the library finds on a body, while it lives.
class FoundShapes {
 public:
  explicit FoundShapes(const Part& part);
  ~FoundShapes() { afr_delete_atomic_features(m_set); }
  FoundShapes(const FoundShapes&) = delete;
  FoundShapes& operator=(const FoundShapes&) = delete;

  const std::vector<Shape>& Get() const { return m_shapes; }
  /// The body without them.
  const FRBODY& Rest() const { return m_rest; }

 private:
  FRBODY m_rest;
  void* m_set = nullptr;
  std::vector<Shape> m_shapes;
};
