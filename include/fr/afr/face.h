#pragma once

#include <unordered_set>
#include <vector>

#include "fr/afr/boundary.h"
#include "fr/foundation.h"

class AFR_FACE_INDEX;
class CflFeature;

/// The role of a face: classification sets the first three, a feature gives its faces others.
enum AFR_FACE_TYPE : int {
  AFR_FACE_SIMPLE = 0,
  AFR_FACE_CLUE = 1,     // a feature may start here
  AFR_FACE_COMPLEX = 2,  // with inner loops or concave corners
  // In a feature the first two are a wall and the face that it is built on. The next ones
  // belong to the part as well, up to the walls and ends that are the feature's alone.
  AFR_FACE_OPEN_SIDE = 3,
  AFR_FACE_THROUGH_BASE = 4,
  AFR_FACE_END = 5,
  AFR_FACE_FIRST_END = 6,
  AFR_FACE_SECOND_END = 7,
  AFR_FACE_OPEN_SIDE_OF_HOST = 8,
  AFR_FACE_SHARED_BASE = 9,
  AFR_FACE_WALL_TO_OPEN_SIDE = 10,
  AFR_FACE_CREATED_END = 11,
  AFR_FACE_UNCLASSIFIED = 12,
};

/// Which feature a face hints at.
enum GENERIC_CLUE : int {
  AFR_CLUE_POCKET = 0,
  AFR_CLUE_SLOT = 1,
  AFR_CLUE_CORNER_SLOT = 2,
  AFR_CLUE_INNER_LOOPS = 3,
  AFR_CLUE_CONCAVE_BORDER = 5,
  AFR_CLUE_CONCAVE_CORNERS = 6,
  AFR_CLUE_CORNER_DEPRESSION = 9,
  AFR_CLUE_NONE = 10,
};

/// A number of a face, with the value that it had before it was last computed.
struct dts_number {
  int value = -1;
  int previous = -1;

  void renew(int newValue) {
    previous = value;
    value = newValue;
  }
  bool is_as_before() const { return value == previous; }
};

/// The numbers that tell what may stand on a face. The dts numbers count what the face itself
/// has, the dfs numbers what surrounds it. All but dts1 and dts3 look at its first loop only.
struct dts_values {
  dts_number dts1{0, -1};  // coedges
  dts_number dts2;
  dts_number dts3;         // inner loops
  dts_number dts4;         // changes between convex and other edges
  dts_number dts5;         // changes between neighbours of four edges and others
  dts_number dts6;         // runs of concave corners
  dts_number dfs0{0, -1};  // 1 for a simple face
  dts_number dfs1;         // neighbours that are not simple
  dts_number dfs2;
  dts_number dfs3_cx;  // simple neighbours across edges that are not convex
  dts_number dfs3_cv;  // simple neighbours across convex edges
};

/// What a face knows when it is a fillet or chamfer: the faces that it joins, one list for
/// each side, and those at its ends. These know of it in turn, and take themselves off its
/// lists when they go.
class FR_API AFR_FILLET_DATA {
 public:
  enum List { spring1, spring2, cross };

  AFR_FILLET_DATA(AFR_FACE* fillet, CflFeature* feature, const AFR_Lin_List& springFaces1,
                  const AFR_Lin_List& springFaces2, const AFR_Lin_List& crossFaces);
  AFR_FILLET_DATA(const AFR_FILLET_DATA&) = delete;
  AFR_FILLET_DATA& operator=(const AFR_FILLET_DATA&) = delete;
  virtual ~AFR_FILLET_DATA();

  CflFeature* feature() const { return m_feature; }
  const AFR_Lin_List& faces(List list) const { return m_faces[list]; }
  void add(List list, const AFR_Lin_List& faces);
  void remove(List list, const AFR_Lin_List& faces);
  /// The list of the side that `face` is not on; null when it is on neither.
  const AFR_Lin_List* other_side(const AFR_FACE* face) const;

 private:
  AFR_FACE* m_fillet;
  CflFeature* m_feature;
  AFR_Lin_List m_faces[3];
};

/// A face as recognition sees it: its loops, linked to those of its neighbours, the numbers
/// that describe it, and the feature that it hints at.
class FR_API AFR_FACE : public AFR_ENT {
 public:
  AFR_FACE();
  explicit AFR_FACE(const MOD_FACE& face, mil_surf_type surface = mil_surf_type::none, int splineCase = 0);
  /// The copy has loops of its own, which no neighbour is linked to.
  AFR_FACE(const AFR_FACE& other);
  AFR_FACE& operator=(const AFR_FACE& other);
  virtual ~AFR_FACE();

