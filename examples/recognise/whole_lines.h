#pragma once

#include <sstream>
#include <string>
#include <unordered_map>

#include "numbering.h"

/// Holds back what the steps print until all are done. Then it shows their lines, without those of a hollow of which
/// another line has all.
class WholeLines {
 public:
  WholeLines(const MOD_BODY& body, const Numbering& number);
  ~WholeLines();
  WholeLines(const WholeLines&) = delete;
  WholeLines& operator=(const WholeLines&) = delete;

 private:
  std::unordered_map<std::string, double> m_areas;  // of the faces, by their numbers
  std::ostringstream m_lines;
  std::streambuf* m_shown;
};
