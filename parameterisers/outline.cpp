/*
 * Finds the closed outline at a feature's bottom, as a sheet with the wall behind its edges.
 * OutlineOfEnd reads it off the end faces' borders, which works only where walls meet them
 * directly. OutlineOfWalls cuts the rings of walls with the bottom plane instead, and
 * OutlineAroundIslands takes the feet of islands out of that result. An outline without a sheet
 * means that the way doesn't fit the feature. Where several rings give several sheets, Combined
 * makes one of them.
 */
#include "parameterisers/outline.h"

#include <algorithm>
#include <vector>

#include "fr/profiles.h"
#include "fr/topology.h"
#include "parameterisers/extrude_faces.h"
#include "parameterisers/wall_rings.h"
#include "profiles/lone_wall.h"
#include "topology/coedges.h"
#include "topology/sheets.h"

namespace {

using Faces = AFREntList<FRFACE>;

// The box diagonal serves only for ranking: a ring around others has the larger box. A flat box of
// 30 by 40 gives 50.
double SizeOf(const MOD_BODY& sheet) {
  const FRBox box = sheet.get_box();
  return (box.high() - box.low()).len();
}

/// The largest outline with the others, around islands, cut out. Consumes them.
MOD_BODY Combined(std::vector<MOD_BODY> sheets) {
  if (sheets.empty()) return {};
  std::iter_swap(sheets.begin(),
                 std::max_element(sheets.begin(), sheets.end(),
                                  [](const MOD_BODY& a, const MOD_BODY& b) { return SizeOf(a) < SizeOf(b); }));
  // A sheet that was subtracted is used up, and one that couldn't be is deleted here, so only the
  // first is left for the caller to own.
  for (std::size_t i = 1; i < sheets.size(); ++i)
    if (!sheets[0].subtract(sheets[i])) sheets[i].delete_body();
  return sheets[0];
}

/// From the bottom.
double HeightOf(const MOD_FACE& face, const TXPExtrudeFeature& feature) {
  Faces one;
  one.Append(face);
  return -ReachOf(one, feature.Axis).low;
}

/// As the sides of a boss that stands in a corner are, which the host left out.
bool IsLowerThanWalls(const MOD_FACE& face, const TXPExtrudeFeature& feature) {
  // The tolerance keeps a face that is as high as the lowest wall from counting as lower.
  const double height = HeightOf(face, feature) + FR_KERN_RESABS;
  return std::all_of(feature.ShellFaces.begin(), feature.ShellFaces.end(),
                     [&](const MOD_FACE& wall) { return height < HeightOf(wall, feature); });
}

struct Border {
  AFREntList<FRCOEDGE> coedges;
  bool passesWalls = false;
  bool hidesWalls = false;  // behind a blend, or something else that stands on the end face
};

Border ReadBorder(const FRBoundary& boundary, const TXPExtrudeFeature& feature) {
  Border border;
  boundary.GetBoundaryCoedges(border.coedges);
  for (const MOD_COEDGE coedge : border.coedges) {
    const MOD_FACE across = coedge.owner_face_partner();
    // A listed wall settles the coedge before the other tests. An upright, unmarked face that
    // isn't listed but is as high as some wall sets neither flag, so it closes the outline without
    // stopping it.
    if (feature.ShellFaces.Contains(across))
      border.passesWalls = true;
    else if (QueryCflFeatureFaceAttrib(FRFACE(across)) || !IsUpright(across, feature.Axis) ||
             IsLowerThanWalls(across, feature))
      border.hidesWalls = true;
  }
  return border;
}

MOD_BODY SheetWithin(const Border& border, const FRUnitVector& normal) {
  MODENT_LIST edges;
  for (const MOD_COEDGE coedge : border.coedges) edges.push(coedge.edge());
  return mil_modeler->CreateProfileSheetBody(edges, nullptr, 0, normal);
}

void MapEdges(const std::vector<Border>& borders, Outline& outline) {
  // Sheet edges are new entities, so they are matched to the border by their midpoints. This has
  // to follow Combined, since the edges of the final sheet are the keys.
  MODENT_LIST edges;
  outline.sheet.all_edges(edges);
  for (const MOD_EDGE edge : edges)
    for (const Border& border : borders)
      for (const MOD_COEDGE coedge : border.coedges)
        if (coedge.mid_pos() == edge.mid_pos()) outline.wallOfEdge[edge] = coedge.owner_face_partner();
}

}  // namespace

Outline OutlineOfEnd(const TXPExtrudeFeature& feature) {
  if (feature.EndFaces.Count() == 0 || GetNumRegions(feature.EndFaces) != 1) return {};
  const MOD_FACE end(feature.EndFaces[0]);
  std::vector<Border> borders;
  const FRRegion region(feature.EndFaces);
  for (const FRBoundary* boundary : region.GetOuterLoops()) {
    const Border border = ReadBorder(*boundary, feature);
    // A border that meets no wall is left out, but one with both walls and hidden ones ends the
    // attempt: its edges stop at the foot of a blend, short of where the walls would meet.
    if (!border.passesWalls) continue;
    if (border.hidesWalls) return {};
    borders.push_back(border);
  }
  std::vector<MOD_BODY> sheets;
  for (const Border& border : borders) {
    sheets.push_back(SheetWithin(border, end.planar_normal()));
    if (sheets.back().isNULL()) return {};
  }
  Outline outline;
  outline.sheet = Combined(sheets);
  MapEdges(borders, outline);
  return outline;
}

