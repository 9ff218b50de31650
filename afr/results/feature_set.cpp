/*
 * Holds the features found on a part, answers questions about how they depend on each other, and
 * puts their volumes back onto a body. Dependencies come from the interactions stored with each
 * feature, which name features, so that the shape belonging to one has to be looked up in the set.
 * The tree arranges the same shapes below their parents, and a shape that is deleted has to leave
 * both list and tree. A set that is a copy shares shapes and part with its source and frees
 * neither.
 */
#include "fr/afr/feature_set.h"

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <unordered_map>
#include <unordered_set>

#include "afr/results/single_wall.h"
#include "modeler/booleans/splice.h"
#include "modeler/healing/checks/sound_removal.h"
#include "values/entries.h"

namespace {

// Empty for a null shape or one without a feature, so that callers may loop over the result
// without testing first.
std::vector<const INTER_FEA*> InteractionsOf(const AFS* afs) {
  std::vector<const INTER_FEA*> interactions;
  const ATOMIC_FORM_FEATURE* feature = afs ? afs->get_feature() : nullptr;
  for (const INTER_FEA* i = feature ? feature->inter_feature() : nullptr; i; i = i->next()) interactions.push_back(i);
  return interactions;
}

AFS* Find(const AFR_Lin_List& shapes, const ATOMIC_FORM_FEATURE* feature) {
  for (AFS* afs : EntriesOf<AFS>(shapes)) {
    if (afs && afs->get_feature() == feature) return afs;
  }
  return nullptr;
}

bool HasSurface(const MOD_FACE& face, int wanted) {
  mil_surf_type type = mil_surf_type::none;
  int curved = 0;
  return face.surf_type(type, curved) == 1 && static_cast<int>(type) == wanted;
}

// A single tip goes before a single wall. The surface is read from the face on the part, not from
// that on the solid.
bool HasSingleWall(const ATOMIC_FORM_FEATURE& feature, int surfaceType) {
  const FEA_FACE* tip = SingleTip(feature);
  const FEA_FACE* wall = tip ? tip : SingleWall(feature);
  return wall && HasSurface(wall->face, surfaceType);
}

// The round shape is tested before the sub type, so a blind round hole is a "Round Hole" and not a
// "Pocket". is_pocket compares this text, so a change of wording here changes its answer.
const char* NameOf(const AFS& afs) {
  const ATOMIC_FORM_FEATURE* feature = afs.get_feature();
  if (!feature) return "";
  const bool isDepression = feature->get_volume_type() == FEA_DEPRESSION;
  switch (feature->get_feature_type()) {
    case FEA_BASE:
      return "Base Solid";
    case FEA_HOLE:
      if (!isDepression) return feature->get_feature_sub_type() == FEA_DOUBLE_BLIND ? "Base Solid" : "Rib";
      if (dynamic_cast<const CIRCULAR_SHP_AFS*>(&afs)) return "Round Hole";
      return feature->get_feature_sub_type() == FEA_BLIND ? "Pocket" : "Slot";
    case FEA_SLOT:
    case FEA_CORNER_SLOT:
      return isDepression ? "Corner Slot" : "Corner Rib";
    default:
      return isDepression ? "Hole" : "Rib";
  }
}

}  // namespace

// The flag is set before the assignment, which would otherwise treat the new set as the owner of
// its contents.
FEAT_SET::FEAT_SET(const FEAT_SET& other) : AFR_Lin_List(), m_isCopy(true) {
  *this = other;
}

FEAT_SET& FEAT_SET::operator=(const FEAT_SET& other) {
  if (this == &other) return *this;
  // Another part means other contents: what this set owned is freed, and it goes on as a copy.
  // With the same part nothing is freed, and an owner stays the owner.
  if (m_part != other.m_part) {
    EndContents();
    m_isCopy = true;
  }
  AFR_Lin_List::operator=(other);
  m_part = other.m_part;
  m_tree = other.m_tree;
  m_status = other.m_status;
  return *this;
}

FEAT_SET::~FEAT_SET() {
  EndContents();
}

// Frees the shapes but leaves their pointers in the list, so the list has to be overwritten or
// destroyed right afterwards, as both callers do.
void FEAT_SET::EndContents() {
  if (m_isCopy) return;
  for (int i = 0; i < num_entry(); ++i) delete get_afs(i);
  m_part.delete_body();
}

AFS* FEAT_SET::afs_from_id(int id) const {
  for (int i = 0; i < num_entry(); ++i)
    if (get_afs(i) && get_afs(i)->get_feature() && get_afs(i)->get_feature()->get_feature_id() == id) return get_afs(i);
  return nullptr;
}

AFS* FEAT_SET::ShapeOf(const ATOMIC_FORM_FEATURE* feature) const {
  return Find(*this, feature);
}

void FEAT_SET::get_reqired_afs_type_features(AFR_Lin_List& features, int surfaceType) const {
  for (int i = 0; i < num_entry(); ++i) {
    AFS* const afs = get_afs(i);
    if (afs && afs->get_feature() && HasSingleWall(*afs->get_feature(), surfaceType)) features.push(afs);
  }
}

