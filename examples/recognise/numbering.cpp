#include <cmath>
#include <sstream>

#include "print.h"

Numbering::Numbering(const MOD_BODY& body) {
  MODENT_LIST faces;
  body.all_faces(faces);
  for (int i = 0; i < faces.num_ents(); ++i) m_numbers[faces[i].data()] = i + 1;
}

std::string Numbering::operator()(const AFREntList<FRFACE>& faces) const {
  std::string text;
  for (const FRFACE& face : faces) {
    const auto number = m_numbers.find(MOD_ENT(face).data());
    if (number != m_numbers.end()) text += (text.empty() ? "" : ",") + std::to_string(number->second);
  }
  return text;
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
