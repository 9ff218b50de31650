#include "modeler/healing/checks/walls.h"

#include <algorithm>

#include "modeler/boundary/coedge_samples.h"
#include "modeler/faces/face_moments.h"
#include "modeler/records/facts.h"

bool IsSharp(MDLCoEdge* side) {
  const mil_ed_convexity bend = MOD_COEDGE(side).edge_mid_convexity();
  return bend == mil_ed_convexity::convex || bend == mil_ed_convexity::concave;
}

bool IsInnerCorner(MDLCoEdge* side) {
  const mil_ed_convexity bend = MOD_COEDGE(side).edge_mid_convexity();
  return bend == mil_ed_convexity::concave || bend == mil_ed_convexity::smoothConcave;
}

bool IsRound(const MDLFace* face) {
  const FaceForm& form = FormOf(face);
  const bool isCylinder = form.kind == MILSurfaceType::cone && form.b == 0;
  if (!isCylinder && form.kind != MILSurfaceType::torus && form.kind != MILSurfaceType::sphere) return false;
  bool isSmooth = false;
  ForEachSide(face, [&](MDLCoEdge* side) {
    const mil_ed_convexity bend = MOD_COEDGE(side).edge_mid_convexity();
    isSmooth |= bend == mil_ed_convexity::smoothConvex || bend == mil_ed_convexity::smoothConcave ||
                bend == mil_ed_convexity::smooth;
  });
  return isSmooth;
}

bool IsHollowRound(MDLFace* face) {
  const FaceForm& form = FormOf(face);
  if (form.kind != MILSurfaceType::cone) return false;     // or a cylinder
  const MDLEdge* const border = face->loops->start->edge;  // any point will do, and the face's inner one takes longer
  const FRPosition p = PointAt(border, (border->t0 + border->t1) / 2);
  const FRVector out = p - form.point;
  return MOD_FACE(face).normal(p) % (out - out % form.dir * form.dir) < 0;
}

bool AreInOneHole(MDLFace* one, MDLFace* other) {
  const FaceForm &a = FormOf(one), &b = FormOf(other);
  return IsHollowRound(one) && IsHollowRound(other) && (a.dir * b.dir).len() < FR_RESNOR &&
         (a.dir * (b.point - a.point)).len() < FR_SPLINE_POS_TOL;
}

bool SurroundMaterial(const FaceGroup& walls) {
  FRVector sum;
  int sides = 0;
  for (const MDLFace* wall : walls)
    ForEachSide(wall, [&](MDLCoEdge* side) { sum += PointAt(side->edge, MiddleOf(side)) - FRPosition(), ++sides; });
  const FRPosition middle = FRPosition() + sum / std::max(sides, 1);
  double volume = 0, area = 0, hollow = 0;
  for (MDLFace* wall : walls) {
    volume += MomentsOf(wall).Volume(middle);
    (IsHollowRound(wall) ? hollow : area) += MomentsOf(wall).area;
  }
  return volume > FR_RESABS && hollow < area;
}
