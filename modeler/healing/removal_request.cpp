#include "modeler/healing/removal_request.h"

#include <cstring>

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

Key Bits(double value) {
  Key bits;
  std::memcpy(&bits, &value, sizeof bits);
  return bits;
}

/// Surfaces never change, and copies of a face share them. Where the face ends shows in its box or in the faces next
/// to it, so its edges, of which there may be thousands, need not be gone through.
Key KeyOf(const MOD_FACE& face) {
  const FRBox box = face.get_box();
  const MDLSurface* const surface = face.data()->surface.get();
  Key key = Mixed(reinterpret_cast<std::uintptr_t>(surface ? surface->geom.get() : nullptr) + face.data()->along);
  for (const FRPosition& corner : {box.low(), box.high()})
    for (const double value : {corner.x(), corner.y(), corner.z()}) key = Mixed(key + Bits(value));
  return key;
}

}  // namespace

RemovalRequest::RemovalRequest(const MOD_BODY& body, const MODENT_LIST& faces, unsigned way)
    : m_body(body), m_key(Mixed(way) + Bits(MDLGeometryUtils::m_resolution)) {
  FRBox region;
  for (const MOD_FACE face : faces) {
    if (!Live(face)) continue;
    region |= face.get_box();
    m_key += Mixed(KeyOf(face));
  }
  region.expand(kAround * (region.high() - region.low()).len());
  MODENT_LIST near;
  FacesNear(body, region, near);
  for (const MOD_FACE face : near) m_key += KeyOf(face);
}

bool RemovalRequest::WasRefused() const {
  return m_body.data()->refusals->count(m_key) > 0;
}

void RemovalRequest::NoteRefusal() const {
  m_body.data()->refusals->insert(m_key);
}
