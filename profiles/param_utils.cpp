/*
 * Manages the sheet body that the helper holds and deletes, and frees or duplicates the face infos
 * and profiles it works with.
 */
#include "fr/profiles/param_utils.h"
#include "values/entries.h"

FRParamUtils::FRParamUtils(const FRParamUtils& other)
    : m_sheet(other.GetProfileSheetBody()), m_faceOfSegment(other.m_faceOfSegment), m_controls(other.m_controls) {}

FRParamUtils& FRParamUtils::operator=(const FRParamUtils& other) {
  // Without this check, self-assignment would delete the sheet before reading it.
  if (this == &other) return *this;
  m_sheet.delete_body();
  m_sheet = other.GetProfileSheetBody();
  m_faceOfSegment = other.m_faceOfSegment;
  m_controls = other.m_controls;
  return *this;
}

FRParamUtils::~FRParamUtils() {
  m_sheet.delete_body();
}

void FRParamUtils::DeleteFaceInfoList(AFR_Lin_List& infos) const {
  // Only the infos are freed here; the list is not cleared, so its entries must not be used
  // afterwards.
  for (FRFaceWithLimits* info : EntriesOf<FRFaceWithLimits>(infos)) delete info;
}

FRProfile* FRParamUtils::CopyProfile(const FRProfile* profile) const {
  if (!profile) return nullptr;
  auto* const copy = new FRProfile;
  // Null entries are kept, so positions and count match the source. The caller owns the copy.
  for (const FRProfileSegment* segment : *profile) copy->Append(segment ? new FRProfileSegment(*segment) : nullptr);
  return copy;
}
