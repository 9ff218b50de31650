#pragma once

#include <array>
#include <cstdio>
#include <memory>

#include "fr/modeler.h"

// Records in which a host keeps the fillets and chamfers of a part, "chamfils", while it takes
// them off and puts them back. The host makes a record for each blend face and attaches it to
// the face; from then on the library owns it.

enum AfrChamfilType : int { AFR_FILLET = 1, AFR_CHAMFER = 2 };

/// What the blend lies on.
enum AfrChamfilPos : int { AFR_CHAMFIL_ON_EDGE = 0, AFR_CHAMFIL_ON_CLIFF = 1, AFR_CHAMFIL_ON_VERTEX = 2 };

enum AfrChamfilStatus : int {
  AFR_CHAMFIL_PRESENT = 0,
  AFR_CHAMFIL_TO_SUPPRESS = 1,
  AFR_CHAMFIL_SUPPRESSED = 2,
  AFR_CHAMFIL_TO_RESTORE = 4,
};

/// What the blend was made on. The library only keeps it.
enum AfrChamfilParentType : int { AFR_CHAMFIL_NO_PARENT = 0, AFR_CHAMFIL_PARENT_EDGE = 1, AFR_CHAMFIL_PARENT_FACE = 2 };

class FR_API AfrChamfil {
 public:
  /// `coedge1` and `coedge2` are those of the face along the two faces that it joins.
  AfrChamfil(const MOD_FACE& face, const MOD_COEDGE& coedge1, const MOD_COEDGE& coedge2, AfrChamfilPos position);
  virtual ~AfrChamfil();

  virtual AfrChamfilType TypeOfFillet() const = 0;
  virtual int GetParamCount() const = 0;
  /// To be released with delete[]; null for an index out of range.
  virtual char* GetParamName(int index) const = 0;
  virtual double GetParamVal(int index) const = 0;
  virtual void DebugDump(FILE* file) const;

  /// Null once the record has moved to the edge that the suppressed blend left.
  MOD_FACE GetOwnerFacePtr() const { return m_face; }
  MOD_EDGE GetOwnerEdgePtr() const { return m_edge; }
  /// A sheet of the blend face as it was, which lives as long as the record and its copies.
  MOD_BODY GetCopyFaceBody() const { return m_faceCopy ? *m_faceCopy : MOD_BODY(); }
  MOD_COEDGE get_adj_coedge1() const { return m_coedges[0]; }
  MOD_COEDGE get_adj_coedge2() const { return m_coedges[1]; }
  void UpdateOwnerFacePtr(const MOD_FACE& face) { m_face = face; }
  void UpdateOwnerEdgePtr(const MOD_EDGE& edge) { m_edge = edge; }
  /// Moves the record from its face to an edge.
  void MigrateToEdge(const MOD_EDGE& edge);
  void GetPointOnCreatedEdge(double& x, double& y, double& z) const;

  /// Of the edge that the blend replaced.
  int IsConcave() const { return m_concave; }
  void ComputeConcavity();
  void ReverseConcavity() { m_concave = m_concave != 1; }

  AfrChamfilPos GetChamfilPos() const { return m_position; }
  int IsVertex() const { return m_position == AFR_CHAMFIL_ON_VERTEX; }
  int IsCliffEdge() const { return m_cliff; }
  void SetCliffEdgeType(int cliff) { m_cliff = cliff; }
  AfrChamfilStatus GetStatus() const { return m_status; }
  void SetStatus(AfrChamfilStatus status) { m_status = status; }
  void EnableSuppress(int on) { m_status = on ? AFR_CHAMFIL_TO_SUPPRESS : AFR_CHAMFIL_PRESENT; }
  void EnableRestore(int on) { m_status = on ? AFR_CHAMFIL_TO_RESTORE : AFR_CHAMFIL_SUPPRESSED; }
  AfrChamfilParentType GetParentType() const { return m_parentType; }
  void UpdateParentType(AfrChamfilParentType type) { m_parentType = type; }

