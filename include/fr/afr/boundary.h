#pragma once

#include <cstdio>
#include <memory>

#include "fr/modeler.h"

class AFR_FACE;
class AFR_LOOP;

/// What an edge or a corner of a face looks like from outside the material.
enum ANGLE_TYPE : int {
  // Edges.
  AFR_EDGE_NOT_CONVEX = 0,  // concave, or smooth and straight
  AFR_EDGE_CONVEX = 1,
  // Corners, seen on their face.
  AFR_CORNER_CONVEX = 0,
  AFR_CORNER_CONCAVE = 1,
  // Either: not computed, or without an answer.
  AFR_ANGLE_UNKNOWN = 2,
};

/// A host derives from this to hang a record of its own on a face or loop.
class FR_API updation_info {
 public:
  virtual ~updation_info();
};

/// What faces and loops have in common: the host's record, which copies share.
class FR_API AFR_ENT {
 public:
  /// Takes the record over, in place of the one before.
  void set_updation_info(updation_info* info) { m_info.reset(info); }
  updation_info* get_updation_info() const { return m_info.get(); }

 private:
  std::shared_ptr<updation_info> m_info;
};

/// Asked for each neighbour that a search meets. Answering 0 leaves the face out, and ends
/// the search if `go_on` was set to 0 as well. It may put another face in its place.
using AFR_FACE_FILTER = int (*)(AFR_FACE*& face, int& goOn);

/// A coedge in the ring of its loop, with what recognition asks about it again and again:
/// how its edge and the corners at its ends look. Answers are computed when first asked.
///
/// With the control for filleted features on, a coedge is seen through fillets: the face
/// beyond one counts as the neighbour, and where there is none, the coedge is there only
/// because of the fillet and is passed over.
class FR_API AFR_COEDGE {
 public:
  /// Links itself behind `previous` and before `next`, where given.
  AFR_COEDGE(const MOD_COEDGE& coedge, AFR_COEDGE* previous, AFR_COEDGE* next, ANGLE_TYPE edgeType);

  const MOD_COEDGE& get_part_coedge() const { return m_coedge; }
  void set_part_coedge(const MOD_COEDGE& coedge) { m_coedge = coedge; }
  AFR_COEDGE* next() const { return m_next; }
  AFR_COEDGE* previous() const { return m_previous; }
  void set_next(AFR_COEDGE* coedge) { m_next = coedge; }
  void set_previous(AFR_COEDGE* coedge) { m_previous = coedge; }
  AFR_COEDGE* get_partner() const { return m_partner; }
  void set_partner(AFR_COEDGE* partner);
  AFR_LOOP* get_afrloop() const { return m_loop; }
  void set_afrloop(AFR_LOOP* loop) { m_loop = loop; }
  AFR_FACE* get_owner() const;
  /// The face across the edge; null at an open edge.
  AFR_FACE* get_neighbour() const { return m_partner ? m_partner->get_owner() : nullptr; }

  /// `angle` receives that of MOD_COEDGE::edge_mid_convexity.
  ANGLE_TYPE get_edge_type(double* angle = nullptr);
  /// The same, but an edge of a fillet is of the kind of the edge that the fillet replaced.
  ANGLE_TYPE get_fillet_edge_type(double* angle = nullptr);
  void set_edge_type(ANGLE_TYPE type) { m_edgeType = type; }
  ANGLE_TYPE get_start_type();
  ANGLE_TYPE get_end_type();
  void set_start_type(ANGLE_TYPE type) { m_startType = type; }
  void set_end_type(ANGLE_TYPE type) { m_endType = type; }
  /// 1 when a curved edge bends into the face, or out of it. Known once the types of the ends are.
  int nonlin_concavity() const { return m_bendsIn; }
  int nonlin_convexity() const { return m_bendsOut; }
  void set_nonlin_concavity(int bends) { m_bendsIn = bends; }
  void set_nonlin_convexity(int bends) { m_bendsOut = bends; }
  /// 1 when an end is a concave corner or the edge bends into the face.
  int is_concave();
  /// Pi where the border runs straight on.
  double angle_with_next_coed() const;

