#include "interactive/extrusion/grown_faces.h"

#include "fr/cfl.h"
#include "fr/topology.h"

// The walls and ends of a cut meet in concave edges, those of a boss in convex ones. Where they meet
// the part around them, the edge bends the other way: there the feature ends. Everything else that is
// reached only through the feature belongs to it.

namespace {

using Faces = AFREntList<FRFACE>;

std::vector<MOD_COEDGE> CoedgesAround(const MOD_FACE& face) {
  MODENT_LIST coedges;
  face.GetAllCoedges(coedges);
  return std::vector<MOD_COEDGE>(coedges.begin(), coedges.end());
}

/// Whether the way over the coedge leads out of an opening in the face beyond.
bool LeavesOpening(const MOD_COEDGE& coedge) {
  const MOD_COEDGE partner = coedge.partner();
  return !partner.isNULL() && !partner.loop().external();
}

bool ContinuesFeature(const MOD_COEDGE& coedge, VOLUME_TYPE type) {
  const mil_ed_convexity bend = coedge.edge_mid_convexity();
  if (bend == mil_ed_convexity::smooth) return coedge.owner_face_partner().geometry_is_same(coedge.owner_face());
  if (type == FEA_PROTRUSION) return ConvexityOf(bend) == FRConvexity::convex && !LeavesOpening(coedge);
  return ConvexityOf(bend) == FRConvexity::concave;
}

Faces WallsAndEnds(const MOD_FACE& picked, VOLUME_TYPE type) {
  Faces faces;
  faces.Append(picked);
  for (int i = 0; i < faces.Count(); ++i) {
    for (const MOD_COEDGE& coedge : CoedgesAround(faces[i])) {
      const MOD_FACE next = coedge.owner_face_partner();
      if (next.isNULL() || faces.Contains(next) || !coedge.loop().external()) continue;
      if (ContinuesFeature(coedge, type)) faces.Append(next);
    }
  }
  return faces;
}

/// Blends that lean on the feature go with it, and those that lean on these.
void AddBlends(Faces& faces) {
  Faces around = faces;
  FRFaceUtil::GetAdjacentFaces(faces, around);
  AFRList<CflFeature*> blends;
  CflRecognizeFilletsAndChamfersLocal(around, blends);
  const auto leans = [&](const CflFeatureData& blend) {
    const auto isOwn = [&](const FRFACE& face) { return faces.Contains(face); };
    const Faces &side1 = blend.GetSpringFaces1(), &side2 = blend.GetSpringFaces2();
    return std::any_of(side1.begin(), side1.end(), isOwn) || std::any_of(side2.begin(), side2.end(), isOwn);
  };
  for (int before = -1; before != faces.Count();) {
    before = faces.Count();
    for (const CflFeature* blend : blends) {
      const CflFeatureData* const where = blend->GetFeatureData();
      if (where && leans(*where)) faces.AddUniqueList(where->GetFaceList());
    }
  }
  CflDeleteFeatures(blends);
}

/// The faces behind an opening of the feature, up to where they open somewhere else.
Faces FacesBehind(const MOD_COEDGE& opening, const Faces& feature) {
  Faces behind;
  behind.Append(opening.owner_face_partner());
  for (int i = 0; i < behind.Count(); ++i) {
    for (const MOD_COEDGE& coedge : CoedgesAround(behind[i])) {
      const MOD_FACE next = coedge.owner_face_partner();
      if (!next.isNULL() && !feature.Contains(next) && !LeavesOpening(coedge)) behind.AddUnique(next);
    }
  }
  return behind;
}

bool ShareCurvedSurface(const Faces& a, const Faces& b) {
  return std::any_of(a.begin(), a.end(), [&](const MOD_FACE& face) {
    return !face.is_planar() &&
           std::any_of(b.begin(), b.end(), [&](const MOD_FACE& other) { return face.geometry_is_same(other); });
  });
}

/// A hole that only crosses a cut goes on when that is filled, as one that leads through a boss into the
/// part does without the boss.
void AddWhatIsInside(Faces& faces, VOLUME_TYPE type) {
  const Faces own = faces;
  Faces seen = own;
  std::vector<Faces> inside;
  for (const MOD_FACE face : own) {
    for (const MOD_COEDGE& coedge : CoedgesAround(face)) {
      if (coedge.loop().external() || seen.Contains(coedge.owner_face_partner())) continue;
      inside.push_back(FacesBehind(coedge, own));
      seen.AddUniqueList(inside.back());
    }
  }
  const FRBox box = FRFaceUtil::GetUnionBox(own);
  const auto goesOn = [&](const Faces& part) {
    if (type == FEA_PROTRUSION) {
      const FRBox extent = FRFaceUtil::GetUnionBox(part);
      return !(box >> extent.low()) || !(box >> extent.high());
    }
    return std::any_of(inside.begin(), inside.end(),
                       [&](const Faces& other) { return &other != &part && ShareCurvedSurface(part, other); });
  };
  for (const Faces& part : inside) {
    if (!goesOn(part)) faces.AddUniqueList(part);
  }
}

/// Faces that the feature cuts off from the rest of the part, such as the top of a rib in a pocket. An
/// island's top in the plane of the mouth stays, as a piece of the face around it.
void AddEnclosedFaces(Faces& faces, const MOD_BODY& body) {
  MODENT_LIST all;
  body.all_faces(all);
  Faces seen = faces;
  std::vector<std::pair<double, Faces>> parts;  // by their extent
  for (const MOD_FACE face : all) {
    if (!seen.AddUnique(face)) continue;
    Faces part;
    part.Append(face);
    for (int i = 0; i < part.Count(); ++i) {
      for (const MOD_COEDGE& coedge : CoedgesAround(part[i])) {
        const FRFACE next = coedge.owner_face_partner();
        if (!next.isNULL() && seen.AddUnique(next)) part.Append(next);
      }
    }
    const FRBox box = FRFaceUtil::GetUnionBox(part);
    parts.emplace_back(box.low().distance(box.high()), part);
  }
  if (parts.size() < 2) return;
  const auto rest =
      std::max_element(parts.begin(), parts.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
  const Faces& outside = rest->second;
  for (const auto& [extent, part] : parts) {
    const MOD_FACE first = part[0];
    const bool isPieceOfMouth =
        part.Count() == 1 && std::any_of(outside.begin(), outside.end(),
                                         [&](const MOD_FACE& f) { return f.is_planar() && f.geometry_is_same(first); });
    if (&part != &outside && !isPieceOfMouth) faces.AddUniqueList(part);
  }
}

}  // namespace

AFREntList<FRFACE> GrowFeature(const MOD_FACE& picked, VOLUME_TYPE type) {
  Faces faces = WallsAndEnds(picked, type);
  AddBlends(faces);
  AddWhatIsInside(faces, type);
  AddEnclosedFaces(faces, picked.body());
  return faces;
}
