/*
 * Grows a region of faces from seed faces over the loops and coedges around them. The constructor
 * sends each seed to one of two growers. grow_one_layer collects into a layer of its own and hands
 * that over at the end, while grow_recursive works off a stack of faces and coedges and writes to
 * the region as it goes. Both judge a border by its convex edges, by the loops across it and by
 * chains of coedges that turn into the face.
 */
#include "afr/local/clue_region.h"

#include <deque>

#include "fr/foundation.h"
#include "topology/coedges.h"

namespace {

using Coedges = std::vector<MOD_COEDGE>;
using Faces = std::vector<MOD_FACE>;
using Chain = std::deque<MOD_COEDGE>;

template <class Handle>
std::vector<Handle> HandlesOf(const MODENT_LIST& list) {
  std::vector<Handle> handles;
  for (int i = 0; i < list.num_ents(); ++i) handles.emplace_back(list[i]);
  return handles;
}

Faces FacesAround(const MOD_LOOP& loop) {
  MODENT_LIST faces;
  loop.all_adjacent_faces(faces);
  return HandlesOf<MOD_FACE>(faces);
}

template <class SomeCoedges>
void AddFacesAcross(const SomeCoedges& coedges, Faces& faces) {
  for (const MOD_COEDGE& coedge : coedges) faces.push_back(coedge.owner_face_partner());
}

int CountConvex(const MOD_LOOP& loop) {
  int convex = 0;
  for (const MOD_COEDGE& coedge : CoedgesOf(loop)) convex += IsConvex(coedge);
  return convex;
}

bool IsMixed(const MOD_LOOP& loop) {
  // Neither none nor all: with 4 coedges, 1 to 3 convex ones make the loop mixed, 0 or 4 do not.
  const int convex = CountConvex(loop);
  return convex > 0 && convex < loop.num_coedges();
}

/// Whether walls rise all around the loop, like around the floor of a pocket.
bool IsFloorBorder(const MOD_LOOP& loop) {
  for (const MOD_COEDGE& coedge : CoedgesOf(loop)) {
    const MOD_LOOP across = coedge.partner().loop();
    if (!across.external()) return false;
    // A loop of a single coedge across settles it for the whole border, so this comes before the
    // convexity test.
    if (across.num_coedges() == 1) return true;
    if (IsConvex(coedge)) return false;
  }
  return true;
}

FRUnitVector Chord(const MOD_COEDGE& first, const MOD_COEDGE& last) {
  return normalise(last.end_pos() - first.start_pos());
}

// Seen against the normal, the border turns clockwise: with normal (0,0,1) and from (1,0,0), a to
// of (0,-1,0) gives -1 and passes, while (0,1,0) gives 1 and fails. Parallel directions are sorted
// out first, as their cross product has no direction to normalise.
bool TurnsIntoFace(const FRUnitVector& from, const FRUnitVector& to, const FRUnitVector& normal) {
  return !parallel(from, to) && normal % normalise(from * to) <= -FR_RESABS;
}

bool NeighboursMeet(const MOD_COEDGE& a, const MOD_COEDGE& b) {
  return !a.owner_face_partner().find_common_coedge(b.owner_face_partner()).isNULL();
}

bool ExtendBackwards(Chain& chain) {
  const MOD_COEDGE first = chain.front(), before = first.previous();
  // When the coedge before is the last link, the chain holds the whole loop; without this test it
  // could go round forever.
  if (before == chain.back() || !NeighboursMeet(first, before)) return false;
  // The new link is measured against the chord of the whole chain, not of its first link, with the
  // normal at the point where they join.
  if (!TurnsIntoFace(Chord(before, before), Chord(first, chain.back()), first.start_norm())) return false;
  chain.push_front(before);
  return true;
}

bool ExtendForwards(Chain& chain) {
  const MOD_COEDGE last = chain.back(), after = last.next();
  if (after == chain.front() || !NeighboursMeet(last, after)) return false;
  if (!TurnsIntoFace(Chord(chain.front(), last), Chord(after, after), last.end_norm())) return false;
  chain.push_back(after);
  return true;
}

/// The coedges around this one at which the border keeps turning into the face, while the
/// faces across touch one another: they look into one corner.
Chain TurningChain(const MOD_COEDGE& coedge) {
  Chain chain{coedge};
  // Each pass adds one link. Forwards is tried only when backwards fails, and then backwards
  // again, since the longer chain has a new chord.
  while (ExtendBackwards(chain) || ExtendForwards(chain)) {
  }
  return chain;
}

Faces FacesAcrossChains(const MOD_LOOP& loop) {
  Faces faces;
  MODENT_LIST chained;
  for (const MOD_COEDGE& coedge : CoedgesOf(loop)) {
    if (chained.find(coedge)) continue;
    const Chain chain = TurningChain(coedge);
    if (chain.size() == 1) continue;
    AddFacesAcross(chain, faces);
    for (const MOD_COEDGE& link : chain) chained.add(link);
  }
  return faces;
}

/// The faces that come with the one across a coedge, which itself joins only if it has no
/// convex edge that leads out of the feature.
Faces FacesBeyond(const MOD_COEDGE& coedge) {
  const MOD_COEDGE partner = coedge.partner();
  const MOD_LOOP across = partner.loop();
  Faces faces;
  // With a convex edge over there, only the corner around the partner counts. A longer chain holds
  // the partner too, so the face that this coedge belongs to is among the result.
  if (across.external() && CountConvex(across) > 0) {
    const Chain chain = TurningChain(partner);
    if (chain.size() > 1) AddFacesAcross(chain, faces);
    return faces;
  }
  // If the loop across is an inner one, its own face isn't added here, only the faces around that
  // opening.
  if (across.external()) faces.push_back(partner.owner_face());
  const Faces around = FacesAround(across);
  faces.insert(faces.end(), around.begin(), around.end());
  return faces;
}

void AddAll(const Faces& faces, MODENT_LIST& to) {
  for (const MOD_FACE& face : faces) to.add(face);
}

/// What to look at from a face on, in order: faces that join, and coedges to look across.
std::vector<MOD_ENT> LookAround(const MOD_FACE& face) {
  std::vector<MOD_ENT> ahead;
  MODENT_LIST external, inner;
  face.all_loops(external, inner);
  for (const MOD_LOOP& loop : HandlesOf<MOD_LOOP>(inner)) {
    if (IsMixed(loop)) continue;
    for (const MOD_COEDGE& coedge : CoedgesOf(loop)) ahead.emplace_back(coedge.owner_face_partner());
  }
  for (const MOD_LOOP& loop : HandlesOf<MOD_LOOP>(external)) {
    const bool isFloor = IsFloorBorder(loop);
    const Faces faces = isFloor ? FacesAround(loop) : FacesAcrossChains(loop);
    ahead.insert(ahead.end(), faces.begin(), faces.end());
    if (isFloor) continue;
    const Coedges coedges = CoedgesOf(loop);
    ahead.insert(ahead.end(), coedges.begin(), coedges.end());
  }
  return ahead;
}

}  // namespace

