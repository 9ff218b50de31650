/*
 * Reads the directions as one flat array of coordinates, three for each.
 */
#include "pockets/pool/pocket_util.h"

McPocketUtil::DirectionMap McPocketUtil::BuildDirectionMap() const {
  const int count = Options.GetNumPrefferedDirections();
  std::vector<double> triples(3 * static_cast<std::size_t>(count));
  Options.GetPrefferedDirections(triples.data());
  DirectionMap directions;
  // For i = 1, the entries 3 to 5 become direction 2.
  for (int i = 0; i < count; ++i) directions[i + 1] = FRUnitVector(&triples[3 * static_cast<std::size_t>(i)]);
  return directions;
}
