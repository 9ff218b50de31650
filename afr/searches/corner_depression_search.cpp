/*
 * Takes a planar floor with walls on one part of its border and open sides on the other, and makes
 * a blind corner slot candidate of it if exactly one end face goes with the walls.
 */
#include "afr/adjacency.h"
#include "afr/searches/searches.h"
#include "afr/searches/shared_tests.h"

Candidate search_corner_slot_depression(AFR_FACE* floor) {
  if (!floor || !floor->get_part_face().is_planar()) return nullptr;
  FaceList walls = get_simple_neighbour_faces(floor);
  FaceList openSides = get_open_neighbour_faces(floor);
  if (walls.empty() || openSides.empty()) return nullptr;
  // The border goes on over a convex edge: that face is an open side, in its place among the others.
  walls.take_if([=](const AFR_FACE* wall) { return get_edge_type_between(floor, wall) == AFR_EDGE_CONVEX; });
  // This has to wait until the convex ones have left the walls, or a face in both lists would be
  // lost from both.
  openSides.take_if([&](const AFR_FACE* side) { return walls.has(side); });
  for (const AFR_FACE* side : openSides)
    if (get_edge_type_between(floor, side) == AFR_EDGE_NOT_CONVEX) return nullptr;

  const FaceList ends = collect_end_faces(walls, floor);
  if (ends.size() != 1 || ends[0]->get_dts3() >= 1) return nullptr;
  for (const AFR_FACE* wall : walls)
    if (get_edge_type_between(ends[0], wall) == AFR_EDGE_NOT_CONVEX) return nullptr;
  collect_fillet_faces(floor, walls, ends, openSides);
  return std::make_unique<FEATURE_CANDIDATE>(
      FEATURE_CANDIDATE{{floor}, ends, walls, openSides, {FEA_CORNER_SLOT, FEA_BLIND, FEA_DEPRESSION}});
}
