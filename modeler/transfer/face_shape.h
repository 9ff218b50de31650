#pragma once

#include <TopoDS_Face.hxx>

#include "modeler/boundary/flat_face.h"
#include "modeler/transfer/edge_shapes.h"
#include "modeler/transfer/transfer.h"

/// Decides where a closed face is cut open and gives the edges there their vertices. All
/// faces come first, then the shapes.
void PlaceSeams(FlatFace& face, EdgeShapes& edges, Seams seams);

/// The face with its wires and parameter curves.
TopoDS_Face MakeFace(const FlatFace& face, EdgeShapes& edges);
