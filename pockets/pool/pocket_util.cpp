#include "pockets/pool/pocket_util.h"

FRUnitVector McPocketUtil::GetFaceNormalAt(const MOD_FACE& face, const FRPosition& point) const {
  return face.normal(point);
}

FRUnitVector McPocketUtil::GetFacePlanarNormal(const MOD_FACE& face) const {
  return face.planar_normal();
}

McPocketUtil::DirectionMap McPocketUtil::BuildDirectionMap() const {
  const int count = Options.GetNumPrefferedDirections();
  std::vector<double> triples(3 * static_cast<std::size_t>(count));
  Options.GetPrefferedDirections(triples.data());
  DirectionMap directions;
  for (int i = 0; i < count; ++i) directions[i + 1] = FRUnitVector(&triples[3 * static_cast<std::size_t>(i)]);
  return directions;
}
