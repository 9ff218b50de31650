/*
 * Removes features from solids and compares what is left with the same part built without them. A
 * table of parts, each with and without its feature, feeds three tests: one through FRSuppressor,
 * one through the single steps of FRSmartSuppressor, and one that lets the new faces stay. Two
 * further tests build parts of their own, for features that cut into others and for a boss of
 * which some faces are missing from the list. FeatureOf or FeatureFaces derives the faces to
 * delete from the two parts, so the tables seldom have to name them.
 */
#include <gtest/gtest.h>

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakePolygon.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepOffsetAPI_ThruSections.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <GeomAPI_PointsToBSpline.hxx>
#include <Geom_BSplineCurve.hxx>
#include <TColgp_Array1OfPnt.hxx>
#include <cmath>
#include <gp_Pnt.hxx>
#include <gp_Vec.hxx>

#include "tests/suppression/removal.h"

namespace {

/// A hexagonal bar between corners at these radii. `turned` counts in sixths of a turn.
Part Hexagonal(double top, double bottom, double height, double turned = 0) {
  // The first flag asks for a solid, the second for ruled sides, which run straight from one
  // outline to the other.
  BRepOffsetAPI_ThruSections sides(true, true);
  for (const auto& [radius, z] : {std::pair(top, 0.0), std::pair(bottom, -height)}) {
    BRepBuilderAPI_MakePolygon outline;
    for (int i = 0; i < 6; ++i) {
      // With `turned` at 0.5 the corners move on by 30 degrees, to where an unturned hexagon has
      // the middles of its sides.
      const double angle = (i + turned) * FR_PI / 3;
      outline.Add(gp_Pnt(radius * std::cos(angle), radius * std::sin(angle), z));
    }
    // Six points give five edges. Closing adds the sixth, without which the outline bounds
    // nothing.
    outline.Close();
    sides.AddWire(outline.Wire());
  }
  return Part(sides.Shape());
}

/// A plate with a free-form top.
Part Wavy() {
  // The array counts from 1, the loop from 0, hence i + 1 below. The points run from x = -50 to x
  // = 50 in steps of 25.
  TColgp_Array1OfPnt crest(1, 5);
  for (int i = 0; i < 5; ++i) crest.SetValue(i + 1, gp_Pnt(-50 + 25 * i, -30, 5 * std::sin(1.7 * i)));
  // The corners lead from the end of the crest round the bottom and back to its start, so that the
  // three straight edges close the outline that the curve begins.
  const gp_Pnt corners[] = {crest.Last(), gp_Pnt(50, -30, -30), gp_Pnt(-50, -30, -30), crest.First()};
  BRepBuilderAPI_MakeWire outline(BRepBuilderAPI_MakeEdge(GeomAPI_PointsToBSpline(crest).Curve()));
  for (int i = 0; i < 3; ++i) outline.Add(BRepBuilderAPI_MakeEdge(corners[i], corners[i + 1]));
  return Part(BRepPrimAPI_MakePrism(BRepBuilderAPI_MakeFace(outline), gp_Vec(0, 60, 0)).Shape());
}

// The part to work on and what must be left of it. `without` serves twice: it tells which faces
// belong to the feature, and it is the measure of the result.
struct Removal {
  const char* what;
  Part with, without;
  std::vector<FRPosition> first = {};  // faces that go one after the other before the rest
};

// The hexagonal pocket has a top radius of 20 * cos(30 degrees), about 17.32, which is the
// distance from the bar's axis to its sides. Turned by half a step, its corners land on the
// middles of the bar's top edges.
std::vector<Removal> Removals() {
  const Part plate = Plate(10), shaft = Cylinder(20, 60), ball = Sphere(30);
  const Part pocket = plate - Block(30, 20, 6), bar = Hexagonal(20, 20, 30), wavy = Wavy();
  // The notch covers x from -50 to 0 and y from -30 to 0, the pad 0 to 10 both ways, so they meet
  // in the origin alone. The slot cut later spans x from 10 to 14 and ends at y = 0, so it meets
  // the pad in the single corner (10, 0, 0).
  const Part padded = plate - Block(50, 30, 4).At(-25, -15) + Block(10, 10, 3).At(5, 5, 3);
  return {
      {"through hole", plate - Drill(6, 20), plate},
      {"drilled hole", plate - Drill(6, 5).Pointed(118), plate},
      {"pocket with a filleted floor", plate - Fillet(Block(30, 20, 6), 2), plate},
      {"pocket with an island", pocket + Cylinder(8, 6), plate},
      {"boss", plate + Cylinder(12, 8).At(0, 0, 8), plate},
      {"hole across an edge", plate - Drill(8, 20).At(50, 10), plate},
      {"slot", plate - Block(8, 80, 4), plate},
      {"corner step", plate - Block(20, 20, 4).At(50, 30), plate},
      {"fillet on an edge", Fillet(plate, 2, {{50, 0, 0}}), plate},
      {"fillets round the top", Fillet(plate, 2, {{50, 0, 0}, {-50, 0, 0}, {0, 30, 0}, {0, -30, 0}}), plate},
      {"chamfered mouth", Chamfer(plate - Drill(6, 20), 1, {{3, 0, 0}}), plate - Drill(6, 20)},
      {"chamfers round a pocket's mouth", Chamfer(pocket, 1, {{15, 0, 0}, {-15, 0, 0}, {0, 10, 0}, {0, -10, 0}}),
       pocket},
      {"groove round a shaft", shaft - (Cylinder(30, 5) - Cylinder(16, 5)).At(0, 0, -20), shaft},
      {"flat on a shaft", shaft - Block(4, 40, 80).At(10, 0, 10), shaft},
      {"slot across a shaft's end", shaft - Block(6, 40, 8), shaft},
      {"wide slot across a shaft's end", shaft - Block(16, 40, 8), shaft},
      {"pocket whose six corners touch the part's edges", bar - Hexagonal(20 * std::cos(FR_PI / 6), 5, 8, 0.5), bar},
      {"notch in the rim of a free-form face", wavy - Block(20, 20, 25).At(5, 30, 10), wavy},
      {"slot beside a pad that touches a notch in one corner", padded - Block(4, 30, 4).At(12, -15), padded},
      {"hole in a ball", ball - Drill(4, 20).At(0, 0, 15), ball},
  };
}

void ExpectSame(const MOD_BODY& body, const MOD_BODY& wanted, const char* what) {
  EXPECT_NEAR(VolumeOf(body), VolumeOf(wanted), 1e-4) << what;
  // A seam left between two pieces of one surface doesn't change the volume, but it does raise the
  // number of faces.
  EXPECT_EQ(body.num_faces(), wanted.num_faces()) << what;
  EXPECT_TRUE(body.check()) << what;
}

}  // namespace

