/*
 * Ties each node and edge of a face graph to its measured data and to the kind objects computed
 * from that data.
 */
#pragma once

#include "fr/udf/part_graph.h"
#include "udf/faces/face_data.h"
#include "udf/faces/kinds.h"

struct UdfNodeRecord {
  GTL::node Node;
  UdfFace Face;
  std::vector<UdfAttribKind<UdfNodeRecord>> Attributes;
  std::vector<UdfRelationKind<UdfNodeRecord>> Relations;  // each also stands at the other node
};

struct UdfArcRecord {
  GTL::edge Edge;
  UdfArc Arc;
  std::vector<UdfAttribKind<UdfArcRecord>> Attributes;
  std::vector<UdfRelationKind<UdfArcRecord>> Relations;
};
