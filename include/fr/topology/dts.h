#pragma once

#include "fr/topology/convexity.h"

/// Counts that characterise a face by its topology.
class FR_API FRDts {
 public:
  static int GetNumEdges(const MOD_FACE& face);
  static int GetNumEdgesOnOuterLoops(const MOD_FACE& face);
  static int GetNumInnerLoops(const MOD_FACE& face);
  /// Consecutive coedges that border the same face, and so could be one.
  static int GetNumRedundantEdges(const MODENT_LIST& coedges);
  /// The matching coedges of the external loops are pushed onto `first`, those of the inner loops onto `second`.
  static int GetCoedgesOfConvexityType(const MOD_FACE& face, FRConvexity wanted, MODENT_LIST* first = nullptr,
                                       MODENT_LIST* second = nullptr);
  static int GetCoedgesOfConvexityType(const MOD_FACE& face, mil_ed_convexity wanted, MODENT_LIST* first = nullptr,
                                       MODENT_LIST* second = nullptr);
  /// Changes between convex, concave and neither along the external loops.
  static int GetNumConvexityTransitions(const MOD_FACE& face);
  /// Runs of concave corners around the external loops.
  static int GetNumChainsOfConcaveVertices(const MOD_FACE& face);
};

/// Six counts kept on an entity; -1 while not computed.
class FR_API FRDtsAttrib : public MOD_ATTRIB {
 public:
  FRDtsAttrib(const MOD_ENT& entity, const MOD_ATTRIB_DEF& type) : MOD_ATTRIB(entity, type) {}
  ~FRDtsAttrib() override;

  int GetDts1() const { return m_dts[0]; }
  int GetDts2() const { return m_dts[1]; }
  int GetDts3() const { return m_dts[2]; }
  int GetDts4() const { return m_dts[3]; }
  int GetDts5() const { return m_dts[4]; }
  int GetDts6() const { return m_dts[5]; }
  void SetDts1(int value) { m_dts[0] = value; }
  void SetDts2(int value) { m_dts[1] = value; }
  void SetDts3(int value) { m_dts[2] = value; }
  void SetDts4(int value) { m_dts[3] = value; }
  void SetDts5(int value) { m_dts[4] = value; }
  void SetDts6(int value) { m_dts[5] = value; }

 private:
  int m_dts[6] = {-1, -1, -1, -1, -1, -1};
};

/// The entity's attribute, made when there is none; null for a null entity.
FR_API FRDtsAttrib* CreateFRDtsAttrib(const MOD_ENT& entity);
