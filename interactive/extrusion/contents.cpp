#include "interactive/extrusion/contents.h"

#include "fr/topology.h"
#include "interactive/extrusion/one_bend.h"
#include "topology/coedges.h"
#include "topology/feature_room.h"

namespace {

using Faces = AFREntList<FRFACE>;

/// The faces behind an opening of the feature, up to where they open somewhere else.
Faces FacesBehind(const MOD_COEDGE& opening, const Faces& feature) {
  Faces behind;
  behind.Append(opening.owner_face_partner());
  for (int i = 0; i < behind.Count(); ++i) {
    for (const MOD_COEDGE& coedge : CoedgesOf(behind[i])) {
      const MOD_FACE next = coedge.owner_face_partner();
      if (!next.isNULL() && !feature.Contains(next) && !LeavesOpening(coedge)) behind.AddUnique(next);
    }
  }
  return behind;
}

/// Whether a bore opens at the coedge that is cut open along its length by the side of the part: it nicks the
/// outline, which goes on beyond it along the same side.
bool IsNick(const MOD_COEDGE& coedge, const Faces& feature) {
  const MOD_FACE bore = coedge.owner_face_partner();
  if (bore.is_planar() || ConvexityOf(coedge.edge_mid_convexity()) != FRConvexity::convex) return false;
  const MOD_FACE side = coedge.previous().owner_face_partner();
  return !feature.Contains(side) && side.geometry_is_same(coedge.next().owner_face_partner()) &&
         !side.geometry_is_same(bore) &&
         ConvexityOf(bore.find_common_coedge(side).edge_mid_convexity()) == FRConvexity::convex;
}

/// What opens or stands in the feature's faces, each by itself.
std::vector<Faces> PartsInside(const Faces& feature) {
  Faces seen = feature;
  std::vector<Faces> parts;
  for (const MOD_FACE face : feature) {
    for (const MOD_COEDGE& coedge : CoedgesOf(face)) {
      if (seen.Contains(coedge.owner_face_partner())) continue;
      if (!coedge.loop().external())
        parts.push_back(FacesBehind(coedge, feature));
      else if (IsNick(coedge, feature))
        parts.push_back(FacesOfOneBend(coedge.owner_face_partner(), FEA_DEPRESSION));
      else
        continue;
      seen.AddUniqueList(parts.back());
    }
  }
  return parts;
}

bool SharesCurvedSurface(const MOD_FACE& face, const Faces& others) {
  return !face.is_planar() &&
         std::any_of(others.begin(), others.end(), [&](const MOD_FACE& other) { return face.geometry_is_same(other); });
}

/// By the edges between surfaces: a drill point below the foot of a boss leaves nothing worth keeping. Of a plate the
/// outline tells, without all that opens in it.
bool Holds(const FRFeatureRoom& room, const MOD_FACE& face) {
  const auto isInside = [&](const MOD_COEDGE& coedge) {
    return coedge.owner_face_partner().geometry_is_same(face) ||
           (room.Holds(coedge.start_pos()) && room.Holds(coedge.mid_pos()));
  };
  for (MOD_LOOP loop = face.loop(); !loop.isNULL(); loop = loop.next()) {
    const std::vector<MOD_COEDGE> coedges = CoedgesOf(loop);
    if (!std::all_of(coedges.begin(), coedges.end(), isInside)) return false;
  }
  return true;
}

/// Whether a face lies on the side to which another one looks. Beside a curved one, its nearest border tells.
bool LiesInFrontOf(const MOD_FACE& ground, const MOD_FACE& face) {
  const FRPosition point = face.get_point_on_face();
  const FRPosition nearest = ground.is_planar() ? ground.get_point_on_face() : ground.get_closest_point(point);
  return (point - nearest) % ground.normal(nearest) > FR_RESABS;
}

bool OpensElsewhere(const Faces& part, const Faces& feature) {
  return std::any_of(part.begin(), part.end(), [&](const MOD_FACE& face) {
    const std::vector<MOD_COEDGE> coedges = CoedgesOf(face);
    return std::any_of(coedges.begin(), coedges.end(), [&](const MOD_COEDGE& coedge) {
      return LeavesOpening(coedge) && !feature.Contains(coedge.owner_face_partner());
    });
  });
}

/// The faces on which a boss stands.
Faces GroundOf(const Faces& boss) {
  Faces ground;
  for (const MOD_FACE face : boss) {
    for (const MOD_COEDGE& coedge : CoedgesOf(face)) {
      const MOD_FACE across = coedge.owner_face_partner();
      if (!across.isNULL() && !boss.Contains(across) && ConvexityOf(coedge.edge_mid_convexity()) != FRConvexity::convex)
        ground.AddUnique(across);
    }
  }
  return ground;
}

/// A face inside a boss: of a hole that leads on into the part, or of what lies below all on which the boss stands.
bool LeavesBoss(const MOD_FACE& face, const Faces& ground, const FRFeatureRoom& room) {
  const auto isBelow = [&](const MOD_FACE& foot) { return !LiesInFrontOf(foot, face); };
  return !Holds(room, face) || (ground.Count() > 0 && std::all_of(ground.begin(), ground.end(), isBelow));
}

/// A face of a post that is higher than the pocket in which it stands.
bool LeavesMouth(const MOD_FACE& face, const Faces& pocket, const FRFeatureRoom& room) {
  return !Holds(room, face) &&
         std::all_of(pocket.begin(), pocket.end(), [&](const MOD_FACE& wall) { return LiesInFrontOf(wall, face); });
}

/// What stays when the feature goes. A hole that only crosses a cut goes on when that is filled. Where two bores meet,
/// neither belongs to the other.
Faces PartsThatGoOn(const std::vector<Faces>& parts, const Faces& feature, const Faces& ground,
                    const FRFeatureRoom& room, VOLUME_TYPE type) {
  const bool isBore =
      std::none_of(feature.begin(), feature.end(), [](const MOD_FACE& face) { return face.is_planar(); });
  Faces stay;
  for (const Faces& part : parts) {
    const auto goesOn = [&](const MOD_FACE& face) {
      if (type == FEA_PROTRUSION) return LeavesBoss(face, ground, room);
      if (LeavesMouth(face, feature, room)) return true;
      return std::any_of(parts.begin(), parts.end(),
                         [&](const Faces& other) { return &other != &part && SharesCurvedSurface(face, other); });
    };
    const bool isOtherBore = type == FEA_DEPRESSION && isBore && OpensElsewhere(part, feature);
    if (isOtherBore || std::any_of(part.begin(), part.end(), goesOn)) stay.AddUniqueList(part);
  }
  return stay;
}

/// Faces that the feature cuts off from the rest of the part, such as the top of a rib in a pocket.
Faces EnclosedFaces(const Faces& feature, const FRFeatureRoom& room) {
  Faces around, enclosed, outside;
  FRFaceUtil::GetAdjacentFaces(feature, around);
  for (const FRFACE& first : around) {
    if (feature.Contains(first) || enclosed.Contains(first) || outside.Contains(first)) continue;
    Faces part;
    part.Append(first);
    bool isEnclosed = true;
    for (int i = 0; i < part.Count(); ++i) {
      isEnclosed = !outside.Contains(part[i]) && Holds(room, part[i]);
      if (!isEnclosed) break;
      for (const MOD_COEDGE& coedge : CoedgesOf(part[i])) {
        const FRFACE next = coedge.owner_face_partner();
        if (!next.isNULL() && !feature.Contains(next)) part.AddUnique(next);
      }
    }
    (isEnclosed ? enclosed : outside).AddUniqueList(part);
  }
  return enclosed;
}

}  // namespace

