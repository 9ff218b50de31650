#pragma once

#include "fr/cfl/feature.h"

class CflCluster;

/// A group of chains. Chains form a tree whose leaves are CflLeafChain objects; a chain
/// owns the chains below it, but no features.
class FR_API CflChain : public FRFeature {
 public:
  CflChain() = default;
  /// Copies everything but the sub-chains, which only one chain can own.
  CflChain(const CflChain& other);
  CflChain& operator=(const CflChain& other);
  virtual ~CflChain();

  virtual AFRList<CflFeature*> GetFeatures() const;
  virtual int IsLeaf() const { return 0; }
  virtual int IsSuppressable() const;
  virtual int IsIntruding() const;
  virtual int IsCliff() const;

  int GetId() const { return m_id; }
  void SetId(int id) { m_id = id; }
  CflChain* GetGroupChain() const { return m_groupChain.Get(); }
  void SetGroupChain(CflChain* chain) { m_groupChain = chain; }
  CflChain* GetRootChain();
  /// Null again once the cluster has been deleted.
  CflCluster* GetCluster() const { return m_cluster.Get(); }
  void SetCluster(CflCluster* cluster);
  /// A caller's verdict on the chain: from 0 on it decides IsSuppressable alone.
  int GetSuppressFlag() const { return m_suppressFlag; }
  void SetSuppressFlag(int flag) { m_suppressFlag = flag; }

  // The tree.
  AFRList<CflChain*> GetSubChains() const { return m_subChains; }
  void AddChain(CflChain* chain);
  /// Takes the chain out of every level below this one.
  void RemoveChain(CflChain* chain);
  /// Makes this chain a group of all leaf chains below it. Returns the identities of the
  /// direct inner chains that are gone.
  AFRList<CflChain*> Flatten();
  AFRList<CflLeafChain*> GetLeafChains() const;

  // What the chain holds and touches.
  void GetFeatures(AFRList<CflFeature*>& features) const;
  CflFeatureType GetFeatureType() const;
  AFREntList<FRFACE> GetFeatureFaces() const;
  AFREntList<FRFACE> GetSupportFaces() const;
  AFREntList<FRFACE> GetOtherFaces() const;

  // Root chains whose features are related to this one's.
  AFRList<CflChain*> GetChildChains();
  AFRList<CflChain*> GetParentChains();
  AFRList<CflChain*> GetCrossChains();
  AFRList<CflChain*> GetMitterChains();
  AFRList<CflChain*> GetChildChainsRecursive();
  AFRList<CflChain*> GetParentChainsRecursive();

  int IsSuppressed() const;
  void SetSuppressed(int suppressed);
  int AreChildFeaturesSuppressed() const;
  int IsChamferSuppressable() const;

  /// Brings the features' topology in line with the edited body.
  void Update() const;
  void UpdateSupportFaces() const;

 private:
  using Relation = AFRList<CflFeature*> (CflFeature::*)() const;
  AFRList<CflChain*> RelatedChains(Relation relation);

  int m_id = -1;
  FRWatched<CflChain> m_groupChain;
  AFRList<CflChain*> m_subChains;
  int m_suppressFlag = -1;
  int m_suppressed = -1;  // undecided: the features tell
  FRWatched<CflCluster> m_cluster;
};

enum class CflLeafChainType {
  None = 0,
  ConstFillet = 1,
  VariableFillet = 2,
  Chamfer = 3,  // edge chamfers that agree in their angles
  MixedChamfer = 4,
};

/// A run of features grown along cross relations, with the faces attached to it.
class FR_API CflLeafChain : public CflChain {
 public:
  using CflChain::GetFeatures;
  AFRList<CflFeature*> GetFeatures() const override { return m_features.Living(); }
  int IsLeaf() const override { return 1; }
  int IsSuppressable() const override;
  int IsIntruding() const override;
  int IsCliff() const override;
  int IsInteracting() const;
  int IsDangling() const;
  /// May set the primary supports of chamfers that share one angle to its side.
  CflLeafChainType GetLeafType() const;

  void AddFeature(CflFeature* feature);
  void SetFeatureList(const AFRList<CflFeature*>& features) { m_features = features; }
  void AddOtherFace(const FRFACE& face) { m_otherFaces.AddUnique(face); }
  AFREntList<FRFACE> GetOtherFaceList() const { return m_otherFaces; }
  int GetChainPick() const { return m_chainPick; }
  void SetChainPick(int pick) { m_chainPick = pick; }
  CflFeature* GetStartFeature() const { return m_startFeature.Get(); }
  void SetStartFeature(CflFeature* feature) { m_startFeature = feature; }
  int IsClosedChain() const { return m_closed; }
  void SetClosedChain(int closed) { m_closed = closed; }

  // Leaf chains that hold the related features, this one included.
  AFRList<CflLeafChain*> GetChildLeaves() const;
  AFRList<CflLeafChain*> GetParentLeaves() const;
  AFRList<CflLeafChain*> GetCrossLeaves() const;
  AFRList<CflLeafChain*> GetMitterLeaves() const;

 private:
  FRWatchedList<CflFeature> m_features;
  int m_chainPick = 1;
  AFREntList<FRFACE> m_otherFaces;
  FRWatched<CflFeature> m_startFeature;
  int m_closed = 0;
};

/// Chains that are suppressed and re-created together. It owns none of them.
class FR_API CflCluster : public FRFeature {
 public:
  int GetId() const { return m_id; }
  void SetId(int id) { m_id = id; }
  int IsSuppressed() const { return m_suppressed; }
  void SetSuppressed(int suppressed) { m_suppressed = suppressed; }
  void AddChain(CflChain* chain);
  AFRList<CflChain*> GetChains() const { return m_chains.Living(); }
  AFRList<CflCluster*> GetChildClusters();
  AFRList<CflCluster*> GetParentClusters();

 private:
  AFRList<CflCluster*> RelatedClusters(AFRList<CflChain*> (CflChain::*relation)());

  int m_id = -1;
  FRWatchedList<CflChain> m_chains;
  int m_suppressed = 0;
};

/// Leaves root chains that hold their leaf chains directly, and drops those without any.
FR_API void FlattenChainList(AFRList<CflChain*>& chains);
