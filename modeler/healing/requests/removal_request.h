#pragma once

#include <cstdint>

#include "fr/modeler.h"

/// A request to take faces off a body, known again by all that its answer depends on: the faces, what lies around
/// them, and how they are to go. Recognisers ask for the same faces again and again, and a refusal costs the most, as
/// everything has been tried. So a body and its copies remember theirs for as long as the surroundings stay.
class RemovalRequest {
 public:
  /// `way` tells requests apart that are answered differently, as below.
  RemovalRequest(const MOD_BODY& body, const MODENT_LIST& faces, unsigned way);

  bool WasRefused() const;
  void NoteRefusal() const;

 private:
  const MOD_BODY m_body;
  std::uint64_t m_key;
};

/// Pieces take up to three, one for each direction.
constexpr unsigned kDeleteFaces = 0, kOneByOne = 1, kQuickly = 2, kFill = 3, kPiece = 4, kInPieces = 7;
