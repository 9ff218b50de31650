#pragma once

#include "fr/profiles.h"
#include "interactive/revolution/surfaces.h"

/// Where an open outline lets one into the feature.
enum class Opening { AtAxis, Outwards, Inwards };

/// Half of the section through the axis, from which a revolution is made.
class Outline {
 public:
  /// Takes the segments, which follow each other.
  explicit Outline(FRProfile* segments) : m_segments(segments) {}
  ~Outline() { DeleteFRProfile(m_segments); }
  Outline(const Outline&) = delete;
  Outline& operator=(const Outline&) = delete;

  void Add(const MOD_CURVE& curve, const FRPosition& from, const FRPosition& to);
  /// An open outline is closed at the axis, or at the larger or the smaller radius of its ends.
  void Close(const RevolveAxis& axis, Opening opening);
  MOD_BODY MakeSheet(const FRUnitVector& normal) const;

 private:
  void AddLine(const FRPosition& from, const FRPosition& to);
  void EndAbreast(const RevolveAxis& axis);

  FRProfile* m_segments;
};

/// Puts the outline where the faces start to turn, and tells how far they turn.
double PutAtStart(MOD_BODY& sheet, const AFREntList<FRFACE>& faces, const RevolveAxis& axis);
