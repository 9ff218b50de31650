#include "words.h"

#include <cmath>
#include <sstream>

namespace {

std::string Word(const std::string& name, const std::vector<double>& values, int digits) {
  std::ostringstream text;
  text.precision(digits);
  text << ' ' << name;
  char separator = '=';
  for (const double value : values) {
    text << separator << value;
    separator = ',';
  }
  return text.str();
}

}  // namespace

std::string Word(const std::string& name, double value) {
  return Word(name, std::vector<double>{value});
}

std::string Word(const std::string& name, const std::vector<double>& values) {
  return Word(name, values, 10);
}

std::string Word(const std::string& name, const FRVector& v) {
  std::vector<double> values{v.x(), v.y(), v.z()};
  for (double& value : values)
    if (std::abs(value) < 1e-9) value = 0;
  return Word(name, values, 6);
}

std::string DepthAlong(const FRVector& out, double depth) {
  return out.len() < 0.5 ? "" : Word("depth", depth) + Word("axis", out);
}
