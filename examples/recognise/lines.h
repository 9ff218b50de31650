#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "faces.h"

/// What to pick for a feature: the numbers of its faces, and of what goes with it.
struct Picked {
  std::vector<int> faces, with;
};

struct Feature {
  std::string kind;
  Picked picked;
  std::string sizes;  // words of its line
};

/// With the faces of the part as it was read, which no step changes.
struct Line {
  std::string kind, sizes;
  Faces faces, with;
  bool isPrinted = false;
};

/// Takes features from the steps and prints each whole, and once: at once where nothing found later can change its
/// line, else when all are known.
class Lines {
 public:
  Lines(const MOD_BODY& body, int facesBefore);
  void Add(const Feature& feature);
  void PrintRest() const;

 private:
  void Print(const Line& line) const;

  std::vector<MOD_FACE> m_faces;
  std::unordered_map<const MDLEntity*, int> m_numbers;
  int m_facesBefore;
  std::vector<Line> m_others, m_ribs;
};
