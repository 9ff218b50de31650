#pragma once

#include <string>
#include <vector>

#include "fr/holes.h"

// What the files of this host share. Each of them shows one module of the library.

using Faces = AFREntList<FRFACE>;

/// Numbers faces as they stand in the part, from 1, after those of the solids before. They keep their numbers when
/// others go.
class Numbering {
 public:
  Numbering(const MOD_BODY& body, int facesBefore);
  std::string operator()(const Faces& faces) const;

 private:
  int m_facesBefore;
  MODENT_LIST m_faces;  // held, so that no new face comes to lie where one of these was
};

/// With commas, and 0 in place of values that only rounding keeps from it.
std::string Text(const std::vector<double>& values);
std::string Text(const FRVector& v);

/// The faces of a fillet or chamfer in a hollow edge or corner, and those that it leans on.
struct Blend {
  Faces faces, supports;
};

FROutcome PrintBlends(const FRBODY& body, const Numbering& number);
/// Gives those in hollow edges and corners.
std::vector<Blend> RemoveBlends(const FRBODY& body);

/// Holes, or round bosses, with the grooves around them.
FROutcome PrintRounds(const FRBODY& body, FRHoleVolumeType type, const Numbering& number);
void RemoveHoles(const FRBODY& body);

/// Takes off what it prints.
FROutcome PrintRibs(const FRBODY& body, const Numbering& number);

/// Pockets, slots, steps and other bosses.
void PrintFormFeatures(const FRBODY& body, const Numbering& number, const std::vector<Blend>& rounds);