void FEAT_SET::get_editable_features(AFR_Lin_List& features) const {
  for (int i = 0; i < num_entry(); ++i)
    if (get_afs(i) && get_afs(i)->identity()) features.push(get_afs(i));
}

void FEAT_SET::get_islands(const AFS* afs, AFR_Lin_List& features) const {
  for (const INTER_FEA* interaction : InteractionsOf(afs)) {
    AFS* const other = interaction->is_parent() ? nullptr : ShapeOf(interaction->aff());
    if (!other || other->is_negative_vol()) continue;
    const bool risesFromFloor = interaction->get_inter_type() == INTER_BASE_UNDER_END ||
                                interaction->get_inter_type() == INTER_BASE_UNDER_OPEN_SIDE;
    // A protrusion with several parents counts as an island of a depression only where it rises
    // from the floor; with one parent, or on a protrusion, how they meet doesn't matter.
    if (get_parent_count(other) <= 1 || !afs->is_negative_vol() || risesFromFloor) features.add(other);
  }
}

int FEAT_SET::get_parent_count(const AFS* afs) const {
  int count = 0;
  for (const INTER_FEA* interaction : InteractionsOf(afs)) count += interaction->is_parent();
  // Callers need to tell none, one and several apart: three parents come out as 2.
  return std::min(count, 2);
}

int FEAT_SET::get_parent_afs_list(int index, AFR_Lin_List& parents) const {
  return ::get_parent_afs_list(get_afs(index), *this, parents);
}

AFS* FEAT_SET::get_parent_afs(int index) const {
  return find_parent_afs(get_afs(index), *this);
}

// The result counts the parent interactions, including those whose feature has no shape in
// `shapes`.
int get_parent_afs_list(const AFS* afs, const AFR_Lin_List& shapes, AFR_Lin_List& parents) {
  int count = 0;
  for (const INTER_FEA* interaction : InteractionsOf(afs)) {
    if (!interaction->is_parent()) continue;
    parents.add(Find(shapes, interaction->aff()));
    ++count;
  }
  return count;
}

AFS* find_parent_afs(const AFS* afs, const AFR_Lin_List& shapes) {
  AFS* parent = nullptr;
  int lastId = 0;
  for (const INTER_FEA* interaction : InteractionsOf(afs)) {
    if (!interaction->is_parent()) continue;
    AFS* const found = Find(shapes, interaction->aff());
    if (found) lastId = found->get_feature()->get_feature_id();
    // The walk ends at the first parent with a lower id than the feature's own, and the one before
    // it is the result. For feature 5 with parents 9, 7 and 3 that is 7; were 3 the first, it
    // would be null.
    if (lastId < afs->get_feature()->get_feature_id()) break;
    parent = found;
  }
  return parent;
}

int FEAT_SET::suppress_feature(AFS* afs, MOD_BODY* body) {
  if (!afs || !afs->get_feature() || !body) return 0;
  ATOMIC_FORM_FEATURE& feature = *afs->get_feature();
  // The change is tried with a copy, so that the feature still has its solid when it fails. A
  // depression is filled, a protrusion cut off.
  MOD_BODY solid = feature.get_solid(), used = solid.copy();
  const auto takeOff = [&] { return SpliceOrBoolean(*body, used, afs->is_negative_vol()) != 0; };
  if (!ChangeSoundly(*body, solid.get_box(), takeOff)) {
    used.delete_body();
    return 0;
  }
  // The feature must let go of the solid once that is deleted, and the shape must be out of list
  // and tree before it is deleted itself.
  solid.delete_body();
  feature.set_solid(MOD_BODY());
  remove(afs);
  AFR_Lin_List below;
  // Shapes handed back in `below` stay in the set; the overload without a body deletes those that
  // it gets.
  m_tree.delete_node(afs, &below, 0);
  delete afs;
  return 1;
}

/// No body changes, so the solid stays with whoever holds it.
int FEAT_SET::suppress_feature(AFS* afs) {
  if (!afs) return 0;
  if (afs->get_feature()) afs->get_feature()->set_solid(MOD_BODY());
  AFR_Lin_List removed;
  m_tree.delete_node(afs, &removed, 0);
  while (auto* const gone = static_cast<AFS*>(removed.pop())) {
    remove(gone);
    delete gone;
  }
  return 1;
}

/// The base is what the part starts from.
MOD_BODY FEAT_SET::rebuild_orig_part_solid() const {
  if (m_part.isNULL()) return {};
  MOD_BODY part = m_part.copy();
  // Volumes go back from the last to the first, the reverse of their order in the set: depressions
  // are cut out again and protrusions added.
  for (int i = num_entry() - 1; i >= 0; --i) {
    const AFS* afs = get_afs(i);
    if (!afs || !afs->get_feature() || afs->get_feature()->get_feature_type() == FEA_BASE) continue;
    MOD_BODY solid = afs->get_feature()->get_solid().copy();
    if (SpliceOrBoolean(part, solid, !afs->is_negative_vol())) continue;
    // A volume that fails is still ours to delete. A part that is only half rebuilt is of no use,
    // so the result is null.
    solid.delete_body();
    part.delete_body();
    return {};
  }
  return part;
}

