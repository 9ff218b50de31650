#pragma once

#include "fr/topology/utility_attributes.h"

// What FRUtilAttrib hangs on edges and faces. Pockets turn the body's sense around in the
// middle of a run, which mirrors every answer; so each sense has answers of its own.

class FRUtilEdgeAttrib : public MOD_ATTRIB {
 public:
  struct Answer {
    mil_ed_convexity convexity = mil_ed_convexity::unknown;  // not computed yet
    double angle = -1.0;
  };

  FRUtilEdgeAttrib(const MOD_ENT& edge, const MOD_ATTRIB_DEF& type) : MOD_ATTRIB(edge, type) {}

  const Answer& GetAnswer(const MOD_EDGE& edge);

 private:
  Answer m_bySense[2];
};

struct FaceCoedges {
  MODENT_LIST external, inner;
  int filled = 0;
};

class FRUtilFaceAttrib : public MOD_ATTRIB {
 public:
  FRUtilFaceAttrib(const MOD_ENT& face, const MOD_ATTRIB_DEF& type) : MOD_ATTRIB(face, type) {}

  const FaceCoedges& GetCoedges(const MOD_FACE& face);

 private:
  FaceCoedges m_bySense[2];
};

/// Null outside a run and for entities made during it.
FRUtilEdgeAttrib* FindFRUtilEdgeAttrib(const MOD_EDGE& edge);
FRUtilFaceAttrib* FindFRUtilFaceAttrib(const MOD_FACE& face);

/// The face's coedges as the run remembers them, or fetched into `own`.
const FaceCoedges& CoedgesOf(const MOD_FACE& face, FaceCoedges& own);
