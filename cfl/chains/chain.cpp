/*
 * Keeps the chain tree, in which a group owns its sub-chains and each of them points back to the
 * group. Adding and removing change both sides of that link, and deleting a group deletes whatever
 * it still holds. Flattening therefore detaches the leaves before it destroys the groups between.
 */
#include "fr/cfl/chains.h"

// The tree of chains: who holds whom.

CflChain::CflChain(const CflChain& other)
    : FRFeature(other),
      m_id(other.m_id),
      m_groupChain(other.m_groupChain),
      m_suppressFlag(other.m_suppressFlag),
      m_suppressed(other.m_suppressed),
      m_cluster(other.m_cluster) {}

// m_subChains isn't taken over: with the same pointers in two chains, both destructors would
// delete them.
CflChain& CflChain::operator=(const CflChain& other) {
  FRFeature::operator=(other);
  m_id = other.m_id;
  m_groupChain = other.m_groupChain;
  m_suppressFlag = other.m_suppressFlag;
  m_suppressed = other.m_suppressed;
  m_cluster = other.m_cluster;
  return *this;
}

CflChain::~CflChain() {
  for (CflChain* chain : m_subChains) delete chain;
}

CflChain* CflChain::GetRootChain() {
  CflChain* root = this;
  while (CflChain* group = root->GetGroupChain()) root = group;
  return root;
}

void CflChain::AddChain(CflChain* chain) {
  if (!chain || IsLeaf()) return;
  m_subChains.AddUnique(chain);
  chain->m_groupChain = this;
  // -1 drops the stored answer, so that IsSuppressed() reads the features again, including the new
  // ones.
  m_suppressed = -1;
}

// Searches the whole subtree, so a leaf can be taken out through its root. Nothing is deleted; the
// caller has to place or delete the chain.
void CflChain::RemoveChain(CflChain* chain) {
  if (!chain || chain == this) return;
  m_subChains.Remove(chain);
  chain->m_groupChain = nullptr;
  for (CflChain* below : m_subChains) below->RemoveChain(chain);
}

AFRList<CflLeafChain*> CflChain::GetLeafChains() const {
  AFRList<CflLeafChain*> leaves;
  for (CflChain* chain : m_subChains) {
    if (!chain) continue;
    if (chain->IsLeaf()) leaves.AddUnique(static_cast<CflLeafChain*>(chain));
    leaves.AddUniqueList(chain->GetLeafChains());
  }
  return leaves;
}

AFRList<CflChain*> CflChain::Flatten() {
  const AFRList<CflLeafChain*> leaves = GetLeafChains();
  // The leaves have to go first, or deleting the inner groups would delete them too.
  for (CflLeafChain* leaf : leaves) RemoveChain(leaf);

  AFRList<CflChain*> gone;
  for (CflChain* inner : m_subChains) {
    gone.AddUnique(inner);
    delete inner;
  }
  m_subChains.Clear();
  for (CflLeafChain* leaf : leaves) AddChain(leaf);
  return gone;
}

void FlattenChainList(AFRList<CflChain*>& chains) {
  // Roots are gathered before any flattening, because Flatten() deletes inner groups that may
  // stand in the same list.
  AFRList<CflChain*> roots;
  for (CflChain* chain : chains)
    if (chain && !chain->GetGroupChain()) roots.Append(chain);

  AFRList<CflChain*> kept;
  for (CflChain* root : roots) {
    root->Flatten();
    if (root->GetLeafChains().Count() != 0)
      kept.Append(root);
    else
      delete root;
  }
  chains = kept;
}
