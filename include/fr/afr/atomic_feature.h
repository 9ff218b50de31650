#pragma once

#include <cstdio>
#include <memory>
#include <vector>

#include "fr/afr/face.h"
#include "fr/topology/volume_feature.h"

class INTER_FEA;

enum FEA_TYPE : int {
  FEA_BASE = 0,  // what the part was before its features
  FEA_HOLE = 1,  // pockets, holes and bosses
  FEA_SLOT = 2,
  FEA_CORNER_SLOT = 3,
  FEA_VIRTUAL_HOLE = 4,  // its far end lies beyond the walls
  FEA_VIRTUAL_SLOT = 5,
  FEA_VIRTUAL_CORNER_SLOT = 6,
  FEA_GENERIC_HOLE = 7,
};

enum FEA_SUB_TYPE : int {
  FEA_BLIND = 0,
  FEA_DOUBLE_BLIND = 1,  // both ends are its own; a base that is a prism
  FEA_THROUGH = 2,
  FEA_ANY_BASE = 3,
};

/// How a feature's solid was made.
enum SOLID_CREATION_METHOD : int {
  FEA_SOLID_NONE = 0,
  FEA_SOLID_SWEPT = 1,
  FEA_SOLID_TRIED = 2,  // nothing was found to make one
  FEA_SOLID_FROM_REMOVAL = 3,
};

/// How a face takes part in the feature's solid.
struct FR_API FEA_SOLID_INFO {
  FEA_SOLID_INFO() = default;
  FEA_SOLID_INFO(const FEA_SOLID_INFO&) = delete;
  FEA_SOLID_INFO& operator=(const FEA_SOLID_INFO&) = delete;
  ~FEA_SOLID_INFO();

  int goes_on = 0;      // beyond the solid
  int is_reversed = 0;  // looks the other way there
  int is_whole = 0;
  // For the host, which makes them with new and leaves them to the record.
  AFR_Lin_List* first_list = nullptr;
  AFR_Lin_List* second_list = nullptr;
  int is_doubled = 0;  // another face closes the same end
};

/// A face of a feature, in the list of the faces that have the same part in it.
struct FR_API FEA_FACE {
  FEA_FACE(const MOD_FACE& face, const MOD_FACE& secondFace, AFR_FACE_TYPE type)
      : face(face), second_face(secondFace), type(type), solid_info(new FEA_SOLID_INFO) {}

  // Nothing happens to an entry that lost its record.
  void set_goes_on(int goesOn) {
    if (solid_info) solid_info->goes_on = goesOn;
  }
  void set_is_reversed(int isReversed) {
    if (solid_info) solid_info->is_reversed = isReversed;
  }
  void set_is_whole(int isWhole) {
    if (solid_info) solid_info->is_whole = isWhole;
  }
  void set_is_doubled() {
    if (solid_info) solid_info->is_doubled = 1;
  }

  MOD_FACE face;         // of the part
  MOD_FACE second_face;  // of the feature's solid; null without one
  AFR_FACE_TYPE type;
  FEA_FACE* next = nullptr;
  std::unique_ptr<FEA_SOLID_INFO> solid_info;
  MODENT_LIST first_entities, second_entities;  // for the host
};

/// A feature that recognition took off a body: the faces that bound it, its volume, and how it
/// meets other features. "Created" faces came into being with it, "shared" ones bound the rest of
/// the part as well.
class FR_API ATOMIC_FORM_FEATURE {
 public:
  explicit ATOMIC_FORM_FEATURE(int id = 0) : m_id(id) {}
  /// Takes over two chains of faces made with new.
  ATOMIC_FORM_FEATURE(FEA_FACE* created, int numCreated, FEA_FACE* shared, int numShared, FEA_TYPE type,
                      FEA_SUB_TYPE subType, VOLUME_TYPE volume, int id);
  ATOMIC_FORM_FEATURE(const ATOMIC_FORM_FEATURE&) = delete;
  ATOMIC_FORM_FEATURE& operator=(const ATOMIC_FORM_FEATURE&) = delete;
  /// Deletes the solid too.
  ~ATOMIC_FORM_FEATURE();

  // The first face of each list; null without any.
  FEA_FACE* created_face() const { return m_created.first; }
  FEA_FACE* shared_face() const { return m_shared.first; }
  FEA_FACE* fillet_face() const { return m_fillets.first; }
  int num_cr_faces() const { return m_created.count; }
  int num_sh_faces() const { return m_shared.count; }
  int num_fillet_faces() const { return m_fillets.count; }

  FEA_FACE* add_to_crf_list(const MOD_FACE& face, AFR_FACE_TYPE type) { return m_created.Add(face, {}, type); }
  FEA_FACE* add_to_crf_list(const MOD_FACE& face, const MOD_FACE& secondFace, AFR_FACE_TYPE type) {
    return m_created.Add(face, secondFace, type);
  }
  FEA_FACE* add_to_shf_list(const MOD_FACE& face, AFR_FACE_TYPE type) { return m_shared.Add(face, {}, type); }
  FEA_FACE* add_to_shf_list(const MOD_FACE& face, const MOD_FACE& secondFace, AFR_FACE_TYPE type) {
    return m_shared.Add(face, secondFace, type);
  }
  FEA_FACE* add_to_fillet_list(const MOD_FACE& face, AFR_FACE_TYPE type) { return m_fillets.Add(face, {}, type); }
  FEA_FACE* add_to_fillet_list(const MOD_FACE& face, const MOD_FACE& secondFace, AFR_FACE_TYPE type) {
    return m_fillets.Add(face, secondFace, type);
  }

  /// `mode` 0 looks among the created and then the shared faces, 1 and 2 only among one of them.
  FEA_FACE* lookup(const MOD_FACE& face, int mode) const;
  void openside_feafaces(AFR_Lin_List& faces) const;

