#include "modeler/healing/cells/gap_surroundings.h"

#include <gtest/gtest.h>

#include "tests/solids.h"

// Whether a gap can be closed is told from what lies around it, so that has to be the same wherever the part lies. Here
// all neighbours run along one axis: the mouth of a pocket and a hole in its floor.
TEST(GapSurroundings, AreTheSameHoweverThePartLies) {
  const Part part = Plate(20) - Block(24, 12, 8) - Drill(4, 30);
  FRPosition known;
  for (const auto& up : {FRVector(0, 0, 1), FRVector(1, 2, 3), FRVector(-3, 1, 0.5)}) {
    const MOD_BODY body = part.Facing(up.x(), up.y(), up.z());
    MODENT_LIST all;
    body.all_faces(all);
    std::vector<MDLFace*> pocket;
    for (const MOD_FACE face : all)
      if (face.area(1e-3) < 300 && face.is_planar()) pocket.push_back(face.data());
    const GapSurroundings gap(pocket);
    if (known == FRPosition()) known = gap.region.high();
    EXPECT_LT(gap.region.high().distance(known), 1e-6);
  }
}
