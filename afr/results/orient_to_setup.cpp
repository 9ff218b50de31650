/*
 * Gives a feature a new axis by sorting its faces again into walls and ends. Sorter does the
 * sorting in its constructor and leaves the ends in two lists, one for created and one for shared
 * faces. From these, orient_to_setup names the shared ends, derives the subtype from the number of
 * created ones and picks up to two faces from which re_init builds the shapes anew. The types are
 * written straight into the feature's own FEA_FACE entries.
 */
#include <algorithm>
#include <vector>

#include "fr/afr/feature_shape.h"

namespace {

using Faces = std::vector<FEA_FACE*>;

/// The faces of a feature sorted anew by a direction: planes across it are ends.
class Sorter {
 public:
  // The order matters. Undecided needs the fillet faces, and FindFacesTiedToWalls needs the planar
  // ends of both lists. TakeWalls then compares with those planar ends alone, so what is left
  // undecided joins the ends last; added sooner, it would turn its own neighbours into walls.
  Sorter(const ATOMIC_FORM_FEATURE& feature, const AFRList<CflFeature*>& fillets, const FRUnitVector& direction)
      : m_direction(direction) {
    for (const FEA_FACE* face = feature.fillet_face(); face; face = face->next)
      if (!face->face.isNULL()) m_filletFaces.AddUnique(face->face);
    Faces created = Undecided(feature.created_face(), AFR_FACE_SIMPLE, createdEnds);
    Faces shared = Undecided(feature.shared_face(), AFR_FACE_OPEN_SIDE, sharedEnds);
    FindFacesTiedToWalls(fillets);
    TakeWalls(created, AFR_FACE_SIMPLE);
    TakeWalls(shared, AFR_FACE_OPEN_SIDE);
    for (FEA_FACE* end : created) SetType(*end, AFR_FACE_CLUE);
    for (FEA_FACE* end : shared) SetType(*end, AFR_FACE_COMPLEX);
    createdEnds.insert(createdEnds.end(), created.begin(), created.end());
    sharedEnds.insert(sharedEnds.end(), shared.begin(), shared.end());
  }

  Faces createdEnds, sharedEnds;

 private:
  /// Faces that were told apart as open walls and shared bases stay so.
  static void SetType(FEA_FACE& face, AFR_FACE_TYPE type) {
    const bool isSpecial = face.type == AFR_FACE_SHARED_BASE || face.type == AFR_FACE_WALL_TO_OPEN_SIDE;
    const bool isWall = type == AFR_FACE_SIMPLE || type == AFR_FACE_OPEN_SIDE;
    // A special face changes only between its two special types: a shared base that now proves to
    // be a wall becomes AFR_FACE_WALL_TO_OPEN_SIDE, not `type`, and an open wall that proves to be
    // an end becomes AFR_FACE_SHARED_BASE.
    face.type = !isSpecial ? type : isWall ? AFR_FACE_WALL_TO_OPEN_SIDE : AFR_FACE_SHARED_BASE;
  }

  Faces Undecided(FEA_FACE* list, AFR_FACE_TYPE wall, Faces& ends) {
    Faces undecided;
    for (FEA_FACE* face = list; face; face = face->next) {
      if (face->second_face.isNULL()) {
        face->type = AFR_FACE_UNCLASSIFIED;
      } else if (!face->face.isNULL() && m_filletFaces.Contains(face->face)) {
        // Set directly, not through SetType, so a fillet face loses a special type it had.
        face->type = wall;
      } else if (!face->second_face.is_planar() || !parallel(face->second_face.planar_normal(), m_direction)) {
        undecided.push_back(face);
      } else {
        // Shared planes keep their type for now; NameSharedEnds gives it later.
        if (wall == AFR_FACE_SIMPLE) SetType(*face, AFR_FACE_CLUE);
        if (!face->face.isNULL()) m_endFaces.AddUnique(face->face);
        ends.push_back(face);
      }
    }
    return undecided;
  }

  /// A fillet that doesn't lie between ends alone runs along walls.
  void FindFacesTiedToWalls(const AFRList<CflFeature*>& fillets) {
    for (const CflFeature* fillet : fillets) {
      const CflFeatureData* data = fillet ? fillet->GetFeatureData() : nullptr;
      if (!data) continue;
      AFREntList<FRFACE> joined = data->GetSpringFaces1();
      joined.AddUniqueList(data->GetSpringFaces2());
      const bool hasWall =
          std::any_of(joined.begin(), joined.end(), [this](const FRFACE& face) { return !m_endFaces.Contains(face); });
      // The ends among the joined faces go in as well, but IsWall is asked only about undecided
      // faces.
      if (hasWall) m_tiedToWalls.AddUniqueList(joined);
    }
  }

