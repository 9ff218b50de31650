#pragma once

#include <sstream>
#include <string>
#include <unordered_map>

#include "numbering.h"

/// Holds back what the steps print until all are done. Then it shows their lines, each hollow in one.
class WholeLines {
 public:
  WholeLines(const MOD_BODY& body, const Numbering& number);
  ~WholeLines();
  WholeLines(const WholeLines&) = delete;
  WholeLines& operator=(const WholeLines&) = delete;

 private:
  const Numbering& m_number;
  std::unordered_map<std::string, MOD_FACE> m_faces;  // by their numbers
  std::ostringstream m_lines;
  std::streambuf* m_shown;
};