  /// The faces between which the feature lies, null where it has none. The first is the floor of a
  /// depression and the top of a protrusion.
  MOD_FACE* fir_end_face() const;
  MOD_FACE* sec_end_face() const;
  FEA_FACE* fir_end_feaface() const;
  FEA_FACE* sec_end_feaface() const;
  FEA_FACE* top_end_feaface() const { return m_volume ? fir_end_feaface() : sec_end_feaface(); }
  FEA_FACE* bottom_end_feaface() const { return m_volume ? sec_end_feaface() : fir_end_feaface(); }
  /// 0 when more than one side of the feature is open.
  int single_opening() const;

  /// Works out how each face takes part in the solid.
  void init_solid_creation_info();

  FEA_TYPE get_feature_type() const { return m_type; }
  void set_type(FEA_TYPE type) { m_type = type; }
  FEA_SUB_TYPE get_feature_sub_type() const { return m_subType; }
  void set_subtype(FEA_SUB_TYPE subType) { m_subType = subType; }
  VOLUME_TYPE get_volume_type() const { return m_volume; }
  void set_volumetype(VOLUME_TYPE volume) { m_volume = volume; }
  SOLID_CREATION_METHOD get_solid_creation_method() const { return m_method; }
  void set_solid_creation_method(SOLID_CREATION_METHOD method) { m_method = method; }
  /// The solid belongs to the feature, the one that it had before to the caller.
  MOD_BODY get_solid() const { return m_solid; }
  void set_solid(const MOD_BODY& solid) { m_solid = solid; }
  int get_feature_id() const { return m_id; }
  /// Above 0 for a part of a chain of holes that was broken up; -1 for a chain that was kept.
  int get_brkchain_id() const { return m_brkchainId; }
  void set_brkchain_id(int id) { m_brkchainId = id; }
  /// Several holes on one axis, one behind the other.
  int is_coax_hole() const { return m_isCoaxHole; }
  void set_coax_hole_flag(int isCoaxHole) { m_isCoaxHole = isCoaxHole; }
  int get_apex_cone() const { return m_isApexCone; }
  int set_apex_cone(int isApexCone) { return m_isApexCone = isApexCone; }
  /// Whether the first end, swept along the walls, makes the solid, and the angle of the walls to it.
  int is_swept() const { return m_isSwept; }
  double get_sweep_angle() const { return m_sweepAngle; }
  void set_sweep_info(int isSwept, double angle) {
    m_isSwept = isSwept;
    m_sweepAngle = angle;
  }

  /// The newest interaction with another feature.
  INTER_FEA* inter_feature() const { return m_interactions; }
  /// Takes the interaction over; 0 for null.
  int add_adj_fea(INTER_FEA* interaction);

  /// Writes nothing: the faces and numbers of a body are in its own table.
  void debug(FILE* file) const;

 private:
  struct Chain {
    FEA_FACE* first = nullptr;
    FEA_FACE* last = nullptr;
    int count = 0;

    ~Chain();
    FEA_FACE* Add(const MOD_FACE& face, const MOD_FACE& secondFace, AFR_FACE_TYPE type);
    void TakeOver(FEA_FACE* faces);
  };

  Chain m_created, m_shared, m_fillets;
  FEA_TYPE m_type = FEA_HOLE;
  FEA_SUB_TYPE m_subType = FEA_DOUBLE_BLIND;
  VOLUME_TYPE m_volume = FEA_PROTRUSION;
  SOLID_CREATION_METHOD m_method = FEA_SOLID_NONE;
  MOD_BODY m_solid;
  int m_id;
  int m_brkchainId = 0;
  int m_isCoaxHole = 0;
  int m_isApexCone = 0;
  int m_isSwept = 1;
  double m_sweepAngle = 0.0;
  INTER_FEA* m_interactions = nullptr;
};

/// 1 for a feature that can be broken up into the holes on its axis.
FR_API int is_coax_hole_chain(const ATOMIC_FORM_FEATURE* feature);

/// What a face of one feature is to another that it also bounds. The first four make the other
/// feature a parent: it was there first.
enum INTER_TYPE : int {
  INTER_END_ON_WALL = 0,
  INTER_END_ON_BASE = 1,
  INTER_OPEN_SIDE_ON_WALL = 2,
  INTER_OPEN_SIDE_ON_BASE = 3,
  INTER_WALL_UNDER_END = 4,
  INTER_BASE_UNDER_END = 5,
  INTER_WALL_UNDER_OPEN_SIDE = 6,
  INTER_BASE_UNDER_OPEN_SIDE = 7,
  INTER_NONE = 8,
};

/// How a feature meets another one.
class FR_API INTER_FEA {
 public:
  INTER_FEA() = default;
  /// `faces`: the FEA_FACEs that lie on both, which stay their feature's.
  INTER_FEA(ATOMIC_FORM_FEATURE* aff, const AFR_Lin_List& faces, INTER_TYPE type, INTER_FEA* next)
      : m_aff(aff), m_faces(faces), m_next(next), m_type(type) {}

  ATOMIC_FORM_FEATURE* aff() const { return m_aff; }
  AFR_Lin_List& com_faces() { return m_faces; }
  const AFR_Lin_List& com_faces() const { return m_faces; }
  INTER_FEA* next() const { return m_next; }
  INTER_TYPE get_inter_type() const { return m_type; }
  int is_parent() const { return m_type <= INTER_OPEN_SIDE_ON_BASE; }

 private:
  friend class ATOMIC_FORM_FEATURE;

  ATOMIC_FORM_FEATURE* m_aff = nullptr;
  AFR_Lin_List m_faces;
  INTER_FEA* m_next = nullptr;
  INTER_TYPE m_type = INTER_NONE;
};
