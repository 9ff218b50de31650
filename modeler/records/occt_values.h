#pragma once

#include <Bnd_Box.hxx>
#include <gp_Dir.hxx>
#include <gp_Pnt.hxx>
#include <gp_Trsf.hxx>
#include <gp_Vec.hxx>

#include "fr/values.h"

// Our values as Open CASCADE's and back.

inline gp_Pnt ToPnt(const FRPosition& p) {
  return {p.x(), p.y(), p.z()};
}
inline gp_Vec ToVec(const FRVector& v) {
  return {v.x(), v.y(), v.z()};
}
/// Throws for a null vector: test for it first.
inline gp_Dir ToDir(const FRUnitVector& v) {
  return {v.x(), v.y(), v.z()};
}
inline gp_Trsf ToTrsf(const FRTransf& t) {
  double r[3][3], shift[3];
  t.get(r, shift);
  gp_Trsf trsf;
  trsf.SetValues(r[0][0], r[1][0], r[2][0], shift[0], r[0][1], r[1][1], r[2][1], shift[1], r[0][2], r[1][2], r[2][2],
                 shift[2]);
  return trsf;
}
inline Bnd_Box ToBndBox(const FRBox& box) {
  Bnd_Box bnd;
  if (!box.is_empty())
    bnd.Update(box.low().x(), box.low().y(), box.low().z(), box.high().x(), box.high().y(), box.high().z());
  return bnd;
}

inline FRPosition FromOcct(const gp_Pnt& p) {
  return {p.X(), p.Y(), p.Z()};
}
inline FRVector FromOcct(const gp_Vec& v) {
  return {v.X(), v.Y(), v.Z()};
}
inline FRUnitVector FromOcct(const gp_Dir& d) {
  return {d.X(), d.Y(), d.Z()};
}
/// Scale and mirroring have no counterpart: only for motions.
inline FRTransf FromOcct(const gp_Trsf& trsf) {
  double r[3][3], shift[3];
  for (int i = 0; i < 3; ++i) {
    for (int j = 0; j < 3; ++j) r[i][j] = trsf.Value(j + 1, i + 1);
    shift[i] = trsf.Value(i + 1, 4);
  }
  return {r, shift};
}
inline FRBox FromOcct(const Bnd_Box& bnd) {
  return bnd.IsVoid() ? FRBox() : FRBox(FromOcct(bnd.CornerMin()), FromOcct(bnd.CornerMax()));
}
