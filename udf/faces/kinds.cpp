/*
 * Computes the values of kind objects, compares other elements with them and writes them as tagged
 * text. Compute stores the value and the address of its element or pair; Match works out the same
 * value for a candidate through the shared definition and compares the two by rule and level. The
 * records are not owned, so they must stay in place as long as an object refers to them.
 */
#include "udf/faces/kinds.h"

#include <charconv>
#include <string>

#include "fr/udf/tolerances.h"
#include "udf/faces/face_graph.h"

namespace {

int MatchCode(double value, double own, int level) {
  return level != 1 || value == own;
}

// The first value is the candidate's, the second the template's. With 2 in the template, a
// candidate with 3 passes levels 0 and 2 but fails 1 and 3.
int MatchCount(double value, double own, int level) {
  switch (level) {
    case 0:
    case 2:
      return value >= own;
    case 1:
      return value == own;
    case 3:
      return value <= own;
    default:
      return 0;
  }
}

// Both bounds are excluded, so a tolerance of 0 lets nothing through, not even an equal value.
bool IsBetween(double value, double low, double high) {
  return low < value && value < high;
}

/// With six decimals, or as many as the number needs to be read back unchanged.
std::string Written(double value) {
  constexpr std::size_t kDecimals = 6;
  char digits[400];  // the smallest number has 324 decimals
  // Gives the shortest digits that read back unchanged, with a point in every locale, which
  // fprintf does not promise.
  const auto [end, error] = std::to_chars(digits, digits + sizeof digits, value, std::chars_format::fixed);
  if (error != std::errc()) return "0.000000";
  std::string text(digits, end);
  // Whole numbers come without a point: 3 grows to 3.000000 and 0.5 to 0.500000, while 0.0000001
  // keeps its seven decimals.
  if (text.find('.') == std::string::npos) text += '.';
  const std::size_t decimals = text.size() - text.find('.') - 1;
  if (decimals < kDecimals) text.append(kDecimals - decimals, '0');
  return text;
}

void WriteNumber(FILE* stream, const char* tag, double value, bool isWhole) {
  if (isWhole) {
    std::fprintf(stream, "<%s>%d</%s>\n", tag, static_cast<int>(value), tag);
  } else {
    std::fprintf(stream, "<%s>%s</%s>\n", tag, Written(value).c_str(), tag);
  }
}

template <class Kind>
void WriteComparison(FILE* stream, const Kind& kind, bool isWhole) {
  WriteNumber(stream, "Value", kind.Value, isWhole);
  WriteNumber(stream, "Level", kind.Level, true);
  WriteNumber(stream, "Tol", kind.Tol, false);
}

FRVector DirectionOf(const UdfNodeRecord& node) {
  return node.Face.Data.Direction;
}
FRVector DirectionOf(const UdfArcRecord& arc) {
  return arc.Arc.Geometry.MidTangent;
}
int IdOf(const UdfNodeRecord& node) {
  return node.Node.id();
}
int IdOf(const UdfArcRecord& arc) {
  return arc.Edge.id();
}

}  // namespace

template <class Record>
UdfAttribKind<Record>::UdfAttribKind(const UdfAttribDefinition<Record>& definition)
    : UdfKind<UdfAttribDefinition<Record>>(definition) {
  // Other rules start with tolerance 0 and need SetTolerance before level 0 is of use to those
  // that read it.
  if (definition.rule == UdfRule::angle) this->Tol = udf_tols::UDF_ANGLE_TOL;
}

template <class Record>
int UdfAttribKind<Record>::Compute(const Record& element) {
  const auto& definition = *this->m_definition;
  // Leaves the object as it was, so the caller must heed the result.
  if (definition.applies && !definition.applies(element)) return 0;
  Element = &element;
  this->Value = definition.value(element);
  return 1;
}

template <class Record>
int UdfAttribKind<Record>::Match(const Record& element, int level) const {
  // A negative level of the object's own wins even over a level given by the caller.
  return this->Level < 0 || MatchValue(element, level < 0 ? this->Level : level);
}

