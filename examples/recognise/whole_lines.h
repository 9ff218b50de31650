#pragma once

#include <sstream>
#include <string>
#include <unordered_map>
#include <vector>

#include "numbering.h"

/// Stands between the steps and the output. Blends, ribs and steps are shown at once. The lines of hollows and bosses
/// wait until all steps are done, and then each is shown whole, and once.
class WholeLines : private std::stringbuf {
 public:
  WholeLines(const MOD_BODY& body, const Numbering& number);
  ~WholeLines() override;
  WholeLines(const WholeLines&) = delete;
  WholeLines& operator=(const WholeLines&) = delete;

 private:
  int sync() override;

  const Numbering& m_number;
  std::unordered_map<std::string, MOD_FACE> m_faces;  // by their numbers
  std::vector<std::string> m_waiting, m_ribs;
  std::streambuf* m_shown;
};