char* FEAT_SET::get_feature_name(const AFS* afs) const {
  constexpr std::size_t kSize = 40;
  if (!afs) return nullptr;
  // The caller has to free the name with delete[].
  char* const name = new char[kSize]();
  std::snprintf(name, kSize, "%s", NameOf(*afs));
  return name;
}

int FEAT_SET::is_pocket(const AFS* afs) const {
  return afs && std::strcmp(NameOf(*afs), "Pocket") == 0;
}

namespace {

/// Puts features into a set's tree below those that they depend on. It remembers what is where: with thousands of
/// features, a search for each takes longer than finding them.
class TreeBuilder {
 public:
  /// `base`: what features without parents stand on.
  TreeBuilder(const FEAT_SET& set, const AFS* base) : m_base(base) {
    // Runs backwards so that, should two shapes have the same feature, the first one in the set
    // stays in the map, as a search from the front would find it.
    for (int i = set.num_feat() - 1; i >= 0; --i)
      if (AFS* const afs = set.get_afs(i)) m_shapes[afs->get_feature()] = afs;
    if (FNode* const root = set.get_feature_tree()->root()) Note(root);
  }

  /// Below the last of its parents, which are placed first.
  void Place(AFS* afs) {
    // A shape is skipped when it is in the tree already or is just being placed further up, which
    // ends the recursion where features are parents of each other.
    if (!afs || m_ends.count(afs) || !m_above.insert(afs).second) return;
    AFR_Lin_List parents;
    for (const INTER_FEA* interaction : InteractionsOf(afs))
      if (interaction->is_parent()) parents.add(ShapeOf(interaction->aff()));
    for (AFS* parent : EntriesOf<AFS>(parents)) Place(parent);
    m_above.erase(afs);
    const int numParents = parents.num_entry();
    const auto* const parent = numParents ? static_cast<AFS*>(parents[numParents - 1]) : m_base;
    // A parent still waiting for its own place has no node yet, so the base stands in. If A and B
    // are each other's parents, placing A puts B below the base and then A below B.
    if (parent) Append(afs, m_ends.count(parent) ? parent : m_base);
  }

 private:
  /// The place for a further child.
  struct End {
    FNode* node;
    // Points at the null pointer that the next child is hooked into: the parent's `first_child` or
    // the last child's `next_sibling`. Adding a child thus takes no walk along its siblings.
    FNode** link;
  };

  void Note(FNode* node) {
    FNode** link = &node->first_child;
    while (*link) link = &(*link)->next_sibling;
    m_ends.emplace(node->afs, End{node, link});
    for (FNode* child = node->first_child; child; child = child->next_sibling) Note(child);
  }

  void Append(AFS* afs, const AFS* parent) {
    const auto found = m_ends.find(parent);
    if (found == m_ends.end()) return;
    End& end = found->second;
    auto* const node = new FNode(afs);
    node->parent = end.node;
    *end.link = node;
    // The next child goes behind this one, so children keep the order in which they were placed.
    end.link = &node->next_sibling;
    Note(node);
  }

  AFS* ShapeOf(const ATOMIC_FORM_FEATURE* feature) const {
    const auto found = m_shapes.find(feature);
    return found == m_shapes.end() ? nullptr : found->second;
  }

  const AFS* const m_base;
  std::unordered_map<const ATOMIC_FORM_FEATURE*, AFS*> m_shapes;
  std::unordered_map<const AFS*, End> m_ends;
  std::unordered_set<const AFS*> m_above;  // on whose behalf others are placed: these can't be their parents as well
};

}  // namespace

/// Later features depend on earlier ones, which are put in on the way.
void FEAT_SET::build_feature_tree() {
  // Stands in as the base while the tree is built. It dies with this function, so the root node
  // has to forget it at the end.
  AFS root(new ATOMIC_FORM_FEATURE, nullptr, nullptr);
  m_tree.create_root_node(&root);
  TreeBuilder builder(*this, &root);
  for (int i = num_entry() - 1; i >= 0; --i) builder.Place(get_afs(i));
  m_tree.root()->afs = nullptr;
  if (!glob_afr_debug_file) return;
  std::fclose(glob_afr_debug_file);
  // Cleared so that nobody writes to the closed file or closes it twice.
  glob_afr_debug_file = nullptr;
}

void FEAT_SET::add_feat_to_tree(AFS* afs, AFS* root) {
  // `root` has to be in the tree already. Parents not placed yet go in as well. Each call takes
  // note of the whole tree anew, which is slow for many features.
  if (root) TreeBuilder(*this, root).Place(afs);
}