template <class Record>
int UdfAttribKind<Record>::MatchValue(const Record& element, int level) const {
  const double equal = udf_tols::UDF_ANGLE_TOL;
  const double tolerance = level == 0 ? this->Tol : equal;
  const UdfRule rule = this->m_definition->rule;
  // Needs an earlier successful Compute, as Element is followed here. It comes before the values
  // are read because those of this rule say nothing.
  if (rule == UdfRule::direction) return UdfFoldedAngle(DirectionOf(element), DirectionOf(*Element)) < tolerance;

  const double value = this->m_definition->value(element), own = this->Value;
  if (rule == UdfRule::code) return MatchCode(value, own, level);
  if (rule == UdfRule::count) return MatchCount(value, own, level);
  switch (level) {
    case 0:
    case 1:
      return IsBetween(value, own - tolerance, own + tolerance);
    case 2:
      // The margin keeps equal angles out of larger and smaller alike: against 1.0, level 2 starts
      // above 1.01 and level 3 ends below 0.99.
      return value > own + equal;
    case 3:
      return value < own - equal;
    case 4:
      // The range shrinks by the margin at both ends: 0.5 to 1.0 admits what lies between 0.51 and
      // 0.99.
      return IsBetween(value, low + equal, high - equal);
    default:
      return 0;
  }
}

template <class Record>
void UdfAttribKind<Record>::Save(FILE* stream) const {
  const auto& definition = *this->m_definition;
  if (!definition.name) return;
  const bool isAngle = definition.rule == UdfRule::angle;
  std::fprintf(stream, "<attribute id=\"%d\" name=\"%s\">\n", definition.id, definition.name);
  if (isAngle) {
    WriteNumber(stream, "high", high, false);
    WriteNumber(stream, "low", low, false);
  }
  WriteComparison(stream, *this, !isAngle);
  std::fputs("</attribute>\n", stream);
}

template <class Record>
int UdfRelationKind<Record>::Compute(const Record& a, const Record& b) {
  double value = 0.0;
  if (!this->m_definition->evaluate(a, b, value)) return 0;
  // Numbers measure a departure from the relation, so planes at 0.3 radians get no object at all.
  if (this->m_definition->rule == UdfRule::number && value > udf_tols::UDF_RESNOR) return 0;
  this->Value = value;
  Parent1 = &a;
  Parent2 = &b;
  return 1;
}

template <class Record>
int UdfRelationKind<Record>::Match(const Record& a, const Record& b, int level) const {
  return this->Level < 0 || MatchValue(a, b, level < 0 ? this->Level : level);
}

template <class Record>
int UdfRelationKind<Record>::MatchValue(const Record& a, const Record& b, int level) const {
  double value = 0.0;
  // A pair for which the relation makes no sense fits at no level, except a negative one, which
  // never gets here.
  if (!this->m_definition->evaluate(a, b, value)) return 0;
  if (this->m_definition->rule == UdfRule::flag) return value == this->Value;
  const double tolerance = level == 0 ? this->Tol : udf_tols::UDF_ANGLE_TOL;
  return IsBetween(value, this->Value - tolerance, this->Value + tolerance);
}

template <class Record>
void UdfRelationKind<Record>::Save(FILE* stream) const {
  const auto& definition = *this->m_definition;
  std::fprintf(stream, "<relation id=\"%d\" name=\"%s\">\n", definition.id, definition.name);
  // An object without a pair writes -1 for both parents.
  WriteNumber(stream, "Parent1", Parent1 ? IdOf(*Parent1) : -1, true);
  WriteNumber(stream, "Parent2", Parent2 ? IdOf(*Parent2) : -1, true);
  WriteComparison(stream, *this, definition.rule == UdfRule::flag);
  std::fputs("</relation>\n", stream);
}

// The header declares these instances extern and the member bodies are only here, so another
// record type needs a line in both places.
template class UdfAttribKind<UdfNodeRecord>;
template class UdfAttribKind<UdfArcRecord>;
template class UdfRelationKind<UdfNodeRecord>;
template class UdfRelationKind<UdfArcRecord>;
