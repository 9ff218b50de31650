#include "modeler/faces/closed_rings.h"

#include <gtest/gtest.h>

#include "modeler/edits/edit.h"
#include "tests/solids.h"

// Whoever walks along a loop that never comes back doesn't either.
TEST(ClosedRings, NoticesAWayThatTurnsBackIntoItself) {
  const MOD_BODY block = Block(10, 10, 10);
  const MOD_FACE top = FaceAt(block, {0, 0, 0});
  MDLCoEdge* const start = top.data()->loops->start;
  ASSERT_TRUE(HasClosedRings(top));
  for (MDLCoEdge* from : {start, start->next, start->previous}) {
    EditScope undo(block.data());
    Touch(from);
    LinkNext(from, from->next->next);
    EXPECT_FALSE(HasClosedRings(top));
  }
  EXPECT_TRUE(HasClosedRings(top));
}
