#pragma once

// Chosen for geometry that is right to 1e-7 where it is exact and to 1e-6 where
// intersection curves are approximated.

/// Zero band for lengths, angles, cosines and areas. Two readings of one point may differ
/// by 2e-7; a cosine this close to 1 means 0.08 degrees, well below real draft angles.
inline constexpr double FR_RESABS = 1e-6;
/// Coincident points, edges without length, closed curves.
inline constexpr double FR_KERN_RESABS = 1e-6;
/// Comparison of angles; also areas and small lengths.
inline constexpr double FR_KERN_RESNOR = 1e-6;
/// Ties in rankings and signs of parameter differences; must stay well below FR_RESABS.
inline constexpr double FR_RESNOR = 1e-8;
/// Equal directions. Coordinates rounded on export turn the tangents of small arcs by 5e-5.
inline constexpr double FR_RESANG = 1e-4;
/// Axes, circles and planes recovered from points on spline geometry.
inline constexpr double FR_SPLINE_POS_TOL = 1e-3;

inline constexpr double FR_PI = 3.14159265358979323846;
inline constexpr double FR_PI_by_2 = FR_PI / 2;
