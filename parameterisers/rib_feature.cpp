/*
 * Copies and destroys a rib feature, which owns its profile segments through raw pointers. The
 * copy constructor relies on the assignment, which clones the segments, and the destructor deletes
 * them.
 */
#include "foundation/delete_all.h"
#include "fr/parameterisers/rib.h"

/// A copy has edges and segments of its own.
TXPRibFeature::TXPRibFeature(const TXPRibFeature& other) {
  *this = other;
}

TXPRibFeature& TXPRibFeature::operator=(const TXPRibFeature& other) {
  // Without this return, self-assignment would delete the segments below and then read them.
  if (this == &other) return *this;
  m_FeatureFaces = other.m_FeatureFaces;
  m_OtherFaces = other.m_OtherFaces;
  m_SupportFaces = other.m_SupportFaces;
  m_EndFaces1 = other.m_EndFaces1;
  m_EndFaces2 = other.m_EndFaces2;
  m_ShellFaces = other.m_ShellFaces;
  m_AdjacentSupportFaces = other.m_AdjacentSupportFaces;
  m_EndFillets1 = other.m_EndFillets1;
  m_EndFillets2 = other.m_EndFillets2;
  m_SupportFillets = other.m_SupportFillets;
  m_TriTangentFillets = other.m_TriTangentFillets;
  m_MidPlaneNormal = other.m_MidPlaneNormal;
  m_MidPlanePoint = other.m_MidPlanePoint;
  m_DraftPlaneNormal = other.m_DraftPlaneNormal;
  m_DraftPlanePoint = other.m_DraftPlanePoint;
  m_DraftPlaneFace = other.m_DraftPlaneFace;
  m_Thickness = other.m_Thickness;
  m_DraftAngle = other.m_DraftAngle;
  m_ProfileBody = other.m_ProfileBody;
  // The edges are listed anew from the body just assigned, not taken from the other feature's
  // list, so that they match m_ProfileBody.
  MODENT_LIST edges;
  m_ProfileBody.all_edges(edges);
  m_ProfileEdges.Clear();
  for (const MOD_EDGE edge : edges) m_ProfileEdges.Append(edge);
  DeleteAll(m_ProfileSegments);
  for (const FRProfileSegment* segment : other.m_ProfileSegments)
    m_ProfileSegments.Append(new FRProfileSegment(*segment));
  return *this;
}

TXPRibFeature::~TXPRibFeature() {
  DeleteAll(m_ProfileSegments);
}
