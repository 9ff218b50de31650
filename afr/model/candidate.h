#pragma once

#include <memory>

#include "afr/model/face_list.h"
#include "modeler/edits/trial_edit.h"

struct FEATURE_TYPE_INFO {
  FEA_TYPE type;
  FEA_SUB_TYPE subType;
  VOLUME_TYPE volume;
};

/// Where a feature's ends are, and how its volume may come off the body.
enum class BuildMode {
  oneEnd,  // if the volume can't be taken off, its faces are deleted
  fewFaces,
  twoEnds,
  openSides,
  unresolved,
};

/// What a search found: the faces of one feature by the part that they have in it. It lives until
/// the feature is made and taken off the body.
struct FEATURE_CANDIDATE {
  FaceList base;      // what it is built on
  FaceList end;       // what closes it beyond the walls
  FaceList side;      // the walls
  FaceList openSide;  // where it opens sideways
  FEATURE_TYPE_INFO info;
  /// The faces around those that the feature shares have to be looked at again as well.
  bool hasWideEffect = false;
  /// Nobody has looked what lies within the volume: only measuring tells whether it is free.
  bool mustBalance = false;
  BuildMode mode = BuildMode::unresolved;

  // Worked out when the candidate is confirmed.
  FaceList created = {};
  FaceList shared = {};
  AFR_FACE* firstEnd = nullptr;
  AFR_FACE* secondEnd = nullptr;
  SOLID_CREATION_METHOD method = FEA_SOLID_NONE;
  std::unique_ptr<TrialEdit> removal = nullptr;  // how it comes off the working body; null when that isn't known
  MODENT_LIST touched = {};  // the faces that change with it; empty when its own faces are just deleted

  // While the volume comes off: a point on each shared face, what each face went into, and the
  // faces around the place.
  FRMap<AFR_FACE*, FRPosition> sharedPoints = {};
  FRMap<AFR_FACE*, AFR_FACE*> mergedInto = {};
  FaceList neighbours = {};
};
using Candidate = std::unique_ptr<FEATURE_CANDIDATE>;
