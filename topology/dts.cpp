#include "fr/topology/dts.h"

#include "fr/topology/edge_util.h"
#include "topology/attribute_type.h"
#include "topology/utility_attributes.h"

namespace {

AttributeType<FRDtsAttrib> dts_type("FR_DTS_ATTRIB");

FRConvexity ConvexityAt(const MOD_COEDGE& c) {
  return FREdgeUtil::GetMidConvexityType(c.edge());
}

bool EndsAtConcaveCorner(const MOD_COEDGE& c) {
  return FRVertexUtil::GetVertexConvexity(c, c.next()) == FRConvexity::concave;
}

template <class Matches>
int PushMatching(const MOD_FACE& face, MODENT_LIST* first, MODENT_LIST* second, Matches matches) {
  FaceCoedges own;
  const FaceCoedges& all = CoedgesOf(face, own);
  int count = 0;
  const auto push = [&](const MODENT_LIST& coedges, MODENT_LIST* out) {
    for (const MOD_COEDGE coedge : coedges) {
      if (!matches(coedge.edge())) continue;
      ++count;
      if (out) out->push(coedge);
    }
  };
  push(all.external, first);
  push(all.inner, second);
  return count;
}

}  // namespace

int FRDts::GetNumEdges(const MOD_FACE& face) {
  return face.num_edges();
}

int FRDts::GetNumEdgesOnOuterLoops(const MOD_FACE& face) {
  FaceCoedges own;
  const MODENT_LIST& external = CoedgesOf(face, own).external;
  return external.num_ents();
}

int FRDts::GetNumInnerLoops(const MOD_FACE& face) {
  return face.num_internal_loops();
}

int FRDts::GetNumRedundantEdges(const MODENT_LIST& coedges) {
  int count = 0;
  for (const MOD_COEDGE c : coedges) {
    const MOD_COEDGE next = c.next();
    if (next == c || c.partner().isNULL()) continue;
    count += c.owner_face_partner() == next.owner_face_partner();
  }
  return count;
}

int FRDts::GetCoedgesOfConvexityType(const MOD_FACE& face, FRConvexity wanted, MODENT_LIST* first,
                                     MODENT_LIST* second) {
  return PushMatching(face, first, second,
                      [&](const MOD_EDGE& edge) { return FREdgeUtil::GetMidConvexityType(edge) == wanted; });
}

int FRDts::GetCoedgesOfConvexityType(const MOD_FACE& face, mil_ed_convexity wanted, MODENT_LIST* first,
                                     MODENT_LIST* second) {
  return PushMatching(face, first, second,
                      [&](const MOD_EDGE& edge) { return FREdgeUtil::GetMidConvexity(edge) == wanted; });
}

int FRDts::GetNumConvexityTransitions(const MOD_FACE& face) {
  FaceCoedges own;
  const MODENT_LIST& external = CoedgesOf(face, own).external;
  int count = 0;
  for (const MOD_COEDGE c : external) {
    count += ConvexityAt(c) != ConvexityAt(c.next());
  }
  return count;
}

// Each loop is the ring that it is: where it starts differs between copies of a shape.
int FRDts::GetNumChainsOfConcaveVertices(const MOD_FACE& face) {
  MODENT_LIST loops, inner;
  face.all_loops(loops, inner);
  int chains = 0;
  for (const MOD_LOOP loop : loops) {
    MODENT_LIST coedges;
    loop.all_coedges(coedges);
    int starts = 0, concave = 0;
    for (const MOD_COEDGE c : coedges) {
      if (!EndsAtConcaveCorner(c)) continue;
      ++concave;
      starts += !EndsAtConcaveCorner(c.previous());
    }
    chains += concave > 0 && starts == 0 ? 1 : starts;
  }
  return chains;
}

FRDtsAttrib::~FRDtsAttrib() = default;

FRDtsAttrib* CreateFRDtsAttrib(const MOD_ENT& entity) {
  FRDtsAttrib* const known = dts_type.Find(entity);
  return known ? known : dts_type.Attach(entity);
}
