#include "print.h"

#include <cmath>
#include <sstream>

Numbering::Numbering(const MOD_BODY& body, int facesBefore) {
  MODENT_LIST faces;
  body.all_faces(faces);
  for (const MOD_ENT& face : faces) m_numbers.emplace(face.data(), facesBefore + m_numbers.size() + 1);
}

std::string Numbering::operator()(const Faces& faces) const {
  std::vector<double> found;
  for (const FRFACE& face : faces) {
    const auto number = m_numbers.find(MOD_ENT(face).data());
    if (number != m_numbers.end()) found.push_back(number->second);
  }
  return Text(found);
}

std::string Text(const std::vector<double>& values) {
  std::ostringstream text;
  text.precision(10);
  for (const double value : values) text << (text.tellp() > 0 ? "," : "") << (std::abs(value) < 1e-9 ? 0 : value);
  return text.str();
}

std::string Text(const FRVector& v) {
  return Text(std::vector<double>{v.x(), v.y(), v.z()});
}
