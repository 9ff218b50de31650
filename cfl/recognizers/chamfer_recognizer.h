#pragma once

#include <unordered_map>

#include "cfl/recognizers/recognizer.h"

/// Recognises faces that bevel an edge between two supports, and those that close a corner
/// where such chamfers end.
class CflChamferRecognizer final : public CflRecognizer {
 public:
  explicit CflChamferRecognizer(const CflChamferControls& controls) : m_controls(controls) {}

  void Recognize(const FRBODY& body, AFRList<CflFeature*>& features) override;
  void RecognizeLocal(const AFREntList<FRFACE>& picked, AFRList<CflFeature*>& features,
                      CflLocalPropagation spread) override;

 private:
  /// The paired springs of a face: those that run with the first one, and those against it.
  struct Springs {
    CflCoedgeList all, side1, side2;
  };

  int RecognizeFace(const CflFace& face) override;
  int RecognizeFaceFallback(const CflFace& face) override;
  int RecognizeVertexFace(const CflFace& face) override;
  void ProcessCandidates(const CflCandidates& candidates) override;
  CflGeom* CreateGeom(const CflFace& face, const CflCoedgeList& springs1, const CflCoedgeList& springs2,
                      const CflCoedgeList& cross) override;

  bool RecognizeOffcut(const CflFace& face, const CflCoedgeList& outline, const CflCoedgeList& smooth);

  // Bevels that a tool turned about an axis (turned_bevel.cpp).
  bool RecognizeTurnedBevel(const CflFace& face, const CflCoedgeList& outline);
  static double AngleTo(const CflCoedge& spring);

  // Springs (chamfer_springs.cpp).
  /// Of a side, the spring at which the chamfer is measured: not the first, which depends on where its loop starts.
  static const CflCoedge& LongestOf(const CflCoedgeList& springs);
  double GetWidth(const CflCoedge& coedge) const;
  bool TestSupportEdge(const CflCoedge& coedge) const;
  bool IsSpringCandidate(const CflCoedge& coedge) const;
  bool IsSpringOnOneSupport(const CflCoedge& coedge) const;
  bool GetSupportAngleCorrection(const CflCoedge& coedge, double angle, double width, double& correction) const;
  bool HasChamferAngle(const CflCoedge& a, const CflCoedge& b) const;
  bool FindOppositeSpring(const CflCoedge& spring, const CflCoedgeList& candidates, bool areParallel,
                          CflCoedge& opposite) const;
  bool ArePaired(const CflCoedge& a, const CflCoedge& b) const;
  double WidestSupport(const CflCoedgeList& springs) const;
  void DropPairedEnds(CflCoedgeList& springs) const;
  bool PairSprings(const CflCoedgeList& candidates, Springs& springs) const;
  bool PairSprings(const CflCoedgeList& candidates, bool areParallel, Springs& springs) const;
  bool IsPartOfLargerShape(const CflCoedge& x, const CflCoedge& y) const;
  const Springs* RivalAcross(const CflCoedge& spring) const;
  bool IsBetweenChamfers(const Springs& springs) const;
  double TurnBeyond(const CflCoedge& spring) const;
  bool IsSideBesideChamfer(const Springs& springs) const;

  const CflChamferControls m_controls;
  mutable std::unordered_map<const MDLEntity*, Springs> m_rivals;  // by face
};