void AddContents(Faces& feature, const Faces& wallsAndEnds, VOLUME_TYPE type) {
  const FRFeatureRoom room(feature);
  const std::vector<Faces> parts = PartsInside(wallsAndEnds);
  const Faces goingOn = PartsThatGoOn(parts, wallsAndEnds, GroundOf(feature), room, type);
  for (const Faces& part : parts) {
    if (!goingOn.Contains(part[0])) feature.AddUniqueList(part);
  }
  const Faces enclosed = EnclosedFaces(feature, room);
  for (const FRFACE& face : enclosed) {
    if (!SharesCurvedSurface(face, goingOn)) feature.AddUnique(face);
  }
}

void AddHolesBetweenSides(Faces& boss) {
  const FRFeatureRoom room(boss);
  Faces around;
  FRFaceUtil::GetAdjacentFaces(boss, around);
  around.RemoveList(boss);
  for (const MOD_FACE side : around) {
    for (const MOD_COEDGE& coedge : CoedgesOf(side)) {
      if (coedge.loop().external() || !room.Holds(coedge.start_pos()) || boss.Contains(coedge.owner_face_partner()))
        continue;
      const Faces hole = FacesBehind(coedge, boss);
      if (std::all_of(hole.begin(), hole.end(), [&](const MOD_FACE& face) { return room.Holds(face); }))
        boss.AddUniqueList(hole);
    }
  }
}
