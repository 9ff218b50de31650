#pragma once

#include <vector>

#include "fr/afr/feature_shape.h"

/// A feature in the tree, with the features that stand on it.
class FR_API FNode {
 public:
  explicit FNode(AFS* afs = nullptr) : afs(afs) {}
  AFS* afs;  // null for the part itself
  FNode* first_child = nullptr;
  FNode* next_sibling = nullptr;
  FNode* parent = nullptr;
};

/// The features of a part below those that they depend on. It owns its nodes, not the features.
class FR_API Ftree {
 public:
  using Visit = void (*)(FNode*);

  Ftree() = default;
  /// A copy has nodes of its own.
  Ftree(const Ftree& other) : m_root(Copy(other.m_root, nullptr)) {}
  Ftree& operator=(const Ftree& other);
  ~Ftree();

  FNode* root() const { return m_root; }
  /// In the place of a former tree.
  void create_root_node(AFS* afs);
  /// The first node of the feature at or below one.
  FNode* search(FNode* from, const AFS* afs) const;
  FNode* get_parent_node(const FNode* node) const { return node ? node->parent : nullptr; }
  /// Behind the parent's other children; 0 when the parent isn't there.
  int insert_node(AFS* afs, const AFS* parent);
  /// With everything below it, which `removed` gets, the feature itself first.
  int delete_node(const AFS* afs, int unused);
  int delete_node(const AFS* afs, AFR_Lin_List* removed, int unused);
  void delete_node(FNode* node) { delete_node(node, nullptr); }
  void delete_node(FNode* node, AFR_Lin_List* removed);
  /// Gives `first`, which has to be the first child of its parent, and those after it to another node.
  void move_nodes(FNode* first, FNode* newParent);
  void traverse_Preorder(Visit visit) const { traverse_Preorder(m_root, visit); }
  void traverse_Postorder(Visit visit) const { traverse_Postorder(m_root, visit); }

 protected:
  void traverse_Preorder(FNode* from, Visit visit) const;
  void traverse_Postorder(FNode* from, Visit visit) const;

 private:
  static FNode* Copy(const FNode* node, FNode* parent);
  void Unlink(FNode* node);
  void Delete(FNode* node, AFR_Lin_List* removed);

  FNode* m_root = nullptr;
};

/// What recognition found on a part, in the order in which it was found, and the body that was left.
/// The list holds the features (AFS); the set owns them and the body. A copy reads the same ones, which stay the
/// original's.
class FR_API FEAT_SET : public AFR_Lin_List {
 public:
  FEAT_SET() = default;
  explicit FEAT_SET(const MOD_BODY& part) : m_part(part) {}
  FEAT_SET(const FEAT_SET& other);
  FEAT_SET& operator=(const FEAT_SET& other);
  ~FEAT_SET() override;

  int num_feat() const { return num_entry(); }
  AFS* get_afs(int index) const { return static_cast<AFS*>((*this)[index]); }
  void add_feature(AFS* afs) { push(afs); }
  /// The feature is the caller's from then on.
  int remove_afs(AFS* afs) { return remove(afs); }
  AFS* afs_from_id(int id) const;

  // A flag for each feature, for the host. -1 where there is none.
  void InitStatus() { m_status.assign(num_entry(), 0); }
  int GetStatus(int i) const { return HasStatus(i) ? m_status[i] : -1; }
  void SetStatus(int i) {
    if (HasStatus(i)) m_status[i] = 1;
  }
  void ResetStatus(int i) {
    if (HasStatus(i)) m_status[i] = 0;
  }

  // These add to the list.
  void get_cir_holes(AFR_Lin_List& features) const { get_reqired_afs_type_features(features, 1); }
  /// Features with one wall, which is of this kind.
  void get_reqired_afs_type_features(AFR_Lin_List& features, int surfaceType) const;
  void get_editable_features(AFR_Lin_List& features) const;
  /// What stands in or on a feature.
  void get_islands(const AFS* afs, AFR_Lin_List& features) const;

  /// 0, 1 or 2, which means more.
  int get_parent_count(const AFS* afs) const;
  int get_parent_afs_list(int index, AFR_Lin_List& parents) const;
  /// The parent that was found last before any that was found ahead of the feature.
  AFS* get_parent_afs(int index) const;

  /// Takes the feature off a body and out of the set; those below it stay. 0 leaves both as they are.
  int suppress_feature(AFS* afs, MOD_BODY* body);
  /// Takes the feature and everything below it out of the set. Its own solid is the caller's from then on.
  int suppress_feature(AFS* afs);
  /// A new body: the part with all its features. Null when one of them can't be put back.
  MOD_BODY rebuild_orig_part_solid() const;

  /// To be released with delete[].
  char* get_feature_name(const AFS* afs) const;
  int is_pocket(const AFS* afs) const;

  void build_feature_tree();
  void add_feat_to_tree(AFS* afs, AFS* root);
  Ftree* get_feature_tree() { return &m_tree; }
  const Ftree* get_feature_tree() const { return &m_tree; }
  MOD_BODY get_part_body() const { return m_part; }

 private:
  void EndContents();
  bool HasStatus(int i) const { return i >= 0 && i < static_cast<int>(m_status.size()); }
  AFS* ShapeOf(const ATOMIC_FORM_FEATURE* feature) const;

  MOD_BODY m_part;
  Ftree m_tree;
  std::vector<int> m_status;
  bool m_isCopy = false;
};

FR_API int get_parent_afs_list(const AFS* afs, const AFR_Lin_List& shapes, AFR_Lin_List& parents);
FR_API AFS* find_parent_afs(const AFS* afs, const AFR_Lin_List& shapes);
