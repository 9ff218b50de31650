#include "modeler/healing/changes/whole_faces.h"

#include "modeler/healing/changes/join_over.h"
#include "modeler/healing/checks/sound_removal.h"
#include "modeler/healing/checks/walls.h"

namespace {

/// Between the face and the pieces of its surface that hang together with it, which are added to those seen.
MODENT_LIST EdgesBetweenPieces(MDLFace* seed, FaceSet& seen) {
  MODENT_LIST edges;
  FaceGroup pieces{seed};
  for (std::size_t i = 0; i < pieces.size(); ++i)
    ForEachSide(pieces[i], [&](const MDLCoEdge* side) {
      MDLFace* const beyond = FaceAcross(side);
      if (!beyond || !MOD_FACE(beyond).geometry_is_same(MOD_FACE(seed))) return;
      edges.add(MOD_EDGE(side->edge));
      if (seen.insert(beyond).second) pieces.push_back(beyond);
    });
  return edges;
}

bool JoinSoundly(const MOD_BODY& body, const MODENT_LIST& edges) {
  return ChangeSoundly(body, FRBox(), [&] {
    JoinPieces(edges);
    return true;
  });
}

}  // namespace

/// Nearly always all can be joined at once. Else those stay in pieces whose borders would run along themselves.
void MakeFacesWhole(const MOD_BODY& body) {
  MODENT_LIST edges, faces;
  body.all_edges(edges);
  if (JoinSoundly(body, edges)) return;
  FaceSet seen;
  body.all_faces(faces);
  for (const MOD_FACE face : faces)
    if (face.is_live() && seen.insert(face.data()).second) JoinSoundly(body, EdgesBetweenPieces(face.data(), seen));
}
