#pragma once

#include <string>

#include "blends/blends.h"
#include "faces.h"
#include "lines.h"
#include "numbering.h"
#include "words.h"

/// A body that is taken apart, feature by feature, with what tells its features: each step sees what those before it
/// left.
struct Part {
  /// Fills a hollow, and heals the part there; false if that can't be done.
  bool Fill(const Faces& hollow);
  /// The same for what stands on the part.
  bool TakeOff(const Faces& boss);
  void FollowMerges() { number.FollowMerges(body, known); }

  /// What to pick to take a boss or a rib off: its faces, and with them what rounds or bevels its edges
  /// and its foot, and the hole that it is there for.
  Picked FacesToTakeOff(const Faces& boss, const Faces& hole = {}) const;
  /// What to pick to fill a hollow: its faces, and with them what else lies between them, the rounds and
  /// bevels on the edges of its mouth, between which nothing would be left, and what a printer needs below it.
  Picked FacesToFill(const Faces& hollow) const;
  /// The same for a round one, whose other faces may be bevelled where they end at a side of the part.
  Picked FacesOfHole(const Faces& hole) const;

  void Print(const std::string& kind, const Picked& picked, const std::string& sizes = "") const;
  void Print(const std::string& kind, const Faces& faces, const std::string& sizes = "") const;
  void Print(const std::vector<Feature>& features) const;

  MOD_BODY body;
  Numbering number;
  Blends blends;  // also those that have been removed
  Faces known;    // of features that stay, or can't be removed: no others are looked for in them
  Lines& lines;
};
