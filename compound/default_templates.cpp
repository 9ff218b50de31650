/*
 * Builds twelve hole templates from one table. A row names the shapes of the members, a test on
 * their measures, and the parameters to read from them; the row's position is the template's
 * number less one. MakeDefaultTemplate picks a row and the pair of callbacks compiled for the same
 * index, and the callbacks find the row again by that index. Check measures the first holes of a
 * run and applies the test; SetParameters measures the members of the finished feature in the same
 * way and stores its depths, diameters and angles.
 */
#include "compound/default_templates.h"

#include <array>
#include <cmath>
#include <utility>
#include <vector>

// Countersunk, counterbored and stepped holes, with or without a drill point. The first
// template that accepts a hole wins, so the longer and stricter ones come first.

namespace {

constexpr double t = FR_RESABS;
constexpr double kMaxRadius = 50;

/// Of one member; 0 where it can't be measured. It is read from its radius R2 to its radius R1.
struct Member {
  double angle = 0, R2 = 0, R1 = 0, depth = 0;
  bool measured = false;
};
using Members = std::array<Member, 5>;

bool Straight(const Member& m) {
  return std::fabs(m.angle) <= t;
}
bool Sloped(const Member& m) {
  return std::fabs(m.angle) >= t;
}
bool Same(double a, double b) {
  return a >= b - t && a <= b + t;
}
bool AtMost(double a, double b) {
  return a <= b + t;
}
bool Wider(double a, double b) {
  return a >= b + t;
}
// The limit is on radii, so a diameter of 100 just passes.
bool Drillable(double a, double b = 0) {
  return AtMost(a, kMaxRadius) && AtMost(b, kMaxRadius);
}

enum Measure { kDepth, kDiameter, kAngle };
struct Parameter {
  const char* name;
  int member;
  Measure measure;
};

struct Kind {
  const char* name;
  std::vector<const char*> symbols;
  bool (*accepts)(const Members& m);
  std::vector<Parameter> parameters;
  // The members without which nothing is checked, or set. -1 for none.
  int checkedMember, measuredMember;
};

// Members 0 to 3 are sink, bore, cone and drill hole. With a sink narrowing to 10, a bore of 10, a
// cone ending at 6 and a hole of 6 this holds; the callers still test where the cone begins.
bool SteppedAfterSink(const Members& m) {
  return Straight(m[1]) && Straight(m[3]) && Sloped(m[0]) && AtMost(m[1].R2, m[0].R1) && Same(m[3].R2, m[2].R1) &&
         AtMost(m[3].R2, m[1].R2) && Drillable(m[3].R2, m[1].R2);
}
// The cone has to join both cylinders without a ledge: radius 8, a cone from 8 to 5, then 5.
bool Stepped(const Members& m) {
  return Straight(m[0]) && Straight(m[2]) && Same(m[0].R2, m[1].R2) && Same(m[2].R2, m[1].R1) &&
         AtMost(m[2].R2, m[0].R2) && Drillable(m[2].R2, m[0].R2);
}

// Built on the first call and kept, so the symbols that MakeDefaultTemplate points to stay valid.
const std::vector<Kind>& Kinds() {
  // The third row leaves out the last two, which read member 4, a member it doesn't have, so AT
  // and AA must stay at the end.
  static const std::vector<Parameter> steppedSink = {
      {"CT", 0, kDepth}, {"DD", 1, kDiameter}, {"DT", 1, kDepth}, {"HD", 3, kDiameter},
      {"HT", 3, kDepth}, {"AT", 4, kDepth},    {"AA", 4, kAngle},
  };
  // The first two rows differ only in the cone: for a bore of 10, a cone starting at 8 leaves a
  // ledge and fits the first, one starting at 10 fits the second. A row can have five members at
  // most, the size of Members.
  static const std::vector<Kind> kinds = {
      {"HOLE",
       {"COND", "CYL", "COND", "CYL", "CONAPX"},
       [](const Members& m) { return SteppedAfterSink(m) && Wider(m[1].R2, m[2].R2) && Same(m[3].R2, m[4].R2); },
       steppedSink,
       4,
       4},
      {"HOLE",
       {"COND", "CYL", "COND", "CYL", "CONAPX"},
       [](const Members& m) { return SteppedAfterSink(m) && Same(m[1].R2, m[2].R2) && Same(m[3].R2, m[4].R2); },
       steppedSink,
       4,
       4},
      {"HOLE",
       {"COND", "CYL", "COND", "CYL"},
       [](const Members& m) { return SteppedAfterSink(m) && Same(m[1].R2, m[2].R2); },
       {steppedSink.begin(), steppedSink.end() - 2},
       2,
       2},
      {"HOLECTRBORE",
       {"CYL", "COND", "CYL", "CONAPX"},
       [](const Members& m) { return Stepped(m) && Same(m[2].R2, m[3].R2); },
       {{"DD", 0, kDiameter},
        {"DT", 0, kDepth},
        {"HD", 2, kDiameter},
        {"HT", 2, kDepth},
        {"AT", 3, kDepth},
        {"AA", 3, kAngle}},
       3,
       3},
      {"HOLECTRBORE",
       {"COND", "CYL", "CYL", "CONAPX"},
       [](const Members& m) {
         // No cone joins the bore and the hole, so the radius must drop there, say from 8 to 5,
         // and the point starts at the same 5.
         return Straight(m[1]) && Straight(m[2]) && Sloped(m[0]) && AtMost(m[1].R2, m[0].R1) &&
                Wider(m[1].R2, m[2].R1) && Same(m[3].R2, m[2].R1) && Drillable(m[2].R1, m[1].R2);
       },
       {{"CT", 0, kDepth},
        {"BD", 1, kDiameter},
        {"BT", 1, kDepth},
        {"HD", 2, kDiameter},
        {"HT", 2, kDepth},
        {"AT", 3, kDepth},
        {"AA", 3, kAngle}},
       3,
       3},
      {"HOLECTRBORE",
       {"CYL", "COND", "CYL"},
       Stepped,
       {{"HD", 2, kDiameter}, {"HT", 2, kDepth}, {"DD", 0, kDiameter}, {"DT", 0, kDepth}},
       0,
       1},
      {"HOLECTRBORE",
       {"COND", "CYL", "CYL"},
       [](const Members& m) {
         return Straight(m[1]) && Straight(m[2]) && Sloped(m[0]) && AtMost(m[1].R2, m[0].R1) &&
                Wider(m[1].R2, m[2].R2) && Drillable(m[2].R2, m[1].R2);
       },
       {{"CT", 0, kDepth}, {"BD", 1, kDiameter}, {"BT", 1, kDepth}, {"HD", 2, kDiameter}, {"HT", 2, kDepth}},
       0,
       0},
      {"HOLECTRBORE",
       {"CYL", "CYL", "CONAPX"},
       [](const Members& m) {
         return Straight(m[0]) && Straight(m[1]) && Wider(m[0].R2, m[1].R2) && Same(m[2].R2, m[1].R2) &&
                Drillable(m[1].R2, m[0].R2);
       },
       {{"BD", 0, kDiameter},
        {"BT", 0, kDepth},
        {"HD", 1, kDiameter},
        {"HT", 1, kDepth},
        {"AT", 2, kDepth},
        {"AA", 2, kAngle}},
       2,
       2},
      {"HOLE",
       {"COND", "CYL", "CONAPX"},
       [](const Members& m) {
         // The sink must end at the hole's own radius. A sink from 10 to 5 on a hole of 5 gives CD
         // = 20 and HD = 10, as diameters use R2.
         return Straight(m[1]) && Sloped(m[0]) && Same(m[0].R1, m[1].R2) && Same(m[2].R2, m[1].R2) &&
                Drillable(m[1].R2);
       },
       {{"CT", 0, kDepth},
        {"CD", 0, kDiameter},
        {"HD", 1, kDiameter},
        {"HT", 1, kDepth},
        {"AT", 2, kDepth},
        {"AA", 2, kAngle}},
       2,
       2},
      {"HOLECTRBORE",
       {"CYL", "CYL"},
       [](const Members& m) {
         return Straight(m[0]) && Straight(m[1]) && Wider(m[0].R2, m[1].R2) && Drillable(m[1].R2, m[0].R2);
       },
       {{"BD", 0, kDiameter}, {"BT", 0, kDepth}, {"HD", 1, kDiameter}, {"HT", 1, kDepth}},
       0,
       0},
      {"HOLE",
       {"COND", "CYL"},
       [](const Members& m) { return Straight(m[1]) && Sloped(m[0]) && Same(m[0].R1, m[1].R2) && Drillable(m[1].R2); },
       {{"CT", 0, kDepth}, {"CD", 0, kDiameter}, {"HD", 1, kDiameter}, {"HT", 1, kDepth}},
       -1,
       0},
      {"HOLE",
       {"CYL", "CONAPX"},
       [](const Members& m) { return Straight(m[0]) && Same(m[1].R2, m[0].R2) && Drillable(m[0].R2); },
       {{"HD", 0, kDiameter}, {"HT", 0, kDepth}, {"AT", 1, kDepth}, {"AA", 1, kAngle}},
       1,
       1},
  };
  return kinds;
}

/// A through hole may be read against the direction in which it was measured.
Member Measured(TXHoleInfoInterface& info, void* hole, const FRUnitVector& direction) {
  FRPosition position;
  FRUnitVector axis;
  Member m;
  m.measured = info.GetHoleParams(hole, position, axis, m.angle, m.R2, m.R1, m.depth) != 0;
  // A cone from 5 to 3 along (0,0,1), read along (0,0,-1), has a product of -1 and becomes 3 to 5.
  // A zero direction swaps nothing.
  if (axis % direction < -FR_KERN_RESABS) std::swap(m.R1, m.R2);
  return m;
}

double ValueOf(const Member& m, Measure measure) {
  switch (measure) {
    case kDepth:
      return m.depth;
    case kDiameter:
      return 2 * m.R2;
    default:
      return m.angle;
  }
}

// A template knows its kind only by its callbacks, which hosts may call as well.

template <std::size_t N>
int Check(TXHoleInfoInterface* info, AFR_Lin_List& holes, FRUnitVector& direction, COMPFEAT_TEMPLATE*) {
  const Kind& kind = Kinds()[N];
  const int count = static_cast<int>(kind.symbols.size());
  // A longer run is accepted too, but its further holes aren't looked at.
  if (!info || holes.num_entry() < count) return 0;
  Members m;
  for (int i = 0; i < count; ++i) m[i] = Measured(*info, holes[i], direction);
  return (kind.checkedMember < 0 || m[kind.checkedMember].measured) && kind.accepts(m);
}

template <std::size_t N>
int SetParameters(TXHoleInfoInterface* info, COMPOUND_FEATURE& feature, COMPFEAT_TEMPLATE*) {
  const Kind& kind = Kinds()[N];
  if (!info) return 0;
  Members m;
  for (std::size_t i = 0; i < kind.symbols.size(); ++i)
    m[i] = Measured(*info, feature.getAtomicFeaturePtr(static_cast<int>(i)), feature.get_feat_dir());
  // Comes before the loop, so that a failure sets none of the parameters.
  if (!m[kind.measuredMember].measured) return 0;
  for (const Parameter& p : kind.parameters) feature.set_param(p.name, ValueOf(m[p.member], p.measure));
  return 1;
}

struct Callbacks {
  FRCompHoleCheck check;
  FRCompHoleMeasure measure;
};

// A callback needs N at compile time, while the number comes at run time, so all pairs are made
// and one is picked by index.
template <std::size_t... N>
std::array<Callbacks, sizeof...(N)> AllCallbacks(std::index_sequence<N...>) {
  return {{{Check<N>, SetParameters<N>}...}};
}

}  // namespace

std::unique_ptr<COMPFEAT_TEMPLATE> MakeDefaultTemplate(int number, const char* name) {
  // Numbers start at 1, rows at 0: number 12 is the row of CYL and CONAPX.
  if (number < 1 || number > kDefaultTemplates) return nullptr;
  const Kind& kind = Kinds()[number - 1];
  const Callbacks calls = AllCallbacks(std::make_index_sequence<kDefaultTemplates>())[number - 1];
  return std::make_unique<COMPFEAT_TEMPLATE>(name ? name : kind.name, kind.symbols.data(),
                                             static_cast<int>(kind.symbols.size()), calls.check, calls.measure, 0);
}
