#pragma once

// Questions about the faces, edges and vertices of a body that every recogniser asks, and
// the records in which modules hand regions, boundaries and pockets to one another. The
// utility classes have no state; their operations can be called with or without an object.
// Output lists are appended to, never emptied.

#include "fr/topology/body_util.h"
#include "fr/topology/coedge_util.h"
#include "fr/topology/convexity.h"
#include "fr/topology/curve_util.h"
#include "fr/topology/dts.h"
#include "fr/topology/edge_util.h"
#include "fr/topology/face_util.h"
#include "fr/topology/merged_face.h"
#include "fr/topology/owned_body.h"
#include "fr/topology/pocket_feature.h"
#include "fr/topology/region.h"
#include "fr/topology/scribe.h"
#include "fr/topology/sheet_util.h"
#include "fr/topology/strings.h"
#include "fr/topology/surface_util.h"
#include "fr/topology/utility_attributes.h"
#include "fr/topology/volume_feature.h"