TEST(RemoveFeature, BySurfacesAround) {
  for (const Removal& removal : Removals()) {
    MOD_BODY body = removal.with;
    const MOD_BODY without = removal.without;
    // With the order fixed to smartOnly, a success can't be owed to another order of routes.
    body.SetSuppressionOrderType(eFRDeleteFaceOption::smartOnly);
    FRVolumeFeature feature = FeatureOf(body, without);
    ASSERT_TRUE(FRSuppressor().DeleteFaces(body, &feature, FRDeleteFacesControls())) << removal.what;
    ExpectSame(body, without, removal.what);
    MODENT_LIST edges, wanted;
    // An edge that the feature had cut may stay split in two even when volume and faces are right.
    // The slot, for instance, interrupts two long edges of the plate's top.
    EXPECT_EQ(body.all_edges(edges), without.all_edges(wanted)) << removal.what << ": edges are whole again";
  }
}

// What cuts into other features leaves neighbours that don't simply run on until they meet.
TEST(RemoveFeature, AmongOthers) {
  const Part plate = Plate(10), shaft = Cylinder(30, 60);
  // The pad reaches from z = -1 to z = 3, so it is sunk into the plate by 1. The ball has a radius
  // of 8 around (5, 9, 0) and so cuts both the slot, at y from 4 to 12, and the pad, which ends at
  // y = 3.
  const Part crossed = plate - Block(200, 8, 6).At(0, 8) + Block(8, 18, 4).At(6, -6, 3);
  const Part holed = plate - Drill(12, 3).Pointed(118).At(5, 0), post = plate + Cylinder(6, 7).At(20, -5, 6);
  const Part scooped = plate - Sphere(13).At(-45, -29.5, -0.13), rounded = Fillet(Block(90, 60, 40), 7.5);
  const Part drilled = plate - Drill(3.75, 14).Facing(0.5, 0, 1);
  const Part dented = plate - Sphere(11).At(-20, 0, -3), thick = Plate(30, 160, 120);
  const Part pad = Fillet(Fillet(Block(20, 30, 12), 2, {{10, 15, -6}, {-10, 15, -6}, {10, -15, -6}, {-10, -15, -6}}), 1,
                          {{0, 15, 0}});
  const Part slot = plate - Drill(10, 10).At(-6, 0) - Block(12, 10, 10) - Drill(10, 10).At(6, 0);
  const Removal removals[] = {
      {"groove along a shaft's side", shaft - Drill(6, 60).At(14, 0), shaft},
      {"ball cut over a slot and a pad", crossed - Sphere(16).At(5, 9), crossed},
      {"slot that touches a blind hole", holed - Block(12, 200, 6).At(-6.5, 0), holed},
      {"pocket that undercuts a boss", post - Block(28, 28, 8).At(8, -1), post},
      {"step across a ball cut that goes round its pole", scooped - Block(15, 200, 3).At(-45, 0), scooped},
      {"slot over a ball cut", dented - Block(14, 200, 4).At(-20, 0), dented},
      {"slot along the end of a rounded top", rounded - Block(200, 3.5, 2.5).At(0, 23.5), rounded},
      {"boss over the mouth of an inclined hole", drilled + Cylinder(16, 6).At(-6.5, -2.75, 5), drilled},
      {"cut that leaves two pieces", plate - Block(6, 200, 20).At(10, 0), plate},
      {"boss and, far from it, a smaller pocket", thick + pad.At(-55, -35, 12) - Block(30, 30, 5).At(60, 0), thick},
      {"hole that touches a side", plate - Drill(7, 20).At(0, 31.5), plate},
      {"chamfered rim of a slot, piece by piece",
       InThirds(Chamfer(slot, 1.5, {{11, 0, 0}})),
       InThirds(slot),
       {{0, 5.5, -1}, {0, -5.5, -1}, {10, 4, -0.5}, {-10, 4, -0.5}}},
  };
  for (const Removal& removal : removals) {
    const MOD_BODY body = removal.with, without = removal.without;
    for (const FRPosition& face : removal.first) {
      // FacesAt looks the face up in the body as the earlier removals left it. The chamfer is 1.5
      // wide round a slot whose sides lie at y = 5 and -5, so at a depth of 1 it has come to y =
      // 5.5, the first point in the table.
      FRVolumeFeature piece(FacesAt(body, {face}), {}, FRVolumeType::neither);
      EXPECT_TRUE(FRSuppressor().DeleteFaces(body, &piece, FRDeleteFacesControls())) << removal.what;
    }
    // This has to come after the single pieces are gone, since it lists the faces that the body
    // still has and `without` lacks.
    FRVolumeFeature feature = FeatureOf(body, without);
    ASSERT_TRUE(FRSuppressor().DeleteFaces(body, &feature, FRDeleteFacesControls())) << removal.what;
    ExpectSame(body, without, removal.what);
  }
}

