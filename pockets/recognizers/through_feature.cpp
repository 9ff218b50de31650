#include "foundation/entity_lists.h"
#include "fr/profiles/pocket_parameterizer.h"
#include "pockets/model/attributes.h"
#include "pockets/recognizers/passage.h"
#include "pockets/recognizers/through_recognizer.h"

namespace {

using Faces = AFREntList<FRFACE>;

/// How far an axis may be off, in radians, that was read off the edges of rounded walls.
constexpr double kAxisOfRoundedWalls = 0.01;

/// Another feature may have cut the wall of a pocket into pieces, some of which only this clue
/// reaches: they belong to the pocket as well.
void AddSplitWalls(FRMcPocketFeature& pocket, const Faces& walls) {
  Faces all = pocket.GetCreatedShellFaces();
  Faces fresh = walls, others = all;
  fresh.RemoveList(all);
  others.RemoveList(walls);
  for (const MOD_FACE wall : others) {
    for (const MOD_FACE piece : fresh)
      if (wall.geometry_is_same(piece)) all.AddUnique(piece);
  }
  if (all.Count() == pocket.GetCreatedShellFaces().Count()) return;
  pocket.SetCreatedShellFaces(all);
  TagFeatureFaces(&pocket);
}

/// Whether a pocket lies behind a wall of this one, as where a low bar parts a window: both have the long walls.
bool LiesBeside(const FRMcPocketFeature& pocket, const Faces& walls) {
  const AFREntList<FREDGE>& corners = pocket.GetShellEdges();
  return corners.Count() > 2 && std::any_of(walls.begin(), walls.end(), [&](const MOD_FACE& wall) {
           const FRPosition onWall = wall.get_point_on_face();
           const FRUnitVector inwards = wall.planar_normal();
           const auto isBehind = [&](const MOD_EDGE& corner) {
             return (corner.mid_pos() - onWall) % inwards < -FR_RESABS;
           };
           return wall.is_planar() && std::all_of(corners.begin(), corners.end(), isBehind);
         });
}

/// An opening that lies in one wall all around has no edge between walls.
int IsSingleWallLoop(const McThroughPocketClue& clue) {
  if (clue.NumWallFaces != 1) return 0;
  MODENT_LIST across;
  return clue.TopLoop.all_adjacent_faces(across) == 1;
}

/// All coedges of the opening; only one for each wall when it lies in several faces.
MODENT_LIST CoedgesAround(const McThroughPocketClue& clue) {
  MODENT_LIST coedges;
  clue.TopLoop.all_coedges(coedges);
  if (coedges.num_ents() == 0) coedges = EntitiesOf(clue.TopCoedges);
  return coedges;
}

/// The edge between two walls in a row. Two walls alone meet in two edges: the second time it is
/// the one on the other side of the wall. Null when there is none.
MOD_EDGE EdgeBetween(const MOD_FACE& wall, const MOD_FACE& next, const AFREntList<FREDGE>& known,
                     const McPocketUtil& util) {
  const MOD_COEDGE common = wall.find_common_coedge(next);
  if (!known.Contains(common.edge())) return common.edge();
  MOD_COEDGE opposite;
  util.GetOppositeCoedge(common, opposite, 0);
  if (opposite.isNULL()) return {};
  return opposite.owner_face_partner() == next ? opposite.edge() : common.edge();
}

/// A fillet between drafted walls leans more than they do, and another way: it doesn't count as a wall.
FRUtilPocketFeature WithFilletsApart(const McPocketUtil& util, const FRUtilPocketFeature& passage) {
  FRUtilPocketFeature apart = passage;
  Faces fillets = passage.GetCreatedShellFaces();
  apart.SetCreatedShellFaces(WithoutBlends(util, fillets));
  fillets.RemoveList(apart.GetCreatedShellFaces());
  apart.SetShellFilletFaces(fillets);
  return apart;
}

int IsEvenlyDrafted(FRUtilPocketFeature walls, const FRUnitVector& axis) {
  walls.SetShellFilletFaces(Faces());
  FRPocketTaperInfo taper;
  return FRPocketParameterizer().GetPocketTaperInfo(&walls, axis, &taper) && taper.IsUniformDraft();
}

/// Less than half a right angle off the way through.
bool IsSteep(const FRUnitVector& normal, const FRUnitVector& outwards) {
  return std::fabs(normal % outwards) < 0.7;
}

/// Where the walls change their slope on the way through, those below them look like ends.
bool EndsAtWalls(const McThroughPocketClue& clue, const FRUnitVector& outwards) {
  return std::any_of(clue.ExitFaces.begin(), clue.ExitFaces.end(),
                     [&](const MOD_FACE& exit) { return exit.is_planar() && IsSteep(exit.planar_normal(), outwards); });
}

/// Whether the way down from a coedge of the opening goes on over steeper walls and ends on a floor.
bool EndsOnFloor(const McPocketUtil& util, const MOD_COEDGE& top) {
  const FRUnitVector outwards = top.end_norm();
  McPocketWayDown way = FollowWallDown(util, top);
  for (int walls = 1; walls < 10 && !way.Wall.isNULL(); ++walls) {  // some ways lead around
    if (!way.IsOpen) return walls > 1;
    const bool isWall = !way.Exit.isNULL() && IsSteep(NormalNear(way.Exit, way.Far.mid_pos()), outwards);
    if (!isWall || !way.Far.partner().loop().external()) return false;
    way = FollowWallDown(util, way.Far);
  }
  return false;
}

/// The sink around a blind pocket.
bool IsBlind(const McPocketUtil& util, const McThroughPocketClue& clue) {
  const AFREntList<FRCOEDGE>& opening = clue.TopCoedges;
  return opening.Count() > 0 &&
         std::all_of(opening.begin(), opening.end(), [&](const FRCOEDGE& top) { return EndsOnFloor(util, top); });
}

/// The axis that looks out of the opening; null when there is none.
FRUnitVector FindAxis(const McThroughPocketClue& clue, const FRUtilPocketFeature& passage,
                      const FRUtilPocketFeature& apart, const FRUnitVector& outwards) {
  if (clue.TopFace.is_planar() && EndsAtWalls(clue, outwards) && IsEvenlyDrafted(apart, outwards)) return outwards;
  FRUnitVector axis;
  const FRPocketParameterizer measure;
  if (!measure.GetPocketAxis(&passage, &axis) && !measure.GetPocketAxis(&apart, &axis)) return {};
  if (outwards % axis < 0) axis = -axis;
  return parallel(axis, outwards, kAxisOfRoundedWalls) && IsEvenlyDrafted(apart, outwards) ? outwards : axis;
}

int HasTwoSeams(const McPocketFeatureData& record) {
  if (record.ShellEdges.Count() != 2 || record.OrderedShellFaces.Count() != 2) return 0;
  const MOD_FACE first = record.OrderedShellFaces[0];
  AFREntList<FREDGE> seams;
  for (const MOD_COEDGE coedge : first.find_common_coedge_list(record.OrderedShellFaces[1]))
    seams.AddUnique(coedge.edge());
  return seams.ContainsAll(record.ShellEdges);
}

}  // namespace