  /// Finds the chamfils next to this one, for the list that GetAdjacentChamfils returns.
  void Initialize();
  AFR_Lin_List GetAdjacentChamfils() const { return m_adjacent; }
  int GetAdjacentChamfilsListCount() const { return m_adjacent.num_entry(); }
  // The faces across the blend face's border, once for each edge; the lists are emptied first.
  void GetAdjacentChamfilFaces(MODENT_LIST& faces) const;
  void GetAdjacentNonChamfilFaces(MODENT_LIST& faces) const;
  void GetAdjacentChamfilsOnFaces(AFR_Lin_List& chamfils) const;

  // The host's own data. The record stays away from it.
  void SetUserData(void* data) { m_userData = data; }
  void GetUserData(void*& data) const { data = m_userData; }
  void setIncluded(int included) { m_included = included; }
  int isIncluded() const { return m_included; }
  void SetIsDeemedVertexChmfil(int deemed) { m_deemedVertex = deemed; }
  int IsDeemedVertexChmfil() const { return m_deemedVertex; }
  /// Tells the face of the record apart after it moved to an edge.
  long GetOrigChamFilFaceData() const { return m_faceKey; }

 protected:
  virtual void SetParams() = 0;

 private:
  MOD_FACE m_face;
  MOD_EDGE m_edge;
  std::shared_ptr<MOD_BODY> m_faceCopy;
  std::array<MOD_COEDGE, 2> m_coedges;
  AfrChamfilPos m_position;
  int m_concave = 0;
  int m_cliff;
  AfrChamfilStatus m_status = AFR_CHAMFIL_PRESENT;
  AfrChamfilParentType m_parentType = AFR_CHAMFIL_NO_PARENT;
  AFR_Lin_List m_adjacent;
  void* m_userData = nullptr;
  long m_faceKey;
  FRPosition m_createdEdgePoint;
  int m_included = 0;
  int m_deemedVertex = 0;
};

/// With its radius at either end, -1 where the face is flat.
class FR_API AfrFillet : public AfrChamfil {
 public:
  AfrFillet(const MOD_FACE& face, const MOD_COEDGE& coedge1, const MOD_COEDGE& coedge2, AfrChamfilPos position);

  AfrChamfilType TypeOfFillet() const override { return AFR_FILLET; }
  int GetParamCount() const override { return 2; }
  char* GetParamName(int index) const override;
  double GetParamVal(int index) const override;

 protected:
  void SetParams() override;

 private:
  double m_minRadius = -1.0;
  double m_maxRadius = -1.0;
};

/// With its angle to one of the faces that it joins and the stretch that it takes off it, both
/// -1 when they cannot be told.
class FR_API AfrChamfer : public AfrChamfil {
 public:
  AfrChamfer(const MOD_FACE& face, const MOD_COEDGE& coedge1, const MOD_COEDGE& coedge2, AfrChamfilPos position);

  AfrChamfilType TypeOfFillet() const override { return AFR_CHAMFER; }
  int GetParamCount() const override { return 2; }
  char* GetParamName(int index) const override;
  double GetParamVal(int index) const override;

  /// Measures from a planar face; with `flip` from the other one, if that is planar too.
  void RecomputeParams(int flip);
  FRUnitVector GetParamReferenceNormal() const { return m_referenceNormal; }
  FRPosition GetParamReferencePos() const { return m_referencePoint; }

 protected:
  void SetParams() override { RecomputeParams(0); }

 private:
  double m_angle = -1.0;
  double m_offset = -1.0;
  FRUnitVector m_referenceNormal;
  FRPosition m_referencePoint;
};

/// Coedges that a host treats as one.
class FR_API AfrCflCombinedCoedge {
 public:
  AfrCflCombinedCoedge() = default;
  explicit AfrCflCombinedCoedge(const MODENT_LIST& coedges);

