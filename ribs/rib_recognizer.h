#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "fr/ribs.h"

std::vector<MOD_COEDGE> OuterCoedges(const MOD_FACE& face);
std::vector<MOD_COEDGE> InnerCoedges(const MOD_FACE& face);

/// Edges that bend one way, rounded or not.
struct EdgeKind {
  bool Is(const MOD_EDGE& edge) const;

  mil_ed_convexity sharp, smooth;
};

/// What is known of a rib while it is examined.
struct RibInfo {
  using Faces = AFREntList<FRFACE>;
  using Coedges = AFREntList<FRCOEDGE>;

  double thickness = 0.0;
  bool isAsymmetric = false;
  Faces sideFaces;  // the sides as they were found
  Faces endFaces[2];
  Faces supportFaces[2];
  Faces allSupportFaces;
  Faces shellFaces;
  Coedges endCoedges, shellCoedges, supportCoedges;
  Faces sharedFaces, ribFaces, otherFaces;
  Coedges sharedCoedges;
};

/// Finds ribs from their tops: a face between two convex edges, across which two sides stand at about
/// a right angle to it, near and looking away from each other, on other faces of the part. Grooves
/// are the same with convex and concave exchanged.
class RibRecognizer {
 public:
  explicit RibRecognizer(const FRRibControls& controls);

  int RecognizeRibsOnBody(const MOD_BODY& body);
  /// Tries the faces around the picked ones as well, and keeps the ribs that have a picked face.
  int RecognizeRibsOnSelection(const AFREntList<FRFACE>& picked);
  const AFRList<FRRibFeature*>& Ribs() const { return m_ribs; }

 private:
  using Faces = AFREntList<FRFACE>;

  int RecognizeRibsOnFaces(const Faces& candidates);
  void MakeRibs(const MOD_FACE& face, Faces& used);
  std::vector<RibInfo> FindRibCandidates(const MOD_FACE& face) const;
  /// Edges of a top towards sides that stand at about a right angle to it; each with its coedge on the side.
  using SideEdges = std::vector<std::pair<MOD_COEDGE, MOD_COEDGE>>;
  SideEdges FindSideEdges(const MOD_FACE& top) const;
  /// The nearest edge opposite, and how far away; null when it is too far for a rib or not turned to the edge.
  MOD_COEDGE FindOppositeEdge(const MOD_COEDGE& edge, double& distance) const;
  bool LookAwayFromEachOther(const MOD_COEDGE& side, const MOD_COEDGE& other) const;
  bool Complete(RibInfo& info, const Faces& used) const;
  bool IsLocal() const { return m_selected.Count() > 0; }

  // Ways across an edge, over a fillet if the controls allow.
  MOD_COEDGE Cross(const MOD_COEDGE& coedge, const EdgeKind& kind) const;
  bool AreAtRightAngle(const MOD_COEDGE& a, const MOD_COEDGE& b) const;
  /// Each once.
  Faces FacesAcross(const std::vector<MOD_COEDGE>& coedges, const EdgeKind& kind) const;

  // Steps that complete a candidate; those that answer false drop it.
  bool SortEndFaces(RibInfo& info) const;
  void ExtendEndFaces(RibInfo& info) const;
  bool CollectSupportFaces(RibInfo& info) const;
  bool CheckSupportSymmetry(RibInfo& info) const;
  bool CollectShellFaces(RibInfo& info) const;
  void CollectRibCoedges(RibInfo& info) const;
  bool LeansToOneSide(const RibInfo& info) const;
  void CollectSharedFaces(RibInfo& info) const;
  void ExtendShellFaces(RibInfo& info) const;
  bool ClosesEnd(const MOD_FACE& face, const RibInfo& info) const;
  void CollectEndSupportFaces(RibInfo& info) const;
  void CollectOtherFaces(RibInfo& info) const;

  /// Null when the rib has no middle surface although it should.
  std::unique_ptr<FRRibFeature> MakeRibFeature(const RibInfo& info) const;
  bool ComputeRibThickness(const FRRibFeature& rib, double& thickness) const;

  const FRRibControls m_controls;
  const EdgeKind m_endKind;      // between the sides and the top
  const EdgeKind m_supportKind;  // between the sides and what the rib stands on
  Faces m_selected;
  AFRList<FRRibFeature*> m_ribs;
};