  bool IsWall(const FEA_FACE& face) const {
    if (!face.face.isNULL() && m_tiedToWalls.Contains(face.face)) return true;
    const auto touches = [&](const FEA_FACE* end) {
      int unused = 0;
      return face.second_face.IsAdjacent(end->second_face, unused) != 0;
    };
    return std::any_of(createdEnds.begin(), createdEnds.end(), touches) ||
           std::any_of(sharedEnds.begin(), sharedEnds.end(), touches);
  }

  void TakeWalls(Faces& faces, AFR_FACE_TYPE wall) {
    // Ends stay in front in their old order and walls gather behind them, so the tail can be typed
    // and cut off in one go.
    const auto walls =
        std::stable_partition(faces.begin(), faces.end(), [this](const FEA_FACE* f) { return !IsWall(*f); });
    std::for_each(walls, faces.end(), [=](FEA_FACE* face) { SetType(*face, wall); });
    faces.erase(walls, faces.end());
  }

  const FRUnitVector m_direction;
  // All three are compared with the `face` of an entry, while the plane and adjacency tests use
  // its `second_face`.
  AFREntList<FRFACE> m_filletFaces, m_endFaces, m_tiedToWalls;
};

bool LieOnOneSurface(const FEA_FACE* a, const FEA_FACE* b) {
  return a->face == b->face || a->face.geometry_is_same(b->face);
}

/// The two shared ends, the further one first. Others on their surfaces have their part.
void NameSharedEnds(Faces& ends, FEA_TYPE type, const FRUnitVector& direction) {
  Faces single;
  // Keeps one face for each surface, so an end cut into pieces counts once.
  for (FEA_FACE* end : ends)
    if (std::none_of(single.begin(), single.end(), [=](const FEA_FACE* other) { return LieOnOneSurface(end, other); }))
      single.push_back(end);
  if (single.empty()) return;
  const bool isVirtual = type == FEA_VIRTUAL_HOLE;
  const AFR_FACE_TYPE first = isVirtual ? AFR_FACE_FIRST_END : AFR_FACE_THROUGH_BASE;
  const AFR_FACE_TYPE second = isVirtual ? AFR_FACE_SECOND_END : AFR_FACE_END;
  if (single.size() == 1) {
    // A lone shared end gets the type that the nearer of two would get.
    single[0]->type = second;
  } else {
    const FRVector way =
        single[0]->second_face.geometry().root_point() - single[1]->second_face.geometry().root_point();
    // With root points at heights 10 and 0 along the direction, the product is 10 and the first
    // face is the further one. In the opposite order it is -10, and both the types and the places
    // are swapped.
    const bool isFurther = way % direction > FR_RESABS;
    single[0]->type = isFurther ? first : second;
    single[1]->type = isFurther ? second : first;
    if (!isFurther) single = {single[1], single[0]};
  }
  for (FEA_FACE* end : ends) {
    if (std::find(single.begin(), single.end(), end) != single.end()) continue;
    for (const FEA_FACE* like : Faces(single)) {
      if (!LieOnOneSurface(end, like)) continue;
      end->type = like->type;
      single.push_back(end);
      break;
    }
  }
  ends = single;
}

void SetSubType(ATOMIC_FORM_FEATURE& feature, std::size_t numCreatedEnds) {
  const FEA_TYPE type = feature.get_feature_type();
  if (type == FEA_HOLE || type == FEA_BASE || type == FEA_VIRTUAL_HOLE || type == FEA_GENERIC_HOLE) return;
  // The number of created ends is the index: 0 is through, 1 blind, 2 double blind. With three or
  // more the subtype stays as it was.
  constexpr FEA_SUB_TYPE kSubTypes[] = {FEA_THROUGH, FEA_BLIND, FEA_DOUBLE_BLIND};
  if (numCreatedEnds < 3) feature.set_subtype(kSubTypes[numCreatedEnds]);
}

}  // namespace

int AFS::orient_to_setup(const FRUnitVector& direction) {
  // Only the result 1 ends here; any other, even if not zero, leads to a new sorting.
  if (parallel(m_axis, direction) == 1) return 1;
  if (!m_feature) return 0;
  Sorter sorter(*m_feature, m_fillets, direction);
  NameSharedEnds(sorter.sharedEnds, m_feature->get_feature_type(), direction);
  SetSubType(*m_feature, sorter.createdEnds.size());

  MOD_FACE ends[2];
  // The first face fills ends[0] and each later one overwrites ends[1]. Shared ends are looked at
  // only while ends[1] is empty: one created and one shared end give that pair, two created ends
  // leave the shared ones out.
  for (const Faces* faces : {&sorter.createdEnds, &sorter.sharedEnds})
    if (ends[1].isNULL())
      for (const FEA_FACE* face : *faces) ends[ends[0].isNULL() ? 0 : 1] = face->second_face;
  // With m_isCopy set, the shapes are let go without being deleted. The slots are cleared either
  // way before re_init runs, so no old pointer is left in them.
  for (SHAPE*& shape : m_shapes) {
    if (!m_isCopy) delete shape;
    shape = nullptr;
  }
  m_axis = direction;
  re_init(ends[0], ends[1]);
  return 1;
}
