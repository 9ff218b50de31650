/*
 * Owns the AFR faces of a body, in a list ordered by id and in a map from model face to AFR face,
 * which add_afrface and delete_afrface change together. init takes the faces through fixed stages:
 * set up and join with neighbours, bind fillets, number, then compute_dfs3. The second init does
 * this up to the numbering for a list of faces, after replacing those that need it. Replacing
 * deletes the old AFR face, so pointers to it must be renewed.
 */
#include <algorithm>
#include <unordered_map>

#include "afr/model/face_lists.h"
#include "afr/model/walk.h"

namespace {

// The host is asked between steps, and 0 from it ends init early.
bool MayGoOn() {
  return afr_notify_application(0, nullptr) != 0;
}

void RemoveAll(AFR_Lin_List& list, AFR_FACE* face) {
  while (list.find(face)) list.remove(face);
}

/// Faces stand in the order of their ids, unless a host gave them others.
int PlaceById(const AFR_Lin_List& faces, int id) {
  // Binary search for the first id that isn't below the given one. With ids 1, 3, 4, 7 and id 4,
  // place 2 isn't below, so 2 places are left; place 1 holds 3, so first becomes 2 and none is
  // left.
  int first = 0;
  for (int count = faces.num_entry(); count > 0;) {
    const int half = count / 2;
    const bool isBehind = static_cast<const AFR_FACE*>(faces[first + half])->get_id() < id;
    if (isBehind) first += half + 1;
    count = isBehind ? count - half - 1 : half;
  }
  return first;
}

bool ChangedKind(const AFR_FACE& face) {
  const std::unique_ptr<AFR_FACE> now(make_afr_face(face.get_part_face()));
  return now && now->identity() != face.identity();
}

}  // namespace

AFR_BODY::AFR_BODY(const MOD_BODY& body) : m_body(body) {
  MODENT_LIST faces;
  body.all_faces(faces);
  for (const MOD_FACE face : faces) add_afrface(make_afr_face(face));
}

AFR_BODY::~AFR_BODY() {
  for (AFR_FACE* face : FacesOf(m_faces)) delete face;
}

AFR_FACE* AFR_BODY::get_afr_face(const MOD_FACE& face) const {
  AFR_FACE* const* view = m_faceMap.Find(face);
  return view ? *view : nullptr;
}

void AFR_BODY::add_afrface(AFR_FACE* face) {
  if (!face) return;
  const int count = no_of_faces();
  const AFR_FACE* last = get_afr_face_from_index(count - 1);
  // Keeps the ids rising, as PlaceById needs. After 1, 2, 3 comes 4; with 5 faces of which the
  // last was given id 2, comes 6.
  face->set_id(last ? std::max(last->get_id(), count) + 1 : 1);
  m_faces.push(face);
  m_faceMap[face->get_part_face()] = face;
}

void AFR_BODY::remove_afrface(AFR_FACE* face) {
  if (face && afr_glob_ptr && afr_glob_ptr->stack && afr_glob_ptr->queue) delete_afrface(face);
}

/// A run that still has the face before it must not find it any more.
void AFR_BODY::delete_afrface(AFR_FACE* face) {
  if (afr_glob_ptr && afr_glob_ptr->stack) RemoveAll(*afr_glob_ptr->stack, face);
  if (afr_glob_ptr && afr_glob_ptr->queue) RemoveAll(*afr_glob_ptr->queue, face);
  const int place = PlaceById(m_faces, face->get_id());
  // The place is right only if the ids are in order, so the pointer decides; otherwise the list is
  // searched for the face itself.
  if (m_faces[place] == face)
    m_faces.remove_at(place);
  else
    m_faces.remove(face);
  // Another view of the same model face may have taken over the entry, which then has to stay.
  if (get_afr_face(face->get_part_face()) == face) m_faceMap.Remove(face->get_part_face());
  delete face;
}

