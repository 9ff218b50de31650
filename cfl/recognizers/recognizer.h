#pragma once

#include <unordered_set>

#include "cfl/cache/local_geometry.h"
#include "fr/cfl.h"

/// Faces found to be blends, in the order in which they were found.
class CflCandidates {
 public:
  void Add(const CflFace& face) {
    if (m_seen.insert(face.Get().data()).second) m_faces.push_back(face);
  }
  bool Contains(const CflFace& face) const { return m_seen.count(face.Get().data()) != 0; }
  auto begin() const { return m_faces.begin(); }
  auto end() const { return m_faces.end(); }
  int Count() const { return static_cast<int>(m_faces.size()); }

 private:
  std::vector<CflFace> m_faces;
  std::unordered_set<const MDLFace*> m_seen;
};

/// What the recognisers of fillets and chamfers share: the order in which faces are offered
/// to the tests, how local recognition spreads, and what is made of a face that passes. The
/// tests leave their verdicts in the caches of faces and edges (cfl/cache/).
class CflRecognizer {
 public:
  /// Two passes over all faces: vertex blends are told by what the first pass left on
  /// their neighbours.
  virtual void Recognize(const FRBODY& body, AFRList<CflFeature*>& features);
  virtual void RecognizeLocal(const AFREntList<FRFACE>& picked, AFRList<CflFeature*>& features,
                              CflLocalPropagation spread);

 protected:
  ~CflRecognizer() = default;

  // The face tests answer 1 for a blend of their kind.
  virtual int RecognizeFace(const CflFace& face) = 0;
  virtual int RecognizeFaceFallback(const CflFace&) { return 0; }
  virtual int RecognizeVertexFace(const CflFace& face) = 0;
  /// Settles the types of coedges once all candidates are known.
  virtual void ProcessCandidates(const CflCandidates& candidates) = 0;
  /// Null when the face can't be measured; then it is no feature.
  virtual CflGeom* CreateGeom(const CflFace& face, const CflCoedgeList& springs1, const CflCoedgeList& springs2,
                              const CflCoedgeList& cross) = 0;

  int Accepts(const CflFace& face) { return RecognizeFace(face) || RecognizeFaceFallback(face); }
  /// Faces from which recognition has spread already: another pick among them adds nothing.
  using Reached = AFREntList<FRFACE>;
  void CollectRegionCandidatesFromFace(const FRFACE& start, Reached& reached, CflCandidates& candidates);

 private:
  void CollectCandidates(const AFREntList<FRFACE>& picked, CflCandidates& candidates);
  /// A face joins the candidates when it is accepted as a blend, which is the answer, or rounds a corner.
  bool TakeCandidate(const CflFace& face, CflCandidates& candidates);
  void CollectCandidatesFromFace(const FRFACE& start, CflLocalPropagation spread, Reached& reached,
                                 CflCandidates& candidates);
  bool LeansOnUnpickedBlend(const CflFeature* feature, const CflCandidates& candidates);
  void CreateFeatures(const CflCandidates& candidates, AFRList<CflFeature*>& features);
  CflFeature* CreateFeature(const CflFace& face);
};

/// Tells the host of a recognised face.
void CflNotifyRecognized(FRMsg message, const CflFace& face);
