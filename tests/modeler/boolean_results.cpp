#include <gtest/gtest.h>

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeSolid.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepBuilderAPI_Sewing.hxx>
#include <BRepLib.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Shell.hxx>
#include <TopoDS_Solid.hxx>
#include <TopoDS_Wire.hxx>
#include <gp_Circ.hxx>

#include "fr/occt.h"
#include "tests/modeler/shape_checks.h"
#include "tests/modeler/snapshot.h"
#include "tests/solids.h"

namespace {

/// A new sheet: the face of a block's top.
MOD_BODY SquareSheet(double size, double x = 0) {
  const MOD_BODY block = Block(size, size, 10).At(x, 0);
  return FaceAt(block, {x, 0, 0}).make_sheet();
}

double AreaOf(const MOD_BODY& sheet) {
  double area = 0;
  sheet.get_mass_properties(nullptr, nullptr, &area);
  return area;
}

/// A pin, 20 long, whose seam runs down at this angle.
MOD_BODY Pin(const Handle(Geom_Surface) & wall, double seam) {
  BRepBuilderAPI_Sewing pin;
  pin.Add(BRepBuilderAPI_MakeFace(wall, seam, seam + 2 * M_PI, -20, 0, 1e-7));
  for (const double z : {-20, 0}) {
    const gp_Ax2 end({0, 0, z}, gp::DZ(), {std::cos(seam), std::sin(seam), 0});
    pin.Add(BRepBuilderAPI_MakeFace(BRepBuilderAPI_MakeWire(BRepBuilderAPI_MakeEdge(gp_Circ(end, 5)))));
  }
  pin.Perform();
  TopoDS_Solid solid = BRepBuilderAPI_MakeSolid(TopoDS::Shell(pin.SewedShape()));
  BRepLib::OrientClosedSolid(solid);
  return BodyFromShape(solid);
}

}  // namespace

TEST(Boolean, CutsAlongAWallThatBothHaveFromOneSurface) {
  const Handle(Geom_Surface) wall = new Geom_CylindricalSurface(gp::XOY(), 5);
  MOD_BODY plate = Plate(20), slot = Block(100, 16, 10);
  ASSERT_TRUE(plate.subtract(Pin(wall, 0)) && slot.subtract(Pin(wall, 1)));
  const double left = VolumeOf(plate) - VolumeOf(slot);
  ASSERT_EQ(plate.subtract(slot), 1);
  EXPECT_NEAR(VolumeOf(plate), left, 1e-6 * left);
}

TEST(Boolean, GivesABodyForEachLump) {
  const struct {
    const char* what;
    Part part, tool;
    std::vector<double> lumps;
  } cases[] = {
      {"cut in two", Plate(10), Block(20, 60, 10), {24000, 24000}},
      {"one left", Plate(10), Block(20, 60, 10).At(40, 0), {48000}},
      {"nothing left", Plate(10), Block(200, 200, 200).At(0, 0, 50), {}},
      {"a hollow one is one", Plate(10), Block(20, 20, 4).At(0, 0, -3), {58400}},
      {"two, one of them hollow", Plate(10), Block(20, 60, 10) + Block(20, 20, 4).At(30, 0, -3), {24000, 22400}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    MOD_BODY plate = c.part;
    const MOD_BODY tool = c.tool;
    MODENT_LIST lumps;
    ASSERT_EQ(plate.subtract(tool, &lumps), 1);
    EXPECT_TRUE(tool.isNULL());
    ASSERT_EQ(lumps.num_ents(), static_cast<int>(c.lumps.size()));
    EXPECT_EQ(plate.isNULL(), lumps.num_ents() > 1);
    EXPECT_EQ(lumps.num_ents() == 1, lumps[0] == plate);
    for (int i = 0; i < lumps.num_ents(); ++i) {
      MOD_BODY lump = lumps[i];
      EXPECT_NEAR(OcctVolumeOf(lump), c.lumps[i], 1e-6 * c.lumps[i]);
      lump.delete_body();
    }
  }
}

TEST(Boolean, WorksOnCoplanarSheets) {
  MOD_BODY sheet = SquareSheet(20);
  ASSERT_EQ(sheet.unite(SquareSheet(20, 15)), 1);
  EXPECT_EQ(sheet.num_faces(), 1);
  EXPECT_NEAR(AreaOf(sheet), 700, 1e-6);
  ASSERT_EQ(sheet.subtract(SquareSheet(20, 15)), 1);
  EXPECT_EQ(sheet.num_faces(), 1);
  EXPECT_NEAR(AreaOf(sheet), 300, 1e-6);

  MODENT_LIST left;
  ASSERT_EQ(sheet.subtract(SquareSheet(19.99995), &left), 1) << "what stays is narrower than anyone means";
  EXPECT_EQ(left.num_ents(), 0);
  EXPECT_EQ(sheet.num_faces(), 0);
  sheet.delete_body();
}

TEST(Boolean, MovesTheStartOfARimToWhereOthersTouchIt) {
  MOD_BODY disc = Cylinder(2, 1);
  for (const double top : {-1, 1}) ASSERT_TRUE(disc.unite(Block(4, 1, 1).At(0, 1.5, top)));
  const MOD_EDGE rim = EdgeAt(disc, {1, 0, 0});
  EXPECT_EQ(rim.start_pos(), FRPosition(0, 1, 0));
  EXPECT_EQ(rim.mid_pos(), FRPosition(0, -1, 0));
  EXPECT_TRUE(disc.check());
}

TEST(Boolean, LeavesBothBodiesWhenItRefuses) {
  MOD_BODY block = Block(20, 20, 20), dead = Block(5, 5, 5), sheet = SquareSheet(10);
  dead.delete_body();
  const std::string before = Snapshot(block), tool = Snapshot(sheet);
  MODENT_LIST results, touched;
  for (const MOD_BODY& other : {sheet, block, dead, MOD_BODY()}) {
    EXPECT_EQ(block.subtract(other, &results, &touched), 0);
    EXPECT_EQ(block.unite(other, &touched), 0);
  }
  EXPECT_TRUE(Snapshot(block) == before);
  EXPECT_TRUE(Snapshot(sheet) == tool);
  EXPECT_EQ(results.num_ents() + touched.num_ents(), 0);
  sheet.delete_body();
}

TEST(Boolean, LeavesEachVoidInTheSolidRoundIt) {
  const Part ball = Sphere(12) - Sphere(4);
  MOD_BODY body = Block(40, 40, 40).At(0, 0, 20) - Sphere(16) + ball;
  MODENT_LIST lumps;
  ASSERT_TRUE(body.subtract(MOD_BODY(Block(5, 5, 5).At(20, 20, 20)).copy(), &lumps));
  ASSERT_EQ(lumps.num_ents(), 2);
  double volumes[2];
  for (int i : {0, 1}) volumes[i] = VolumeOf(MOD_BODY(lumps[i]));
  EXPECT_NEAR(std::min(volumes[0], volumes[1]), VolumeOf(ball), 1e-6);
  for (MOD_BODY lump : lumps) lump.delete_body();
}
