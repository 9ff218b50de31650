#pragma once

#include <memory>
#include <vector>

#include "fr/foundation.h"
#include "fr/modeler.h"

// The hole that a removed feature leaves in a shell. Its rim is a ring: external edges,
// which run into the hole from outside, and between each two of them the external face that
// borders the hole there. Closing the hole cuts it into smaller ones.

struct FRExternalEdge;

/// A face along the rim, from one external edge to the next.
struct FRExternalFace {
  FRExternalFace() = default;
  FRExternalFace(const MOD_FACE& face, const MOD_COEDGE& start, const MOD_COEDGE& end);

  /// The whole rim borders this one face.
  bool IsClosed() const { return start.isNULL(); }
  /// From the nearest of the faces it stands for; -1 without any.
  double GetClosestDistance(const FRPosition& point) const;

  MOD_FACE face;
  AFREntList<FRFACE> faces;  // all on the same surface
  MOD_COEDGE start, end;     // arrives at the hole, leaves it; they move as the hole closes
  MOD_COEDGE originalStart, originalEnd;
  double totalAngle = 0;  // that the border has to turn between the two
};

/// An edge that ends at the hole, or one that was drawn into it.
struct FRExternalEdge {
  FRExternalEdge() = default;
  explicit FRExternalEdge(const MOD_COEDGE& coedge) : coedge(coedge) {}

  /// Stands for a rim that no edge touches.
  bool IsDummy() const { return coedge.isNULL(); }
  MOD_EDGE GetEdge() const { return coedge.edge(); }
  MOD_VERTEX GetVertex() const { return coedge.GetEndVertex(); }
  /// The hole's own coedge that ends at the vertex.
  MOD_COEDGE GetFeatureCoedge() const { return trailing ? coedge : coedge.next().partner(); }

  MOD_COEDGE coedge;  // ends at the hole
  FRExternalFace* left = nullptr;
  FRExternalFace* right = nullptr;
  bool trailing = false;                   // drawn while the hole was cut
  bool redundant = false;                  // one surface on both sides
  bool iso = false;                        // follows a parameter line, as its faces are tangent
  const FRExternalEdge* parent = nullptr;  // of a trailing one: the edge whose extension it left
};

/// A vertex where several edges leave the hole.
struct FRDegenerateVertex {
  MOD_COEDGE externalCoedge, holeCoedge;  // both end there
  MOD_EDGE openedEdge;
};

struct FRLoopHole {
  int Count() const { return static_cast<int>(edges.size()); }
  FRExternalEdge* Add(const FRExternalEdge& edge);
  FRExternalFace* Add(const FRExternalFace& face);
  /// Puts the faces added since `first` between the edges added since then.
  void CloseRing(int first = 0);
  /// -1 when it is none of this hole's.
  int IndexOf(const FRExternalEdge* edge) const;
  int IndexOf(const FRExternalFace* face) const;
  /// The first on the coedge's edge, or null.
  FRExternalEdge* Find(const MOD_COEDGE& coedge) const;
  /// The one that the extension is to start from: one of the body rather than a new one.
  void ComputeExternalEdge();

  std::vector<std::unique_ptr<FRExternalEdge>> edges;
  std::vector<std::unique_ptr<FRExternalFace>> faces;
  std::vector<FRDegenerateVertex> degenerateVertices;
  FRExternalEdge* startEdge = nullptr;        // null for a hole inside one face
  const FRExternalFace* forbidden = nullptr;  // the hole was just cut there
  MOD_FACE loopFace;
  AFREntList<FREDGE> zeroEdges;  // made without length
  bool done = false, inProcess = false;
};
