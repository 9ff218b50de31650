/*
 * Keeps AFS pointers in a tree whose nodes link to their parent, first child and next sibling.
 * Insertion and removal by AFS find their node by address, searching from m_root down. Removal
 * takes two steps in a fixed order: Unlink takes the node out of its sibling list, then Delete
 * frees it with everything below it. A copied tree has nodes of its own, made from the same AFS
 * pointers.
 */
#include "fr/afr/feature_set.h"

FNode* Ftree::Copy(const FNode* node, FNode* parent) {
  if (!node) return nullptr;
  auto* const copy = new FNode(node->afs);
  copy->parent = parent;
  // `end` is the link to fill next, so the children keep their order and the first one needs no
  // case of its own.
  FNode** end = &copy->first_child;
  for (const FNode* child = node->first_child; child; child = child->next_sibling, end = &(*end)->next_sibling)
    *end = Copy(child, copy);
  return copy;
}

Ftree& Ftree::operator=(const Ftree& other) {
  // Copying before deleting keeps the nodes alive when a tree is assigned to itself.
  FNode* const root = Copy(other.m_root, nullptr);
  Delete(m_root, nullptr);
  m_root = root;
  return *this;
}

Ftree::~Ftree() {
  Delete(m_root, nullptr);
}

void Ftree::create_root_node(AFS* afs) {
  Delete(m_root, nullptr);
  m_root = new FNode(afs);
}

FNode* Ftree::search(FNode* from, const AFS* afs) const {
  if (!from || from->afs == afs) return from;
  for (FNode* child = from->first_child; child; child = child->next_sibling)
    if (FNode* found = search(child, afs)) return found;
  return nullptr;
}

int Ftree::insert_node(AFS* afs, const AFS* parent) {
  FNode* const above = search(m_root, parent);
  if (!above) return 0;
  auto* const node = new FNode(afs);
  node->parent = above;
  FNode** end = &above->first_child;
  while (*end) end = &(*end)->next_sibling;
  *end = node;
  return 1;
}

int Ftree::delete_node(const AFS* afs, int unused) {
  return delete_node(afs, nullptr, unused);
}

int Ftree::delete_node(const AFS* afs, AFR_Lin_List* removed, int) {
  FNode* const node = search(m_root, afs);
  delete_node(node, removed);
  return node != nullptr;
}

void Ftree::delete_node(FNode* node, AFR_Lin_List* removed) {
  if (!node) return;
  Unlink(node);
  Delete(node, removed);
}

void Ftree::Unlink(FNode* node) {
  // `link` is the pointer that leads to the node, be it m_root, a first_child or a next_sibling,
  // so one assignment takes out any of them.
  FNode** link = node->parent ? &node->parent->first_child : &m_root;
  while (*link && *link != node) link = &(*link)->next_sibling;
  if (*link) *link = node->next_sibling;
}

void Ftree::Delete(FNode* node, AFR_Lin_List* removed) {
  if (!node) return;
  for (FNode *child = node->first_child, *next; child; child = next) {
    // Read before the child is freed. Children also enter `removed` before their parent.
    next = child->next_sibling;
    Delete(child, removed);
  }
  if (removed) removed->ins(node->afs, 0);
  delete node;
}

void Ftree::move_nodes(FNode* first, FNode* newParent) {
  if (!first || !newParent) return;
  // The old parent's list is emptied whole, so `first` has to be its first child; its siblings
  // move along with it.
  if (first->parent) first->parent->first_child = nullptr;
  for (FNode* node = first; node; node = node->next_sibling) node->parent = newParent;
  FNode** end = &newParent->first_child;
  while (*end) end = &(*end)->next_sibling;
  *end = first;
}

void Ftree::traverse_Preorder(FNode* from, Visit visit) const {
  if (!from) return;
  visit(from);
  for (FNode* child = from->first_child; child; child = child->next_sibling) traverse_Preorder(child, visit);
}

void Ftree::traverse_Postorder(FNode* from, Visit visit) const {
  if (!from) return;
  for (FNode* child = from->first_child; child; child = child->next_sibling) traverse_Postorder(child, visit);
  visit(from);
}
