#include "modeler/healing/cells/fill_cells.h"

#include <TopExp.hxx>
#include <algorithm>
#include <numeric>

#include "modeler/booleans/splice.h"
#include "modeler/boundary/flat_face.h"
#include "modeler/healing/cells/least_cut.h"
#include "modeler/healing/cells/space_cells.h"
#include "modeler/healing/cells/worthwhile_cells.h"
#include "modeler/healing/checks/other_faces.h"

// The cells on both sides of a removed face become the same. Where a neighbour's surface is between two
// cells, these may differ, with material on its inner side. Of all ways to choose, the one that changes
// the least volume is what closes the gap.

namespace {

/// Chooses what is material in the end.
bool Choose(const SpaceCells& cells, std::vector<bool>& are) {
  const std::vector<double>& volumes = cells.Volumes();
  const int count = static_cast<int>(volumes.size());
  LeastCut cut(count);
  const double all = std::accumulate(volumes.begin(), volumes.end(), 0.0);
  for (int i = 0; i < count; ++i) cut.Want(i, cells.WereMaterial()[i], volumes[i] / all);
  for (const SpaceCells::Wall& wall : cells.Walls())
    for (const int side : {0, 1}) {
      // The side would be material, the other one not.
      const bool isRight = !wall.isGone && (wall.stays ? wall.material == side : wall.mayHold[side]);
      const int a = wall.cell[side], b = wall.cell[1 - side];
      if (wall.stays && a >= 0) cut.Want(a, wall.material == side, LeastCut::kNever);
      if (isRight || a == b) continue;
      if (a >= 0 && b >= 0) cut.Part(a, b, LeastCut::kNever);
      if (a < 0 && cells.OutsideWas(wall, side)) cut.Want(b, true, LeastCut::kNever);
      if (b < 0 && !cells.OutsideWas(wall, 1 - side)) cut.Want(a, false, LeastCut::kNever);
    }
  return cut.Solve(are);
}

/// The neighbours, and the faces that touch a cell which changes.
MODENT_LIST FacesAround(const std::vector<bool>& are, SpaceCells& cells, const GapSurroundings& gap) {
  TopTools_IndexedMapOfShape edges;
  const auto changes = [&](int cell) { return cell >= 0 && are[cell] != cells.WereMaterial()[cell]; };
  for (const SpaceCells::Wall& wall : cells.Walls())
    if (changes(wall.cell[0]) || changes(wall.cell[1])) TopExp::MapShapes(wall.shape, TopAbs_EDGE, edges);
  const FaceSet touching = cells.FacesAt(edges);
  MODENT_LIST around;
  for (MDLFace* face : gap.faces)
    if (gap.neighbours.count(face) || touching.count(face)) around.push(MOD_FACE(face));
  return around;
}

/// Gives the body the material of the cells that were chosen, and takes what they lose.
bool Change(const MOD_BODY& body, const std::vector<bool>& are, SpaceCells& cells, const GapSurroundings& gap,
            MODENT_LIST& changed) {
  const MODENT_LIST around = FacesAround(are, cells, gap);
  for (const bool isAdded : {true, false}) {
    std::vector<bool> changes;
    for (std::size_t i = 0; i < are.size(); ++i)
      changes.push_back(are[i] == isAdded && cells.WereMaterial()[i] != isAdded);
    if (std::find(changes.begin(), changes.end(), true) == changes.end()) continue;
    MOD_BODY part = cells.SolidsOf(changes);
    if (part.isNULL() || Splice(body, around, part, isAdded, changed)) continue;
    part.delete_body();
    return false;
  }
  return changed.num_ents() > 0;
}

}  // namespace

bool FillCells(const FaceGroup& gone, FaceGroup& touched) {
  const MOD_BODY body(gone.front()->body);
  if (!IsComplete(body.data())) return false;
  GapSurroundings gap(gone);
  if (!AreCellsWorthMaking(gap)) return false;
  const OtherFaces others(gap);
  gap.OrderFaces();
  SpaceCells cells(gap);
  std::vector<bool> are;  // material in the end
  MODENT_LIST changed;
  if (!cells.Make() || !Choose(cells, are) || !Change(body, are, cells, gap, changed) || others.LostArea() > 0)
    return false;
  for (const MOD_FACE face : changed)
    if (Live(face)) touched.push_back(Live(face));
  return true;
}
