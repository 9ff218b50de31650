#include "modeler/faces/box_finder.h"

#include <algorithm>

#include "modeler/faces/faces_near.h"
#include "modeler/records/facts.h"

namespace {

constexpr std::size_t kLeaf = 8;       // entries that are quicker looked at one by one
constexpr std::size_t kFewNew = 16;    // which never ask for a new tree
constexpr std::size_t kShareNew = 16;  // of the tree's size: one in so many does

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

bool MeetsRay(const FRBox& box, const FRPosition& p, const FRUnitVector& ray) {
  const double from[] = {p.x(), p.y(), p.z()}, way[] = {ray.x(), ray.y(), ray.z()};
  const double low[] = {box.low().x(), box.low().y(), box.low().z()};
  const double high[] = {box.high().x(), box.high().y(), box.high().z()};
  double enters = 0, leaves = HUGE_VAL;
  for (int i = 0; i < 3; ++i) {
    const double a = (low[i] - FR_RESABS - from[i]) / way[i], b = (high[i] + FR_RESABS - from[i]) / way[i];
    enters = std::max(enters, std::min(a, b));
    leaves = std::min(leaves, std::max(a, b));
  }
  return enters <= leaves;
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
  if (!IsPlanted(record)) return m_new.push_back(record);
  m_entries[record->leaf].isHere = true;
  SetAside(record);
}

template <class Record>
void BoxFinder<Record>::Remove(Record* record) {
  if (IsPlanted(record))
    m_entries[record->leaf].isHere = false;
  else
    m_new.erase(std::remove(m_new.begin(), m_new.end(), record), m_new.end());
}

template <class Record>
void BoxFinder<Record>::SetAside(Record* record) {
  if (!IsPlanted(record) || m_entries[record->leaf].isAside) return;
  m_entries[record->leaf].isAside = true;
  m_aside.push_back(record->leaf);
}

template <class Record>
void BoxFinder<Record>::PutBack(std::size_t at) {
  Entry& entry = m_entries[at];
  entry.isAside = false;
  if (!entry.isHere) return;
  entry.box = BoxOf(entry.record);
  ++m_putBack;
  for (std::size_t n = 0; n < m_nodes.size();) {
    m_nodes[n].box |= entry.box;
    const bool isLeaf = m_nodes[n].skip == n + 1;
    n = isLeaf ? m_nodes.size() : at < m_nodes[n + 1].last ? n + 1 : m_nodes[n + 1].skip;
  }
}

template <class Record>
template <class Meets>
std::vector<Record*> BoxFinder<Record>::Find(const Meets& meets) {
  for (const std::size_t entry : std::exchange(m_aside, {})) PutBack(entry);
  if (m_new.size() > kFewNew + m_entries.size() / kShareNew || m_putBack > kFewNew + m_entries.size())
    Plant(std::exchange(m_new, {}));
  std::vector<Record*> found;
  found.reserve(kLeaf);
  for (Record* record : m_new)
    if (meets(BoxOf(record))) found.push_back(record);
  for (std::size_t n = 0; n < m_nodes.size();) {
    const Node& node = m_nodes[n];
    const bool isMet = meets(node.box), isLeaf = node.skip == n + 1;
    for (std::size_t i = node.first; isMet && isLeaf && i < node.last; ++i)
      if (m_entries[i].isHere && meets(m_entries[i].box)) found.push_back(m_entries[i].record);
    n = isMet ? n + 1 : node.skip;
  }
  return found;
}

template <class Record>
std::vector<Record*> BoxFinder<Record>::Near(const FRBox& box) {
  return Find([&](const FRBox& own) { return own && box; });
}

template <class Record>
std::vector<Record*> BoxFinder<Record>::Along(const FRPosition& start, const FRUnitVector& ray) {
  return Find([&](const FRBox& own) { return MeetsRay(own, start, ray); });
}

/// Makes a new tree with these records beside those that the old one still has.
template <class Record>
void BoxFinder<Record>::Plant(const std::vector<Record*>& more) {
  const auto isGone = [](const Entry& entry) { return !entry.isHere; };
  m_entries.erase(std::remove_if(m_entries.begin(), m_entries.end(), isGone), m_entries.end());
  for (Record* record : more) m_entries.push_back({record, BoxOf(record)});
  m_nodes.clear();
  m_putBack = 0;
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

namespace {

FaceFinder& FinderOf(MDLBody* body) {
  if (!body->finder) body->finder = std::make_unique<FaceFinder>(body);
  return *body->finder;
}

}  // namespace

void FacesNear(const MOD_BODY& handle, const FRBox& box, MODENT_LIST& near) {
  if (MDLBody* const body = Live(handle))
    for (MDLFace* face : FinderOf(body).Near(box)) near.push(MOD_FACE(face));
}

std::vector<MDLFace*> FacesAlong(const MOD_BODY& body, const FRPosition& start, const FRUnitVector& ray) {
  return FinderOf(body.data()).Along(start, ray);
}

std::vector<MDLLoop*> LoopsNear(const MDLFace* face, const FRBox& box) {
  if (!HasManyLoops(face)) {
    std::vector<MDLLoop*> near;
    for (MDLLoop* loop = face->loops; loop; loop = loop->next)
      if (BoxOfEdges(loop) && box) near.push_back(loop);
    return near;
  }
  if (!face->loopFinder) face->loopFinder = std::make_shared<LoopFinder>(face);
  return face->loopFinder->Near(box);
}
