#pragma once

#include <memory>
#include <vector>

#include "cfl/cache/edge_point_frame.h"
#include "fr/cfl/feature.h"

// What the recognisers know of the faces and edges around them. They ask the same local
// questions again and again, and leave marks for one another, so the answers hang on the
// body as attributes during one recognition run. Two light views reach them: CflCoedge and
// CflFace. Nothing here watches the body: recognition doesn't edit it.

/// The two sides of an edge. The coedge that was asked for first is side 0.
struct CflCoedgeData {
  struct Side {
    MOD_COEDGE coedge;
    CflEdgePointFrame middle;
    CflCoedgeType type = CflCoedgeType::None;
    double value = 0.0;
  };
  Side sides[2];
  int edgeMark = 0;  // a bend
  int edgeFlag = 1;  // which side of a fillet face a spring belongs to
  int smooth = -1;   // -1 until asked

  const CflEdgePointFrame& Middle(int side);
  double GetMidAngle();
  double GetStartAngle() const;
  double GetEndAngle() const;
  int IsSmooth();
};

class CflEdgeAttrib : public MOD_ATTRIB {
 public:
  using MOD_ATTRIB::MOD_ATTRIB;
  CflCoedgeData* GetCoedgeData(const MOD_COEDGE& coedge);

 private:
  std::vector<std::unique_ptr<CflCoedgeData>> m_records;  // one, but for edges of more than two faces
};

/// How a face curves along its two parameter directions, over all of its outer boundary.
struct CflFaceCurvatureInfo {
  double meanU = 0, meanV = 0;
  int constantU = 0, constantV = 0;
  int computed = 0;

  /// 1 or 2: the direction, u or v, in which the section across the face is an arc.
  int GetCircularDirection() const;
  double GetMeanCurvature(int direction) const { return direction == 1 ? meanU : meanV; }
  int IsConstant(int direction) const { return direction == 1 ? constantU : constantV; }
};

class CflFaceAttrib : public MOD_ATTRIB {
 public:
  using MOD_ATTRIB::MOD_ATTRIB;

  CflTopolType topolType = CflTopolType::None;
  int fillet = -1;  // -1 not tested, 0 no, 1 yes
  int chamfer = -1;
  double angle = 0.0;  // between the supports' normals
  CflFaceCurvatureInfo curvature;
};

class CflFace;
class CflCoedge;
using CflCoedgeList = std::vector<CflCoedge>;

/// A coedge with the cache of its edge.
class CflCoedge {
 public:
  CflCoedge() = default;
  CflCoedge(const MOD_COEDGE& coedge);

  const MOD_COEDGE& Get() const { return m_coedge; }
  bool IsNull() const { return m_coedge.isNULL() != 0; }
  CflCoedge Partner() const { return {m_coedge.partner(), m_cache}; }
  CflCoedge Next() const { return m_coedge.next(); }
  CflCoedge Previous() const { return m_coedge.previous(); }
  CflCoedge Neighbour(int direction) const { return direction == 1 ? Next() : Previous(); }
  CflFace OwnerFace() const;
  bool operator==(const CflCoedge& other) const { return m_coedge == other.m_coedge; }
  bool operator!=(const CflCoedge& other) const { return m_coedge != other.m_coedge; }
  int IsInList(const CflCoedgeList& list) const;

  // Marks that one test leaves for the next. Types of support belong to this side of the
  // edge, cross and mitter to both.
  CflCoedgeType GetCoedgeType() const { return OwnSide() ? OwnSide()->type : CflCoedgeType::None; }
  void SetCoedgeType(CflCoedgeType type) const;
  void SetSupportType1() const { SetCoedgeType(CflCoedgeType::Support1); }
  void ClearCoedgeType() const { SetCoedgeType(CflCoedgeType::None); }
  void SetCrossCoedge() const { SetBothSides(CflCoedgeType::Cross); }
  void SetMitterCoedge() const { SetBothSides(CflCoedgeType::Mitter); }
  int IsSupportType1() const { return GetCoedgeType() == CflCoedgeType::Support1; }
  int IsEitherSideType1() const;
  int IsCrossCoedge() const { return GetCoedgeType() == CflCoedgeType::Cross; }
  int IsMitterCoedge() const { return GetCoedgeType() == CflCoedgeType::Mitter; }
  void SetEdgeMark(int mark) const;
  int IsEdgeMarked() const { return Record() && Record()->edgeMark > 0; }
  void SetEdgeFlag(int flag) const;
  int GetEdgeFlag() const { return !Record() || Record()->edgeFlag != 0; }
  double GetSideValue() const { return OwnSide() ? OwnSide()->value : 0.0; }
  void SetSideValue(double value) const;

  // Measures of the edge.
  int IsSmooth() const { return Record() && Record()->IsSmooth(); }
  double GetMidAngle() const { return Record() ? Record()->GetMidAngle() : 0.0; }
  double GetStartAngle() const { return Record() ? Record()->GetStartAngle() : 0.0; }
  double GetEndAngle() const { return Record() ? Record()->GetEndAngle() : 0.0; }

