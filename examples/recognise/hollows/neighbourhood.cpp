#include "neighbourhood.h"

#include <algorithm>

#include "../rooms.h"

namespace {

bool HasFloor(const MOD_FACE& wall, const MOD_FACE& floor) {
  return AnyOf(OuterEdges(wall),
               [&](const MOD_COEDGE& coedge) { return coedge.owner_face_partner() == floor && BoundsFloor(coedge); });
}

/// A corner and what it has more than their floor in common with, or looks at from its wall on that.
bool AreInOneSlot(const Shape& a, const Shape& b, const MOD_FACE& floor) {
  if (!(IsStep(a) && (IsStep(b) || IsSlot(b))) && !(IsSlot(a) && IsStep(b))) return false;
  return Without(a.faces, b.faces).Count() < a.faces.Count() - 1 || AnyOf(a.faces, [&](const MOD_FACE& wall) {
           return HasFloor(wall, floor) && AnyOf(b.faces, [&](const MOD_FACE& other) {
                    return HasFloor(other, floor) && LookAtEachOther(wall, other);
                  });
         });
}

/// Where a passage goes on beyond one that crosses it, its pieces have walls in common, but not their mouths.
bool OpensElsewhere(const Faces& faces, const Faces& others) {
  const Faces own = FacesWithMouth(Without(faces, others)), near = FacesWithMouth(Without(others, faces));
  return Without(own, near).Count() > 0;
}

bool MeetInCorner(const MOD_FACE& face, const Faces& others) {
  return AnyOf(OuterEdges(face), [&](const MOD_COEDGE& coedge) {
    return IsSharpCorner(coedge) && others.Contains(coedge.owner_face_partner());
  });
}

/// All that bounds its volume.
Faces FacesAround(const Shape& shape) {
  Faces faces = shape.faces;
  for (const FEA_FACE* face = shape.feature->shared_face(); face; face = face->next)
    if (!face->face.isNULL()) faces.AddUnique(face->face);
  return faces;
}

/// A corner beside a slot, at whose wall it ends and whose floor it has. A rebate across it has a floor of its own.
bool Widens(const Shape& corner, const Shape& slot) {
  const Faces around = FacesAround(corner);
  const auto common =
      std::count_if(slot.faces.begin(), slot.faces.end(), [&](const FRFACE& face) { return around.Contains(face); });
  const auto goesOn = [&](const FRFACE& face) { return slot.faces.Contains(face) || MeetInCorner(face, slot.faces); };
  const bool isCorner = IsStep(corner) || corner.faces.Count() == 1;
  return common > 1 && AnyOf(corner.faces, goesOn) && isCorner && IsSlot(slot);
}

}  // namespace

Neighbourhood::Neighbourhood(const std::vector<Shape>& shapes) {
  for (const Shape& shape : shapes) {
    for (const FRFACE& face : shape.faces) m_byFace[MOD_ENT(face).data()].push_back(&shape);
    for (const FRFACE& face : FacesAround(shape)) m_around[MOD_ENT(face).data()].push_back(&shape);
  }
}

std::vector<const Shape*> Neighbourhood::On(const FRFACE& face) const {
  const auto shapes = m_byFace.find(MOD_ENT(face).data());
  return shapes == m_byFace.end() ? std::vector<const Shape*>() : shapes->second;
}

bool Neighbourhood::IsInHollow(const FRFACE& face) const {
  const std::vector<const Shape*> shapes = On(face);
  return AnyOf(shapes, [](const Shape* shape) { return shape->found->is_negative_vol(); });
}

/// A ledge has walls in common with a larger shape, or goes on from them in a corner. Of two that share most of their
/// walls the one with fewer open sides is the feature, whichever is larger. What has no wall of its own is a piece too.
bool Neighbourhood::IsPieceOf(const Shape& shape, const Shape& other) const {
  if (!shape.found->is_negative_vol() || other.openSides > shape.openSides) return false;
  const auto common = std::count_if(shape.faces.begin(), shape.faces.end(),
                                    [&](const FRFACE& face) { return other.faces.Contains(face); });
  const bool isLedge = shape.feature->get_feature_sub_type() != FEA_THROUGH;
  if (isLedge && other.openSides < shape.openSides && 2 * common > shape.faces.Count()) return true;
  if (isLedge && Widens(shape, other)) return true;
  if (other.volume <= shape.volume) return false;
  if (!isLedge || OpensElsewhere(shape.faces, other.faces)) return false;
  if (common > 0) return other.volume > 2 * shape.volume || IsPieceOfAnother(other);
  const double muchLarger = shape.faces.Count() == 1 ? 2 : 10;
  return other.volume > muchLarger * shape.volume &&
         AnyOf(shape.faces, [&](const FRFACE& face) { return MeetInCorner(face, other.faces); });
}

