#include "pockets/pool/pocket_volume.h"

#include <limits>
#include <vector>

#include "fr/topology.h"
#include "pockets/model/axis.h"
#include "pockets/pool/blends.h"
#include "topology/coedges.h"

namespace {

using Faces = FRMcPocketFeature::Faces;

/// Blends that only end at a wall belong to the part around it. A rim may have several bevels, each
/// of which leans on the one before.
void AddBlends(const FRMcPocketFeature& pocket, Faces& faces) {
  for (int before = 0; before < faces.Count();) {
    before = faces.Count();
    for (const CflFeature* blend : pocket.GetFillets()) {
      if (blend && LeansOn(*blend, faces)) faces.AddUniqueList(blend->GetFeatureData()->GetFaceList());
    }
  }
}

/// A broken rim goes on around the broken edges at which the walls end, over the corners where they meet.
void AddBlendsAtEnds(const FRMcPocketFeature& pocket, Faces& faces) {
  const McPocketUtil util;
  Faces atEnds;
  for (const CflFeature* blend : pocket.GetFillets()) {
    if (!blend || !blend->GetFeatureData() || !faces.Contains(blend->GetFeatureData()->GetFace())) continue;
    for (const MOD_FACE face : blend->GetFeatureData()->GetCrossFaces()) {
      const CflFeature* const next = faces.Contains(face) ? nullptr : BlendOf(util, face);
      if (next && (next->GetTopolType() == CflTopolType::Vertex || LeansOn(*next, faces))) atEnds.AddUnique(face);
    }
  }
  faces.AddUniqueList(atEnds);
}

/// How far the faces reach in a direction.
double ReachOf(const Faces& faces, const FRUnitVector& direction) {
  double reach = std::numeric_limits<double>::lowest();
  for (const MOD_FACE face : faces) {
    for (const MOD_COEDGE& coedge : CoedgesOf(face)) {
      FRPosition farthest, nearest;
      coedge.get_maxmin_points(direction, farthest, nearest);
      reach = std::max(reach, (farthest - FRPosition()) % direction);
    }
  }
  return reach;
}

/// The faces around a neighbour that hang together without the pocket. Empty when they lead
/// outside; what was seen on the way there is outside as well.
Faces FindPatch(const FRFACE& start, const Faces& pocket, Faces& outside) {
  Faces patch;
  patch.Append(start);
  for (int i = 0; i < patch.Count(); ++i) {
    if (outside.Contains(patch[i])) {
      outside.AddUniqueList(patch);
      return {};
    }
    for (const MOD_FACE face : FacesAround(patch[i])) {
      if (!pocket.Contains(face)) patch.AddUnique(face);
    }
  }
  return patch;
}

/// Islands, bores and smaller pockets. An island that is taller than the pocket stays.
void AddContents(const FRMcPocketFeature& pocket, Faces& faces) {
  Faces outside = pocket.GetSharedEndFaces2();
  if (outside.Count() == 0) return;
  const FRUnitVector out = -AxisOf(pocket);
  const double opening = ReachOf(faces, out);
  for (const FRFACE& neighbour : FRRegion(faces).GetNeighbourFaces()) {
    if (faces.Contains(neighbour)) continue;
    const Faces patch = FindPatch(neighbour, faces, outside);
    if (patch.Count() > 0 && ReachOf(patch, out) <= opening + FR_RESABS) faces.AddUniqueList(patch);
  }
}

/// What opens in a face, from the side of that face; null where the face itself opens in another one.
MOD_FACE FaceInOpening(const MOD_COEDGE& rim) {
  const MOD_COEDGE across = rim.partner();
  return across.isNULL() || !across.loop().external() ? MOD_FACE() : across.owner_face();
}

/// A hole ends where it opens in another face. What opens in its own wall is a hole of its own; only
/// the steps across its way lead on. Empty when it isn't closed all around.
Faces FindPassage(const MOD_FACE& start, const Faces& pocket, const std::function<bool(const FRFACE&)>& isForeign) {
  Faces passage;
  passage.Append(start);
  for (int i = 0; i < passage.Count(); ++i) {
    const MOD_FACE face = passage[i];
    if (isForeign(face)) return {};
    MODENT_LIST rims, inner;
    face.all_coedges(&rims, &inner);
    if (face.is_planar()) rims.push(inner);
    for (const MOD_COEDGE rim : rims) {
      const MOD_FACE next = FaceInOpening(rim);
      if (!next.isNULL() && !pocket.Contains(next)) passage.AddUnique(next);
    }
  }
  return passage;
}

/// Whether a wall ends on another side of the part.
bool IsExit(const MOD_FACE& wall, const Faces& pocket) {
  MODENT_LIST rims;
  wall.all_coedges(&rims, nullptr);
  return !wall.is_planar() && std::any_of(rims.begin(), rims.end(), [&](const MOD_COEDGE& rim) {
    return FaceInOpening(rim).isNULL() && !pocket.Contains(rim.owner_face_partner());
  });
}

/// A pocket only interrupts a hole that runs right through the part: such walls stay.
void KeepInterruptedHoles(Faces& passages, const Faces& pocket) {
  std::vector<MOD_FACE> exits;
  for (const MOD_FACE face : passages)
    if (IsExit(face, pocket)) exits.push_back(face);
  for (const MOD_FACE& wall : exits) {
    const auto continues = [&](const MOD_FACE& other) {
      return other != wall && other.geometry_is_same(wall) && other.find_common_coedge(wall).isNULL();
    };
    if (std::any_of(exits.begin(), exits.end(), continues)) passages.Remove(wall);
  }
}

}  // namespace

Faces FacesOfPocketVolume(const FRMcPocketFeature& pocket) {
  Faces faces = pocket.GetCreatedEndFaces();
  faces.AddUniqueList(pocket.GetCreatedShellFaces());
  AddBlends(pocket, faces);
  AddBlendsAtEnds(pocket, faces);
  AddContents(pocket, faces);
  return faces;
}

Faces PassagesFrom(const Faces& volume, const std::function<bool(const FRFACE&)>& isForeign) {
  Faces passages, tried;
  for (const MOD_FACE face : volume) {
    for (const MOD_COEDGE& rim : CoedgesOf(face)) {
      const MOD_FACE next = FaceInOpening(rim);
      if (next.isNULL() || volume.Contains(next) || passages.Contains(next) || !tried.AddUnique(next)) continue;
      passages.AddUniqueList(FindPassage(next, volume, isForeign));
    }
  }
  KeepInterruptedHoles(passages, volume);
  return passages;
}
