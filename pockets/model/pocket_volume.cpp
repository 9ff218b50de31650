#include "pockets/model/pocket_volume.h"

#include <limits>

#include "fr/topology.h"

namespace {

using Faces = FRMcPocketFeature::Faces;

bool LeansOn(const CflFeatureData& blend, const Faces& faces) {
  const auto isOwn = [&](const FRFACE& face) { return faces.Contains(face); };
  const Faces &first = blend.GetSpringFaces1(), &second = blend.GetSpringFaces2();
  return std::any_of(first.begin(), first.end(), isOwn) || std::any_of(second.begin(), second.end(), isOwn);
}

/// Blends that only end at a wall belong to the part around it. A rim may have several bevels, each
/// of which leans on the one before.
void AddBlends(const FRMcPocketFeature& pocket, Faces& faces) {
  for (int before = 0; before < faces.Count();) {
    before = faces.Count();
    for (const CflFeature* blend : pocket.GetFillets()) {
      const CflFeatureData* where = blend ? blend->GetFeatureData() : nullptr;
      if (where && LeansOn(*where, faces)) faces.AddUniqueList(where->GetFaceList());
    }
  }
}

/// How far the faces reach in a direction.
double ReachOf(const Faces& faces, const FRUnitVector& direction) {
  double reach = std::numeric_limits<double>::lowest();
  for (const MOD_FACE face : faces) {
    MODENT_LIST coedges;
    face.GetAllCoedges(coedges);
    for (const MOD_COEDGE coedge : coedges) {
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
    MODENT_LIST adjacent;
    MOD_FACE(patch[i]).get_adjacent_faces(adjacent);
    for (const MOD_FACE face : adjacent) {
      if (!pocket.Contains(face)) patch.AddUnique(face);
    }
  }
  return patch;
}

/// Islands, bores and smaller pockets. An island that is taller than the pocket stays.
void AddContents(const FRMcPocketFeature& pocket, Faces& faces) {
  Faces outside = pocket.GetSharedEndFaces2();
  if (outside.Count() == 0) return;
  double axis[3];
  pocket.GetAxis(axis);
  const FRUnitVector out = -FRUnitVector(axis);
  const double opening = ReachOf(faces, out);
  for (const FRFACE& neighbour : FRRegion(faces).GetNeighbourFaces()) {
    if (faces.Contains(neighbour)) continue;
    const Faces patch = FindPatch(neighbour, faces, outside);
    if (patch.Count() > 0 && ReachOf(patch, out) <= opening + FR_RESABS) faces.AddUniqueList(patch);
  }
}

}  // namespace

Faces FacesOfPocketVolume(const FRMcPocketFeature& pocket) {
  Faces faces = pocket.GetCreatedEndFaces();
  faces.AddUniqueList(pocket.GetCreatedShellFaces());
  AddBlends(pocket, faces);
  AddContents(pocket, faces);
  return faces;
}