  /// The frame of this side's face at the middle of the edge; null without a cache.
  const CflEdgePointFrame* GetData() const;
  CflEdgePointFrame GetPointFrameAt(double parameter) const;
  /// Frames that stand for the whole coedge: of an open one the middle, of a closed one,
  /// whose middle is an accident of where it starts, points all round.
  std::vector<CflEdgePointFrame> GetSampleFrames() const;

  int IsIsoParametric() const;
  /// The farthest coedge of the list that runs against this one across the face.
  int FindOppositeCoedge(const CflCoedgeList& list, CflCoedge& opposite) const;
  /// How wide the face is from this coedge to the farthest of the list, straight across.
  double GetDistanceAcross(const CflCoedgeList& list, CflCoedge& farthest) const;
  /// The arc of the face's section nearest to this coedge.
  int GetEdgeArcRadius(double relativeTolerance, int samples, double& radius, FRPosition& point) const;
  /// The arc of the face's section through a point.
  int GetSectionArc(double relativeTolerance, int samples, const FRPosition& point, double& radius,
                    FRPosition* centre = nullptr, FRUnitVector* axis = nullptr) const;
  int GetClosestPoint(const FRPosition& position, FRPosition& closest) const;

 private:
  CflCoedge(const MOD_COEDGE& coedge, CflEdgeAttrib* cache) : m_coedge(coedge), m_cache(cache) {}
  CflCoedgeData* Record() const { return m_cache ? m_cache->GetCoedgeData(m_coedge) : nullptr; }
  int OwnIndex(const CflCoedgeData& record) const { return record.sides[0].coedge == m_coedge ? 0 : 1; }
  CflCoedgeData::Side* OwnSide() const;
  void SetBothSides(CflCoedgeType type) const;

  MOD_COEDGE m_coedge;
  CflEdgeAttrib* m_cache = nullptr;
};

/// A face with its cache.
class CflFace {
 public:
  CflFace() = default;
  CflFace(const MOD_FACE& face);

  const MOD_FACE& Get() const { return m_face; }
  bool operator==(const CflFace& other) const { return m_cache == other.m_cache; }
  int IsInList(const std::vector<CflFace>& list) const;

  CflTopolType GetTopolType() const { return m_cache ? m_cache->topolType : CflTopolType::None; }
  void SetTopolType(CflTopolType type) const { Set(&CflFaceAttrib::topolType, type); }
  int IsFillet() const { return m_cache && m_cache->fillet > 0; }
  int IsFilletTested() const { return m_cache && m_cache->fillet >= 0; }
  void SetFillet(int mark) const { Set(&CflFaceAttrib::fillet, mark); }
  int IsChamfer() const { return m_cache && m_cache->chamfer > 0; }
  int IsChamferTested() const { return m_cache && m_cache->chamfer >= 0; }
  void SetChamfer(int mark) const { Set(&CflFaceAttrib::chamfer, mark); }
  double GetAngle() const { return m_cache ? m_cache->angle : 0.0; }
  void SetAngle(double angle) const { Set(&CflFaceAttrib::angle, angle); }

  /// The coedges of every external loop, or of the only loop.
  CflCoedgeList GetOuterLoopCoedges() const;
  CflCoedgeList GetAllCoedges() const;
  CflCoedgeList GetCoedgesOfType(CflCoedgeType type) const;
  /// Best kinds of support first: 1, 4, 2, 3, 5.
  CflCoedgeList GetSupportCoedges() const;

  /// Worked out on the first request, with its arguments.
  const CflFaceCurvatureInfo& GetCurvatureInfo(double relativeTolerance, int samples) const;
  /// 1 when a blend of another kind goes on across an end.
  int IsDangling() const;
  /// A coedge along the support that carries on past an end, else along the simplest one;
  /// a null one when there is no support of kind 1.
  CflCoedge GetPrimarySupportCoedge() const;

 private:
  template <class T>
  void Set(T CflFaceAttrib::*member, T value) const {
    if (m_cache) m_cache->*member = value;
  }
  void ComputeCurvatureInfo(double relativeTolerance, int samples, CflFaceCurvatureInfo& info) const;

  MOD_FACE m_face;
  CflFaceAttrib* m_cache = nullptr;
};

CflCoedgeList CflGetSmoothCoedges(const CflCoedgeList& list);
CflCoedgeList CflFilterCoedgesByType(const CflCoedgeList& list, CflCoedgeType type);
AFREntList<FRCOEDGE> CflToEntityList(const CflCoedgeList& list);
/// Those that run with the first one across the face, and those that run against it.
void CflSplitCoedgesByDirection(const CflCoedgeList& list, CflCoedgeList& same, CflCoedgeList& opposite);
/// In loop order after `start`, which is none of them. 0 with the order unchanged when the
/// loop doesn't hold them all.
int CflOrderCoedgesAlongLoop(CflCoedgeList& list, const CflCoedge& start);

/// Every coedge of every loop.
void CflGetFaceCoedges(const MOD_FACE& face, MODENT_LIST& coedges);

/// Ends a recognition run. It costs as much as the run touched, however large the body is.
void CflDropCaches();