Faces Neighbourhood::WithCorners(const Shape& shape) const {
  Faces whole = OwnFaces(shape);
  if (!shape.found->is_negative_vol()) return whole;
  for (const FRFACE& face : shape.faces)
    for (const Shape* other : m_around.at(MOD_ENT(face).data())) {
      if (Widens(*other, shape)) whole.AddUniqueList(other->faces);
      const auto common = std::count_if(other->faces.begin(), other->faces.end(),
                                        [&](const FRFACE& wall) { return shape.faces.Contains(wall); });
      if (common < 2 || !IsPieceOf(*other, shape)) continue;
      for (const FRFACE& wall : other->faces)
        if (MeetInCorner(wall, shape.faces)) whole.AddUnique(wall);
    }
  return whole;
}

std::vector<const Shape*> Neighbourhood::PartsOfSlot(const Shape& shape) const {
  std::vector<const Shape*> parts{&shape};
  for (std::size_t i = 0; i < parts.size(); ++i)
    for (const MOD_FACE floor : parts[i]->faces)
      for (const Shape* other : m_byFace.at(MOD_ENT(floor).data()))
        if (std::count(parts.begin(), parts.end(), other) == 0 && AreInOneSlot(*parts[i], *other, floor) &&
            !IsPieceOfAnother(*other))
          parts.push_back(other);
  return parts;
}

std::vector<const Shape*> Neighbourhood::Near(const Shape& shape) const {
  std::vector<const Shape*> near;
  const auto add = [&](const MOD_FACE& face) {
    for (const Shape* other : On(face))
      if (other != &shape && std::count(near.begin(), near.end(), other) == 0) near.push_back(other);
  };
  for (const MOD_FACE face : shape.faces) {
    MODENT_LIST around;
    face.get_adjacent_faces(around);
    add(face);
    for (const MOD_FACE beyond : around) add(beyond);
  }
  return near;
}

bool Neighbourhood::IsPieceOfAnother(const Shape& shape) const {
  const std::vector<const Shape*> near = Near(shape);
  return AnyOf(near, [&](const Shape* other) { return IsPieceOf(shape, *other); });
}

/// Most of it is, as a layer in the mouth of a pocket that is open on another side too.
bool Neighbourhood::IsNamedWith(const Shape& shape, const Shape& other) const {
  return shape.found->is_negative_vol() && other.found->is_negative_vol() && other.openSides < shape.openSides &&
         !IsPieceOfAnother(other) && 2 * Without(shape.faces, WithCorners(other)).Count() <= shape.faces.Count();
}

bool Neighbourhood::IsNamedWithAnother(const Shape& shape) const {
  const std::vector<const Shape*> near = Near(shape);
  return AnyOf(near, [&](const Shape* other) { return IsNamedWith(shape, *other); });
}

bool Neighbourhood::IsWhereOthersMeet(const Shape& shape, const Faces& printed) const {
  return shape.found->is_negative_vol() && AllOf(shape.faces, [&](const FRFACE& wall) {
           const std::vector<const Shape*> shapes = On(wall);
           return printed.Contains(wall) || AnyOf(shapes, [&](const Shape* other) {
                    return other->found->is_negative_vol() && other->volume > shape.volume && !IsPieceOfAnother(*other);
                  });
         });
}

Faces Neighbourhood::WithLayers(const Shape& shape) const {
  Faces whole = WithCorners(shape);
  for (const Shape* other : Near(shape))
    if (IsNamedWith(*other, shape) && !IsPieceOfAnother(*other)) whole.AddUniqueList(other->faces);
  return whole;
}
