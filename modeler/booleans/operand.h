#pragma once

#include <BRepTools_History.hxx>

#include "modeler/transfer/transfer.h"

/// A body, or the part of it that an Open CASCADE algorithm needs, as it goes in.
struct Operand {
  MDLBody* body = nullptr;
  std::vector<MDLFace*> faces;                 // in the body's order
  std::unordered_set<const MDLLoop*> without;  // loops of these faces that stay behind
  BodyShape shape;                             // null when it can't be made
  bool closes = false;                         // with those that stayed out, a sheet of a solid
};
Operand WholeBody(MDLBody* body);
/// The faces that tools in this region may divide, without the holes that stay clear of it: what a small tool does
/// to a large part takes no longer than on a small one.
Operand PartNear(MDLBody* body, const FRBox& region);
bool IsSolid(const Operand& operand);

/// What comes out: a shape, and what became of those that went in.
struct Outcome {
  TopoDS_Shape shape;
  Handle(BRepTools_History) history;
};

/// For each entity of the result, by its index in the tables, the record of an operand that
/// it is, or is a piece of. Null for what the algorithm made, seams included.
struct Origins {
  std::vector<MDLFace*> faces;
  std::vector<MDLEdge*> edges;
  std::vector<MDLVertex*> vertices;
};
/// An entity that is in both operands comes from the first.
Origins FindOrigins(const Outcome& outcome, const Operand& first, const Operand* second);
