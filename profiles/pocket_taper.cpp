/*
 * Measures the draft of a pocket's walls against an axis and keeps it in FRPocketTaperInfo, which
 * owns its records and copies them deeply. GetPocketTaperInfo takes a normal for each wall from
 * DraftNormal, stores the angle, then goes over the whole list to see whether one draft holds for
 * the pocket.
 */
#include <cmath>

#include "foundation/delete_all.h"
#include "fr/profiles/pocket_parameterizer.h"

FRFaceTaperInfo::~FRFaceTaperInfo() = default;

FRPocketTaperInfo::FRPocketTaperInfo(const FRPocketTaperInfo& other) {
  *this = other;
}

FRPocketTaperInfo& FRPocketTaperInfo::operator=(const FRPocketTaperInfo& other) {
  // Without this test an assignment to itself would delete the records it is about to copy.
  if (this == &other) return *this;
  m_angle = other.m_angle;
  m_uniform = other.m_uniform;
  // The old records go first, because SetFaceTaperInfoList appends and doesn't replace.
  DeleteFaceTaperInfoList(m_records);
  SetFaceTaperInfoList(other.m_records);
  return *this;
}

FRPocketTaperInfo::~FRPocketTaperInfo() {
  DeleteFaceTaperInfoList(m_records);
}

void FRPocketTaperInfo::SetFaceTaperInfoList(const Records& records) {
  for (const FRFaceTaperInfo* record : records)
    if (record) m_records.Append(new FRFaceTaperInfo(*record));
}

void FRPocketTaperInfo::DeleteFaceTaperInfoList(Records& records) {
  DeleteAll(records);
}

namespace {

/// The wall's normal where its draft is read; null for a wall that isn't swept along the axis.
FRUnitVector DraftNormal(const MOD_FACE& face, const FRUnitVector& axis) {
  MILSurfaceType kind = MILSurfaceType::unknown;
  int simplified = 0;
  FRPosition point;
  FRUnitVector direction;
  double a = 0, b = 0, bounds[4] = {};
  face.GetSimplifiedSurfParams2(kind, simplified, point, direction, a, b);
  if (kind == MILSurfaceType::plane) return face.planar_normal();
  const bool isSwept = kind == MILSurfaceType::cone || kind == MILSurfaceType::extrusion;
  // A swept wall has one draft all round only if its direction is parallel to the axis.
  if (!isSwept || !parallel(direction, axis)) return {};
  face.GetUVBounds(bounds);
  FRUnitVector normal;
  // Read in the middle of the face's parameter range, then turned below if the face looks the
  // other way than its surface.
  face.geometry().EvalAtUVParam((bounds[0] + bounds[1]) / 2, (bounds[2] + bounds[3]) / 2, point, normal);
  return face.sense() ? normal : -normal;
}

}  // namespace

int FRPocketParameterizer::GetPocketTaperInfo(const FRUtilPocketFeature* feature, const FRUnitVector& axis,
                                              FRPocketTaperInfo* taper) const {
  if (!feature || !taper) return 0;
  Faces walls = feature->GetCreatedShellFaces();
  walls.AddUniqueList(feature->GetShellFilletFaces());
  if (walls.Count() == 0) return 0;
  for (const MOD_FACE wall : walls) {
    const FRUnitVector normal = DraftNormal(wall, axis);
    double angle = FR_PI_by_2;
    const int isExtrude = FRVector(axis).angle(normal, angle);
    // A wall along the axis has its normal at 90 degrees and gets 0; a normal at 85 degrees gives
    // a draft of 5.
    taper->AddToFaceTaperInfoList(new FRFaceTaperInfo(wall, FR_PI_by_2 - angle, isExtrude));
  }
  const FRFaceTaperInfo* first = nullptr;
  for (const FRFaceTaperInfo* record : taper->GetFaceTaperInfoList()) {
    if (!record) continue;  // a host may have put one in
    if (!first) first = record;
    // The result 1 says that the walls were measured. The uniform draft stays unset as soon as one
    // record differs from the first or isn't an extrusion.
    if (!record->IsExtrude() || std::abs(record->GetAngle() - first->GetAngle()) >= FR_RESABS) return 1;
  }
  taper->SetUniformDraft(1);
  taper->SetUniformDraftAngle(first->GetAngle());
  return 1;
}
