#pragma once

#include <memory>

#include "fr/cfl/geometry.h"
#include "fr/foundation.h"
#include "fr/modeler.h"

class CflLeafChain;

/// What a coedge of a blend face is: 1 to 5 are kinds of support, in the priority order
/// 1, 4, 2, 3, 5. Cross and mitter coedges are so on both sides of their edge.
enum class CflCoedgeType {
  None = 0,
  Support1 = 1,
  Support2 = 2,
  Support3 = 3,
  Support4 = 4,
  Support5 = 5,
  Cross = 6,
  Mitter = 7,
};

FR_API int IsCflSupportCoedgeType(CflCoedgeType type);
/// Whether relations between features are followed across a support of this kind.
FR_API int IsCflRelationSupportType(CflCoedgeType type);

enum class CflFeatureType { None = 0, Fillet = 1, Chamfer = 2 };
enum class CflTopolType { None = 0, Edge = 1, Vertex = 2 };

/// Where a fillet or chamfer lies on the body: its face, the spring coedges along which
/// it meets its two supports, its cross and mitter ends, and the faces across them.
class FR_API CflFeatureData {
 public:
  CflFeatureData(const AFREntList<FRFACE>& faces, const AFREntList<FRCOEDGE>& springCoedges1,
                 const AFREntList<FRCOEDGE>& springCoedges2, const AFREntList<FRCOEDGE>& crossCoedges,
                 const AFREntList<FRCOEDGE>& mitterCoedges);
  /// The copy that a feature makes of its record: points are those of the body as it is now.
  explicit CflFeatureData(const CflFeatureData* source);

  AFREntList<FRFACE> GetFaceList() const { return m_faces; }
  FRFACE GetFace() const { return m_faces[0]; }
  FRBODY GetBody() const { return m_body; }
  const AFREntList<FRFACE>& GetSpringFaces1() const { return m_sides[0].faces; }
  const AFREntList<FRFACE>& GetSpringFaces2() const { return m_sides[1].faces; }
  const AFREntList<FRFACE>& GetCrossFaces() const { return m_crossFaces; }
  const AFREntList<FRFACE>& GetMitterFaces() const { return m_mitterFaces; }
  const AFREntList<FRCOEDGE>& GetSpringCoedges1() const { return m_sides[0].coedges; }
  const AFREntList<FRCOEDGE>& GetSpringCoedges2() const { return m_sides[1].coedges; }
  const AFREntList<FRCOEDGE>& GetCrossCoedges() const { return m_crossCoedges; }
  const AFREntList<FRCOEDGE>& GetMitterCoedges() const { return m_mitterCoedges; }
  void GetMidPtsOfSpringCoedges(double middle1[3], double middle2[3]) const;

  int IsInteracting() const { return m_interacting == 1; }
  void SetInteracting(int interacting) { m_interacting = interacting; }
  int IsDangling() const { return m_dangling == 1; }
  void SetDangling(int dangling) { m_dangling = dangling; }
  CflCoedgeType GetSupportCoedgeType1() const { return m_sides[0].type; }
  CflCoedgeType GetSupportCoedgeType2() const { return m_sides[1].type; }
  void SetSupportCoedgeType1(CflCoedgeType type) { m_sides[0].type = type; }
  void SetSupportCoedgeType2(CflCoedgeType type) { m_sides[1].type = type; }
  /// 1 or 2, 0 until set.
  int GetPrimarySupport() const { return m_primarySupport; }
  void SetPrimarySupport(int side) { m_primarySupport = side; }
  /// 1 unless both sides lean on supports of kind 1 or 4.
  int IsCliff() const;

  void AddFace(const FRFACE& face) { m_faces.AddUnique(face); }
  void AddSpringCoedge1(const FRCOEDGE& coedge) { m_sides[0].coedges.AddUnique(coedge); }
  void AddSpringCoedge2(const FRCOEDGE& coedge) { m_sides[1].coedges.AddUnique(coedge); }
  /// Replaces the spring faces of side 1 or 2.
  void SetSpringFaces(int side, const AFREntList<FRFACE>& faces) {
    if (side == 1 || side == 2) m_sides[side - 1].faces = faces;
  }

  /// After an edit of the body: forgets what it no longer holds and finds the faces across anew.
  void Update();
  /// After a suppression: finds the faces that now stand where the supports stood.
  void UpdateSupportFaces();

 private:
  struct Side {
    AFREntList<FRCOEDGE> coedges;
    AFREntList<FRFACE> faces;
    CflCoedgeType type = CflCoedgeType::Support1;
    FRPosition springMiddle;
    FRPosition supportPoint{-10000.0, -10000.0, -10000.0};  // a point on the first face
  };

  void FindBodyAndPoints();

  FRBODY m_body;
  AFREntList<FRFACE> m_faces;
  Side m_sides[2];
  AFREntList<FRCOEDGE> m_crossCoedges;
  AFREntList<FRFACE> m_crossFaces;
  AFREntList<FRCOEDGE> m_mitterCoedges;
  AFREntList<FRFACE> m_mitterFaces;
  int m_interacting = 0;
  int m_dangling = 0;
  int m_primarySupport = 0;
};

