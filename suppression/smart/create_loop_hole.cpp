#include "suppression/smart/steps.h"

namespace {

bool IsOnOneSurface(const MOD_COEDGE& coedge) {
  return coedge.owner_face().geometry_is_same(coedge.owner_face_partner());
}

/// Adds the edges that leave the hole where a coedge of its rim ends, turning about the
/// vertex from the face across the one coedge to the face across the next. 0 on open shells.
int AddEdgesAtEnd(const MOD_COEDGE& rim, FRSmartRun& run, FRLoopHole& hole) {
  const MOD_COEDGE next = rim.next();
  MOD_COEDGE arriving = rim.partner().previous();
  if (arriving == next.partner()) return 1;
  MODENT_LIST edges;
  for (int left = rim.GetEndVertex().all_edges(edges); left > 0; --left) {
    FRExternalEdge* const edge = hole.Add(FRExternalEdge(arriving));
    edge->redundant = IsOnOneSurface(arriving);
    run.externalEdges.Append(arriving.edge());
    arriving = arriving.partner().previous();
    if (arriving.isNULL()) return 0;
    if (arriving.partner() == next) return 1;
    hole.degenerateVertices.push_back({arriving, rim, {}});
  }
  return 0;
}

void AddBaseFace(FRSmartRun& run, const FRExternalFace& face) {
  run.baseFaces.AddUnique(face.face);
  if (!face.IsClosed()) run.reshapedFaces.AddUnique(face.face);
}

int AddRing(const MOD_LOOP& loop, FRSmartRun& run, FRLoopHole& hole) {
  const int first = hole.Count();
  MODENT_LIST rim;
  loop.all_coedges(rim);
  for (int i = 0; i < rim.num_ents(); ++i)
    if (!AddEdgesAtEnd(rim[i], run, hole)) return 0;

  if (hole.Count() == first) {
    hole.Add(FRExternalEdge());
    hole.Add(FRExternalFace(loop.start().owner_face_partner(), {}, {}));
  }
  for (int i = first; i < hole.Count() && !hole.edges[i]->IsDummy(); ++i) {
    const MOD_COEDGE before = hole.edges[i]->coedge;
    const MOD_COEDGE after = hole.edges[i + 1 < hole.Count() ? i + 1 : first]->coedge;
    hole.Add(FRExternalFace(before.owner_face_partner(), after, before.partner()));
  }
  hole.CloseRing(first);
  for (int i = first; i < hole.Count(); ++i) AddBaseFace(run, *hole.faces[i]);
  return 1;
}

}  // namespace

std::unique_ptr<FRLoopHole> CreateLoopHole(FRSmartRun& run, const MOD_FACE& cover) {
  auto hole = std::make_unique<FRLoopHole>();
  hole->loopFace = cover;
  MODENT_LIST loops;
  cover.all_loops(loops);
  for (int i = 0; i < loops.num_ents(); ++i)
    if (!AddRing(loops[i], run, *hole)) return nullptr;
  return hole;
}
