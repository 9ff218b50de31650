#pragma once

#include <algorithm>
#include <optional>
#include <vector>

#include "fr/foundation.h"
#include "fr/modeler.h"
#include "fr/suppression.h"

// What the steps ask of bodies, faces and edges again and again.

using Faces = AFREntList<FRFACE>;

template <typename Range, typename Condition>
bool AnyOf(const Range& all, const Condition& fits) {
  return std::any_of(std::begin(all), std::end(all), fits);
}
template <typename Range, typename Condition>
bool AllOf(const Range& all, const Condition& fits) {
  return std::all_of(all.begin(), all.end(), fits);
}
template <typename Range, typename Condition>
bool NoneOf(const Range& all, const Condition& fits) {
  return std::none_of(all.begin(), all.end(), fits);
}

/// Of one of the first and one of the second.
template <typename First, typename Second, typename Condition>
bool AnyPair(const First& first, const Second& second, const Condition& fits) {
  return AnyOf(first, [&](const auto& a) { return AnyOf(second, [&](const auto& b) { return fits(a, b); }); });
}
template <typename Range, typename Condition>
bool AnyPair(const Range& all, const Condition& fits) {
  return AnyPair(all, all, fits);
}

/// Those that fit.
template <typename Range, typename Condition>
Faces Those(const Range& faces, const Condition& fits) {
  Faces chosen;
  for (const MOD_FACE face : faces)
    if (fits(face)) chosen.Append(face);
  return chosen;
}

std::vector<MOD_FACE> FacesOn(const MOD_BODY& body);
double VolumeOf(const MOD_BODY& body);
/// From one end to the other, however it lies.
double LengthOf(const MOD_BODY& body);
/// Takes a hollow or a block off, and heals the part there; false if that can't be done.
bool Remove(const FRBODY& body, const Faces& feature, FRVolumeType type);

Faces Without(const Faces& faces, const Faces& others);
double AreaOf(const Faces& faces);
bool IsFlat(const MOD_FACE& face);
/// Either way round, as exactly as anybody draws.
bool AreParallel(const FRUnitVector& a, const FRUnitVector& b);
/// Flat faces, just as exactly: the way they look, and what runs square through them.
bool LooksTo(const FRVector& way, const MOD_FACE& face);
bool LiesAcross(const FRVector& axis, const MOD_FACE& face);
MOD_FACE LargestFace(const Faces& faces);

std::vector<MOD_COEDGE> EdgesOf(const MOD_FACE& face);
/// Without those of openings in it.
std::vector<MOD_COEDGE> OuterEdges(const MOD_FACE& face);
std::vector<MOD_COEDGE> EdgesOf(const Faces& faces);
std::vector<MOD_COEDGE> OuterEdges(const Faces& faces);
/// Where the part sticks out, and where two of its faces leave a corner between them. Neither is rounded.
bool IsSharpEdge(const MOD_COEDGE& coedge);
bool IsSharpCorner(const MOD_COEDGE& coedge);
/// Rounded or not.
bool IsHollowCorner(const MOD_COEDGE& coedge);
/// On the other side of the edges that fit.
template <typename Condition>
Faces FacesBeyond(const std::vector<MOD_COEDGE>& edges, const Condition& fits) {
  Faces beyond;
  for (const MOD_COEDGE& edge : edges)
    if (fits(edge)) beyond.AddUnique(edge.owner_face_partner());
  return beyond;
}
/// The starts and middles of edges tell where they run.
std::vector<FRPosition> PointsOn(const std::vector<MOD_COEDGE>& edges);
std::vector<FRPosition> PointsAround(const MOD_FACE& face);
std::vector<FRPosition> PointsAround(const Faces& faces);
/// From the first along that way to the last.
double ExtentOf(const std::vector<FRPosition>& points, const FRVector& way);

double LengthOf(const MOD_FACE& face);
/// Of all together.
double LengthOf(const std::vector<MOD_COEDGE>& edges);
template <typename Condition>
double LengthOf(std::vector<MOD_COEDGE> edges, const Condition& counts) {
  edges.erase(std::remove_if(edges.begin(), edges.end(), [&](const MOD_COEDGE& edge) { return !counts(edge); }),
              edges.end());
  return LengthOf(edges);
}
/// And look the same way.
bool AreInOnePlane(const MOD_FACE& a, const MOD_FACE& b);
/// A flat face has some of the other one behind it.
bool HasBehind(const MOD_FACE& face, const MOD_FACE& other);
/// The outside of something round: its rim lies behind its middle.
bool Bulges(const MOD_FACE& face);
/// Also a cylinder, whose half angle is 0, and a spline that has such a form.
struct Cone {
  FRPosition root;  // on the axis
  FRUnitVector axis;
  double radius = 0, halfAngle = 0;
};
std::optional<Cone> ConeOf(const MOD_FACE& wall);
bool AreAroundOneAxis(const Cone& a, const Cone& b);
/// Those that hang together with them across the outer edges that fit, from the known face to the next.
template <typename Condition>
Faces GrownFrom(Faces faces, const Condition& goesOn) {
  for (int i = 0; i < faces.Count(); ++i)
    for (const MOD_COEDGE& edge : OuterEdges(MOD_FACE(faces[i])))
      if (goesOn(edge)) faces.AddUnique(edge.owner_face_partner());
  return faces;
}
/// -1 for a round wall that looks at its axis, as in a hole, 1 for one that looks away from it, 0 if it has none.
int SideOfAxis(const MOD_FACE& wall);