int McPocketThroughRecognizer::CreateThroughFeature(const McThroughPocketClue* clue,
                                                    FRMcPocketFeature*& feature) const {
  if (!clue || IsBlind(m_util, *clue) || !IsNewThroughClue(*clue)) return 0;
  McPocketFeatureData record;
  record.Type = FRMcFeatureType::Through;
  record.CreatedShellFaces = record.OrderedShellFaces = clue->WallFaces;
  if (!CollectShellEdges(*clue, record)) return 0;
  record.SharedEndFaces1.Append(clue->TopFace);
  record.SharedEndFaces2 = clue->ExitFaces;
  m_util.CollectPocketFillets(&record, MODENT_LIST());
  if (!ParameterizeThroughFeature(*clue, record)) return 0;
  if (!GetOptions().GetNonManifoldFeatureRecognitionFlag() && m_util.HasNonManifoldFaces(record, m_manifold)) return 0;
  m_util.CreatePocketFeature(record, feature);
  return feature != nullptr;
}

int McPocketThroughRecognizer::IsNewThroughClue(const McThroughPocketClue& clue) const {
  if (m_util.RecognizeHolesInPocket(clue.WallFaces)) return 0;
  for (const FRFACE& wall : clue.WallFaces) {
    if (!QueryMcPocketFeatureFaceAttrib(wall)) continue;
    FRMcPocketFeature* const pocket = OwningPocket(wall);
    if (pocket && LiesBeside(*pocket, clue.WallFaces)) continue;
    if (pocket) AddSplitWalls(*pocket, clue.WallFaces);
    return 0;
  }
  return 1;
}

int McPocketThroughRecognizer::CollectShellEdges(const McThroughPocketClue& clue, McPocketFeatureData& record) const {
  const Faces& walls = record.CreatedShellFaces;
  for (int i = 0; i < walls.Count(); ++i) {
    const MOD_EDGE edge = EdgeBetween(walls[i], walls[(i + 1) % walls.Count()], record.ShellEdges, m_util);
    if (edge.isNULL()) return IsSingleWallLoop(clue);
    record.ShellEdges.AddUnique(edge);
  }
  return 1;
}

int McPocketThroughRecognizer::ParameterizeThroughFeature(const McThroughPocketClue& clue,
                                                          McPocketFeatureData& record) const {
  FRUtilPocketFeature passage = PassageOf(record);
  passage.SetEndFilletFaces(FacesOfFillets(record.Fillets));
  const FRUtilPocketFeature apart = WithFilletsApart(m_util, passage);
  const MODENT_LIST opening = CoedgesAround(clue);
  record.Direction = FindAxis(clue, passage, apart, MOD_COEDGE(opening[0]).end_norm());
  if (record.Direction == FRNullVector) return 0;
  if (HasTwoSeams(record)) m_util.OrientTwoWallShell(&record, opening);
  if (!GetOptions().GetAllowNonUniformDrafts() && !IsEvenlyDrafted(apart, record.Direction)) return 0;
  return FindBottomPoint(passage, record);
}
