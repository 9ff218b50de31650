#pragma once

#include <gtest/gtest.h>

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

/// What callers do at the end: edges, vertices and loops take up the new situation.
inline void TakeUpEdits(const MOD_BODY& body) {
  MODENT_LIST edges, vertices, faces;
  body.all_edges(edges);
  body.all_vertices(vertices);
  body.all_faces(faces);
  for (int i = 0; i < edges.num_ents(); ++i) {
    const MOD_EDGE edge(edges[i]);
    EXPECT_EQ(MilSetGeometry::SetEdgeGeometry(edge, edge, edge.sense()), 1) << i;
  }
  for (int i = 0; i < vertices.num_ents(); ++i) {
    const MOD_VERTEX vertex(vertices[i]);
    EXPECT_EQ(MilSetGeometry::SetVertexGeometry(vertex, vertex), 1) << i;
  }
  for (int i = 0; i < faces.num_ents(); ++i)
    for (MOD_LOOP loop = MOD_FACE(faces[i]).loop(); loop.data(); loop = loop.next()) EXPECT_EQ(loop.Done(), 1) << i;
}
