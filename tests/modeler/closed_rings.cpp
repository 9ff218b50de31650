#include "modeler/faces/closed_rings.h"

#include <gtest/gtest.h>

#include "modeler/edits/edit.h"
#include "tests/solids.h"

// Whoever walks along a loop that never comes back doesn't either.
TEST(ClosedRings, NoticesAWayThatTurnsBackIntoItself) {
  const MOD_BODY block = Block(10, 10, 10);
  const MDLLoop* const outline = FaceAt(block, {0, 0, 0}).data()->loops;
  MDLCoEdge* const start = outline->start;
  ASSERT_TRUE(IsClosedRing(outline));
  for (MDLCoEdge* from : {start, start->next, start->previous}) {
    EditScope undo(block.data());
    Touch(from);
    LinkNext(from, from->next->next);
    EXPECT_FALSE(IsClosedRing(outline));
  }
  EXPECT_TRUE(IsClosedRing(outline));
}
