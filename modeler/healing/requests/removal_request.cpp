#include "modeler/healing/requests/removal_request.h"

#include <cmath>
#include <functional>

#include "modeler/faces/faces_near.h"
#include "modeler/records/records.h"

namespace {

using Key = std::uint64_t;

constexpr double kAround = 0.25;  // of the faces' size: as far as a closed gap is looked at

Key Mixed(Key key) {
  key = (key ^ (key >> 30)) * 0xbf58476d1ce4e5b9u;
  key = (key ^ (key >> 27)) * 0x94d049bb133111ebu;
  return key ^ (key >> 31);
}

/// What is worked out again after an undo differs by less than this.
Key Rounded(double value) {
  constexpr double kSamePlace = 1e-5;
  return static_cast<Key>(std::llround(value / kSamePlace));
}

/// Where a face ends shows in its box or in the faces next to it, so its edges, of which there may be thousands, need
/// not be gone through. What it does beyond the region makes no difference.
Key KeyOf(const MOD_FACE& face, const FRBox& region) {
  const FRBox box = face.get_box() & region;
  Key key = Mixed(2 * static_cast<Key>(face.analytic_type()) + face.data()->along);
  for (const FRPosition& corner : {box.low(), box.high()})
    for (const double value : {corner.x(), corner.y(), corner.z()}) key = Mixed(key + Rounded(value));
  return key;
}

}  // namespace

RemovalRequest::RemovalRequest(const MOD_BODY& body, const MODENT_LIST& faces, unsigned way)
    : m_body(body), m_key(Mixed(way) + std::hash<double>()(MDLGeometryUtils::m_resolution)) {
  FRBox region;
  for (const MOD_FACE face : faces)
    if (Live(face)) region |= face.get_box();
  region.expand(kAround * (region.high() - region.low()).len());
  for (const MOD_FACE face : faces)
    if (Live(face)) m_key += Mixed(KeyOf(face, region));
  MODENT_LIST near;
  FacesNear(body, region, near);
  for (const MOD_FACE face : near) m_key += KeyOf(face, region);
}

bool RemovalRequest::WasRefused() const {
  return m_body.data()->refusals->count(m_key) > 0;
}

void RemovalRequest::NoteRefusal() const {
  m_body.data()->refusals->insert(m_key);
}