namespace {

/// The plane as a sheet as large as it comes.
class CuttingPlane {
 public:
  CuttingPlane(const FRPosition& onPlane, const FRUnitVector& normal) : m_sheet(SheetInPlane(onPlane, normal)) {}
  ~CuttingPlane() { m_sheet.delete_body(); }
  // The destructor deletes the sheet, so a copy would delete the same body twice.
  CuttingPlane(const CuttingPlane&) = delete;
  CuttingPlane& operator=(const CuttingPlane&) = delete;
  const MOD_BODY& Sheet() const { return m_sheet; }

 private:
  MOD_BODY m_sheet;
};

MOD_BODY CutRing(const WallRing& ring, const FRPosition& onPlane, const FRUnitVector& normal, const CuttingPlane& plane,
                 FRMap<FREDGE, FRFACE>& wallOfEdge) {
  FRParamUtils utils;
  AFR_Lin_List infos;
  if (ring.Count() == 1)
    infos.push(BoundLoneWall(ring[0], onPlane, normal));
  else
    utils.BuildSurfaceInfoList(ring, infos);
  MOD_BODY sheet;
  FRProfile* profile = nullptr;
  // A wall without an info would leave a gap in the profile, so the numbers must agree. The edge
  // map is read from the profile and infos, which is why both are deleted only afterwards.
  if (infos.num_entry() == ring.Count() &&
      utils.CreateProfileSketchUsingIntersection(infos, plane.Sheet(), profile, 0, 0)) {
    sheet = utils.GetProfileSheetBody();
    FRPocketParameterizer().CreateEdgeFaceMapForProfile(utils, profile, infos, sheet, wallOfEdge);
  }
  utils.DeleteProfiles(profile);
  utils.DeleteFaceInfoList(infos);
  return sheet;
}

/// Without roundings that the host left out: the walls then meet in sharp corners.
WallRing WithoutCorners(const WallRing& ring, const TXPExtrudeFeature& feature) {
  Faces named = feature.ShellFaces;
  named.AddUniqueList(feature.EndSupportFaces);
  WallRing kept;
  for (const FRFACE& face : ring)
    // Reached from a wall as the next wall is, it's no face of the part that closes an open side.
    if (named.Contains(face) || !LeadsInwards(face, named, feature)) kept.Append(face);
  return kept;
}

}  // namespace

Outline OutlineOfWalls(const TXPExtrudeFeature& feature) {
  const FRPosition& onPlane = feature.BottomPosition;
  const CuttingPlane plane(onPlane, feature.Axis);
  Outline outline;
  std::vector<MOD_BODY> sheets;
  for (const WallRing& ring : FindWallRings(feature)) {
    const auto cut = [&](const WallRing& walls) {
      return CutRing(walls, onPlane, feature.Axis, plane, outline.wallOfEdge);
    };
    // Sharp corners are tried first, then the ring with its roundings. If both fail, the sheets of
    // earlier rings are deleted and the whole outline is given up, as a missing ring would mean a
    // missing island or rim.
    sheets.push_back(cut(WithoutCorners(ring, feature)));
    if (sheets.back().isNULL()) sheets.back() = cut(ring);
    if (!sheets.back().isNULL()) continue;
    for (MOD_BODY& sheet : sheets) sheet.delete_body();
    return {};
  }
  outline.sheet = Combined(sheets);
  return outline;
}

Outline OutlineAroundIslands(const TXPExtrudeFeature& feature) {
  if (feature.ExtrudeType == TXP_BOSS) return {};
  MODENT_LIST islands;
  for (const MOD_FACE end : feature.EndFaces) {
    // An opening in the end face is an island if the feature bends towards walls there; otherwise
    // it leads on to something else, such as a hole in the floor. The first coedge speaks for the
    // whole loop.
    MODENT_LIST outer, openings;
    end.all_loops(outer, openings);
    for (const MOD_LOOP opening : openings)
      if (LeadsInwards(opening.start(), feature)) islands.push(opening);
  }
  if (islands.num_ents() == 0) return {};
  Outline outline = OutlineOfWalls(feature);
  for (const MOD_LOOP island : islands) {
    MODENT_LIST edges;
    for (const MOD_COEDGE& coedge : CoedgesOf(island)) edges.push(coedge.edge());
    MOD_BODY foot = mil_modeler->CreateProfileSheetBody(edges, nullptr, 0, feature.Axis);
    // Only the sheet changes here: the wall map stays as OutlineOfWalls made it, without entries
    // for the edges of these feet.
    if (!outline.sheet.subtract(foot)) foot.delete_body();
  }
  return outline;
}
