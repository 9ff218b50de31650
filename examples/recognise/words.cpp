#include "words.h"

#include <cmath>
#include <sstream>

std::string Word(const std::string& name, double value) {
  std::ostringstream text;
  text.precision(10);
  text << ' ' << name << '=' << value;
  return text.str();
}

std::string DepthAlong(const FRVector& out, double depth) {
  return out.len() < 0.5 ? "" : Word("depth", depth) + " axis=" + Text(out);
}

std::string Text(const FRVector& v) {
  std::ostringstream text;
  const char* comma = "";
  for (double x : {v.x(), v.y(), v.z()}) {
    text << comma << (std::abs(x) < 1e-9 ? 0 : x);
    comma = ",";
  }
  return text.str();
}
