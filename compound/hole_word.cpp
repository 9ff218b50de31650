/*
 * Spells a run of holes as symbols that can be compared with a template. Each hole is measured
 * through the info interface and classed by its shape; the second way of spelling also puts the
 * looks of its ends around it. Symbols are appended as they are found, so a failure leaves the
 * earlier ones in `word`.
 */
#include "compound/hole_word.h"

#include <cmath>
#include <memory>
#include <utility>

namespace {

struct Measures {
  FRPosition position;
  FRUnitVector axis;
  double angle = 0, radius2 = 0, radius1 = 0, depth = 0;
};

bool IsCylinder(const Measures& hole) {
  return std::fabs(hole.angle) < FR_RESABS && std::fabs(hole.radius2 - hole.radius1) < FR_RESABS;
}

/// Whether a cone narrows along the direction.
bool IsCond(const Measures& cone, const FRUnitVector* direction) {
  if (!direction) return cone.radius1 <= cone.radius2;
  const bool widens = cone.radius1 > cone.radius2 + FR_KERN_RESABS;
  // With radii 5 and 3, a cone whose axis runs along the direction is no COND, and one whose axis
  // runs against it is. An axis square to the direction counts as running along it.
  return cone.axis % *direction < -FR_KERN_RESABS ? widens : !widens;
}

/// Null when the hole can't be measured.
const char* FaceSymbol(TXHoleInfoInterface& info, void* hole, bool isLast, const FRUnitVector* direction) {
  Measures m;
  if (!info.GetHoleParams(hole, m.position, m.axis, m.angle, m.radius2, m.radius1, m.depth)) return nullptr;
  // Torus and sphere are asked for first, since the cylinder test looks only at angle and radii.
  if (info.IsToroidal(hole)) return "TOR";
  if (info.IsSpherical(hole)) return "SPH";
  if (IsCylinder(m)) return "CYL";
  if (info.IsConeAtApex(hole, isLast && IsCond(m, direction))) return "CONAPX";
  return IsCond(m, direction) ? "COND" : "CONI";
}

const char* EndSymbol(int convexity) {
  switch (convexity) {
    case 0:
    case 2:
    case 5:
      return "+";
    case 1:
    case 3:
    case 6:
      return "-";
    default:
      return "";
  }
}

}  // namespace

bool SpellHoles(TXHoleInfoInterface& info, const AFR_Lin_List& run, const FRUnitVector& direction, HoleWord& word) {
  const int count = run.num_entry();
  for (int i = 0; i < count; ++i) {
    const char* symbol = FaceSymbol(info, run[i], count > 1 && i == count - 1, &direction);
    if (!symbol) return false;
    word.push_back(symbol);
  }
  return true;
}

bool SpellConnectedHoles(TXHoleInfoInterface& info, const AFR_Lin_List& chains, const AFR_Lin_List& run,
                         const FRUnitVector* direction, bool reversed, HoleWord& word) {
  for (int i = 0; i < run.num_entry(); ++i) {
    int* codes = nullptr;
    int count = 0;
    const int known = info.GetConvexities(chains, run[i], &codes, &count);
    // The codes arrive as an array that is ours to free, also when the hole is skipped below.
    const std::unique_ptr<int[]> owned(codes);
    // A hole without known convexities is left out of the word and is no failure.
    if (!known || !codes || count < 1) continue;

    const char *lead = EndSymbol(codes[0]), *trail = EndSymbol(codes[count - 1]);
    if (reversed) std::swap(lead, trail);
    const char* face = FaceSymbol(info, run[i], false, direction);
    if (!face) return false;
    word.insert(word.end(), {lead, face});
    // Codes 0 and 1 around a cylinder give "+", "CYL", "-", or "-", "CYL", "+" when reversed. A
    // single code gives only the symbol in front.
    if (count > 1) word.push_back(trail);
  }
  return true;
}
