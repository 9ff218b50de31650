#include "modeler/faces/box_finder.h"

#include <algorithm>

#include "modeler/faces/faces_near.h"
#include "modeler/records/facts.h"

namespace {

constexpr std::size_t kLeaf = 8;         // entries that are quicker looked at one by one
constexpr std::size_t kFewAside = 16;    // which never ask for a new tree
constexpr std::size_t kShareAside = 16;  // of the tree's size: one in so many does

/// Flat and cylindrical faces between lines and circles.
bool IsPlain(const MDLFace* face) {
  const FaceForm& form = FormOf(face);
  if (form.kind != MILSurfaceType::plane && (form.kind != MILSurfaceType::cone || form.b != 0)) return false;
  for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
    for (const MDLCoEdge* coedge : Ring(loop->start)) {
      const Ref<MDLCurve>& curve = coedge->edge->curve;
      if (!curve || curve->type > mil_curve_type::circle) return false;
    }
  return true;
}

double Height(const FRBox& box, const FRUnitVector& axis) {
  return (box.low() - FRPosition()) % axis + (box.high() - FRPosition()) % axis;
}

FRUnitVector LongestSide(const FRBox& box) {
  const FRVector size = box.high() - box.low();
  return size.x() >= size.y() && size.x() >= size.z() ? FRXAxis : size.y() >= size.z() ? FRYAxis : FRZAxis;
}

FRBox BoxOf(MDLFace* face) {
  return MOD_FACE(face).get_box();
}
FRBox BoxOf(MDLLoop* loop) {
  return BoxOfEdges(loop);
}

}  // namespace

template <class Record>
bool BoxFinder<Record>::IsPlanted(const Record* record) const {
  return record->leaf >= 0 && record->leaf < static_cast<int>(m_entries.size()) &&
         m_entries[record->leaf].record == record;
}

template <class Record>
void BoxFinder<Record>::Add(Record* record) {
  record->leaf = -1;
  m_aside.push_back(record);
}

template <class Record>
void BoxFinder<Record>::Remove(Record* record) {
  if (IsPlanted(record))
    m_entries[record->leaf].record = nullptr;
  else
    m_aside.erase(std::remove(m_aside.begin(), m_aside.end(), record), m_aside.end());
  record->leaf = -1;
}

template <class Record>
void BoxFinder<Record>::SetAside(Record* record) {
  if (!IsPlanted(record)) return;
  m_entries[record->leaf].record = nullptr;
  Add(record);
}

template <class Record>
std::vector<Record*> BoxFinder<Record>::Near(const FRBox& box) {
  if (m_aside.size() > kFewAside + m_entries.size() / kShareAside) Plant(std::exchange(m_aside, {}));
  std::vector<Record*> near;
  for (Record* record : m_aside)
    if (BoxOf(record) && box) near.push_back(record);
  for (std::size_t n = 0; n < m_nodes.size();) {
    const Node& node = m_nodes[n];
    const bool isNear = node.box && box, isLeaf = node.skip == n + 1;
    for (std::size_t i = node.first; isNear && isLeaf && i < node.last; ++i)
      if (m_entries[i].record && (m_entries[i].box && box)) near.push_back(m_entries[i].record);
    n = isNear ? n + 1 : node.skip;
  }
  return near;
}

/// Makes a new tree with these records beside those that the old one still has.
template <class Record>
void BoxFinder<Record>::Plant(const std::vector<Record*>& more) {
  const auto isGone = [](const Entry& entry) { return !entry.record; };
  m_entries.erase(std::remove_if(m_entries.begin(), m_entries.end(), isGone), m_entries.end());
  for (Record* record : more) m_entries.push_back({record, BoxOf(record)});
  m_nodes.clear();
  Grow(0, m_entries.size());
  for (std::size_t i = 0; i < m_entries.size(); ++i) m_entries[i].record->leaf = static_cast<int>(i);
}

template <class Record>
void BoxFinder<Record>::Grow(std::size_t first, std::size_t last) {
  const std::size_t self = m_nodes.size();
  FRBox box;
  for (std::size_t i = first; i < last; ++i) box |= m_entries[i].box;
  m_nodes.push_back({box, first, last, 0});
  if (last - first > kLeaf) {
    const std::size_t middle = (first + last) / 2;
    const FRUnitVector axis = LongestSide(box);
    std::nth_element(m_entries.begin() + first, m_entries.begin() + middle, m_entries.begin() + last,
                     [&](const Entry& a, const Entry& b) { return Height(a.box, axis) < Height(b.box, axis); });
    Grow(first, middle);
    Grow(middle, last);
  }
  m_nodes[self].skip = m_nodes.size();
}

template class BoxFinder<MDLFace>;
template class BoxFinder<MDLLoop>;

FaceFinder::FaceFinder(const MDLBody* body) {
  std::vector<MDLFace*> plain;
  for (MDLFace* face : InOrder(body->faces)) IsPlain(face) ? plain.push_back(face) : Add(face);
  Plant(plain);
}

LoopFinder::LoopFinder(const MDLFace* face) {
  std::vector<MDLLoop*> loops;
  for (MDLLoop* loop = face->loops; loop; loop = loop->next) loops.push_back(loop);
  Plant(loops);
}

void FacesNear(const MOD_BODY& handle, const FRBox& box, MODENT_LIST& near) {
  MDLBody* const body = Live(handle);
  if (!body) return;
  if (!body->finder) body->finder = std::make_unique<FaceFinder>(body);
  for (MDLFace* face : body->finder->Near(box)) near.push(MOD_FACE(face));
}
