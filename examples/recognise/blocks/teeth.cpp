#include "teeth.h"

#include <algorithm>

#include "../faces.h"

void Teeth::Add(const void* wall, const AFREntList<FRFACE>& gaps) {
  m_gaps[wall] = gaps;
  for (const FRFACE& gap : gaps) m_wallsAt[MOD_ENT(gap).data()].push_back(wall);
}

/// Has one on either side, or is the last of a row.
bool Teeth::Contain(const void* wall) const {
  const std::vector<const void*> next = Neighbours(wall);
  return next.size() > 1 || AnyOf(next, [&](const void* other) { return Neighbours(other).size() > 1; });
}

std::vector<const void*> Teeth::Neighbours(const void* wall) const {
  std::vector<const void*> neighbours;
  const auto gaps = m_gaps.find(wall);
  if (gaps == m_gaps.end()) return neighbours;
  for (const FRFACE& gap : gaps->second)
    for (const void* other : m_wallsAt.at(MOD_ENT(gap).data()))
      if (other != wall && std::count(neighbours.begin(), neighbours.end(), other) == 0) neighbours.push_back(other);
  return neighbours;
}