void AFR_BODY::assign_adjacency(AFR_FACE* face) {
  for (AFR_LOOP* loop = face ? face->loop() : nullptr; loop && loop != face->m_firstKept; loop = loop->next()) {
    if (loop->is_as_part_loop()) continue;
    for (AFR_COEDGE* coedge : Ring(loop)) {
      // Both ends are set at once, so the second face finds its pairs done. Where the neighbour
      // has no coedge to offer yet, the pair waits for the neighbour's own turn.
      if (coedge->get_partner()) continue;
      const MOD_COEDGE across = coedge->get_part_coedge().partner();
      const AFR_FACE* neighbour = get_afr_face(across.owner_face());
      AFR_COEDGE* partner = neighbour ? neighbour->afrcoed_from_coed(across) : nullptr;
      if (!partner || partner == coedge) continue;
      coedge->set_partner(partner);
      partner->set_partner(coedge);
    }
  }
}

void AFR_BODY::set_cfl_data() {
  if (!afr_controls::m_bFilletedFeature) return;
  for (AFR_FACE* face : FacesOf(m_faces)) bind_fillet(*face);
}

void AFR_BODY::bind_fillet(AFR_FACE& face) {
  face.set_cfl_data();
}

void AFR_BODY::reclassify_faces() {
  for (AFR_FACE* face : FacesOf(m_faces)) face->classify_face();
}

int AFR_BODY::init() {
  if (!afr_notify_application(FRMsg::PRE_INIT)) return 0;
  const std::vector<AFR_FACE*> faces = FacesOf(m_faces);
  for (AFR_FACE* face : faces) {
    if (!MayGoOn()) return 0;
    face->init();
    assign_adjacency(face);
  }
  set_cfl_data();
  if (!NumberFaces(faces, MayGoOn)) return 0;
  for (AFR_FACE* face : faces) face->compute_dfs3();
  return afr_notify_application(FRMsg::POST_INIT);
}

AFR_FACE* AFR_BODY::replace_afrface(AFR_FACE* face) {
  // Taken first, because the face is gone after the next line.
  const MOD_FACE partFace = face->get_part_face();
  delete_afrface(face);
  AFR_FACE* view = make_afr_face(partFace);
  add_afrface(view);
  return view;
}

/// The new ids follow the old ones.
std::vector<AFR_FACE*> AFR_BODY::replace_faces(AFR_Lin_List& faces, int rebuild) {
  std::unordered_map<void*, AFR_FACE*> views;
  std::vector<AFR_FACE*> replaced;
  for (AFR_FACE* face : FacesInOrder(faces)) {
    if (!rebuild && !ChangedKind(*face)) continue;
    AFR_FACE* view = replace_afrface(face);
    // The old addresses serve as keys and are not followed any more, as their faces are deleted.
    views.emplace(face, view);
    if (view) replaced.push_back(view);
  }
  if (views.empty()) return replaced;
  const AFR_Lin_List before = faces;
  faces.clear();
  for (int i = 0; i < before.num_entry(); ++i) {
    const auto view = views.find(before[i]);
    faces.push(view == views.end() ? before[i] : view->second);
  }
  return replaced;
}

/// The new view of a face may be a fillet, and those around it do not know it yet.
void AFR_BODY::bind_fillets_around(AFR_FACE& face) {
  bind_fillet(face);
  AFR_Lin_List neighbours;
  face.get_adj_face_list(neighbours, 1, 0);
  for (AFR_FACE* neighbour : FacesOf(neighbours))
    if (neighbour->isFilletFace()) bind_fillet(*neighbour);
}

int AFR_BODY::init(AFR_Lin_List& list, int rebuild) {
  const std::vector<AFR_FACE*> replaced = replace_faces(list, rebuild);
  const std::vector<AFR_FACE*> faces = FacesOf(list);
  for (AFR_FACE* face : faces) {
    face->init();
    assign_adjacency(face);
  }
  if (afr_controls::m_bFilletedFeature) {
    // Only once the faces of the list have been joined up, since this asks for neighbours.
    for (AFR_FACE* face : replaced) bind_fillets_around(*face);
  }
  return NumberFaces(faces);
}
