#pragma once

#include <vector>

#include "fr/afr/shape.h"

/// The border of a planar face as its shape is told by: straight sides, and arcs that may round the
/// corners between them.
class FaceOutline {
 public:
  struct Side {
    MOD_COEDGE coedge;
    bool isArc;
    double radius;  // 0 for straight sides
    FRPosition centre;

    FRUnitVector Start() const { return coedge.start_dir(); }
    FRUnitVector End() const { return coedge.end_dir(); }
    double Length() const { return coedge.start_pos().distance(coedge.end_pos()); }
  };

  /// Without sides when the face has several loops or other curves.
  explicit FaceOutline(const MOD_FACE& face);

  const std::vector<Side>& Sides() const { return m_sides; }
  int NumLines() const { return static_cast<int>(m_lines.size()); }
  /// The straight sides in order, counted round and round.
  const Side& Line(int i) const { return m_sides[m_lines[Wrap(i, m_lines.size())]]; }
  /// Of the arc behind a line, or before it; 0 where the corner is sharp.
  double RadiusAfter(int line) const { return Neighbour(line, 1).radius; }
  double RadiusBefore(int line) const { return Neighbour(line, -1).radius; }
  /// Whether each arc joins two lines smoothly.
  bool AreArcsCorners() const;

  static double AngleBetween(const Side& a, const Side& b);
  /// From the start of one line to the other.
  static double Distance(const Side& from, const Side& to);

 private:
  static std::size_t Wrap(int i, std::size_t count) {
    const int n = static_cast<int>(count);
    return static_cast<std::size_t>((i % n + n) % n);
  }
  const Side& Neighbour(int line, int step) const {
    return m_sides[Wrap(static_cast<int>(m_lines[Wrap(line, m_lines.size())]) + step, m_sides.size())];
  }

  std::vector<Side> m_sides;
  std::vector<std::size_t> m_lines;
};

// Tests of an outline: 1 when it has the shape, with its measures.
int IsRectangularFillet(MOD_FACE face, double& length, double& width, double& corner, double& r1, double& r2,
                        double& r3, double& r4);
int IsObround(MOD_FACE face, double& length, double& width, double& corner);
int IsCircular(MOD_FACE face, double& x, double& y, double& z, double& radius);
/// 1 for a single loop; the least radius of its convex corners, 0 when they are sharp.
int MinimumCornerRadius(MOD_FACE face, double& radius);
/// A trapezium, its corners sharp or round.
int IsU(MOD_FACE face, double& width, double& height, double& angle1, double& angle2, double& r1, double& r2,
        double& r3, double& r4);
/// `params` gets 13 measures.
int IsTee(MOD_FACE face, double* params);
