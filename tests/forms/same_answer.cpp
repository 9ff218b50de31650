/*
 * Runs recognition and suppression on several forms of one part and expects equal answers. FormsOf
 * makes the forms; helpers reduce what is recognised to sorted numbers or counts, since the order
 * of results may change with the form. Faces to remove are found by points on the part as drawn
 * and carried to the other forms by their number. Recognised features are deleted after their
 * values have been read.
 */
#include <gtest/gtest.h>

#include <BRepBuilderAPI_NurbsConvert.hxx>
#include <BRepBuilderAPI_Transform.hxx>
#include <algorithm>
#include <gp_Ax1.hxx>
#include <gp_Ax2.hxx>
#include <tuple>

#include "fr/afr.h"
#include "fr/cfl.h"
#include "fr/holes.h"
#include "fr/interactive.h"
#include "fr/pockets.h"
#include "fr/suppression.h"
#include "tests/solids.h"

// A part has the same features, and loses them alike, however it lies and whatever its surfaces are
// written as.

namespace {

struct Form {
  const char* what;
  TopoDS_Shape shape;
};

std::vector<Form> FormsOf(const Part& part) {
  const auto placed = [&](const gp_Trsf& place) { return BRepBuilderAPI_Transform(part.Shape(), place, true).Shape(); };
  gp_Trsf mirror, move;
  // The mirror is the plane at x 3 across the x axis, which turns the part into its other hand.
  // The move is about 98.5 m long, so coordinates lose digits compared with those near the origin.
  mirror.SetMirror(gp_Ax2({3, 1, 2}, gp::DX()));
  move.SetTranslation({60'000, -60'000, 50'000});
  std::vector<Form> forms = {{"as drawn", part.Shape()},
                             {"mirrored", placed(mirror)},
                             {"moved by 100 m", placed(move)},
                             {"written as splines", BRepBuilderAPI_NurbsConvert(part.Shape(), true).Shape()}};
  for (const double angle : {0.4, 1.3, 2.2, 3.1}) {
    gp_Trsf turn;
    // The axis is oblique to x, y and z, so that recognition cannot lean on faces square to them.
    turn.SetRotation(gp_Ax1({1, 2, 3}, gp_Dir(5, -6, 4)), angle);
    forms.push_back({"turned", placed(turn)});
  }
  return forms;
}

/// A drilled plate, rounded along two sides of its top.
const Part& Sharp() {
  static const Part sharp =
      Fillet(Plate(20) - Drill(8, 40).At(-20, 0) - Drill(6, 10).At(20, 10), 0.5, {{0, 30, 0}, {50, 0, 0}});
  return sharp;
}
/// The upright edge between these sides is rounded as well, so that the top's blend runs on round it.
const Part& Rounded() {
  // The upright edge has to be rounded first: it joins the two top edges smoothly, so that naming
  // one of them carries the blend of 0.5 round the corner.
  static const Part rounded = Fillet(
      Fillet(Plate(20) - Drill(8, 40).At(-20, 0) - Drill(6, 10).At(20, 10), 3, {{50, 30, -10}}), 0.5, {{0, 30, 0}});
  return rounded;
}

std::vector<double> DiametersOfHoles(const MOD_BODY& body) {
  AFRList<FRHoleFeature*> walls;
  FRHoleRecognizeFeatures(body, walls, FRHoleRecognizerControls());
  std::vector<double> diameters;
  for (const FRHoleFeature* wall : walls) diameters.push_back(2 * wall->GetParam()->GetRadiusAtExtent1());
  FRHoleDeleteFeatures(walls);
  std::sort(diameters.begin(), diameters.end());
  return diameters;
}

int CountFillets(const MOD_BODY& body) {
  AFRList<CflFeature*> fillets;
  CflRecognizeFillets(body, fillets);
  const int count = fillets.Count();
  CflDeleteFeatures(fillets);
  return count;
}

/// Kind, whether it runs through, and depth.
using FormFeature = std::tuple<int, int, double>;

std::vector<FormFeature> FormFeatures(const MOD_BODY& body) {
  FRBODY rest;
  void* set = nullptr;
  std::vector<FormFeature> features;
  const int count = afr_recog_atomic_features(body, rest, set);
  for (int i = 0; i < count; ++i) {
    const AFS& found = *static_cast<const FEAT_SET*>(set)->get_afs(i);
    // Rounded to four decimals so that the tuples can be compared exactly although the forms
    // differ in the last digits.
    const double depth = std::round(found.get_depth() * 1e4) / 1e4;
    features.emplace_back(found.get_feature()->get_feature_type(), found.is_through(), depth);
  }
  afr_delete_atomic_features(set);
  std::sort(features.begin(), features.end());
  return features;
}

/// Faces by their number, which is the same in every form.
AFREntList<FRFACE> Faces(const MOD_BODY& body, const std::vector<int>& numbers) {
  MODENT_LIST all;
  body.all_faces(all);
  AFREntList<FRFACE> faces;
  for (const int number : numbers) faces.Append(all[number]);
  return faces;
}

std::vector<int> NumbersAt(const MOD_BODY& body, std::initializer_list<FRPosition> points) {
  MODENT_LIST all;
  body.all_faces(all);
  std::vector<int> numbers;
  // A slot is added for each point, and find writes the face's number into it before the next slot
  // can move the vector.
  for (const FRPosition& point : points) all.find(FaceAt(body, point), &numbers.emplace_back());
  return numbers;
}

}  // namespace

TEST(SameAnswer, HoweverThePartLies) {
  // Both points lie on the diagonal of the corner, whose blend of radius 3 has its axis at (47,
  // 27). The upright face is met at 3 * half from there in x and y. The top's blend turns round
  // the corner with its centre 2.5 from the axis and 0.5 below the top, hence 2.5 + 0.5 * half
  // outwards.
  const double half = std::sqrt(0.5), outwards = 47 + 3 * half, corner = 47 + (2.5 + 0.5 * half) * half;
  const std::vector<int> upright =
      NumbersAt(Rounded(), {{outwards, outwards - 20, -10}, {corner, corner - 20, -0.5 * (1 - half)}});
  const double wanted = VolumeOf(Sharp());
  for (const Form& form : FormsOf(Rounded())) {
    SCOPED_TRACE(form.what);
    MOD_BODY body = Part(form.shape);
    const std::vector<double> diameters = DiametersOfHoles(body);
    ASSERT_EQ(diameters.size(), 2u);
    EXPECT_NEAR(diameters[0], 6, 1e-5);
    EXPECT_NEAR(diameters[1], 8, 1e-5);
    // Two blends along the top, the piece between them at the corner, and the upright one.
    EXPECT_EQ(CountFillets(body), 4);
    FRVolumeFeature feature(Faces(body, upright), {}, FRVolumeType::neither);
    body.SetSuppressionOrderType(eFRDeleteFaceOption::smartOnly);
    // With the upright face and the corner piece gone, the top blends must run on to the sharp
    // edge, which gives the volume of Sharp().
    EXPECT_TRUE(FRSuppressor().DeleteFaces(body, &feature, {}));
    EXPECT_NEAR(VolumeOf(body), wanted, 1e-3);
  }
}

TEST(SameAnswer, FormFeaturesKeepKindAndDepth) {
  // The plate gets a pocket 8 deep, a slot across its 60 and a step along one side; the angle is a
  // step with a groove in its floor. For the open ones depth is the length in the part, 60 or 55,
  // and not the cutting block's 90.
  const Part plate = Plate(20) - Block(30, 20, 8).At(-20, 5) - Block(10, 90, 5).At(20, 0) - Block(20, 90, 12).At(50, 0),
             angle = Block(80, 55, 40) - Block(80, 55, 32).At(8, 0) - Block(8, 55, 4).At(15, 0, -32);
  // Written in the sorted order that FormFeatures returns.
  const std::vector<FormFeature> slot = {{FEA_SLOT, 1, 55}, {FEA_CORNER_SLOT, 1, 55}},
                                 all = {{FEA_HOLE, 0, 8}, {FEA_SLOT, 1, 60}, {FEA_CORNER_SLOT, 1, 60}};
  for (const Form& form : FormsOf(plate)) EXPECT_EQ(FormFeatures(Part(form.shape)), all) << form.what;
  for (const Form& form : FormsOf(angle)) EXPECT_EQ(FormFeatures(Part(form.shape)), slot) << form.what;
}

TEST(SameAnswer, BossOnStepKeepsItsDepth) {
  // The boss reaches from z 11 down to the step's floor at -6, where it is 17 tall. On the other
  // side of x 0 it meets the top at 0 after 11, and the larger depth must win.
  const Part part = Plate(20) - Block(50, 60, 6).At(25, 0) + Cylinder(12, 17).At(0, 0, 11);
  for (const Form& form : FormsOf(part)) {
    AFRList<FRHoleFeature*> walls;
    FRHoleRecognizerControls controls;
    controls.SetRecognizeBossFlag(1);
    const MOD_BODY body = Part(form.shape);
    FRHoleRecognizeFeatures(body, walls, controls);
    ASSERT_EQ(walls.Count(), 1) << form.what;
    EXPECT_NEAR(walls[0]->GetParam()->GetDepth(), 17, 1e-5) << form.what;
    FRHoleDeleteFeatures(walls);
  }
}

TEST(SameAnswer, ChamferOfTheGreatestWidth) {
  const double width = CflChamferControls().GetMaxWidth();
  // Legs of width * sqrt(0.5) make the sloping face exactly as wide as the limit, so rounding in
  // any form could push it over.
  const Part part = Chamfer(Plate(40), width * std::sqrt(0.5), {{0, 30, 0}});
  for (const Form& form : FormsOf(part)) {
    AFRList<CflFeature*> chamfers;
    CflRecognizeChamfers(Part(form.shape).Body(), chamfers);
    EXPECT_EQ(chamfers.Count(), 1) << form.what;
    CflDeleteFeatures(chamfers);
  }
}

TEST(SameAnswer, FaceComesOffBesideAShortArc) {
  // A chamfered cone with a step at its side, just deeper than the chamfer.
  const Part part = Cone(19, 20, 0.5) + Cone(20, 16, 9.5).At(0, 0, -0.5) - Block(10, 30, 0.54).At(11, 0);
  // The step is 0.04 deeper than the chamfer, which leaves a piece of edge just that tall on the
  // cone below. The point is halfway down the chamfer, opposite the step.
  const std::vector<int> chamfer = NumbersAt(part, {{-9.75, 0, -0.25}});
  for (const Form& form : FormsOf(part)) {
    MOD_BODY body = Part(form.shape);
    MODENT_LIST faces;
    for (const MOD_FACE face : Faces(body, chamfer)) faces.add(face);
    EXPECT_TRUE(body.delete_faces_heal(faces)) << form.what;
  }
}

// A centimetre is little in metres: areas and volumes are far below any length's tolerance.
TEST(SameAnswer, TheUnitDoesNotMatter) {
  // The wall in the tray is 0.4 thick and stops 1 below the rim. Above it lies one pocket of 9 * 7
  // = 63, and beside it two of 9 * (7 - 0.4) / 2 = 29.7.
  const Part block = Block(10, 8, 4), tray = block - Block(9, 7, 3.5), parted = tray + Block(9, 0.4, 2.5).At(0, 0, -1);
  for (const double unit : {1.0, 1e-3}) {
    SCOPED_TRACE(unit);
    gp_Trsf scale;
    scale.SetScaleFactor(unit);
    const auto in = [&](const Part& part) { return Part(BRepBuilderAPI_Transform(part.Shape(), scale, true).Shape()); };

    MOD_BODY body = in(tray);
    IfrExtrusionFeature hollow;
    ASSERT_TRUE(ExtrudeFromFace(FaceAt(body, {0, 0, -3.5 * unit}), FEA_DEPRESSION, hollow).ok());
    EXPECT_NEAR(hollow.GetDepth() / unit, 3.5, 1e-6);
    MOD_BODY solid;
    EXPECT_TRUE(SuppressIfrFeature(body, hollow, FEA_DEPRESSION, solid, 1));
    // Filling the hollow gives back the full block, 10 * 8 * 4 = 320, once the unit is divided
    // out.
    EXPECT_NEAR(VolumeOf(body) / std::pow(unit, 3), 320, 1e-6);
    solid.delete_body();

    AFRList<FRMcPocketCluster*> clusters;
    FRMcPocketRecognizeFeatures(in(parted).Body(), clusters, FRMcPocketRecognitionOptions());
    std::vector<double> floors;
    for (FRMcPocketCluster* cluster : clusters)
      for (const FRMcPocketFeature* pocket : cluster->GetFeatures())
        floors.push_back(std::round(MOD_BODY(pocket->GetProfileSheetBody()).face().area(0) / unit / unit * 100) / 100);
    std::sort(floors.begin(), floors.end());
    EXPECT_EQ(floors, (std::vector<double>{29.7, 29.7, 63}));
    FRMcPocketDeleteClusters(clusters);
  }
}
