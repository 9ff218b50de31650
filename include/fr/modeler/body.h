#pragma once

#include <vector>

#include "fr/modeler/face.h"

/// Which suppression route runs first on a body.
enum class eFRDeleteFaceOption {
  smartFirst = 0,
  smartOnly = 1,
  modelerOnly = 2,
  smartThenModeler = 3,
  modelerThenSmart = 4,
};

/// A solid, a sheet (open faces) or a wire (edges only), with any number of lumps.
class FR_API MOD_BODY : public FRENTITYBASE {
 public:
  FR_HANDLE_MEMBERS(MOD_BODY, FRBODY, MDLBody, BodyRecord)
  MOD_ENT entity() const { return MOD_ENT(*this); }

  // Contents, in the body's fixed order.
  int all_faces(MODENT_LIST& out) const;
  int GetAllFaces(MODENT_LIST& out) const { return all_faces(out); }
  int all_edges(MODENT_LIST& out) const;
  int GetAllEdges(MODENT_LIST& out) const { return all_edges(out); }
  int all_vertices(MODENT_LIST& out) const;
  int GetAllVertices(MODENT_LIST& out) const { return all_vertices(out); }
  int num_faces() const;
  MOD_FACE face() const;
  MOD_FACE GetFirstFace() const { return face(); }

  // Measures.
  FRBox get_box() const;
  FRBox GetBox() const { return get_box(); }
  int volume(double& v) const;
  int get_mass_properties(FRPosition* centre, double* volume = nullptr, double* area = nullptr, double* mass = nullptr,
                          double* ixx = nullptr, double* iyy = nullptr, double* izz = nullptr, double* ixy = nullptr,
                          double* iyz = nullptr, double* izx = nullptr) const;

  // Checks.
  int mil_check(int& valid) const;
  int MILCheck(int& valid) const { return mil_check(valid); }
  int check() const;

  // Copy, placement, life.
  MOD_BODY copy() const;
  int transform(const FRTransf& t);
  int Transform(const FRTransf& t) { return transform(t); }
  int alignToAxis(const FRPosition& point, const FRUnitVector& axis, FRTransf& toOrigin, FRTransf& toX);
  int fix_transf();
  void AddReference();
  void reverse();
  void delete_body();
  void DeleteBody() { delete_body(); }

  // Booleans and sections. On success the tool is consumed.
  int unite(const MOD_BODY& tool, MODENT_LIST* touched = nullptr);
  int subtract(const MOD_BODY& tool, MODENT_LIST* results = nullptr, MODENT_LIST* touched = nullptr);
  int section(const FRPosition& p, const FRUnitVector& n, MODENT_LIST& front, MODENT_LIST& back) const;
  int Section(const FRPosition& p, const FRUnitVector& n, MODENT_LIST& front, MODENT_LIST& back) const {
    return section(p, n, front, back);
  }
  int GetIntersectionEdges(const MOD_BODY& other, MODENT_LIST& edges, MOD_BODY& result) const;

  // Removing and reshaping faces.
  int delete_faces_heal(const MODENT_LIST& faces);
  int delete_faces_heal_loop_independent(const MODENT_LIST& faces);
  int delete_blends(const MODENT_LIST& faces);
  MOD_BODY create_solid(const MODENT_LIST& faces, int mode);
  int taper_faces(const MODENT_LIST& faces, const FRPosition& p, const FRUnitVector& d, double angle);

  /// Prism of a planar sheet with all its loops. Positive draft widens it along `v`.
  int Sweep(const FRVector& v, double draft, MOD_BODY& result) const;

  // Flags, copied with the body.
  eFRDeleteFaceOption GetSuppressionOrderType() const;
  void SetSuppressionOrderType(eFRDeleteFaceOption order);
  int GetRemoveFaceFlag() const;
  void SetRemoveFaceFlag(int flag);
  void SetMergedCaseFlag(int flag);

  /// With three lists (faces, edges, vertices): announces what will change. With null:
  /// closes the attempt; 1 when the changed records are consistent.
  int Stamp(MODENT_LIST* lists);
};
using MILBody = MOD_BODY;

/// Topology and geometry check of one face or a one-face body; `errors` is set, not added to.
FR_API int MDLCheckTopology(const MOD_ENT& entity, int& errors);

/// Undo marks on bodies. An attempt that edits step by step sets a mark, edits, and
/// keeps or takes back everything. Marks on one body nest.
class FR_API MilRollback {
 public:
  MilRollback() = default;
  MilRollback(const MilRollback&) = delete;
  MilRollback& operator=(const MilRollback&) = delete;
  /// Ends any mark the object still holds, keeping the bodies as they are.
  ~MilRollback();

  int SetMark(const MOD_BODY& body);
  /// Returns the body to the mark, with the same records; the mark stays usable.
  int Rollback(const MOD_BODY& body);
  /// Ends recording and keeps the present state.
  int DeleteMark(const MOD_BODY& body);
  int IsRollback(const MOD_BODY& body) const;

 private:
  struct Mark {
    MOD_BODY body;
    int serial;
  };
  std::vector<Mark> m_marks;
};
