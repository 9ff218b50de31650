#pragma once

#include "modeler/construction/profile.h"

/// A stretch of a border, between the points of its vertices: its curve may miss those by the tolerance.
struct BorderSide : ProfileSide {
  FRPosition start, end;
  double tolerance = 0;

  BorderSide Reversed() const { return {ProfileSide::Reversed(), end, start, tolerance}; }
};
using Border = std::vector<BorderSide>;

/// The sides of a loop, in its direction.
Border BorderOf(const MDLLoop* loop);

/// The closed loops round what two regions of one surface don't have in common, from their borders, which have the
/// region on their left. What was there before lies on the left of the loops, what is new on the right. False when the
/// rest doesn't close.
bool BorderChange(Border before, const Border& now, std::vector<Border>& loops);
