/*
 * Finds features that have a face of the part in common and notes on both what one is to the
 * other. An index from faces to their users first narrows the pairs down, so that not every two
 * features are compared. Relate then checks each remaining pair face by face and adds one link on
 * either side. The faces of the solids have to be noted before, as a face without one counts as
 * not touching. A second run over the same features would add the links again, unless `known`
 * leaves them out.
 */
#include "afr/features/interactions.h"

#include <algorithm>
#include <map>
#include <unordered_map>

#include "values/entries.h"

namespace {

/// What a shared face makes the first feature to the second, and the second to the first.
struct Relation {
  INTER_TYPE toSecond = INTER_NONE, toFirst = INTER_NONE;
};

/// By the part that the face has in each of them.
Relation RelationOf(AFR_FACE_TYPE first, AFR_FACE_TYPE second) {
  // The rows hold ranges, so they depend on the order of the enumerators: one put between
  // AFR_FACE_THROUGH_BASE and AFR_FACE_END falls under the same relation. A simple face in the
  // first that is an end in the second gives INTER_WALL_UNDER_END and INTER_END_ON_WALL. Two
  // simple faces match no row and give no relation.
  constexpr struct {
    AFR_FACE_TYPE first, lastFirst, second, lastSecond;
    Relation relation;
  } kRelations[] = {
      {AFR_FACE_SIMPLE,
       AFR_FACE_SIMPLE,
       AFR_FACE_THROUGH_BASE,
       AFR_FACE_END,
       {INTER_WALL_UNDER_END, INTER_END_ON_WALL}},
      {AFR_FACE_SIMPLE,
       AFR_FACE_SIMPLE,
       AFR_FACE_OPEN_SIDE,
       AFR_FACE_OPEN_SIDE,
       {INTER_WALL_UNDER_OPEN_SIDE, INTER_OPEN_SIDE_ON_WALL}},
      {AFR_FACE_CLUE, AFR_FACE_CLUE, AFR_FACE_THROUGH_BASE, AFR_FACE_END, {INTER_BASE_UNDER_END, INTER_END_ON_BASE}},
      {AFR_FACE_CLUE,
       AFR_FACE_CLUE,
       AFR_FACE_OPEN_SIDE,
       AFR_FACE_OPEN_SIDE,
       {INTER_BASE_UNDER_OPEN_SIDE, INTER_OPEN_SIDE_ON_BASE}},
      {AFR_FACE_OPEN_SIDE,
       AFR_FACE_OPEN_SIDE,
       AFR_FACE_SIMPLE,
       AFR_FACE_SIMPLE,
       {INTER_OPEN_SIDE_ON_WALL, INTER_WALL_UNDER_OPEN_SIDE}},
      {AFR_FACE_OPEN_SIDE,
       AFR_FACE_OPEN_SIDE,
       AFR_FACE_CLUE,
       AFR_FACE_CLUE,
       {INTER_OPEN_SIDE_ON_BASE, INTER_BASE_UNDER_OPEN_SIDE}},
      {AFR_FACE_THROUGH_BASE,
       AFR_FACE_SECOND_END,
       AFR_FACE_SIMPLE,
       AFR_FACE_SIMPLE,
       {INTER_END_ON_WALL, INTER_WALL_UNDER_END}},
      {AFR_FACE_THROUGH_BASE,
       AFR_FACE_SECOND_END,
       AFR_FACE_CLUE,
       AFR_FACE_CLUE,
       {INTER_END_ON_BASE, INTER_BASE_UNDER_END}},
  };
  for (const auto& row : kRelations)
    if (first >= row.first && first <= row.lastFirst && second >= row.second && second <= row.lastSecond)
      return row.relation;
  return {};
}

/// Where a feature shares several faces with another, the stronger relation counts.
int Priority(INTER_TYPE type) {
  switch (type) {
    case INTER_END_ON_BASE:
    case INTER_BASE_UNDER_END:
      return 3;
    case INTER_OPEN_SIDE_ON_WALL:
    case INTER_WALL_UNDER_OPEN_SIDE:
      return 1;
    case INTER_NONE:
      return 0;
    default:
      // An end on a wall and an open side on a base, with their counterparts, rank the same.
      return 2;
  }
}

void Merge(INTER_TYPE& type, INTER_TYPE further) {
  // Among equals the later one wins: after INTER_END_ON_WALL, INTER_OPEN_SIDE_ON_BASE replaces it,
  // but INTER_OPEN_SIDE_ON_WALL doesn't.
  if (Priority(type) <= Priority(further)) type = further;
}

bool CornerLiesOn(const MOD_FACE& face, const MOD_FACE& other) {
  const FRPosition corner = face.loop().start().start_pos();
  return corner == other.get_closest_point(corner);
}

/// The same face of the part may bound two solids in places far from each other.
bool DoSolidsTouch(const FEA_FACE& a, const FEA_FACE& b) {
  // Asked both ways, because the corner of a large face may lie outside a small one that lies
  // within it.
  return !a.second_face.isNULL() && !b.second_face.isNULL() &&
         (CornerLiesOn(a.second_face, b.second_face) || CornerLiesOn(b.second_face, a.second_face));
}

void Relate(ATOMIC_FORM_FEATURE& a, ATOMIC_FORM_FEATURE& b) {
  const bool isChainPart = a.get_brkchain_id() > 0 || b.get_brkchain_id() > 0;
  AFR_Lin_List common;
  Relation relation;
  for (FEA_FACE* list : {a.created_face(), a.shared_face()}) {
    for (FEA_FACE* face = list; face; face = face->next) {
      const FEA_FACE* other = b.lookup(face->face, 0);
      const Relation found = other ? RelationOf(face->type, other->type) : Relation();
      // A relation is found only where `other` isn't null, so it can be used after the first test.
      if (found.toSecond == INTER_NONE || !DoSolidsTouch(*face, *other)) continue;
      common.push(face);
      if (isChainPart) {
        // For a part of a chain the last face found decides, whatever its priority.
        relation = found;
      } else {
        Merge(relation.toSecond, found.toSecond);
        Merge(relation.toFirst, found.toFirst);
      }
    }
  }
  if (common.num_entry() == 0) return;
  // Both links get the entries of `a`, also the one that `b` keeps. The features own the links
  // from here on.
  a.add_adj_fea(new INTER_FEA(&b, common, relation.toSecond, nullptr));
  b.add_adj_fea(new INTER_FEA(&a, common, relation.toFirst, nullptr));
}

/// For each feature those after it that may be something to it: they have a face in common, in parts that relate them.
/// The top of a plate is common to thousands that have nothing to do with each other.
std::vector<std::vector<int>> RelatedFeatures(const std::vector<ATOMIC_FORM_FEATURE*>& features) {
  std::unordered_map<const MDLEntity*, std::map<AFR_FACE_TYPE, std::vector<int>>> users;
  std::vector<std::vector<int>> later(features.size());
  // Going backwards, the index holds just the later features when one is looked up, and its own
  // faces are entered only afterwards, so it can't meet itself. If 0, 1 and 2 share a face in
  // fitting parts, 2 finds none, 1 finds 2, and 0 finds both.
  for (int i = static_cast<int>(features.size()) - 1; i >= 0; --i) {
    const auto forEachFace = [&](const auto& visit) {
      for (const FEA_FACE* list : {features[i]->created_face(), features[i]->shared_face()})
        for (const FEA_FACE* face = list; face; face = face->next) visit(users[face->face.entity().data()], face->type);
    };
    forEachFace([&](const auto& usersOfFace, AFR_FACE_TYPE own) {
      for (const auto& [type, others] : usersOfFace)
        if (RelationOf(own, type).toSecond != INTER_NONE) later[i].insert(later[i].end(), others.begin(), others.end());
    });
    forEachFace([&](auto& usersOfFace, AFR_FACE_TYPE own) { usersOfFace[own].push_back(i); });
    // Two features with several faces in common turn up repeatedly; left in, they would be linked
    // more than once.
    std::sort(later[i].begin(), later[i].end());
    later[i].erase(std::unique(later[i].begin(), later[i].end()), later[i].end());
  }
  return later;
}

}  // namespace

void build_feature_interactions(const AFR_Lin_List& list, int known) {
  std::vector<ATOMIC_FORM_FEATURE*> features;
  for (ATOMIC_FORM_FEATURE* feature : EntriesOf<ATOMIC_FORM_FEATURE>(list))
    if (feature) features.push_back(feature);
  const std::vector<std::vector<int>> later = RelatedFeatures(features);
  // A pair is new if its later feature is. With 3 known, 1 and 2 are passed over, while 1 and 3
  // are related. Null entries were left out before, so they don't count towards `known`.
  for (std::size_t i = 0; i < features.size(); ++i)
    for (const int j : later[i])
      if (j >= known) Relate(*features[i], *features[j]);
}