TEST(RemoveFeature, NoHalfOfABoss) {
  const Part plate = Plate(10), pin = Block(3, 3, 8);
  // The middles of the pin's four top edges, in the pin's own position, before it is moved up by
  // 8.
  const std::initializer_list<FRPosition> rim = {{1.5, 0, 0}, {-1.5, 0, 0}, {0, 1.5, 0}, {0, -1.5, 0}};
  const struct {
    const char* what;
    Part pin;
  } cases[] = {
      {"the chamfers at its end would run on and meet far outside", Chamfer(pin, 0.7, rim)},
      {"its rounded end would float where it was", Fillet(pin, 1.4, rim)},
  };
  for (const auto& c : cases) {
    MOD_BODY body = plate + c.pin.At(0, 0, 8);
    const double before = VolumeOf(body);
    // The top and the four walls are named, but not the chamfers or the rounding between them, so
    // the list covers just a part of the boss.
    const AFREntList<FRFACE> named = FacesAt(body, {{0, 0, 8}, {1.5, 0, 3}, {-1.5, 0, 3}, {0, 1.5, 3}, {0, -1.5, 3}});
    FRVolumeFeature boss(named, {}, FRVolumeType::neither);
    EXPECT_FALSE(FRSuppressor().DeleteFaces(body, &boss, FRDeleteFacesControls())) << c.what;
    // Exact equality is meant: a refused body is untouched, so its volume is computed from the
    // same data.
    EXPECT_EQ(VolumeOf(body), before) << c.what;
  }
}

TEST(RemoveFeature, StepByStep) {
  for (const Removal& removal : Removals()) {
    const MOD_BODY body = removal.with, without = removal.without;
    FRSmartSuppressor suppressor;
    // The steps build on each other: Init, then DeleteFaces, then geometry for the edges around
    // the gap, then merging, then the geometry after merging. The suppressor carries the state
    // from one to the next.
    suppressor.Init();
    EXPECT_TRUE(suppressor.DeleteFaces(body, FeatureFaces(body, without))) << removal.what;
    suppressor = FRSmartSuppressor(suppressor);  // a copy goes on where the other one stands
    EXPECT_TRUE(suppressor.SetExternalEdgeGeometry()) << removal.what;
    EXPECT_TRUE(suppressor.MergeCreatedFaces(body)) << removal.what;
    EXPECT_TRUE(suppressor.SetGeometryAfterMerging(body)) << removal.what;
    // Once merging is through, the faces that closed the gap have gone into their neighbours, so
    // none is left in the list.
    EXPECT_EQ(suppressor.GetCreatedFaces().Count(), 0) << removal.what;
    ExpectSame(body, without, removal.what);
  }
}

TEST(RemoveFeature, NewFacesMayStay) {
  for (const Removal& removal : Removals()) {
    const MOD_BODY body = removal.with, without = removal.without;
    FRSmartSuppressorControls controls;
    // No solid of the feature is asked for, which is why the body passed as the last argument
    // below goes unread.
    controls.CreateFeatureSolidFlag = 0;
    controls.MergeCreatedFacesFlag = 0;
    FRVolumeFeature feature = FeatureOf(body, without);
    MOD_BODY unused;
    EXPECT_TRUE(FRSmartSuppressor().SuppressFeature(body, &feature, controls, unused)) << removal.what;
    // ExpectSame won't do here: without merging, the new faces may stay beside their neighbours
    // and the number of faces may differ.
    EXPECT_NEAR(VolumeOf(body), VolumeOf(without), 1e-4) << removal.what;
    EXPECT_TRUE(body.check()) << removal.what;
  }
}