  /// 1, or 2 for an AFR_TWO_LOOP_FACE.
  virtual int identity() const { return 1; }
  /// Builds the loops anew, but for holes that are as they were.
  virtual void init();
  /// Adds the faces across the outer border, or across every loop, and with `with_vertex` those
  /// that meet its corners. 0 when an edge is open, the filter ended the search, or there is no loop.
  virtual int get_adj_face_list(AFR_Lin_List& faces, int allLoops, int withVertex,
                                AFR_FACE_FILTER filter = nullptr) const;
  /// The same, seen through fillets.
  virtual int get_nonfillet_adj_face_list(AFR_Lin_List& faces, int allLoops, int withVertex,
                                          AFR_FACE_FILTER filter = nullptr) const;
  virtual int is_face_four_edged() const;
  virtual int all_edges_linear() const;

  // The numbers are computed in this order, each row for every face before the next: later
  // ones read earlier ones of the neighbours.
  void compute_dts1();
  void compute_dts2() { m_numbers.dts2.value = 0; }
  void compute_dts3();
  virtual void compute_dts4();
  virtual void compute_dts5();
  virtual void compute_dts6();
  /// What dts6 would be now.
  virtual int get_actual_chains_of_cv_verts() const;
  virtual void compute_dfs0();
  virtual void compute_dfs1();
  virtual void compute_dfs3();
  virtual void classify_face();

  int get_dts1() const { return m_numbers.dts1.value; }
  int get_dts3() const { return m_numbers.dts3.value; }
  int get_dts4() const { return m_numbers.dts4.value; }
  int get_dts5() const { return m_numbers.dts5.value; }
  int get_dts6() const { return m_numbers.dts6.value; }
  int get_dfs0() const { return m_numbers.dfs0.value; }
  int get_dfs1() const { return m_numbers.dfs1.value; }
  int get_dfs3_cx() const { return m_numbers.dfs3_cx.value; }
  int get_dfs3_cv() const { return m_numbers.dfs3_cv.value; }
  void reset_dts1(int value) { m_numbers.dts1.renew(value); }
  void reset_dts3(int value) { m_numbers.dts3.renew(value); }
  int are_DTS_values_identical(const AFR_FACE* other) const;
  int is_clue_sameas_before() const;
  /// 1 when, seen through fillets, an edge of the outer border has nothing beyond it.
  int is_neighbour_missing() const { return m_neighbourMissing; }

  const MOD_FACE& get_part_face() const { return m_partFace; }
  operator MOD_FACE&() { return m_partFace; }
  /// Only while no body holds the face: bodies find their faces by it.
  void set_part_face(const MOD_FACE& face) { m_partFace = face; }
  int get_id() const { return m_id; }
  void set_id(int id) { m_id = id; }
  AFR_FACE_TYPE get_face_type() const { return m_faceType; }
  void set_face_type(AFR_FACE_TYPE type) { m_faceType = type; }
  GENERIC_CLUE get_clue_type() const { return m_clue; }
  void set_clue_type(GENERIC_CLUE clue) { m_clue = clue; }
  mil_surf_type get_mil_face_type() const { return m_surface; }
  void set_mil_face_type(mil_surf_type surface) { m_surface = surface; }
  int get_mil_face_spline_case() const { return m_splineCase; }
  void set_mil_face_spline_case(int splineCase) { m_splineCase = splineCase; }
  int get_udf_id() const { return m_udfId; }
  void set_udf_id(int id) { m_udfId = id; }

  // Loops, external ones first.
  AFR_LOOP* loop() const { return m_loop; }
  /// Takes the loop and those after it over, and deletes the face's former ones.
  void set_loop_ptr(AFR_LOOP* loop);
  /// Deletes a loop other than the first.
  void remove_afrloop(AFR_LOOP* loop);
  AFR_COEDGE* afrcoed_from_coed(const MOD_COEDGE& coedge) const;
  /// The first coedge with this face across its edge.
  AFR_COEDGE* coedge_towards(const AFR_FACE* neighbour) const;
  /// The loop along which this face meets the other.
  AFR_LOOP* adjacency_loop(const AFR_FACE* other) const;
  /// Adds the faces that touch the outer border only at its corners; the list's length.
  int get_vtx_adj_faces_on_ext_loop(AFR_Lin_List& faces) const;
  double distance_from_parallel_planar_face(const AFR_FACE* other) const;

  // Fillets and chamfers.

  /// Asks the marks of fillet and chamfer recognition whether the face is one, and what it joins.
  void set_cfl_data();
  void set_cfl_feature_data(CflFeature* feature, const AFR_Lin_List& springFaces1, const AFR_Lin_List& springFaces2,
                            const AFR_Lin_List& crossFaces);
  int isFilletFace() const { return m_isFillet; }
  void set_fillet_flag(int isFillet) { m_isFillet = isFillet; }
  const AFR_FILLET_DATA* get_fillet_data() const { return m_fillet.get(); }
  CflFeature* get_cfl_feature_data() const { return m_fillet ? m_fillet->feature() : nullptr; }
  /// The fillets that have this face on one of their lists.
  const std::unordered_set<AFR_FACE*>& get_joining_fillets() const { return m_joiningFillets; }
  int get_num_parent_cflfeatures() const;
  /// Of the edge that the fillet replaced.
  ANGLE_TYPE get_fillet_angle_type() const;

