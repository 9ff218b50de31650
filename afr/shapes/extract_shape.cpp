/*
 * Sorts a planar face into one of a few named shapes and measures it. The classifier tries the
 * known outlines in turn and leaves its numbers in a plain array, whose layout depends on the
 * shape. Describe tells which place holds which parameter, and extract_shape joins the two into a
 * SHAPE with a location. So the order in which an outline test fills the array and the table in
 * Describe must be changed together.
 */
#include "afr/shapes/extract_shape.h"

#include <algorithm>

#include "afr/shapes/outline.h"
#include "foundation/guarded_call.h"
#include "topology/coedges.h"

namespace {

// The tee needs the most places, 0 to 12. A shape with more parameters needs a larger array.
constexpr int kMaxParams = 13;

double ExtentAlong(const MODENT_LIST& coedges, const FRUnitVector& direction) {
  const CoedgeReach reach = ReachAlong(coedges, direction);
  // Never negative: a reach whose high end lies below its low one counts as 0.
  return std::max(reach.high - reach.low, 0.0);
}

/// Two directions across a normal: axes, where it runs along one itself.
void DirectionsAcross(const FRUnitVector& normal, FRUnitVector& u, FRUnitVector& v) {
  if (parallel(normal, FRXAxis)) {
    u = FRYAxis, v = FRZAxis;
  } else if (parallel(normal, FRYAxis)) {
    u = FRXAxis, v = FRZAxis;
  } else if (parallel(normal, FRZAxis)) {
    u = FRYAxis, v = FRXAxis;
  } else {
    // As if the normal were turned onto the X axis the shortest way.
    const FRUnitVector axis = normalise(normal * FRXAxis);
    // Rather than turning the face, Y and Z are turned back by the same angle, which puts them at
    // right angles to the normal. For the normal (0.6, 0.8, 0) the angle is about 53 degrees, and
    // u becomes (-0.8, 0.6, 0) while v stays Z.
    double angle = 0.0;
    normal.angle(FRXAxis, angle);
    const FRTransf back = GetRotateTransf(-angle, axis);
    u = normalise(FRYAxis * back), v = normalise(FRZAxis * back);
  }
}

void MeasureBounds(const MOD_FACE& face, double& length, double& width) {
  const FRUnitVector normal = face.planar_normal();
  length = width = 0.0;
  // A face without a planar normal keeps 0 for both.
  if (normal == FRNullVector) return;
  MODENT_LIST coedges;
  face.GetAllCoedges(coedges);
  FRUnitVector u, v;
  DirectionsAcross(normal, u, v);
  const double a = ExtentAlong(coedges, u), b = ExtentAlong(coedges, v);
  // The longer extent is the length, whichever direction it has. The directions don't follow the
  // outline: a square with side 10 that is turned by 45 degrees in its plane measures about 14.14
  // both ways.
  length = std::max(a, b);
  width = std::min(a, b);
}

FRPosition Centroid(const MOD_FACE& face) {
  FRPosition centre;
  // Mass properties are asked of a body, so the face becomes a sheet for a moment, which has to be
  // deleted again.
  MOD_BODY sheet = face.make_sheet();
  sheet.get_mass_properties(&centre);
  sheet.delete_body();
  return centre;
}

struct Description {
  const char* name;
  std::vector<std::pair<const char*, int>> params;  // with the place of the value
};

const Description* Describe(SHAPE_TYPE type) {
  // Static, so the pointers that are handed out stay valid. The order within a table is the order
  // in which the host counts the parameters.
  static const Description kRectangle{"RECTANGLE",
                                      {{"LENGTH", 0},
                                       {"WIDTH", 1},
                                       {"CORNER", 2},
                                       {"FIRST_RADIUS", 3},
                                       {"SECOND_RADIUS", 4},
                                       {"THIRD_RADIUS", 5},
                                       {"FOURTH_RADIUS", 6}}};
  // Places 0 to 2 hold the centre, which becomes the location and no parameter.
  static const Description kCircle{"CIRCLE", {{"RADIUS", 3}}};
  static const Description kIrregular{"IRREGULAR", {{"BOUNDLENGTH", 1}, {"BOUNDWIDTH", 2}, {"CORNER", 0}}};
  static const Description kObround{"OBROUND", {{"LENGTH", 0}, {"WIDTH", 1}, {"CORNER", 2}}};
  static const Description kU{"U",
                              {{"WIDTH", 0},
                               {"HEIGHT", 1},
                               {"FIRST_ANGLE", 2},
                               {"SECOND_ANGLE", 3},
                               {"FIRST_RADIUS", 4},
                               {"SECOND_RADIUS", 5},
                               {"THIRD_RADIUS", 6},
                               {"FOURTH_RADIUS", 7}}};
  static const Description kTee{"TEE",
                                {{"WIDTH", 0},
                                 {"CROSS_BAR_WIDTH", 1},
                                 {"DEPTH", 2},
                                 {"CROSS_BAR_DEPTH", 3},
                                 {"OFFSET", 4},
                                 {"FIRST_RADIUS", 5},
                                 {"SECOND_RADIUS", 6},
                                 {"THIRD_RADIUS", 7},
                                 {"FOURTH_RADIUS", 8},
                                 {"FIFTH_RADIUS", 9},
                                 {"SIXTH_RADIUS", 10},
                                 {"SEVENTH_RADIUS", 11},
                                 {"EIGHTH_RADIUS", 12}}};
  switch (type) {
    case SHAPE_RECTANGLE:
      return &kRectangle;
    case SHAPE_CIRCLE:
      return &kCircle;
    case SHAPE_IRREGULAR:
      return &kIrregular;
    case SHAPE_OBROUND:
      return &kObround;
    case SHAPE_U:
      return &kU;
    case SHAPE_TEE:
      return &kTee;
    default:
      return nullptr;
  }
}

}  // namespace

