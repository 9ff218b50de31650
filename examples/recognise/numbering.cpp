#include <algorithm>
#include <cmath>
#include <limits>
#include <sstream>

#include "print.h"

Numbering::Numbering(const MOD_BODY& body) {
  MODENT_LIST faces, edges;
  body.all_faces(faces);
  body.all_edges(edges);
  for (int i = 0; i < faces.num_ents(); ++i) m_numbers[faces[i].data()] = i + 1;
  for (int i = 0; i < edges.num_ents(); ++i) m_numbers[edges[i].data()] = i + 1;
}

std::string Numbering::operator()(const AFREntList<FRFACE>& faces) const {
  std::string text;
  for (const FRFACE& face : faces) {
    const auto number = m_numbers.find(MOD_ENT(face).data());
    if (number != m_numbers.end()) text += (text.empty() ? "" : ",") + std::to_string(number->second);
  }
  return text;
}

std::pair<int, int> Numbering::PlaceOf(const AFREntList<FRCOEDGE>& rim) const {
  constexpr int kLast = std::numeric_limits<int>::max();
  const auto numberOf = [&](const MOD_ENT& entity) {
    const auto number = m_numbers.find(entity.data());
    return number == m_numbers.end() ? kLast : number->second;
  };
  std::pair<int, int> place{kLast, kLast};
  for (const MOD_COEDGE coedge : rim) {
    place.first = std::min(place.first, numberOf(coedge.owner_face_partner()));
    place.second = std::min(place.second, numberOf(coedge.edge()));
  }
  return place;
}

bool Numbering::ComesFirst(const AFREntList<FRCOEDGE>& rim, const AFREntList<FRCOEDGE>& other) const {
  return PlaceOf(rim) < PlaceOf(other);
}

std::string Text(const FRVector& v) {
  std::ostringstream text;
  const char* comma = "";
  for (double x : {v.x(), v.y(), v.z()}) {
    text << comma << (std::abs(x) < 1e-9 ? 0 : x);
    comma = ",";
  }
  return text.str();
}
