#pragma once

#include "cfl/recognizers/recognizer.h"

/// Recognises faces that round an edge, told by how they and their neighbours curve across
/// their common smooth edges, and faces that close a corner where such fillets end.
class CflFilletRecognizer final : public CflRecognizer {
 public:
  /// Also makes the controls' flag for non-manifold edges the module's.
  explicit CflFilletRecognizer(const CflFilletControls& controls);

  void Recognize(const FRBODY& body, AFRList<CflFeature*>& features) override;

 private:
  /// Which face is the fillet at a smooth edge. At a bend the two curve in opposite senses.
  struct FilletSide {
    enum { None, Own, Partner } face = None;
    bool bend = false;
  };
  struct Springs {
    CflCoedgeList sideA, sideB;
  };
  struct SmoothEdges;

  int RecognizeFace(const CflFace& face) override;
  int RecognizeVertexFace(const CflFace& face) override;
  void ProcessCandidates(const CflCandidates& candidates) override;
  CflGeom* CreateGeom(const CflFace& face, const CflCoedgeList& springs1, const CflCoedgeList& springs2,
                      const CflCoedgeList& cross) override;

  bool HasNoSprings(const CflFace& face) const;

  // How faces curve at an edge (fillet_sides.cpp).
  bool IsCurvedAcross(const CflCoedge& coedge, double& curvature) const;
  FilletSide GetFilletSide(const CflCoedge& coedge) const;
  bool IsCrossCandidate(const CflCoedge& coedge, int springDirection) const;
  void CollectCrossCoedges(SmoothEdges& edges) const;

  // Corner patches (vertex_fillets.cpp).
  int CountFilletEnds(const CflCoedgeList& outline) const;
  bool JoinsFilletsOnly(const CflFace& face, const CflCoedgeList& outline) const;

  // The springs of a fillet (fillet_springs.cpp).
  SmoothEdges SortSmoothEdges(const CflCoedgeList& coedges) const;
  bool SelectSpringCoedges(const SmoothEdges& edges, Springs& springs) const;
  double GetSupportAngleCorrection(const CflCoedge& coedge, double angle) const;
  CflCoedgeList CollectOverAngleBends(const Springs& springs, const SmoothEdges& edges) const;
  /// `stoodIn` are the springs that were taken where there were no regular ones.
  static void MarkCoedges(const Springs& springs, const SmoothEdges& edges, const CflCoedgeList& stoodIn,
                          const CflCoedgeList& overAngle);

  // Measures of a fillet (fillet_geometry.cpp).
  CflGeom* CreateEdgeFilletGeom(const CflFace& face, const CflCoedgeList& sideA, const CflCoedgeList& sideB) const;
  CflVariableEdgeFillet* CreateVariableFilletGeom(const CflCoedgeList& sideA, const CflCoedgeList& sideB,
                                                  double angle) const;
  bool IsCentreOnSupportNormal(const CflCoedgeList& first, const CflCoedgeList& second) const;
  double ConstantCurvature(const CflFace& face, const CflCoedge& spring, int direction) const;

  // Bends between candidates (fillet_candidates.cpp).
  void SettleRemainingBend(const CflCoedge& bend) const;

  const CflFilletControls m_controls;
};

/// The smooth edges of a face by what they are to it.
struct CflFilletRecognizer::SmoothEdges {
  CflCoedgeList all;
  CflCoedgeList springs;        // the face is the fillet
  CflCoedgeList supports;       // the neighbour is, and leans on the face
  CflCoedgeList bends;          // members of either, where the two curve in opposite senses
  CflCoedgeList cross;          // ends of the fillet
  bool endsBelowBlend = false;  // a blend that leans on the fillet's arc hides an end of it
  bool IsIsolated() const { return cross.empty() && !endsBelowBlend; }
};

/// From the normal of a's face at a parameter to that of b's face opposite, 0 to 2 pi.
double CflGetNormalAngle(const CflCoedge& a, double parameter, const CflCoedge& b);
/// The angle recorded on the fillet, or measured from the spring to the other side. 0 when
/// there is nothing opposite.
double CflGetFilletAngle(const CflCoedge& spring, const CflCoedgeList& otherSide);

/// All edges border one and the same face.
bool CflHasSingleNeighbourFace(const CflCoedgeList& coedges);
bool CflHasNonManifoldEdge(const CflCoedgeList& coedges);
