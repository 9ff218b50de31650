#include "../print.h"

namespace {

/// They only break the edges of a boss, as those that keep it from being sharp.
bool AreSlight(const Faces& bevels, const Faces& boss, const Blends& blends) {
  constexpr double kNarrow = 0.125;
  return blends.AreaOf(bevels) < kNarrow * blends.AreaOf(boss);
}

}  // namespace

std::string FacesToTakeOff(const Faces& boss, const Numbering& number, const Blends& blends) {
  Faces all = boss, onEdges;
  for (const FRFACE& blend : Without(blends.WithEdges(boss), boss))
    (blends.IsConvex(blend) ? onEdges : all).Append(blend);
  if (onEdges.Count() == 0 || AreSlight(onEdges, boss, blends)) return number(all.AddUniqueList(onEdges));
  return number(all) + " with=" + number(onEdges);
}

std::string FacesToFill(const Faces& hollow, const Numbering& number, const Blends& blends) {
  Faces rim;
  for (const FRFACE& blend : Without(blends.WithEdges(hollow), hollow))
    if (blends.IsConvex(blend)) rim.Append(blend);
  const std::string onRim = number(rim);  // a round that others had parted may have none
  return number(hollow) + (onRim.empty() ? "" : " with=" + onRim);
}