  MOD_COEDGE getCoedge(int index) const { return MOD_COEDGE(m_coedges[index]); }
  int numConstituentCoedges() const { return m_coedges.num_ents(); }
  double length() const { return m_length; }

 private:
  MODENT_LIST m_coedges;
  double m_length = 0.0;
};

// ---- marks on the host's entities

/// The record of a blend face, or of the edge that it moved to.
class FR_API ATTRIB_FILLET : public MOD_ATTRIB {
 public:
  ATTRIB_FILLET(const MOD_ENT& entity, const MOD_ATTRIB_DEF& type) : MOD_ATTRIB(entity, type) {}
  ~ATTRIB_FILLET() override;
  AfrChamfil* chamfil = nullptr;
};

/// Marks an edge by being there.
class FR_API ATTRIB_OLDEDGE : public MOD_ATTRIB {
 public:
  using MOD_ATTRIB::MOD_ATTRIB;
  ~ATTRIB_OLDEDGE() override;
};

/// 0 while no attribute prefix is defined.
FR_API int afr_define_chamfil_attrib_types(const FRENTITY& anchor);
/// Records that are still attached go back to the host.
FR_API int afr_remove_chamfil_attrib_types();
FR_API void afr_define_fillet_attrib_type(const MOD_ENT& anchor);
FR_API void afr_define_oldedge_attrib_type(const MOD_ENT& anchor);
FR_API void afr_define_imprint_attrib_type(const MOD_ENT& anchor);
FR_API void afr_remove_imprint_attrib_def();

FR_API void attach_fillet_attrib(const MOD_FACE& face, AfrChamfil* chamfil);
FR_API void attach_fillet_attrib(const MOD_EDGE& edge, AfrChamfil* chamfil);
FR_API ATTRIB_FILLET* FindFilletAttrib(const MOD_FACE& face);
FR_API ATTRIB_FILLET* FindFilletAttrib(const MOD_EDGE& edge);
/// The record goes back to the host.
FR_API void delink_fillet_attrib(const MOD_FACE& face);
FR_API void delink_fillet_attrib(const MOD_EDGE& edge);
FR_API int attach_oldEdge_attrib(const MOD_EDGE& edge);
FR_API ATTRIB_OLDEDGE* FindOldEdgeAttrib(const MOD_EDGE& edge);

/// Deletes the records on the body's faces and edges.
FR_API void cleanup_fillet_attrib(const MOD_BODY& body);
/// Deletes all marks on any body, but no records; how many there were.
FR_API int delete_all_fillet_attribs();

// ---- what a host may implement to offer its fillets and chamfers to other parts of itself;
// the library neither implements nor calls these

class FR_API IAfrUnknown {
 public:
  virtual ~IAfrUnknown();
};

class FR_API IAfrChamfilManager : public IAfrUnknown {
 public:
  virtual int GetChamfils(const FRBODY& body, AFR_Lin_List& chamfils) = 0;
  virtual AfrChamfil* FindChamfil(const FRFACE& face) = 0;
};

class FR_API IAfrSuppressChamfil : public IAfrUnknown {
 public:
  virtual int Suppress(const FRBODY& body, AFR_Lin_List& chamfils) = 0;
  virtual int Restore(const FRBODY& body, AFR_Lin_List& chamfils) = 0;
};

/// The same with the user's choice of chamfils.
class FR_API IAfrExpoChamfilManager : public IAfrChamfilManager {
 public:
  virtual int SetIncluded(AfrChamfil* chamfil, int included) = 0;
};

/// The same for what the user chose.
class FR_API IAfrExpoSuppressChamfil : public IAfrSuppressChamfil {
 public:
  virtual int SuppressIncluded(const FRBODY& body) = 0;
  virtual int RestoreIncluded(const FRBODY& body) = 0;
};

class FR_API IAfrClassFactory : public IAfrUnknown {
 public:
  virtual IAfrChamfilManager* CreateChamfilManager() = 0;
  virtual IAfrSuppressChamfil* CreateSuppressChamfil() = 0;
};
