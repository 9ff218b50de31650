#include "pockets/recognizers/blind_candidates.h"

#include <tuple>

#include "fr/profiles.h"
#include "fr/topology.h"
#include "pockets/recognizers/blind_steps.h"
#include "pockets/recognizers/direction_classes.h"
#include "topology/body_volume.h"
#include "topology/coedges.h"

namespace {

// ---- one face

/// What the walk along the face's outer loop has seen so far.
struct Survey {
  McPocketCandidateFace candidate;
  FRUnitVector up;
  AFREntList<FRFACE> walls;
  double radius = 0;  // of the first fillet
  bool crossedBlend = false, besideBlend = false;
  bool hasWalls = false;  // and not only ends of broken edges beside it
  bool sawOtherTop = false;
};

void NoteRadius(const CflFeature& blend, Survey& survey) {
  const auto* fillet = dynamic_cast<const CflConstEdgeFillet*>(blend.GetGeom());
  if (!fillet || !survey.candidate.UniformFilletRadius) return;
  if (std::fabs(survey.radius) < FR_RESABS) {
    survey.radius = fillet->GetRadius();
  } else if (std::fabs(fillet->GetRadius() - survey.radius) >= FR_RESABS) {
    survey.candidate.UniformFilletRadius = 0;
  }
}

void NoteTop(const MOD_FACE& top, Survey& survey) {
  if (survey.sawOtherTop) return;
  survey.sawOtherTop = top.planar_normal() != survey.up;
  survey.candidate.SameTopNormal = !survey.sawOtherTop;
}

/// The coedge beyond a free edge of the wall that leads to a face above. Something may stand against the middle of the
/// wall, such as a bridge over the pocket.
MOD_COEDGE FindTopBeside(const McPocketUtil& util, const MOD_FACE& wall, const Survey& survey) {
  MODENT_LIST coedges;
  FRFaceUtil::GetAllCoedges(wall, &coedges, nullptr);
  for (const MOD_COEDGE coedge : coedges) {
    WallStep step;
    if (!step.IsConvex(util, coedge) || step.across.isNULL()) continue;
    if (step.across.owner_face().planar_normal() == survey.up) return step.across;
  }
  return {};
}

/// The coedge beyond the top of a wall. A wall may also carry another one, or lean against an upright one that stands
/// on the same floor and has a free top of its own. False when the wall has no free top.
bool FindTop(const McPocketUtil& util, const MOD_COEDGE& topEdge, const Survey& survey, MOD_COEDGE& top) {
  WallStep step;
  const bool free = step.IsConvex(util, topEdge);
  top = step.across;
  if (free) return true;
  UpperWalls upper;
  if (FindUpperWalls(util, topEdge, survey.up, upper)) {
    top = upper.top;
    return true;
  }
  const MOD_COEDGE beside = FindTopBeside(util, topEdge.owner_face(), survey);
  if (!beside.isNULL()) {
    top = beside;
    return true;
  }
  const MOD_FACE side = top.owner_face();
  const FRUnitVector normal = side.planar_normal();
  if (normal == FRNullVector || std::fabs(normal % survey.up) >= FR_RESABS) return false;
  const MOD_COEDGE sideTop = OppositeCoedge(util, side.find_common_coedge(survey.candidate.FloorFace));
  if (sideTop.isNULL() || !step.IsConvex(util, sideTop)) return false;
  top = step.across;
  return true;
}

bool LeadsToWall(const McPocketUtil& util, const MOD_COEDGE& coedge) {
  WallStep step;
  return step.IsConcave(util, coedge) &&
         !EndsAt(BlendOf(util, step.across.owner_face()), CflAngleType::Convex, coedge.owner_face());
}

/// Follows one coedge of the floor to its wall and on to the top; false when there is no free top.
bool SurveyCoedge(const McPocketUtil& util, const MOD_COEDGE& coedge, Survey& survey) {
  WallStep step;
  if (!step.IsConcave(util, coedge)) {
    ++survey.candidate.OtherCoedgeCount;
    return true;
  }
  const MOD_FACE wall = step.across.owner_face();
  const CflFeature* blend = BlendOf(util, wall);
  // Alone, the end of a broken edge is the wall of a step, as where a bevel ends halfway down a corner.
  if (survey.hasWalls && EndsAt(blend, CflAngleType::Convex, survey.candidate.FloorFace)) return true;
  if (step.blend) {
    NoteRadius(*step.blend, survey);
    survey.crossedBlend = true;
  }
  ++survey.candidate.ConcaveCoedgeCount;
  survey.besideBlend |= blend != nullptr;

  const MOD_COEDGE topEdge = OppositeCoedge(util, step.across);
  if (topEdge.isNULL()) return true;
  if (!blend || !LeansOn(*blend, survey.candidate.FloorFace)) survey.walls.AddUnique(wall);
  MOD_COEDGE top;
  if (!FindTop(util, topEdge, survey, top)) return false;
  NoteTop(top.owner_face(), survey);
  return true;
}

/// The round corner between two walls.
bool IsRoundCorner(const MOD_FACE& wall) {
  FRPosition root;
  FRUnitVector axis;
  double radius = 0, taper = 0;
  if (!wall.GetSimplifiedConeParams(root, radius, taper, axis)) return false;
  const auto runsIntoWall = [](const MOD_COEDGE& coedge) {
    return FREdgeUtil::IsSmooth(coedge.edge()) && coedge.owner_face_partner().is_planar();
  };
  const std::vector<MOD_COEDGE> coedges = CoedgesOf(wall);
  return std::count_if(coedges.begin(), coedges.end(), runsIntoWall) > 1;
}

/// The round corners of drafted walls lean more than these do, and another way: only the walls tell.
int IsExtrusion(const Survey& survey) {
  AFREntList<FRFACE> walls;
  for (const FRFACE& wall : survey.walls)
    if (!IsRoundCorner(wall)) walls.Append(wall);
  FRUtilPocketFeature pocket;
  pocket.SetCreatedShellFaces(walls);
  AFREntList<FRFACE> floor;
  floor.Append(survey.candidate.FloorFace);
  pocket.SetCreatedEndFaces(floor);
  const FRPocketExtrusionType type = FRPocketParameterizer().CheckIsExtrude(walls, &pocket, survey.up);
  return type == FRPocketExtrusionType::Planar || type == FRPocketExtrusionType::Swept;
}

// ---- all of them

struct DirectionGroup {
  int members = 0, concave = 0, others = 0;
  double area = 0;
  int priority = 100;
  int rank = 0;
};

int PriorityOf(const FRUnitVector& direction, const McPocketUtil::DirectionMap& preferred) {
  for (const auto& [number, known] : preferred) {
    if (known == direction) return number;
  }
  return 100;
}

/// Ranks the directions in which candidates look: the more of them, the sooner their turn. Of equal
/// ones the larger floors come first: a slot with one end may be seen from above or along its
/// length, and the way in is where it is shallow.
void RankByDirection(const McPocketUtil::DirectionMap& preferred, CandidateFaces& candidates) {
  DirectionClasses classes;
  std::vector<DirectionGroup> groups;
  std::vector<std::size_t> groupOf;
  for (const McPocketCandidateFace& candidate : candidates) {
    const FRUnitVector direction = -candidate.FloorFace.planar_normal();
    int number = classes.Find(direction);
    if (number < 0) {
      number = classes.Add(direction);
      groups.emplace_back().priority = PriorityOf(direction, preferred);
    }
    groupOf.push_back(static_cast<std::size_t>(number));
    DirectionGroup& group = groups[groupOf.back()];
    ++group.members;
    group.concave += candidate.ConcaveCoedgeCount;
    group.others += candidate.OtherCoedgeCount;
    group.area += candidate.FloorFace.area(0);
  }

  std::vector<DirectionGroup*> order;
  for (DirectionGroup& group : groups) order.push_back(&group);
  std::stable_sort(order.begin(), order.end(), [](const DirectionGroup* a, const DirectionGroup* b) {
    const auto counts = [](const DirectionGroup* g) { return std::tie(g->members, g->concave, g->others); };
    return counts(a) != counts(b) ? counts(a) > counts(b) : IsLarger(a->area, b->area);
  });
  int rank = 0;
  for (DirectionGroup* group : order) group->rank = ++rank;

  for (std::size_t i = 0; i < candidates.size(); ++i) {
    candidates[i].DirectionRank = groups[groupOf[i]].rank;
    candidates[i].DirectionPriority = groups[groupOf[i]].priority;
  }
}

}  // namespace