  AFR_FACE* get_nonfillet_neighbour() const;
  /// The coedge on the far side of the fillet.
  AFR_COEDGE* get_nonfillet_partner() const;
  /// The next coedge that is not there because of a fillet; itself when it is the only one.
  AFR_COEDGE* nonfillet_next() const;
  AFR_COEDGE* nonfillet_previous() const;
  int is_coed_due_to_fillet() const;
  /// 1 when the edge bends into the face only because a fillet ends there.
  int is_concavity_due_to_fillet() const;

  /// For the templates of user-defined features.
  int get_udf_id() const { return m_udfId; }
  void set_udf_id(int id) { m_udfId = id; }

  /// Counts the coedges of a face in the order of a walk along its loops.
  int get_place() const { return m_place; }
  void set_place(int place) { m_place = place; }

  /// Writes nothing: AFR_BODY::print writes the table.
  void debug(FILE*) const {}

 private:
  void init_start_end_types();
  ANGLE_TYPE compute_vertex_type(AFR_COEDGE* into, AFR_COEDGE* outOf);
  void measure_bending(ANGLE_TYPE corner);

  MOD_COEDGE m_coedge;
  AFR_COEDGE* m_previous;
  AFR_COEDGE* m_next;
  AFR_COEDGE* m_partner = nullptr;
  AFR_LOOP* m_loop = nullptr;
  ANGLE_TYPE m_edgeType;
  double m_angle = 0.0;
  ANGLE_TYPE m_startType = AFR_ANGLE_UNKNOWN;
  ANGLE_TYPE m_endType = AFR_ANGLE_UNKNOWN;
  int m_bendsIn = 0;
  int m_bendsOut = 0;
  int m_udfId = 0;
  int m_place = 0;
};

/// One loop of a face: a ring of coedges, which it owns.
class FR_API AFR_LOOP : public AFR_ENT {
 public:
  AFR_LOOP(const MOD_LOOP& loop, AFR_LOOP* next);
  /// The copy has coedges of its own, which are nobody's partners.
  AFR_LOOP(const AFR_LOOP& other);
  AFR_LOOP& operator=(const AFR_LOOP&) = delete;
  ~AFR_LOOP();

  /// Makes the ring, unless there is one.
  void init();
  /// Whether the part's loop still has these coedges, all linked to those across their edges.
  bool is_as_part_loop() const;

  const MOD_LOOP& get_part_loop() const { return m_partLoop; }
  AFR_COEDGE* first_coedge() const { return m_first; }
  /// The face's next loop, null after the last.
  AFR_LOOP* next() const { return m_next; }
  void set_next(AFR_LOOP* loop) { m_next = loop; }
  AFR_FACE* get_owner() const { return m_face; }
  void set_owner(AFR_FACE* face) { m_face = face; }
  int is_external() const { return m_external; }
  int num_coedges() const;
  /// Whether its first two coedges have the same face across, or it has only one.
  bool starts_along_one_face() const;
  /// Whether it meets a vertex twice: asked of the part once, as a loop that changes gets a new view.
  int is_degenerate();
  AFR_COEDGE* first_nonfillet_coedge() const;

  /// Adds the faces across the loop, each once, and with `with_vertex` those that meet its
  /// corners. 0 when an edge is open or the filter ended the search.
  int get_adj_face_list(AFR_Lin_List& faces, int withVertex, AFR_FACE_FILTER filter = nullptr) const;
  /// The same, seen through fillets.
  int get_nonfillet_adj_face_list(AFR_Lin_List& faces, int withVertex, AFR_FACE_FILTER filter = nullptr) const;

  /// Takes the coedge out of the ring and deletes it.
  void remove_coedge(AFR_COEDGE* coedge);

 private:
  friend class AFR_COEDGE;

  void close_ring(AFR_COEDGE* first, AFR_COEDGE* last);

  MOD_LOOP m_partLoop;
  AFR_COEDGE* m_first = nullptr;
  AFR_LOOP* m_next;
  AFR_FACE* m_face = nullptr;
  int m_external = 0;
  int m_isDegenerate = -1;  // not asked yet
  /// Holds while the ring and its links stay: a plate with thousands of holes is gone over whenever one of them goes.
  struct Known {
    int version = -1;  // of the part's loop when this one was found to be like it
    int count = -1;    // of coedges
    int alongOneFace = -1;
  };
  mutable Known m_known;
};
