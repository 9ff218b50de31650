#include "foundation/delete_all.h"
#include "pockets/setup/sheet_builder.h"
#include "pockets/setup/visible_marks.h"
#include "topology/sheets.h"

// From regions of the reference sheet to groups that show one thing.

namespace {

/// The regions with what shows in each; a region that has its group is gone.
using Seen = FRMap<FRFACE, McPocketFaceSheet*>;

/// Many systems write a round face as two halves.
bool ArePiecesOfRoundFace(const MOD_FACE& a, const MOD_FACE& b) {
  return !a.is_planar() && !b.is_planar() && a.IsAdjoining(b) && a.geometry_is_same(b);
}

bool ShowTheSame(const McPocketFaceSheet* a, const McPocketFaceSheet* b) {
  if (!a || !b) return a == b;
  if (a->Face == b->Face || ArePiecesOfRoundFace(a->Face, b->Face)) return true;
  return a->IsNormalPlane && b->IsNormalPlane && std::fabs(a->Depth - b->Depth) < FR_RESABS;
}

/// Takes the regions around the seed that show what the seed does, in steps from one to the next.
std::unique_ptr<McPocketVisibleFaceGroup> GrowGroup(const MOD_FACE& seed, Seen& seen) {
  auto group = std::make_unique<McPocketVisibleFaceGroup>();
  McPocketFaceSheet* const sheet = *seen.Find(seed);
  if (sheet) {
    group->Depth = sheet->Depth;
    group->IsNormalPlane = sheet->IsNormalPlane;
  }
  MODENT_LIST open;
  open.push(seed);
  for (int i = 0; i < open.num_ents(); ++i) {
    const MOD_FACE region = open[i];
    McPocketFaceSheet* const* const shown = seen.Find(region);
    if (!shown || (i > 0 && !ShowTheSame(sheet, *shown))) continue;
    group->Faces.Append(region);
    if (*shown) {
      group->Depth = std::min(group->Depth, (*shown)->Depth);
      group->ModelFaces.AddUnique((*shown)->Face);
      group->FaceSheets.AddUnique(*shown);
    }
    seen.Remove(region);
    MODENT_LIST beside;
    region.get_adjacent_faces(beside);
    open.add(beside);
  }
  return group;
}

}  // namespace

McPocketVisibilityModel::McPocketVisibilityModel() = default;

McPocketVisibilityModel::~McPocketVisibilityModel() {
  // The marks name the groups.
  UntagVisibleEdgeLists(EdgeGroups);
  UntagVisibleFaceLists(FaceGroups);
  MOD_BODY(ReferenceSheet).delete_body();
  DeleteAll(FaceGroups);
  DeleteAll(EdgeGroups);
}

std::unique_ptr<McPocketVisibilityModel> McPocketSheetBuilder::ComputeVisibility(
    const MOD_BODY& body, const AFREntList<FRFACE>& faces) const {
  constexpr double kMargin = 0.1;  // of the shadow's diagonal
  FRBox shadow = GetProjectedBox(body.get_box(), m_plane.Position, m_plane.Direction);
  shadow.expand(kMargin * (shadow.high() - shadow.low()).len());
  MOD_BODY reference = SheetInPlane(m_plane.Position, m_plane.Direction, shadow);
  if (reference.isNULL()) return nullptr;

  auto view = std::make_unique<McPocketVisibilityModel>();
  for (const FRFACE& face : faces)
    if (auto sheet = MakeFaceSheet(face, m_plane)) view->FaceSheets.push_back(std::move(sheet));
  RankFaceSheets(view->FaceSheets);
  view->FaceSheets = ClipFaceSheets(std::move(view->FaceSheets), reference);
  view->ReferenceSheet = reference;
  BuildFaceGroups(*view);
  if (faces.Count() < body.num_faces()) MarkClosedGroups(body, *view);
  BuildEdgeGroups(*view);
  TagVisibleEdgeLists(view->EdgeGroups);
  TagVisibleFaceLists(view->FaceGroups);
  return view;
}

void McPocketSheetBuilder::BuildFaceGroups(McPocketVisibilityModel& view) const {
  const MODENT_LIST regions = RegionsOf(view.ReferenceSheet);
  Seen seen;
  for (const MOD_FACE region : regions) seen[region] = SeenAt(region.getPointOnFace(), m_plane, view.FaceSheets);
  // What is open to the plane around the body belongs to that.
  const MOD_FACE around = RegionAround(view.ReferenceSheet);
  seen[around] = nullptr;
  GrowGroup(around, seen);
  for (const MOD_FACE region : regions)
    if (seen.Find(region)) view.FaceGroups.Append(GrowGroup(region, seen).release());
}

/// Where none of the faces shows one looks through the part, or at a face that wasn't asked for.
/// The latter is no opening, and no floor either.
void McPocketSheetBuilder::MarkClosedGroups(const MOD_BODY& body, McPocketVisibilityModel& view) const {
  MODENT_LIST all;
  body.all_faces(all);
  McPocketFaceSheets sheets;
  for (const MOD_FACE face : all)
    if (auto sheet = MakeFaceSheet(face, m_plane)) sheets.push_back(std::move(sheet));
  for (McPocketVisibleFaceGroup* group : view.FaceGroups)
    if (!group->ModelFaces.Count() && SeenAt(MOD_FACE(group->Faces[0]).getPointOnFace(), m_plane, sheets))
      group->IsNormalPlane = 0;
}