/// The sharp edge that a fillet or chamfer stands for, with the two faces that meet there.
class FR_API CflEdgeFeature {
 public:
  CflEdgeFeature() = default;
  /// `side` 0 takes the face across the edge's own coedge first, any other value the own one.
  CflEdgeFeature(const FREDGE& edge, int side);

  /// Forgets the edge and its faces; points and numbers stay.
  void Nullify();
  FREDGE GetEdge() const { return m_edge; }
  FRFACE GetFace1() const { return m_faces[0]; }
  FRFACE GetFace2() const { return m_faces[1]; }
  void GetPoint(double point[3]) const;
  void GetFacePoint1(double point[3]) const;
  void GetFacePoint2(double point[3]) const;
  void SetPoint(const double point[3]);
  int GetPrimarySupport() const { return m_primarySupport; }
  void SetPrimarySupport(int side) { m_primarySupport = side; }
  int GetSupportSide() const { return m_supportSide; }
  void SetSupportSide(int side) { m_supportSide = side; }
  double GetLength() const { return m_length; }

 private:
  FREDGE m_edge;
  FRPosition m_point;
  FRFACE m_faces[2];
  FRPosition m_facePoints[2];
  int m_primarySupport = 0;
  int m_supportSide = 0;
  double m_length = 0;
};

/// The sharp edges of one feature, owned by it. Recognition leaves the tree empty;
/// suppression and parameterisation fill it.
class FR_API CflTreeData {
 public:
  CflTreeData() = default;
  explicit CflTreeData(const CflTreeData* source);
  CflTreeData(const CflTreeData& source) : CflTreeData(&source) {}
  CflTreeData& operator=(const CflTreeData& source);
  ~CflTreeData();

  void AddEdgeFeature(CflEdgeFeature* record) { m_edges.Append(record); }
  AFRList<CflEdgeFeature*> GetEdgeFeatures() const { return m_edges; }
  CflEdgeFeature* GetEdgeFeature(const FREDGE& edge) const;
  /// Nullifies the first record of the edge, which stays in the tree.
  void RemoveEdge(const FREDGE& edge);
  AFREntList<FREDGE> GetEdgeList() const;

 private:
  AFRList<CflEdgeFeature*> m_edges;
};

/// One recognised fillet or chamfer face. It owns its geometry, topology and edge tree,
/// but neither the features it is related to nor its chain.
class FR_API CflFeature : public FRFeature {
 public:
  CflFeature(CflFeatureType type, CflTopolType topolType, CflFeatureData* topology, CflGeom* geometry,
             CflTreeData* tree);
  CflFeature(const CflFeature& other);
  CflFeature& operator=(const CflFeature& other);
  /// A copy to keep: without relations, chain and named values.
  CflFeature* Copy() const;

  CflFeatureType GetType() const { return m_type; }
  CflTopolType GetTopolType() const { return m_topolType; }
  CflGeom* GetGeom() const { return m_geometry.get(); }
  CflFeatureData* GetFeatureData() const { return m_topology.get(); }
  CflTreeData* GetTreeData() const { return m_tree.get(); }
  /// Null again once the chain has been deleted.
  CflLeafChain* GetChain() const { return m_chain.Get(); }
  void SetChain(CflLeafChain* chain);
  int IsSuppressed() const { return m_suppressed == 1; }
  void SetSuppressed(int suppressed) { m_suppressed = suppressed; }
  int IsOriented() const { return m_oriented; }
  void SetOrientation(int oriented) { m_oriented = oriented; }

  // Related features that still live.
  AFRList<CflFeature*> GetChildFeatures() const { return m_children.Living(); }
  AFRList<CflFeature*> GetParentFeatures() const { return m_parents.Living(); }
  AFRList<CflFeature*> GetCrossFeatures() const { return m_cross.Living(); }
  AFRList<CflFeature*> GetMitterFeatures() const { return m_mitter.Living(); }
  void AddChildFeature(CflFeature* feature) { m_children.AddUnique(feature); }
  void AddParentFeature(CflFeature* feature) { m_parents.AddUnique(feature); }
  void AddCrossFeature(CflFeature* feature) { m_cross.AddUnique(feature); }
  void AddMitterFeature(CflFeature* feature) { m_mitter.AddUnique(feature); }

 private:
  void TakeParts(const CflFeature& other);

  CflFeatureType m_type;
  CflTopolType m_topolType;
  std::unique_ptr<CflGeom> m_geometry;
  std::unique_ptr<CflFeatureData> m_topology;
  std::unique_ptr<CflTreeData> m_tree;  // never null
  FRWatched<CflLeafChain> m_chain;
  FRWatchedList<CflFeature> m_children, m_parents, m_cross, m_mitter;
  int m_suppressed = 0;
  int m_oriented = 0;
};
