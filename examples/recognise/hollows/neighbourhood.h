#pragma once

#include <unordered_map>
#include <vector>

#include "../shape_rules.h"

/// Knows which shapes touch, to tell features from ledges in the walls or the floor of larger ones.
class Neighbourhood {
 public:
  explicit Neighbourhood(const std::vector<Shape>& shapes);
  bool IsPieceOfAnother(const Shape& shape) const;
  bool IsNamedWithAnother(const Shape& shape) const;
  /// The room that larger hollows have in common: all of its walls are theirs, or among those already printed.
  bool IsWhereOthersMeet(const Shape& shape, const Faces& printed) const;
  /// Those that have the face.
  std::vector<const Shape*> On(const FRFACE& face) const;
  bool IsInHollow(const FRFACE& face) const;
  /// With the corners that were found apart: they have a wall and the floor in common with it.
  Faces WithCorners(const Shape& shape) const;
  /// Also with those layers in its mouth that are more open, but mostly bounded by the same faces.
  Faces WithLayers(const Shape& shape) const;
  /// What stands in a slot may part it into corners that have its floor in common and look at each other. The shape
  /// itself comes first, and alone if it is whole.
  std::vector<const Shape*> PartsOfSlot(const Shape& shape) const;

 private:
  /// Those on its faces and the ones beside these.
  std::vector<const Shape*> Near(const Shape& shape) const;
  bool IsPieceOf(const Shape& shape, const Shape& other) const;
  bool IsNamedWith(const Shape& shape, const Shape& other) const;

  std::unordered_map<const MDLEntity*, std::vector<const Shape*>> m_byFace, m_around;  // also by the faces beside them
};

/// What the library found in pieces, though it has one mouth.
struct WholePocket {
  Faces faces;
  MOD_FACE around;  // the mouth
};
std::vector<WholePocket> PocketsInPieces(const FRBODY& body, const Neighbourhood& shapes, const Faces& round);