void AnalyzeCandidateFaces(const McPocketUtil& util, const McPocketUtil::DirectionMap& preferred,
                           const AFREntList<FRFACE>& faces, CandidateFaces& candidates,
                           AFREntList<FRFACE>& nonConcave) {
  for (const MOD_FACE face : faces) {
    if (BlendOf(util, face)) continue;  // a bevel, which may well lie between two others
    MODENT_LIST outer, inner;
    FRFaceUtil::GetAllCoedges(face, &outer, &inner);
    const int innerConcave = util.HasConcaveCoedge(inner);
    if (!innerConcave && !util.HasConcaveCoedge(outer)) {
      nonConcave.Append(face);
      continue;
    }
    Survey survey;
    survey.candidate.FloorFace = face;
    survey.up = face.planar_normal();
    survey.hasWalls =
        std::any_of(outer.begin(), outer.end(), [&](const MOD_ENT& coedge) { return LeadsToWall(util, coedge); });
    const auto hasFreeTop = [&](const MOD_ENT& coedge) { return SurveyCoedge(util, coedge, survey); };
    if (!std::all_of(outer.begin(), outer.end(), hasFreeTop)) continue;
    survey.candidate.InnerLoopConcave = innerConcave;
    survey.candidate.FilletNeighbourOnly = survey.besideBlend && !survey.crossedBlend;
    survey.candidate.Extrusion = IsExtrusion(survey);
    candidates.push_back(survey.candidate);
  }
  RankByDirection(preferred, candidates);
}

void SortCandidateFaces(CandidateFaces& candidates) {
  const auto key = [](const McPocketCandidateFace& face) {
    return std::make_tuple(face.DirectionPriority, -face.InnerLoopConcave, -face.Extrusion, -face.FilletNeighbourOnly,
                           face.FilletNeighbourOnly ? 0 : -face.UniformFilletRadius, -face.ConcaveCoedgeCount,
                           -face.SameTopNormal, face.DirectionRank);
  };
  std::stable_sort(candidates.begin(), candidates.end(),
                   [&](const McPocketCandidateFace& a, const McPocketCandidateFace& b) { return key(a) < key(b); });
}
