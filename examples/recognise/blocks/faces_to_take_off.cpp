#include "../print.h"

namespace {

std::string Line(const Faces& feature, const Faces& blends, const Numbering& number) {
  const std::string with = number(blends);  // a round that others had parted may have none
  return number(feature) + (with.empty() ? "" : " with=" + with);
}

}  // namespace

std::string FacesToTakeOff(const Faces& boss, const Numbering& number, const Blends& blends) {
  return Line(boss, Without(blends.WithEdges(boss), boss), number);
}

std::string FacesToFill(const Faces& hollow, const Numbering& number, const Blends& blends) {
  const Faces layers = BridgingLayersIn(hollow);
  Faces rim = layers;
  for (const FRFACE& blend : Without(blends.WithEdges(hollow), hollow))
    if (blends.IsConvex(blend)) rim.Append(blend);
  return Line(Without(hollow, layers), rim, number);
}
