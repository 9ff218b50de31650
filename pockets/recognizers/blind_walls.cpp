#include "fr/topology.h"
#include "pockets/recognizers/blind_steps.h"

// Which faces stand around a candidate floor. A wall that rises from it belongs to the pocket; one
// that falls away belongs to the part around it.

namespace {

/// Whether the blend is part of the floor's edge or of a corner, and so no wall.
bool IsBlendOfFloor(const CflFeature& blend, const MOD_COEDGE& coedge) {
  return LeansOn(blend, coedge.owner_face_partner()) || blend.GetTopolType() == CflTopolType::Vertex;
}

/// The wall behind a coedge, null when a blend stands in the way.
MOD_FACE WallBehind(const McPocketUtil& util, const MOD_COEDGE& coedge, const WallStep& step,
                    McPocketFeatureData& record) {
  if (step.blend) record.BottomFilletFlag = 1;
  if (step.cliff) {
    record.CliffFeatureFlag = 1;
    return {};
  }
  if (step.across.isNULL() || (step.blend && coedge.partner() == step.across)) return {};
  const MOD_FACE wall = step.across.owner_face();
  const CflFeature* blend = BlendOf(util, wall);
  if (blend && IsBlendOfFloor(*blend, coedge)) {
    record.CliffFeatureFlag = 1;
    return {};
  }
  return wall;
}

/// A wall may be cut into pieces, one above the other.
void AddPiecesAbove(const McPocketUtil& util, const MOD_COEDGE& foot, AFREntList<FRFACE>& walls) {
  const MOD_COEDGE top = OppositeCoedge(util, foot);
  MOD_COEDGE end = OppositeCoedge(util, foot, Across::Face);
  while (end != top && walls.AddUnique(end.owner_face_partner())) {
    end = OppositeCoedge(util, end.partner(), Across::Face);
  }
}

/// A blend between two stretches of one wall, or a corner patch between two walls that touch.
bool StandsInForCorner(const AFREntList<FRFACE>& ring, int i) {
  const int n = ring.Count();
  const MOD_FACE face = ring[i], before = ring[(i + n - 1) % n], after = ring[(i + 1) % n];
  if (before == after && n >= 3) return true;
  return Touch(before, after) && face.analytic_type() == mil_surf_type::torus;
}

/// One wall in a row stands in the ring once.
void MergeRepeats(AFREntList<FRFACE>& ring) {
  for (int i = 0; i < ring.Count() && ring.Count() > 1;) {
    if (ring[i] == ring[(i + 1) % ring.Count()]) {
      ring.RemoveAt(i);
    } else {
      ++i;
    }
  }
}

}  // namespace

int CheckGenericProtrusion(const McPocketUtil& util, McPocketFeatureData& record, const MODENT_LIST& loop) {
  if (!util.HasConcaveCoedge(loop)) return 0;
  for (const MOD_COEDGE coedge : loop) {
    WallStep toWall, toTop;
    if (!toWall.IsConcave(util, coedge)) continue;
    const MOD_COEDGE top = OppositeCoedge(util, toWall.across);
    if (top.isNULL() || toTop.IsConvex(util, top)) continue;
    record.GenericProtrusionFlag = 1;
    if (!util.Options.GetAllowGenericProtrusionsFlag()) return 0;
  }
  return 1;
}

void ClassifyWallFaces(const McPocketUtil& util, McPocketFeatureData& record, const MODENT_LIST& loop) {
  AFREntList<FRFACE> concave, convex, ring;
  MOD_FACE first, previous;
  const int last = loop.num_ents() - 1;
  for (int i = 0; i <= last; ++i) {
    const MOD_COEDGE coedge = loop[i];
    WallStep step;
    const bool rises = step.IsConcave(util, coedge);
    if (!rises && !step.IsConvex(util, coedge)) continue;
    const MOD_FACE wall = WallBehind(util, coedge, step, record);
    if (wall.isNULL()) continue;

    (rises ? concave : convex).AddUnique(wall);
    if (rises) AddPiecesAbove(util, step.across, concave);
    if (i == 0) first = wall;
    if (i == 0 || (wall != previous && (i != last || wall != first))) ring.Append(wall);
    previous = wall;
  }
  record.CreatedShellFaces = concave;
  record.SharedShellFaces = convex;
  record.OrderedShellFaces = ring;
}

void RemoveFilletWalls(const McPocketUtil& util, McPocketFeatureData& record) {
  const AFREntList<FRFACE> ring = record.OrderedShellFaces;
  AFREntList<FRFACE> blends;
  for (int i = 0; i < ring.Count(); ++i) {
    CflFeature* const blend = BlendOf(util, ring[i]);
    if (!blend || !StandsInForCorner(ring, i)) continue;
    blends.AddUnique(ring[i]);
    record.Fillets.AddUnique(blend);
  }
  record.OrderedShellFaces.RemoveList(blends);
  record.SharedShellFaces.RemoveList(blends);
  record.CreatedShellFaces.RemoveList(blends);
  MergeRepeats(record.OrderedShellFaces);
}