// `p` needs room for 13 values, and what they mean depends on the type returned. The first test
// that fits wins, so a new one must be placed with care among the others.
SHAPE_TYPE classify_planar_face_shape(const MOD_FACE& face, double* p) {
  if (face.isNULL()) return SHAPE_NONE;
  if (IsRectangularFillet(face, p[0], p[1], p[2], p[3], p[4], p[5], p[6])) return SHAPE_RECTANGLE;
  if (IsObround(face, p[0], p[1], p[2])) return SHAPE_OBROUND;
  if (IsCircular(face, p[0], p[1], p[2], p[3])) return SHAPE_CIRCLE;
  if (IsU(face, p[0], p[1], p[2], p[3], p[4], p[5], p[6], p[7])) return SHAPE_U;
  if (IsTee(face, p)) return SHAPE_TEE;
  if (!MinimumCornerRadius(face, p[0])) return SHAPE_NONE;
  MeasureBounds(face, p[1], p[2]);
  // Keeps the corner in line with the bounds, which MeasureBounds has left at 0 for such a face.
  // It still counts as irregular.
  if (face.planar_normal() == FRNullVector) p[0] = 0.0;
  return SHAPE_IRREGULAR;
}

std::unique_ptr<SHAPE> extract_shape(const MOD_FACE& face) {
  // Zeroed, so that a place which no test fills reads as 0.
  double values[kMaxParams] = {};
  const SHAPE_TYPE type = classify_planar_face_shape(face, values);
  const Description* description = Describe(type);
  // SHAPE_NONE has no description, so a null face ends here and find_shapes reports no shape for
  // that end.
  if (!description) return nullptr;
  auto shape = std::make_unique<SHAPE>();
  shape->name = description->name;
  shape->location = type == SHAPE_CIRCLE ? FRPosition(values[0], values[1], values[2]) : Centroid(face);
  // Picks each value by its place: for an irregular face with the values 2, 40, 20 this gives
  // BOUNDLENGTH 40, BOUNDWIDTH 20 and CORNER 2.
  for (const auto& [name, place] : description->params) shape->parameters.push_back({name, values[place]});
  return shape;
}

SHAPE_TYPE afr_get_lpface_inf(const FRFACE& face, const double* params) {
  try {
    double unwanted[kMaxParams] = {};
    // The results are written through `params` in spite of its const, so the host must pass a
    // writable array with 13 places, or null if it only wants the type.
    return classify_planar_face_shape(MOD_FACE(face), params ? const_cast<double*>(params) : unwanted);
  } catch (...) {
    FRTellOfException();
    return SHAPE_NONE;
  }
}
