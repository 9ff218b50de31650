#pragma once

#include <algorithm>

#include "fr/modeler.h"

// What tests of the Euler operators need again and again.

inline std::vector<MOD_COEDGE> CoEdges(const MOD_FACE& face) {
  MODENT_LIST list;
  face.GetAllCoedges(list);
  std::vector<MOD_COEDGE> coedges;
  for (int i = 0; i < list.num_ents(); ++i) coedges.push_back(list[i]);
  return coedges;
}

inline MOD_VERTEX VertexAt(const MOD_BODY& body, const FRPosition& point) {
  MODENT_LIST vertices;
  body.all_vertices(vertices);
  MOD_VERTEX nearest(vertices[0]);
  for (int i = 1; i < vertices.num_ents(); ++i)
    if (MOD_VERTEX(vertices[i]).get_point().distance(point) < nearest.get_point().distance(point))
      nearest = vertices[i];
  return nearest;
}

/// Replaces faces by new ones over their borders, each border in a list of its own.
inline int Cover(const std::vector<MOD_FACE>& faces, int perGroup, MODENT_LIST& covers) {
  MODENT_LIST all;
  for (const MOD_FACE& face : faces) all.push(face);
  std::vector<MODENT_LIST> borders;
  std::vector<MOD_COEDGE> met;
  const auto isMet = [&](const MOD_COEDGE& c) { return std::find(met.begin(), met.end(), c) != met.end(); };
  for (const MOD_FACE& face : faces)
    for (MOD_COEDGE side : CoEdges(face)) {
      if (isMet(side) || all.find(side.owner_face_partner())) continue;
      borders.emplace_back();
      while (!isMet(side)) {
        met.push_back(side);
        borders.back().push(side.edge());
        side = side.next();
        while (all.find(side.owner_face_partner())) side = side.partner().next();
      }
    }
  return MilEulerOperators::CoverBoundaryLoops(all, MODENT_LIST(), perGroup, static_cast<int>(borders.size()),
                                               borders.data(), covers);
}
