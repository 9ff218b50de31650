#pragma once

#include "fr/holes.h"

/// The hole features whose faces include the face that this hangs on. For the time of one
/// chaining step it leads from a face at a feature's end to what lies beyond.
class FRHoleFeatureFaceAttrib : public MOD_ATTRIB {
 public:
  using MOD_ATTRIB::MOD_ATTRIB;
  AFRList<FRHoleFeature*>& GetFeatures() { return m_features; }

 private:
  AFRList<FRHoleFeature*> m_features;
};

FRHoleFeatureFaceAttrib* FindFRHoleFeatureFaceAttrib(const MOD_FACE& face);
/// Puts the feature on each of its faces; returns the mark on the last one.
FRHoleFeatureFaceAttrib* AttachFRHoleFeatureFaceAttrib(FRHoleFeature* feature);
void AttachFRHoleFeatureFaceAttribs(const AFRList<FRHoleFeature*>& features);
void DetachFRHoleFeatureFaceAttribs(const AFRList<FRHoleFeature*>& features);

/// Keeps features' marks on their faces for as long as this lives.
class MarkedFeatureFaces {
 public:
  explicit MarkedFeatureFaces(const AFRList<FRHoleFeature*>& features) : m_features(features) {
    AttachFRHoleFeatureFaceAttribs(m_features);
  }
  ~MarkedFeatureFaces() { DetachFRHoleFeatureFaceAttribs(m_features); }
  MarkedFeatureFaces(const MarkedFeatureFaces&) = delete;
  MarkedFeatureFaces& operator=(const MarkedFeatureFaces&) = delete;

 private:
  const AFRList<FRHoleFeature*> m_features;
};
