#pragma once

#include "modeler/boundary/boundary_stretch.h"

/// The part of a surface's parameter plane that a face covers. A loop has its face on the
/// left, so what lies at a point is told by the side from which a line of constant u meets
/// the next boundary. That holds for an outline with holes, for a wall between two rims
/// and for a ball without any outline alike.
class FaceRegion {
 public:
  /// `along`: the face's stored normal is that of `surface`, which has the shape of the
  /// face's own and lives as long as the region.
  FaceRegion(const MDLFace* face, const MDLSurface& surface, bool along);
  /// The same with some of its loops only.
  FaceRegion(const std::vector<const MDLLoop*>& loops, const MDLSurface& surface, bool along);

  /// For points clear of the boundary.
  bool Contains(double u, double v) const;
  /// The boundary edge that passes within `tolerance`, or its own, of the point.
  const MDLEdge* EdgeThrough(const FRPosition& p, double u, double v, double tolerance) const;

  /// The extent in u (0) or v (1), up to the pole or apex that the face contains. One
  /// period from an arbitrary start where it goes all the way round.
  const FRInterval& Extent(int direction) const { return m_extent[direction]; }
  bool IsWhole(int direction) const { return m_whole[direction]; }
  /// A point well inside, the same for every copy; false for a face without area.
  bool InnerPoint(double uv[2]) const;
  /// A point of the face where u (0) or v (1) has this value, inside if there is one.
  void PointAt(int direction, double value, double uv[2]) const;

  const std::vector<Stretch>& Boundary() const { return m_boundary; }
  /// Looks along the line where u (0) or v (1) has `value`, up (1) or down (-1): on which
  /// side of the next boundary that it crosses the face lies; 0 when there is none.
  int NextSide(int direction, double value, double from, int way) const;

 private:
  /// What a line meets first. `side` is positive when the face lies where the parameter
  /// is larger, negative where it is smaller.
  struct Meeting {
    double distance;
    int side;
  };

  void Survey();
  void FillColumns();
  void FindExtent(int direction);
  void FindClosedExtent(int direction);

  template <class Visit>
  void ForColumns(double low, double high, const Visit& visit) const;
  template <class Visit>
  void ForStretches(double low, double high, const Visit& visit) const;
  template <class Visit>
  void ForStretchesAt(int direction, double value, const Visit& visit) const;
  Meeting Meet(int direction, double value, double from, int way, double beyond) const;
  bool IsInside(int direction, double value, double from) const;
  bool RunsAlongBoundary(int direction, double value) const;
  bool IsWithin(const double uv[2]) const;
  std::vector<FRInterval> Spans(int direction, double value) const;
  FRInterval SpanAround(int direction, double value, double from) const;
  double LengthOf(const FRInterval& span, int direction, double value) const;
  double HeightOf(const Stretch& stretch, int direction, double value) const;

  const MDLSurface& m_surface;
  const bool m_along;
  double m_period[2];
  std::vector<Stretch> m_boundary;
  double m_loosest = 0;         // edge tolerance
  FRInterval m_range[2];        // of the boundary, in u and in v
  double m_tie[2] = {0, 0};     // boundaries met this close to each other are met together
  double m_passed[2] = {0, 0};  // a value of u, and one of v, that some stretch passes
  FRInterval m_extent[2];
  bool m_whole[2] = {false, false};

  std::vector<std::vector<const Stretch*>> m_columns;  // by u, for boundaries with many stretches
  double m_firstColumn = 0, m_columnWidth = 1;
};

/// The region on the face's own surface, from its facts.
const FaceRegion& RegionOf(const MDLFace* face);
