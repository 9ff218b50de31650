#pragma once

#include "fr/modeler.h"

/// How far the boundary of a face turns along a hole.
class FR_API FRExternalAngle {
 public:
  const MOD_COEDGE& GetStartCoedge() const { return m_start; }
  void SetStartCoedge(const MOD_COEDGE& start) { m_start = start; }
  const MOD_COEDGE& GetEndCoedge() const { return m_end; }
  void SetEndCoedge(const MOD_COEDGE& end) { m_end = end; }
  double GetTotalAngle() const { return m_totalAngle; }
  void SetTotalAngle(double angle) { m_totalAngle = angle; }

 private:
  MOD_COEDGE m_start, m_end;
  double m_totalAngle = 0;
};

/// External angles by face.
class FR_API FRSuppressionContext {
 public:
  void SetExternalAngle(const MOD_FACE& face, const FRExternalAngle& angle) { m_angles[face] = angle; }
  /// The context's own record, until the next one is set. 0, with `angle` untouched, for a face without one.
  int GetExternalAngle(const MOD_FACE& face, FRExternalAngle*& angle) const {
    const FRExternalAngle* const found = m_angles.Find(face);
    if (found) angle = const_cast<FRExternalAngle*>(found);
    return found != nullptr;
  }

 private:
  MILMap<FRFACE, FRExternalAngle> m_angles;
};
