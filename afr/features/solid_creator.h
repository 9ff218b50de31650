#pragma once

#include <memory>

#include "fr/afr.h"
#include "modeler/edits/trial_edit.h"

/// One way to make the volume of a feature.
class SOLID_CREATOR {
 public:
  explicit SOLID_CREATOR(ATOMIC_FORM_FEATURE& feature) : m_feature(feature) {}
  virtual ~SOLID_CREATOR() = default;

  virtual SOLID_CREATION_METHOD Method() const = 0;
  /// Null when the feature isn't of the kind.
  virtual MOD_BODY Create() = 0;
  /// Notes on each face of the feature the solid's face that lies on it. False when one has none and
  /// the control asks for all.
  virtual bool Validate(const MOD_BODY& solid) = 0;
  /// How the feature came off the working body while the solid was made; null when it didn't.
  std::unique_ptr<TrialEdit> TakeRemoval() { return std::move(m_removal); }

 protected:
  ATOMIC_FORM_FEATURE& m_feature;
  std::unique_ptr<TrialEdit> m_removal;
};

/// The loop of the first end swept to the second.
class SWEEP_SOLID_CREATOR : public SOLID_CREATOR {
 public:
  using SOLID_CREATOR::SOLID_CREATOR;
  SOLID_CREATION_METHOD Method() const override { return FEA_SOLID_SWEPT; }
  MOD_BODY Create() override;
  bool Validate(const MOD_BODY& solid) override;

 private:
  MOD_FACE m_caps[2];  // at the second end and at the first
};

/// What the body gains or loses when the feature's faces are deleted.
class DELETE_FACES_SOLID_CREATOR : public SOLID_CREATOR {
 public:
  using SOLID_CREATOR::SOLID_CREATOR;
  SOLID_CREATION_METHOD Method() const override { return FEA_SOLID_FROM_REMOVAL; }
  MOD_BODY Create() override;
  bool Validate(const MOD_BODY& solid) override;
};

/// Takes from the solid what lies within the body, or, for a protrusion, what doesn't.
void LeaveRoom(MOD_BODY& solid, const MOD_BODY& body, VOLUME_TYPE volume);

/// Whether all faces have their face of the solid, or the control lets the others pass.
bool HaveSolidFaces(const ATOMIC_FORM_FEATURE& feature);