  // Without fillet data these leave the caller's list, and the face, as they are.
  void get_spring_afr_faces1(AFR_Lin_List& faces) const;
  void get_spring_afr_faces2(AFR_Lin_List& faces) const;
  void get_cross_afr_faces(AFR_Lin_List& faces) const;
  /// The faces on the side of the fillet that `face` is not on.
  void get_other_spring_facelist(AFR_FACE* face, AFR_Lin_List& faces) const;
  void set_spring_face(const AFR_Lin_List& faces1, const AFR_Lin_List& faces2);
  void set_cross_face(const AFR_Lin_List& faces);
  void add_to_spring_faces1(AFR_FACE* face);
  void add_to_spring_faces1(const AFR_Lin_List& faces);
  void add_to_spring_faces2(AFR_FACE* face);
  void add_to_spring_faces2(const AFR_Lin_List& faces);
  void add_to_cross_faces(AFR_FACE* face);
  void add_to_cross_faces(const AFR_Lin_List& faces);
  void remove_from_spring_faces1(AFR_FACE* face);
  void remove_from_spring_faces1(const AFR_Lin_List& faces);
  void remove_from_spring_faces2(AFR_FACE* face);
  void remove_from_spring_faces2(const AFR_Lin_List& faces);
  void remove_from_cross_faces(AFR_FACE* face);
  void remove_from_cross_faces(const AFR_Lin_List& faces);

  // Faces of the part that a removal merged into this one.
  void add_to_merged_faces(const FRFACE& face) { m_mergedFaces.AddUnique(face); }
  void add_to_merged_faces(const AFREntList<FRFACE>& faces) { m_mergedFaces.AddUniqueList(faces); }
  AFREntList<FRFACE> get_merged_faces() const { return m_mergedFaces; }
  void set_merged_flag(int merged) { m_isMerged = merged; }
  int isMergedFace() const { return m_isMerged; }

  /// Whether a loop meets a vertex twice.
  void DetermineFaceDegeneracy();
  int is_face_degenerate();

  /// Writes nothing: AFR_BODY::print writes the table.
  void debug(FILE*) const {}

 protected:
  dts_values m_numbers;

 private:
  friend class AFR_BODY;
  friend class AFR_COEDGE;
  friend class AFR_FILLET_DATA;
  friend class AFR_LOOP;

  void take_loops(const std::vector<AFR_LOOP*>& loops);
  bool only_lost_holes(std::vector<AFR_LOOP*>& before) const;
  void drop_lost_holes(const std::vector<AFR_LOOP*>& before);

  MOD_FACE m_partFace;
  AFR_LOOP* m_loop = nullptr;
  const AFR_LOOP* m_firstKept = nullptr;    // from here on init() left the loops as they were
  std::unique_ptr<AFR_FACE_INDEX> m_index;  // of a face with many coedges
  AFR_FACE_TYPE m_faceType = AFR_FACE_UNCLASSIFIED;
  GENERIC_CLUE m_clue = AFR_CLUE_NONE;
  GENERIC_CLUE m_previousClue = AFR_CLUE_NONE;
  int m_id = -1;
  mil_surf_type m_surface;
  int m_splineCase;
  int m_udfId = -1;
  int m_isFillet = 0;
  std::unique_ptr<AFR_FILLET_DATA> m_fillet;
  std::unordered_set<AFR_FACE*> m_joiningFillets;
  AFREntList<FRFACE> m_mergedFaces;
  int m_isMerged = 0;
  int m_isDegenerate = 0;
  int m_neighbourMissing = 0;
};

/// A curved face between two rims, like the wall of a round hole. Its numbers say no more
/// than that it is simple, unless something opens into it.
class FR_API AFR_TWO_LOOP_FACE : public AFR_FACE {
 public:
  using AFR_FACE::AFR_FACE;

  int identity() const override { return 2; }
  /// These see both rims, and answer 1 for a face without loops.
  int get_adj_face_list(AFR_Lin_List& faces, int allLoops, int withVertex,
                        AFR_FACE_FILTER filter = nullptr) const override;
  int get_nonfillet_adj_face_list(AFR_Lin_List& faces, int allLoops, int withVertex,
                                  AFR_FACE_FILTER filter = nullptr) const override;
  int is_face_four_edged() const override { return 0; }
  void compute_dts4() override { m_numbers.dts4.renew(0); }
  void compute_dts5() override { m_numbers.dts5.renew(0); }
  void compute_dts6() override { m_numbers.dts6.renew(0); }
  int get_actual_chains_of_cv_verts() const override { return 0; }
  void compute_dfs0() override { m_numbers.dfs0.renew(get_dts3() == 0); }
  void compute_dfs1() override {}
  void classify_face() override {}
};

/// The view of a face, owned by the caller; null for one without a surface.
FR_API AFR_FACE* make_afr_face(const MOD_FACE& face);
