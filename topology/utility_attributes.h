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

  FRUtilEdgeAttrib(const MOD_ENT& edge, const MOD_ATTRIB_DEF& type) : MOD_ATTRIB(edge, type), edge_(edge) {}

  const Answer& GetAnswer();

 private:
  MOD_EDGE edge_;
  Answer by_sense_[2];
};

class FRUtilFaceAttrib : public MOD_ATTRIB {
 public:
  struct Coedges {
    int filled = 0;
    MODENT_LIST external, inner;
  };

  FRUtilFaceAttrib(const MOD_ENT& face, const MOD_ATTRIB_DEF& type) : MOD_ATTRIB(face, type), face_(face) {}

  const Coedges& GetCoedges();

 private:
  MOD_FACE face_;
  Coedges by_sense_[2];
};

/// Null outside a run and for entities made during it.
FRUtilEdgeAttrib* FindFRUtilEdgeAttrib(const MOD_EDGE& edge);
FRUtilFaceAttrib* FindFRUtilFaceAttrib(const MOD_FACE& face);
