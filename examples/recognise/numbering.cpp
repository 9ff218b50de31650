#include "numbering.h"

#include <algorithm>
#include <limits>

Numbering::Numbering(const MOD_BODY& body, int facesBefore) : m_facesBefore(facesBefore) {
  MODENT_LIST faces, edges;
  body.all_faces(faces);
  body.all_edges(edges);
  for (int i = 0; i < faces.num_ents(); ++i) {
    const MOD_FACE face(faces[i]);
    const int number = facesBefore + i + 1;
    m_numbers[faces[i].data()] = number;
    const FRPosition point = face.get_point_on_face();
    m_faces.push_back({face, point, face.normal(point), number});
  }
  for (int i = 0; i < edges.num_ents(); ++i) m_edges[edges[i].data()] = i + 1;
}

void Numbering::FollowMerges(const MOD_BODY& body, const AFREntList<FRFACE>& named) {
  constexpr double kSame = 0.99;
  MODENT_LIST live;
  body.all_faces(live);
  std::vector<FRBox> boxes;
  for (const MOD_FACE face : live) boxes.push_back(face.get_box());
  const auto isMerged = [&](const Face& gone) {
    if (gone.face.is_live() || named.Contains(gone.face)) return false;
    for (int i = 0; i < live.num_ents(); ++i) {
      const MOD_FACE face(live[i]);
      if (!(boxes[i] >> gone.point) || !face.isOnFace(gone.point)) continue;
      if (face.normal(gone.point) % gone.normal < kSame) continue;  // it crossed that face
      const std::vector<int> withIt = m_merged[MOD_ENT(gone.face).data()];
      std::vector<int>& merged = m_merged[live[i].data()];
      merged.push_back(gone.number);
      merged.insert(merged.end(), withIt.begin(), withIt.end());
      m_heirs[MOD_ENT(gone.face).data()] = face;
      return true;
    }
    return false;
  };
  m_faces.erase(std::remove_if(m_faces.begin(), m_faces.end(), isMerged), m_faces.end());
}

MOD_FACE Numbering::HeirOf(const FRFACE& gone) const {
  MOD_FACE heir;
  for (auto next = m_heirs.find(MOD_ENT(gone).data()); next != m_heirs.end(); next = m_heirs.find(MOD_ENT(heir).data()))
    heir = next->second;
  return heir;
}

void Numbering::Attach(const AFREntList<FRFACE>& teeth, const FRFACE& wall) {
  for (const FRFACE& tooth : teeth) {
    const std::vector<int> numbers = NumbersOf(tooth);
    std::vector<int>& all = m_merged[MOD_ENT(wall).data()];
    all.insert(all.end(), numbers.begin(), numbers.end());
  }
}

Numbering Numbering::Of(const Twins& twins) const {
  Numbering numbering;
  for (const auto& [copy, face] : twins) {
    const std::vector<int> numbers = NumbersOf(face);
    std::vector<int>& all = numbering.m_merged[MOD_ENT(copy).data()];
    all.insert(all.end(), numbers.begin(), numbers.end());
  }
  return numbering;
}

/// Its own, and those of the faces that grew together with it.
std::vector<int> Numbering::NumbersOf(const FRFACE& face) const {
  std::vector<int> numbers;
  const auto number = m_numbers.find(MOD_ENT(face).data());
  const auto merged = m_merged.find(MOD_ENT(face).data());
  if (number != m_numbers.end()) numbers.push_back(number->second);
  if (merged != m_merged.end()) numbers.insert(numbers.end(), merged->second.begin(), merged->second.end());
  return numbers;
}

std::vector<int> Numbering::operator()(const AFREntList<FRFACE>& faces) const {
  std::vector<int> numbers;
  for (const FRFACE& face : faces) {
    const std::vector<int> own = NumbersOf(face);
    numbers.insert(numbers.end(), own.begin(), own.end());
  }
  return numbers;
}

std::pair<int, int> Numbering::PlaceOf(const AFREntList<FRCOEDGE>& rim) const {
  constexpr int kLast = std::numeric_limits<int>::max();
  const auto numberIn = [&](const auto& numbers, const MOD_ENT& entity) {
    const auto number = numbers.find(entity.data());
    return number == numbers.end() ? kLast : number->second;
  };
  std::pair<int, int> place{kLast, kLast};
  for (const MOD_COEDGE coedge : rim) {
    place.first = std::min(place.first, numberIn(m_numbers, coedge.owner_face_partner()));
    place.second = std::min(place.second, numberIn(m_edges, coedge.edge()));
  }
  return place;
}

bool Numbering::ComesFirst(const AFREntList<FRCOEDGE>& rim, const AFREntList<FRCOEDGE>& other) const {
  return PlaceOf(rim) < PlaceOf(other);
}
