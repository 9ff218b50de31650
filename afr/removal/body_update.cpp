/*
 * Brings the views, numbers and stack of candidate faces up to date after a feature was removed
 * from the body. update_faces_after_removal comes first: it drops the views of vanished faces,
 * adds views of new ones and rebuilds candidate.shared and candidate.neighbours. update_afr_body
 * starts from these two lists, renews numbers outwards from them, classifies the faces and puts
 * accepted ones on the global stack. A view may be replaced when its face is looked at again, so
 * lists are carried over by their part faces.
 */
#include "afr/model/face_lists.h"
#include "afr/removal/candidate_order.h"
#include "afr/removal/removal.h"

namespace {

using Lists = std::initializer_list<FaceList*>;

/// Has faces of the body looked at again. One that became another kind of face gets a new view,
/// also in the other lists.
void LookAgain(AFR_BODY& body, FaceList faces, Lists lists) {
  std::vector<std::vector<MOD_FACE>> parts;
  for (const FaceList* list : lists) {
    parts.emplace_back();
    for (const AFR_FACE* face : *list) parts.back().push_back(face->get_part_face());
  }
  body.init(faces, 0);
  auto part = parts.begin();
  for (FaceList* list : lists) {
    list->clear();
    for (const MOD_FACE& face : *part++)
      if (AFR_FACE* view = body.get_afr_face(face)) list->push(view);
  }
}

FaceList Joined(FaceList faces, const FaceList& others) {
  faces.add(others);
  return faces;
}

FaceList BorderNeighbours(const FaceList& faces) {
  FaceList neighbours;
  for (int i = faces.size() - 1; i >= 0; --i) neighbours.add(FacesAround(faces[i]));
  return neighbours;
}

bool IsGone(const AFR_FACE* face) {
  return !face->get_part_face().is_live();
}

/// Only the feature's faces can have gone, and there is nothing new, when the numbers agree; the
/// whole body is gone through otherwise.
void find_changed_faces(const FEATURE_CANDIDATE& candidate, const AFR_BODY& body, FaceList& gone,
                        std::vector<MOD_FACE>& made) {
  gone = Joined(candidate.created, candidate.shared).take_if(IsGone);
  // With 12 views of which 2 are gone, a body of 10 faces has nothing new.
  if (body.no_of_faces() - gone.size() == body.get_part_body().num_faces()) return;
  gone = FaceList(body.get_face_data()).take_if(IsGone);
  MODENT_LIST faces;
  body.get_part_body().all_faces(faces);
  for (const MOD_FACE face : faces)
    if (!body.get_afr_face(face)) made.emplace_back(face);
}

// The face is taken out first, so the target index counts in the shortened list: moving 0 to 2 in
// a, b, c gives b, c, a.
void Move(FaceList& list, int from, int to) {
  AFR_FACE* face = list[from];
  list.remove_at(from);
  list.ins(face, to);
}

/// The face from which the feature was found comes before its like among the neighbours, and after
/// them among the shared faces.
template <class IsAccepted>
void PlaceSeed(FaceList& neighbours, FaceList& shared, AFR_FACE* seed, const IsAccepted& isAccepted) {
  // Both walks stop at the first face that isn't accepted: from index 3, with 1 and 2 accepted but
  // 0 not, the seed moves to 1.
  const int amongNeighbours = neighbours.index_of(seed), amongShared = shared.index_of(seed);
  int to = amongNeighbours;
  while (to > 0 && isAccepted(neighbours[to - 1])) --to;
  if (to != amongNeighbours) Move(neighbours, amongNeighbours, to);
  to = amongShared;
  while (to >= 0 && to + 1 < shared.size() && isAccepted(shared[to + 1])) ++to;
  if (to != amongShared) Move(shared, amongShared, to);
}

/// Whether a face has as many rims as its view supposes.
bool HasOtherKind(const AFR_FACE* face) {
  if (IsPlane(face)) return HasTwoRims(face);
  const int rims = face->get_part_face().num_external_loops();
  return HasTwoRims(face) ? rims == 1 : rims > 1;
}

/// The faces whose numbers may be others now that the volume is gone.
FaceList NumberShared(const FaceList& shared, bool isRing) {
  FaceList numbered;
  for (AFR_FACE* face : shared) {
    // compute_dfs0 reads dts4, dts5 and dts6, so it comes after them; a degenerate face keeps its
    // dts6 and dfs0 here.
    face->compute_dts4();
    face->compute_dts5();
    const bool isDegenerate = face->is_face_degenerate();
    if (!isDegenerate) {
      face->compute_dts6();
      face->compute_dfs0();
    }
    if (IsSimple(face) || isRing || isDegenerate) {
      FaceList around = Joined(FacesAround(face, Around::all_loops), FacesBeyondFillets(face));
      // Goes over a copy, since the list itself grows in the loop, by one more step outwards.
      if (isRing)
        for (const AFR_FACE* near : FaceList(around)) around.add(FacesAround(near, Around::all_loops));
      for (AFR_FACE* near : around) {
        if (numbered.has(near) || shared.has(near)) continue;
        numbered.push(near);
        near->compute_dts4();
        near->compute_dts5();
        near->compute_dfs0();
      }
    }
    numbered.add(face);
  }
  return numbered;
}

}  // namespace

