#pragma once

#include <deque>
#include <vector>

#include "cfl/suppression/blend_sides.h"

// How the blend faces of a chain go away: each item is one piece of a face that shrinks to an edge
// or a vertex, with the geometry that takes its place. Items refer to each other, so they stay where
// they are made.

/// A curve for an edge, worked out first and set later.
struct NewCurve {
  MOD_EDGE edge;
  FRPosition near = {};  // tells which of several curves is meant
  CflAngleType angle = CflAngleType::Convex;
  MOD_CURVE curve = {};
  int sense = 0;
};

/// A point for a vertex.
struct NewPoint {
  MOD_VERTEX vertex;
  FRPosition near;
  bool lies_on_next_face = true;  // where the curve meets the face that follows; otherwise nearest on it
  const NewCurve* curve = nullptr;
  FRPosition point;
};

/// An edge blend: its two support sides come together in an edge.
struct BlendFaceItem {
  CflFeature* feature;
  std::vector<MOD_COEDGE> sides[2];
  FRPosition middle = {};
  CflAngleType angle = CflAngleType::None;  // in which the supports will meet
  bool is_collapsed = false;
  NewCurve edge = {};
};

/// The edges across one end of an edge blend, which come together in a vertex.
struct EndRunItem {
  std::vector<MOD_EDGE> edges;
  /// The edges beside it whose curves change with the vertex.
  std::vector<MOD_EDGE> neighbours;
  bool ends_at_wall;  // which stays, as against another blend
  const BlendFaceItem* blend = nullptr;
  FRPosition middle = {};
  bool is_collapsed = false;
  NewPoint vertex = {};
  std::deque<NewCurve> neighbour_curves = {};
};

/// A corner patch, which shrinks to a vertex.
struct VertexBlendItem {
  std::vector<MOD_COEDGE> coedges;
  std::vector<const BlendFaceItem*> blends;
  bool is_collapsed = false;
  NewPoint vertex = {};
};

/// The corner of a blend that has one support and two ends: it opens into an edge.
struct CornerItem {
  MOD_VERTEX vertex;
  MOD_COEDGE from, to;
};

/// All that is known of a chain while it is suppressed.
struct BlendChain {
  AFREntList<FRFACE> support_faces;
  AFREntList<FRCOEDGE> support_coedges;
  std::deque<BlendFaceItem> faces;
  std::deque<EndRunItem> end_runs;
  std::deque<VertexBlendItem> vertex_blends;
  std::deque<CornerItem> corners;
  std::vector<NewCurve*> curves;
  std::vector<NewPoint*> points;
};

/// False when a part of the chain's faces would be left. `feature_faces` are those of all chains that
/// are suppressed together.
bool PrepareChain(CflChain& chain, const AFREntList<FRFACE>& featureFaces, BlendChain& blends);
/// For a corner patch beside a blend that stays. False when it is none.
bool MakeEdgePatchItems(CflFeature& patch, const AFREntList<FRFACE>& featureFaces, BlendSides& sides,
                        BlendChain& blends);
void MakeEndRunItems(CflFeature& feature, const AFREntList<FRFACE>& featureFaces, BlendSides& sides,
                     const BlendFaceItem* blend, std::deque<EndRunItem>& items);
