#include "print.h"

#include <cmath>
#include <sstream>

Numbering::Numbering(const MOD_BODY& body, int facesBefore) : m_facesBefore(facesBefore) {
  body.all_faces(m_faces);
}

std::string Numbering::operator()(const Faces& faces) const {
  std::vector<double> found;
  for (const FRFACE& face : faces) {
    int place = 0;
    if (m_faces.find(MOD_ENT(face), &place)) found.push_back(m_facesBefore + place + 1);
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