void update_faces_after_removal(FEATURE_CANDIDATE& candidate, AFR_BODY& body, const MODENT_LIST& touched) {
  FaceList gone;
  std::vector<MOD_FACE> made;
  find_changed_faces(candidate, body, gone, made);
  for (const MOD_FACE& face : made) {
    AFR_FACE* view = make_afr_face(face);
    if (!view) continue;
    body.add_afrface(view);
    candidate.shared.push(view);
  }
  // Needs the new views in shared already, so that a vanished face can be matched to one of them.
  map_merged_faces(candidate, gone);
  candidate.shared.take_if([&](const AFR_FACE* face) { return gone.has(face); });
  redistribute_fillet_support_faces(candidate, gone);
  for (AFR_FACE* face : gone) {
    if (afr_controls::m_bFilletedFeature && !candidate.created.has(face))
      candidate.shared.add(FacesAround(face).take_if(
          [&](const AFR_FACE* near) { return !candidate.created.has(near) && !gone.has(near); }));
  }
  // Comes after the steps above, which still read neighbours and fillets from the vanished views.
  for (AFR_FACE* face : gone) body.remove_afrface(face);
  candidate.created.clear();

  FaceList changed = candidate.hasWideEffect ? BorderNeighbours(candidate.shared) : FaceList();
  changed.add(candidate.shared);
  for (const MOD_FACE neighbour : touched)
    if (AFR_FACE* view = body.get_afr_face(neighbour)) changed.add(view);
  LookAgain(body, changed, {&candidate.shared});
  // Taken only now, because LookAgain may have put new views into shared.
  candidate.neighbours = BorderNeighbours(candidate.shared);
}

void update_afr_body(FEATURE_CANDIDATE& candidate, AFR_BODY& body,
                     const std::function<bool(const AFR_FACE*)>& isAccepted, AFR_FACE* seed) {
  AFR_Lin_List& stack = *afr_glob_ptr->stack;
  const auto offer = [&](AFR_FACE* face) {
    if (isAccepted(face)) stack.add(face);
  };
  FaceList &shared = candidate.shared, &neighbours = candidate.neighbours;
  PutInOrder(shared);
  PutInOrder(neighbours);
  SortCandidates(neighbours);
  // The loop that offers the neighbours runs from the back, so there they come in the order of
  // SortCandidates again, but for the seed.
  neighbours.reverse();
  PlaceSeed(neighbours, shared, seed, isAccepted);
  for (AFR_FACE* face : neighbours) {
    face->compute_dfs0();
    face->compute_dfs1();
    face->compute_dfs3();
  }
  for (AFR_FACE* face : shared) {
    face->classify_face();
    offer(face);
  }
  for (int i = neighbours.size() - 1; i >= 0; --i) {
    // Computed a second time, because faces around may have got new numbers since the first pass.
    neighbours[i]->compute_dfs1();
    neighbours[i]->classify_face();
    offer(neighbours[i]);
  }

  const bool isRing = candidate.info.type == FEA_VIRTUAL_HOLE &&
                      (candidate.info.volume == FEA_PROTRUSION || candidate.info.subType == FEA_THROUGH);
  FaceList numbered = NumberShared(shared, isRing);
  // Both lists are handed over to get the new views; numbered would otherwise keep outdated
  // pointers.
  if (isRing) LookAgain(body, Joined(shared, numbered), {&shared, &numbered});
  // take_if works on a copy, so numbered keeps the outdated faces too and LookAgain can replace
  // them in it.
  const FaceList outdated = FaceList(numbered).take_if([](const AFR_FACE* face) {
    return face->get_face_type() != AFR_FACE_CREATED_END && (face->is_neighbour_missing() || HasOtherKind(face));
  });
  if (!outdated.empty()) LookAgain(body, outdated, {&shared, &numbered});
  PutInOrder(numbered);
  // dfs1 and dfs3 judge the faces around, so they wait until NumberShared is through with its
  // faces.
  for (AFR_FACE* face : numbered) {
    face->compute_dfs1();
    face->compute_dfs3();
    face->classify_face();
    offer(face);
  }
}
