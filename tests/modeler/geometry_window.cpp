#include <Geom_Circle.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_ToroidalSurface.hxx>

#include "modeler/boundary/loop_trace.h"
#include "modeler/edits/edit.h"
#include "modeler/records/occt_values.h"
#include "tests/modeler/geometry.h"

namespace {

/// A stretch of a surface's iso line: `value` is constant, the other parameter runs.
struct Side {
  MIL_PARAM_ENUM kind;
  double value, from, to;
};
constexpr auto kU = MIL_PARAM_ENUM::constantU, kV = MIL_PARAM_ENUM::constantV;
using Loops = std::vector<std::vector<Side>>;

Loops Patch(double u0, double u1, double v0, double v1) {
  return {{{kV, v0, u0, u1}, {kU, u1, v0, v1}, {kV, v1, u1, u0}, {kU, u0, v1, v0}}};
}

MDLFace* NewFace(const MOD_BODY& body, const MOD_SURFACE& surface, const Loops& loops) {
  MDLFace* face = NewFace(body.data());
  AttachSurface(face, *surface.data(), true);
  for (const auto& sides : loops) {
    MDLLoop* loop = NewLoop(face);
    MDLCoEdge* last = nullptr;
    for (const Side& side : sides) {
      MDLEdge* edge = NewEdge(body.data());
      AttachCurve(edge, *surface.getConstParamCurve(side.kind, side.value).data(), side.from < side.to);
      edge->t0 = side.from;
      edge->t1 = side.to;
      MDLCoEdge* coedge = NewCoEdge(edge, loop, true);
      if (last) LinkNext(last, coedge);
      last = coedge;
    }
    LinkNext(last, loop->start);
  }
  return face;
}

}  // namespace

TEST(Windows, HoldTheFaceInTheirMiddle) {
  const MOD_SURFACE cylinder = Surface(new Geom_CylindricalSurface(gp_Ax3(), 4));
  const MOD_SURFACE sphere = Surface(new Geom_SphericalSurface(gp_Ax3(), 5));
  const MOD_SURFACE torus = Surface(new Geom_ToroidalSurface(gp_Ax3(), 9, 2));
  const double top = FR_PI_by_2, turn = 2 * FR_PI;
  const struct {
    const char* what;
    MOD_SURFACE surface;
    Loops loops;
    double uMiddle, vMiddle;  // of the window
    int uTurns;               // of the first loop
  } cases[] = {
      {"cylinder across the seam", cylinder, Patch(5, 8, 0, 3), 6.5 - turn, 0, 0},
      {"more than half a cylinder", cylinder, Patch(1, 7, 0, 3), 4, 0, 0},
      {"window in a cylinder",
       cylinder,
       {Patch(5, 8, 0, 3)[0], {{kU, 6, 1, 2}, {kV, 2, 6, 7}, {kU, 7, 2, 1}, {kV, 1, 7, 6}}},
       6.5 - turn,
       0,
       0},
      {"whole cylinder", cylinder, {{{kV, 0, 0, turn}}, {{kV, 3, turn, 0}}}, FR_PI, 0, 1},
      {"corner of a ball", sphere, {{{kV, 0, -1, 0.5}, {kU, 0.5, 0, top}, {kU, -1, top, 0}}}, turn - 0.25, 0, 0},
      {"most of a half ball", sphere, {{{kV, 0, -1, 5}, {kU, 5, 0, top}, {kU, -1, top, 0}}}, 2, 0, 0},
      {"half ball", sphere, {{{kV, 0, 0, turn}}}, FR_PI, 0, 1},
      {"ball with a window",
       sphere,
       {{{kU, 1, -0.5, 0.5}, {kV, 0.5, 1, 2}, {kU, 2, 0.5, -0.5}, {kV, -0.5, 2, 1}}},
       FR_PI,
       0,
       0},
      {"torus across both seams", torus, Patch(-1, 1.5, 5, 8), 0.25, 6.5 - turn, 0},
  };
  for (const auto& c : cases) {
    const MOD_BODY body(NewBody());
    MDLFace* face = NewFace(body, c.surface, c.loops);
    EXPECT_EQ(Trace(face->loops).turns[0], c.uTurns) << c.what;
    ChooseWindow(face);
    FRParBox range;
    MOD_SURFACE(face->surface.get()).getUVRange(range);
    EXPECT_NEAR(range.u_range().mid_pt(), c.uMiddle, 1e-6) << c.what;
    EXPECT_NEAR(range.v_range().mid_pt(), c.vMiddle, 1e-6) << c.what;
    KillBody(body.data());
  }
}
