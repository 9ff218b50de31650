#pragma once

#include <vector>

#include "fr/afr/face.h"

class ATOMIC_FORM_FEATURE;

/// A body as recognition sees it: a view of each face, all linked, numbered and classified by
/// init. Feature extraction works on it: it removes features from the body, and has the faces
/// that this changed looked at again.
class FR_API AFR_BODY {
 public:
  AFR_BODY() = default;
  explicit AFR_BODY(const MOD_BODY& body);
  AFR_BODY(const AFR_BODY&) = delete;
  AFR_BODY& operator=(const AFR_BODY&) = delete;
  virtual ~AFR_BODY();

  /// Looks at some faces again after the body changed. With `rebuild` each is replaced by a new
  /// view of its modeler face; otherwise only those are that now have one rim instead of two, or
  /// two instead of one. The list then holds the new ones. 0 when a face misses a number.
  virtual int init(AFR_Lin_List& faces, int rebuild);
  /// Looks at the whole body. 0 when the host stopped it or a face misses a number.
  virtual int init();
  /// Deletes a face and takes it off the lists of the recognition run (afr_globals). Without
  /// these nothing happens.
  virtual void remove_afrface(AFR_FACE* face);
  virtual void reclassify_faces();

  // What extraction asks about a feature before it accepts it. The whole body accepts all.
  virtual int IsValidFeature(ATOMIC_FORM_FEATURE*, int& /*flags*/) { return 1; }
  virtual int IsUniqueFeature(ATOMIC_FORM_FEATURE*) { return 1; }
  virtual int IsConfirmation() { return 0; }
  virtual void ConfirmationUpdate(ATOMIC_FORM_FEATURE*) {}

  int no_of_faces() const { return m_faces.num_entry(); }
  AFR_FACE* get_afr_face_from_index(int i) const { return static_cast<AFR_FACE*>(m_faces[i]); }
  const AFR_Lin_List& get_face_data() const { return m_faces; }
  const MOD_BODY& get_part_body() const { return m_body; }
  MOD_BODY& part_body_for_update() { return m_body; }
  int check() const { return 1; }

  AFR_FACE* get_afr_face(const MOD_FACE& face) const;
  /// Takes the face over and numbers it.
  void add_afrface(AFR_FACE* face);
  /// Makes the face's coedges and those across its edges partners.
  void assign_adjacency(AFR_FACE* face);
  /// Finds out which faces are fillets or chamfers, if the control for filleted features is on.
  virtual void set_cfl_data();

  /// Writes the numbers of all faces to glob_afr_debug_file, if set.
  void print() const;
  /// 1 when the control for filleted features is on and no face is missing from the list.
  int dump_fillet_data() const;

 protected:
  /// Puts a new view of the same modeler face in the place of the old one.
  virtual AFR_FACE* replace_afrface(AFR_FACE* face);
  virtual void bind_fillet(AFR_FACE& face);

 private:
  void bind_fillets_around(AFR_FACE& face);
  void delete_afrface(AFR_FACE* face);
  std::vector<AFR_FACE*> replace_faces(AFR_Lin_List& faces, int rebuild);

  MOD_BODY m_body;
  AFR_Lin_List m_faces;
  FRMap<FRFACE, AFR_FACE*> m_faceMap;
};