AFR_CLUE_REGION::AFR_CLUE_REGION(const MODENT_LIST& seeds, MODENT_LIST& region, int mode)
    : m_seeds(seeds), m_region(region) {
  for (const MOD_FACE& seed : HandlesOf<MOD_FACE>(seeds)) {
    if (mode == 1) grow_one_layer(seed);
    if (mode == 2) grow_recursive(seed);
  }
}

/// Depth first, with a list of its own: a region may be as large as the body, too deep for calls.
void AFR_CLUE_REGION::grow_recursive(const MOD_FACE& seed) {
  std::vector<MOD_ENT> open;  // the next one last
  // Reversed, so that the first one ends up on top: A, B go in as B, A, and A is popped first.
  const auto lookAt = [&open](const auto& ahead) { open.insert(open.end(), ahead.rbegin(), ahead.rend()); };
  lookAt(LookAround(seed));
  while (!open.empty()) {
    const MOD_ENT next = open.back();
    open.pop_back();
    const MOD_COEDGE coedge(next);
    // An entity that is no coedge leaves the handle without data, which tells the two kinds apart.
    const MOD_FACE face = coedge.data() ? coedge.owner_face_partner() : MOD_FACE(next);
    // A face joins and is expanded once, and looking across a coedge gives only faces, so the
    // search comes to an end.
    if (!face.data() || m_region.find(face)) continue;
    if (coedge.data()) {
      lookAt(FacesBeyond(coedge));
    } else {
      m_region.push(face);
      lookAt(LookAround(face));
    }
  }
}

/// Through an opening only where a seed lies in it, if the control says so.
void AFR_CLUE_REGION::add_across_inner_loop(const MOD_LOOP& loop, MODENT_LIST& layer) const {
  if (IsMixed(loop)) return;
  bool hasSeed = false;
  Faces faces;
  for (const MOD_COEDGE& coedge : CoedgesOf(loop)) {
    faces.push_back(coedge.owner_face_partner());
    // The seed being grown is in the layer already and doesn't count: another one has to lie in
    // the opening.
    hasSeed |= !layer.find(faces.back()) && m_seeds.find(faces.back());
  }
  if (hasSeed || !afr_controls::m_bLocalFeatureFaceCheck) AddAll(faces, layer);
}

void AFR_CLUE_REGION::grow_one_layer(const MOD_FACE& seed) {
  MODENT_LIST layer, external, inner;
  layer.add(seed);
  seed.all_loops(external, inner);
  for (const MOD_LOOP& loop : HandlesOf<MOD_LOOP>(inner)) add_across_inner_loop(loop, layer);

  const std::vector<MOD_LOOP> loops = HandlesOf<MOD_LOOP>(external);
  // This pass has to be through with all loops before the next one, which skips coedges whose face
  // across is already in the layer.
  for (const MOD_LOOP& loop : loops) {
    const MOD_COEDGE start = loop.start();
    if (loop.num_coedges() > 1) {
      if (CountConvex(loop) > 0) AddAll(FacesAcrossChains(loop), layer);
    } else if (start.partner().loop().external()) {
      layer.add(start.owner_face_partner());
    }
  }
  for (const MOD_LOOP& loop : loops) {
    if (IsFloorBorder(loop)) {
      AddAll(FacesAround(loop), layer);
      continue;
    }
    for (const MOD_COEDGE& coedge : CoedgesOf(loop))
      if (!layer.find(coedge.owner_face_partner())) AddAll(FacesBeyond(coedge), layer);
  }
  m_region.add(layer);
}
