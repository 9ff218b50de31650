#pragma once

#include "modeler/records/facts.h"

// Points, tangents and normals along a coedge in its stored direction; what callers see
// may be reversed (controls.h).

double StartParameter(const MDLCoEdge* coedge);
double EndParameter(const MDLCoEdge* coedge);

FRPosition PointAt(const MDLEdge* edge, double t);
/// Unit, with the coedge; without a curve the chord.
FRUnitVector TangentAt(const MDLCoEdge* coedge, double t);
/// The own face's outward normal.
FRUnitVector NormalAt(const MDLCoEdge* coedge, double t);
/// How strongly the own face, cut along `direction`, bends away from its normal.
double CurvatureAt(const MDLCoEdge* coedge, double t, const FRUnitVector& direction);

/// The largest distance between the edge and the own face's surface, or those of all its faces.
double OffFace(const MDLCoEdge* coedge);
double OffFaces(const MDLEdge* edge);

/// Parameters on the own face's surface: continuous along the coedge, whose middle lies in
/// the surface's window. At a pole the limit along the coedge.
bool SurfaceParametersAt(const MDLCoEdge* coedge, double t, double& u, double& v);

enum class Place { start, middle, end };
const CoEdgeFacts::Sample& SampleAt(const MDLCoEdge* coedge, Place place);
