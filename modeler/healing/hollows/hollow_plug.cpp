#include "modeler/healing/hollows/hollow_plug.h"

#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Plane.hxx>
#include <algorithm>
#include <map>
#include <numeric>
#include <set>

#include "modeler/faces/face_moments.h"
#include "modeler/healing/cells/least_cut.h"
#include "modeler/healing/checks/line_of_sight.h"
#include "modeler/healing/hollows/mouths_in.h"
#include "modeler/intersections/elementary_intersection.h"

namespace {

constexpr std::size_t kMostSheets = 30;
constexpr int kMostSteps = 75000;  // what takes more has thousands of pieces, and putting these together can take 10 s
constexpr long kMostFreeForms = 4;

// What a person would call the end of the hollow is no larger than this, as shares of its walls.
constexpr double kMostGrown = 2;
constexpr std::size_t kMostCovers = 2;
constexpr double kSplinters = 0.05;  // no more of the walls may belong to other hollows only

constexpr double kHardly = 1e-3;  // what it costs that neighbours grow and that space is filled, against a cover

/// As a bevel does with the cone that goes on round the corner, or a wall with the round at its end.
bool TouchAlongLine(const Handle(Geom_Surface) & flat, const Handle(Geom_Surface) & round) {
  constexpr double kSameAngle = 1e-3, kNear = 1e-2;
  const auto plane = Handle(Geom_Plane)::DownCast(flat);
  if (plane.IsNull()) return false;
  const gp_Pln side = plane->Pln();
  const auto leans = [&](const gp_Ax1& axis, double sine) {
    return std::fabs(std::fabs(side.Axis().Direction().Dot(axis.Direction())) - sine) < kSameAngle;
  };
  if (const auto cone = Handle(Geom_ConicalSurface)::DownCast(round))
    return leans(cone->Axis(), std::fabs(std::sin(cone->SemiAngle()))) && side.Distance(cone->Apex()) < kNear;
  const auto cylinder = Handle(Geom_CylindricalSurface)::DownCast(round);
  return !cylinder.IsNull() && leans(cylinder->Axis(), 0) &&
         std::fabs(side.Distance(cylinder->Location()) - cylinder->Radius()) < kNear;
}

std::vector<FaceGroup> SheetsOf(const GapSurroundings& gap) {
  std::vector<FaceGroup> sheets = gap.sheets;
  for (MDLFace* face : gap.faces) {
    if (!gap.gone.count(face)) continue;
    const auto known = std::find_if(sheets.begin(), sheets.end(), [&](const FaceGroup& sheet) {
      return MOD_FACE(sheet.front()).geometry_is_same(MOD_FACE(face));
    });
    known == sheets.end() ? sheets.push_back({face}) : known->push_back(face);
  }
  return sheets;
}

/// Each takes its time with every surface that grows.
long FreeForms(const std::vector<FaceGroup>& sheets) {
  return std::count_if(sheets.begin(), sheets.end(), [](const FaceGroup& sheet) {
    return MOD_FACE(sheet.front()).analytic_type() == mil_surf_type::general;
  });
}

/// Holes that end at the walls: they stay as they are, and get their mouths covered.
std::unordered_set<const MDLLoop*> BlindMouths(const FaceGroup& walls) {
  std::unordered_set<const MDLLoop*> blind;
  for (const MDLLoop* mouth : MouthsIn(walls))
    if (SeesOneOf(walls, mouth->start->partner[0])) blind.insert(mouth);
  return blind;
}

}  // namespace

HollowPlug::HollowPlug(const GapSurroundings& gap, Growing growing)
    : m_gap(gap), m_growing(growing), m_sheets(SheetsOf(gap)), m_space(gap.toFrame) {}

bool HollowPlug::Grows(const FaceGroup& sheet) const {
  return m_growing == Growing::all || MOD_FACE(sheet.front()).is_planar();
}

MOD_BODY HollowPlug::Make(const FaceSet& shared) {
  m_shared = shared;
  if (!CanBeCut() || !MayEnd() || !IsCut() || !FindCells() || !Choose() || !IsPlain()) return {};
  return m_space.SolidsOf(m_fills);
}

/// Only what crosses in lines and conics: Open CASCADE cuts anything else loosely, or takes minutes. Where surfaces
/// only touch, what comes out is so loose that it may even crash on it.
bool HollowPlug::CanBeCut() const {
  if (m_sheets.size() > kMostSheets) return false;
  if (m_growing != Growing::all) return FreeForms(m_sheets) <= kMostFreeForms;
  for (std::size_t i = 0; i < m_sheets.size(); ++i)
    for (std::size_t k = 0; k < i; ++k) {
      const Handle(Geom_Surface)& one = m_sheets[i].front()->surface->geom, &other = m_sheets[k].front()->surface->geom;
      if (!ElementaryIntersection(one, other) || TouchAlongLine(one, other) || TouchAlongLine(other, one)) return false;
    }
  return true;
}

