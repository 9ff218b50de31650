/*
 * Measures blends: a fillet by its radius at two places, a chamfer by an angle and an offset. Both
 * start from the two springs of the record and leave -1 where nothing can be measured, as at a
 * vertex or without a spring. Values and names go by the same index, 0 or 1.
 */
#include <algorithm>
#include <cmath>
#include <cstring>

#include "fr/afr.h"

namespace {

char* NewName(const char* first, const char* second, int index) {
  if (index != 0 && index != 1) return nullptr;
  // Ten characters just hold the longest name in use, nine letters and the closing zero; a longer
  // one needs a larger array. The caller frees it with delete[].
  char* name = new char[10];
  std::strcpy(name, index == 0 ? first : second);
  return name;
}

/// The smaller radius of the face there; -1 where it is flat.
double RadiusAt(const MOD_FACE& face, const FRPosition& point) {
  double k1 = 0, k2 = 0;
  face.geometry().eval_position(point, nullptr, &k1, nullptr, &k2, nullptr);
  // The stronger curvature belongs to the smaller radius. A cylinder of radius 5 has curvatures
  // 0.2 and 0, which gives 5. The limit below keeps a flat face from dividing by zero.
  const double curvature = std::max(std::abs(k1), std::abs(k2));
  return curvature > FR_RESABS ? 1 / curvature : -1.0;
}

bool LeansOnPlane(const MOD_COEDGE& spring) {
  return spring.owner_face_partner().is_planar();
}

FRUnitVector TangentInMiddle(const MOD_COEDGE& coedge) {
  return coedge.param_dir(coedge.mid_param());
}

}  // namespace

AfrFillet::AfrFillet(const MOD_FACE& face, const MOD_COEDGE& coedge1, const MOD_COEDGE& coedge2, AfrChamfilPos position)
    : AfrChamfil(face, coedge1, coedge2, position) {
  // Named with its class, since a constructor can't reach an override in a class derived from it.
  AfrFillet::SetParams();
}

/// A plain blend of four edges is measured at its two ends, any other along its springs.
void AfrFillet::SetParams() {
  m_minRadius = m_maxRadius = -1.0;
  const MOD_FACE face = GetOwnerFacePtr();
  MOD_COEDGE end1 = get_adj_coedge1(), end2 = get_adj_coedge2();
  if (face.isNULL() || end1.isNULL() || end2.isNULL() || IsVertex()) return;
  // Around such a loop springs and ends take turns, so the coedge after each spring is one of the
  // two ends.
  if (face.num_loops() <= 1 && face.num_edges() == 4) {
    end1 = end1.next();
    end2 = end2.next();
  }
  m_minRadius = RadiusAt(face, end1.mid_pos());
  m_maxRadius = RadiusAt(face, end2.mid_pos());
}

char* AfrFillet::GetParamName(int index) const {
  return NewName("MinRadius", "MaxRadius", index);
}

double AfrFillet::GetParamVal(int index) const {
  return index == 0 ? m_minRadius : index == 1 ? m_maxRadius : 0.0;
}

AfrChamfer::AfrChamfer(const MOD_FACE& face, const MOD_COEDGE& coedge1, const MOD_COEDGE& coedge2,
                       AfrChamfilPos position)
    : AfrChamfil(face, coedge1, coedge2, position) {
  AfrChamfer::SetParams();
}

/// In the section across the chamfer, the sharp corner and the two springs make a triangle. Its
/// angles and the width of the chamfer give the side that the chamfer takes off one face.
void AfrChamfer::RecomputeParams(int flip) {
  m_angle = m_offset = -1.0;
  MOD_COEDGE spring = get_adj_coedge1(), farSpring = get_adj_coedge2();
  if (spring.isNULL() || farSpring.isNULL() || IsVertex()) return;
  // The angle and the offset are measured on the side of `spring`, which should lean on a plane if
  // either does. When only one does, it ends up there whatever the flip. When both do, the second
  // spring is used, and the flip brings back the first. When neither does, the first stays.
  if (LeansOnPlane(farSpring)) std::swap(spring, farSpring);
  if (flip && LeansOnPlane(farSpring)) std::swap(spring, farSpring);

  const MOD_COEDGE support = spring.partner();
  spring.mid_norm().angle(support.mid_norm(), m_angle);

  const FRUnitVector along = TangentInMiddle(spring), farAlong = TangentInMiddle(farSpring);
  const FRUnitVector offChamfer = normalise(along * spring.mid_norm());
  const FRUnitVector intoSupport = normalise(along * support.mid_norm());
  const FRUnitVector intoFarSupport = normalise(farAlong * farSpring.partner().mid_norm());
  double atCorner = 0, atFarSpring = 0;
  intoSupport.angle(intoFarSupport, atCorner);
  intoFarSupport.angle(offChamfer, atFarSpring);
  // Supports that run parallel have no corner to measure from. The angle is unset again so that
  // both values say so.
  if (std::abs(std::sin(atCorner)) < FR_RESABS) {
    m_angle = -1.0;
    return;
  }
  const FRPosition middle = spring.mid_pos();
  FRPosition across = middle;
  farSpring.edge().getClosestPointOn(middle, across);
  // The law of sines. A chamfer that takes 2 off both faces of a square edge is 2.83 wide; the
  // angle at the corner is 90 degrees and the one found at the far spring 135, so 0.707 * 2.83 / 1
  // = 2. That 135 is the supplement of the triangle's 45 makes no difference to the sine.
  m_offset = std::sin(atFarSpring) * middle.distance(across) / std::sin(atCorner);
  // Set only after a full measurement; the early returns leave the former reference in place.
  m_referenceNormal = support.mid_norm();
  m_referencePoint = support.owner_face().get_point_on_face();
}

char* AfrChamfer::GetParamName(int index) const {
  return NewName("Angle", "Offset", index);
}

double AfrChamfer::GetParamVal(int index) const {
  return index == 0 ? m_angle : index == 1 ? m_offset : 0.0;
}
