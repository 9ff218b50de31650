#include "foundation/entity_lists.h"
#include "fr/topology.h"
#include "pockets/model/attributes.h"
#include "pockets/model/clustering.h"

// Which pockets of a cluster stand in which: a pocket in the floor of another is its child. Whoever
// goes through a cluster in order meets a pocket only after everything that is cut into it.

namespace {

using Faces = FRMcPocketFeature::Faces;
using Features = FRMcPocketFeature::Features;

/// The other pockets of the cluster to which the faces belong.
Features OwnersOf(const Faces& faces, const FRMcPocketFeature* self, const Features& cluster) {
  Features owners;
  for (const FRFACE& face : faces) {
    FRMcPocketFeature* const owner = OwningPocket(face);
    if (owner && owner != self && cluster.Contains(owner)) owners.AddUnique(owner);
  }
  return owners;
}

bool IsCutInto(const FRMcPocketFeature& inner, const FRMcPocketFeature& outer) {
  if (outer.GetType() == FRMcFeatureType::Through) return false;
  Faces innerBase, innerFaces, outerBase, outerFaces;
  inner.GetBaseFaces(innerBase);
  inner.GetFeatureFaces(innerFaces);
  outer.GetBaseFaces(outerBase);
  outer.GetFeatureFaces(outerFaces);
  return HoldsAny(innerBase, outerFaces) && !HoldsAny(outerBase, innerFaces);
}

/// Whether a wall of the one pocket runs on into a wall that it shares with the other.
bool ContinuesWallOf(const FRMcPocketFeature& feature, const FRMcPocketFeature& other) {
  for (const FRFACE& shared : other.GetCreatedShellFaces()) {
    if (!feature.GetSharedShellFaces().Contains(shared)) continue;
    for (const MOD_FACE wall : feature.GetCreatedShellFaces()) {
      if (!wall.find_common_coedge(shared).isNULL()) return true;
    }
  }
  return false;
}

struct ConcaveCorners {
  int count = 0;
  Faces faces;  // that stand on the face beside one of the corners
};

ConcaveCorners FindConcaveCorners(const MOD_FACE& face) {
  ConcaveCorners corners;
  MODENT_LIST coedges, inner;
  FRFaceUtil::GetAllCoedges(face, &coedges, &inner);
  coedges.push(inner);
  for (const MOD_COEDGE coedge : coedges) {
    const MOD_COEDGE next = coedge.next();
    if (FRVertexUtil::GetVertexConvexity(coedge, next) != FRConvexity::concave) continue;
    ++corners.count;
    corners.faces.AddUnique(coedge.GetPartnerFace());
    corners.faces.AddUnique(next.GetPartnerFace());
  }
  return corners;
}

/// Steps side by side, as in a stair: the floor of the one ends at a wall that belongs to the other.
bool StandsBeside(const FRMcPocketFeature& feature, const FRMcPocketFeature& other) {
  if (feature.GetType() == FRMcFeatureType::Through || feature.GetCreatedEndFaces().Count() == 0) return false;
  if (!ContinuesWallOf(feature, other)) return false;
  const ConcaveCorners corners = FindConcaveCorners(feature.GetCreatedEndFaces()[0]);
  if (corners.count > 0) return !HoldsAny(corners.faces, other.GetCreatedShellFaces());
  const Faces& walls = feature.GetCreatedShellFaces();
  return walls.Count() != 1 || !MOD_FACE(walls[0]).is_planar();
}

void LinkByBaseFaces(const Features& cluster) {
  for (FRMcPocketFeature* feature : cluster) {
    Faces base;
    feature->GetBaseFaces(base);
    for (FRMcPocketFeature* owner : OwnersOf(base, feature, cluster)) {
      if (IsCutInto(*feature, *owner) || StandsBeside(*feature, *owner)) Link(feature, owner);
    }
  }
}

/// What the first pass left open, from the deepest pocket up: links made here count for the
/// pockets that follow.
void LinkBySharedFaces(const Features& cluster) {
  for (FRMcPocketFeature* feature : cluster) {
    Features parents = OwnersOf(feature->GetSharedEndFaces2(), feature, cluster);
    parents.RemoveList(feature->GetChildFeatures());
    for (FRMcPocketFeature* parent : parents) Link(feature, parent);

    Features children = OwnersOf(feature->GetSharedShellFaces(), feature, cluster);
    children.RemoveList(feature->GetParentFeatures());
    for (FRMcPocketFeature* child : children) Link(child, feature);
  }
}

/// Pockets that are each other's parents come last, in the order that they had.
Features ChildrenFirst(const Features& cluster) {
  FRMap<FRMcPocketFeature*, int> openChildren;
  for (FRMcPocketFeature* feature : cluster) openChildren[feature] = feature->GetChildFeatures().Count();

  Features ordered, waiting = cluster;
  for (int placed = -1; placed < ordered.Count();) {
    placed = ordered.Count();
    Features later;
    for (FRMcPocketFeature* feature : waiting) {
      if (openChildren[feature] > 0) {
        later.Append(feature);
        continue;
      }
      ordered.Append(feature);
      for (FRMcPocketFeature* parent : feature->GetParentFeatures()) --openChildren[parent];
    }
    waiting = later;
  }
  return ordered.AddList(waiting);
}

}  // namespace

void Link(FRMcPocketFeature* child, FRMcPocketFeature* parent) {
  child->AddParentFeature(parent);
  parent->AddChildFeature(child);
}

void LinkCluster(FRMcPocketCluster& cluster) {
  Features features = cluster.GetFeatures();
  if (features.Count() < 2) return;
  LinkByBaseFaces(features);
  features.Sort(CompareFeaturesByDepth);
  LinkBySharedFaces(features);
  cluster.SetFeatures(ChildrenFirst(features));
}

int CompareFeaturesByDepth(FRMcPocketFeature* const& a, FRMcPocketFeature* const& b) {
  if (!a || !b) return 1;
  double axis[3], bottomA[3], bottomB[3];
  a->GetAxis(axis);
  a->GetBottomAxialPoint(bottomA);
  b->GetBottomAxialPoint(bottomB);
  const double ahead = FRUnitVector(axis) % normalise(FRPosition(bottomB) - FRPosition(bottomA));
  if (std::fabs(ahead) >= FR_RESABS) return ahead < 0 ? 1 : -1;
  return a->GetFeatureID() && b->GetFeatureID() && a->GetFeatureID() > b->GetFeatureID() ? -1 : 1;
}