/// Cutting takes long, so one looks first whether the filling could end at all: before each wall, and nearer than the
/// next face that stays. Where walls grow over other hollows it may end at any of them.
bool HollowPlug::MayEnd() const {
  const auto isWall = [this](const MDLFace* face) { return face && m_gap.gone.count(face) > 0; };
  FaceGroup all, ends;
  for (const FaceGroup& sheet : m_sheets) {
    all.insert(all.end(), sheet.begin(), sheet.end());
    if (Grows(sheet)) ends.insert(ends.end(), sheet.begin(), sheet.end());
  }
  const auto mayEndBefore = [&](const Sight& sight) {
    return isWall(sight.face) || std::any_of(ends.begin(), ends.end(), [&](MDLFace* end) {
             return isWall(end) ? PassesBefore(sight, end) : EndsBefore(sight, end);
           });
  };
  return std::all_of(all.begin(), all.end(), [&](MDLFace* face) {
    const std::vector<FRPosition> spots =
        isWall(face) && !m_shared.count(face) ? SpotsOn(face) : std::vector<FRPosition>();
    return std::all_of(spots.begin(), spots.end(),
                       [&](const FRPosition& spot) { return mayEndBefore(StraightAhead(face, spot, all)); });
  });
}

bool HollowPlug::IsCut() {
  if (!m_isCut) {
    m_isCut = false;  // also when Open CASCADE throws
    m_isCut = Cut();
  }
  return *m_isCut;
}

bool HollowPlug::Cut() {
  if (!AddSheets() || !m_space.Cut(kMostSteps)) return false;
  m_walls.resize(m_space.Walls().size());
  for (const CutSpace::Surface& surface : m_space.Surfaces())
    for (const int wall : m_space.WallsOn(surface)) {
      static_cast<CutSpace::Wall&>(m_walls[wall]) = m_space.Walls()[wall];
      m_walls[wall].sheet = SheetWith(surface.face);
    }
  return std::all_of(m_walls.begin(), m_walls.end(), [this](Wall& wall) { return Describe(wall); });
}

std::size_t HollowPlug::SheetWith(const MDLFace* face) const {
  return std::find_if(
             m_sheets.begin(), m_sheets.end(),
             [face](const FaceGroup& sheet) { return std::find(sheet.begin(), sheet.end(), face) != sheet.end(); }) -
         m_sheets.begin();
}

/// Along the edges of those that grow faces end, so that no wall lies on one in part.
bool HollowPlug::AddSheets() {
  FaceGroup faces, walls;
  for (const FaceGroup& sheet : m_sheets)
    for (MDLFace* face : sheet) (m_gap.gone.count(face) ? walls : faces).push_back(face);
  faces.insert(faces.end(), walls.begin(), walls.end());
  const auto grows = [this](const MDLFace* face) { return Grows(m_sheets[SheetWith(face)]); };
  if (!m_space.AddFaces(faces, grows, BlindMouths(m_growing == Growing::all ? FaceGroup() : walls))) return false;
  return std::all_of(m_sheets.begin(), m_sheets.end(), [this](const FaceGroup& sheet) {
    return !Grows(sheet) || m_space.AddSurface(sheet.front(), m_gap.region);
  });
}

bool HollowPlug::Describe(Wall& wall) {
  if (wall.shape.IsNull()) return false;
  const auto spot = m_space.SpotInside(wall);
  if (!spot) return false;
  wall.area = CutSpace::AreaOf(wall);
  for (MDLFace* face : m_sheets[wall.sheet]) {
    const int inside = MOD_FACE(face).normal(spot->point) % spot->normal > 0 ? 0 : 1;
    const bool isGone = m_gap.gone.count(face) > 0;
    (isGone ? wall.mayCover : wall.mayEnd[inside]) = true;
    if (!MOD_FACE(face).isOnFace(spot->point)) continue;
    wall.gone = isGone ? face : nullptr;
    wall.material = inside;
  }
  return true;
}

