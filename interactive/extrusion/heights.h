#pragma once

#include "interactive/extrusion/input_checks.h"
#include "topology/feature_room.h"

/// From where heights are measured: a point of the outline, straight up from its face. Walls without
/// draft stay within the room of that face.
struct HeightBase {
  FRPosition point;
  FRUnitVector up;
  FRFeatureRoom room;
  bool isUpright;
};
HeightBase BaseOf(const ExtrusionProfile& profile, double draft);

enum class HeightOf { nearEnd, farEnd };

/// Of a coedge; none for one that lies abreast of the outline's face, not over it. `is_below` tells
/// that the feature lies below its outline.
std::optional<double> GetHeightToCoedge(const HeightBase& base, const MOD_COEDGE& coedge, HeightOf which, bool isBelow);
/// The largest over a face's coedges; 0 when the face doesn't lie over the outline.
double GetHeightToFace(const HeightBase& base, const MOD_FACE& face, bool isBelow);

/// Whether a sweep leaves its start face on the side where the other face lies.
bool LeadsTowards(const FRVector& sweep, const MOD_FACE& start, const MOD_FACE& limit);

/// How far a wall reaches from the profile's face: to its nearest end there or to its farthest one. None
/// for a face that isn't a wall on that side.
std::optional<double> GetSideFaceHeight(const MOD_FACE& profile, const MOD_FACE& wall, VOLUME_TYPE type,
                                        VOLUME_TYPE side, HeightOf which);

struct ProfileHeight {
  double height;
  std::vector<MOD_FACE> sideFaces;
};
/// All faces beyond the walls, when these start with a curved one, as blends and round bottoms do, and nothing
/// but the walls leads from them to the outline's face.
MODENT_LIST RoundedBottom(const MOD_FACE& profile, const std::vector<MOD_FACE>& walls, VOLUME_TYPE type);
/// None when the outline has no walls. `side` as in GetSideFaces.
std::optional<ProfileHeight> ComputeHeightFromProfile(const ExtrusionProfile& profile, VOLUME_TYPE type,
                                                      VOLUME_TYPE& side, bool maySwitch);