/// Those at the hollow's walls, and all that no face parts from them. False where the hollow has no room beside a wall.
bool HollowPlug::FindCells() {
  m_isAtWall.assign(m_space.Volumes().size(), false);
  std::vector<int> open;
  for (const Wall& wall : m_walls) {
    if (!wall.gone || IsShared(wall)) continue;
    const int cell = wall.cell[1 - wall.material];
    if (cell < 0) return false;
    if (!m_isAtWall[cell]) open.push_back(cell);
    m_isAtWall[cell] = true;
  }
  m_isOpen = m_isAtWall;
  while (!open.empty()) {
    const int cell = open.back();
    open.pop_back();
    for (const Wall& wall : m_walls)
      for (const int side : {0, 1}) {
        const int across = wall.cell[1 - side];
        if (wall.cell[side] != cell || wall.material >= 0 || across < 0 || m_isOpen[across]) continue;
        m_isOpen[across] = true;
        open.push_back(across);
      }
  }
  return true;
}

/// Of a wall that has the filling on this side and nothing on the other.
double HollowPlug::CostOfEnd(const Wall& wall, int filled) const {
  return wall.mayEnd[filled] ? kHardly * wall.area : wall.mayCover ? wall.area : LeastCut::kNever;
}

bool HollowPlug::Choose() {
  const std::vector<double>& volumes = m_space.Volumes();
  const double size = std::cbrt(std::accumulate(volumes.begin(), volumes.end(), 0.0));
  LeastCut cut(static_cast<int>(volumes.size()));
  for (std::size_t i = 0; i < volumes.size(); ++i) {
    const int cell = static_cast<int>(i);
    cut.Want(cell, false, m_isOpen[i] ? kHardly * volumes[i] / size : LeastCut::kNever);
    if (m_isAtWall[i]) cut.Want(cell, true, LeastCut::kNever);
  }
  for (const Wall& wall : m_walls) {
    if (wall.material >= 0) {  // what stays keeps the space before it
      const int before = wall.cell[1 - wall.material];
      if (before >= 0 && !m_isAtWall[before] && !IsShared(wall)) cut.Want(before, false, LeastCut::kNever);
      continue;
    }
    for (const int side : {0, 1}) {
      const int cell = wall.cell[side], across = wall.cell[1 - side];
      if (cell < 0 || !m_isOpen[cell]) continue;
      across < 0 ? cut.Want(cell, false, CostOfEnd(wall, side)) : cut.Part(cell, across, CostOfEnd(wall, side));
    }
  }
  return cut.Solve(m_fills);
}

/// The side of the wall on which the filling ends there; none where it doesn't.
std::optional<int> HollowPlug::EndAt(const Wall& wall) const {
  const int filled = IsFilled(wall.cell[0]) ? 0 : 1;
  if (wall.material >= 0 || IsFilled(wall.cell[0]) == IsFilled(wall.cell[1])) return {};
  return filled;
}

/// Another hollow runs in from one side. What has covers on two was the middle of this one: not all its walls were
/// named.
bool HollowPlug::LeavesMiddle() const {
  std::map<int, std::size_t> coverOf;  // by the cell that stays empty
  return std::any_of(m_walls.begin(), m_walls.end(), [&](const Wall& wall) {
    const std::optional<int> filled = EndAt(wall);
    if (!filled || wall.mayEnd[*filled] || wall.cell[1 - *filled] < 0) return false;
    return coverOf.emplace(wall.cell[1 - *filled], wall.sheet).first->second != wall.sheet;
  });
}

/// Of shared walls that the filling doesn't touch.
double HollowPlug::AreaOfOthersWalls() const {
  FaceSet others = m_shared;
  for (const Wall& wall : m_walls)
    if (wall.gone && IsFilled(wall.cell[1 - wall.material])) others.erase(wall.gone);
  double area = 0;
  for (const MDLFace* wall : others) area += MomentsOf(wall).area;
  return area;
}

/// Few covers, smaller than what they end at, and no large roofs over what was open.
bool HollowPlug::IsPlain() {
  double gone = 0, grown = 0, covered = 0;
  std::set<std::size_t> covers;
  for (const Wall& wall : m_walls) {
    if (wall.gone && IsFilled(wall.cell[1 - wall.material])) gone += wall.area;
    const std::optional<int> filled = EndAt(wall);
    if (!filled) continue;
    (wall.mayEnd[*filled] ? grown : covered) += wall.area;
    if (!wall.mayEnd[*filled]) covers.insert(wall.sheet);
  }
  m_covers = static_cast<int>(covers.size());
  return grown < kMostGrown * gone && covered < kMostCover * gone &&
         (covers.size() <= kMostCovers || m_growing == Growing::flatOverAll) && !LeavesMiddle() &&
         AreaOfOthersWalls() <= kSplinters * gone;
}
