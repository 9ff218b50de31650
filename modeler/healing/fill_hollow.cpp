#include "modeler/healing/fill_hollow.h"

#include <algorithm>
#include <numeric>

#include "modeler/bodies/lumps.h"
#include "modeler/booleans/splice.h"
#include "modeler/edits/edit.h"
#include "modeler/faces/face_moments.h"
#include "modeler/faces/faces_near.h"
#include "modeler/faces/framed_box.h"
#include "modeler/healing/closing_check.h"
#include "modeler/healing/face_groups.h"
#include "modeler/healing/hollow_cast.h"
#include "modeler/healing/hollow_plug.h"
#include "modeler/healing/join_over.h"
#include "modeler/healing/lids_over.h"
#include "modeler/healing/removal_request.h"
#include "modeler/healing/replace_faces.h"
#include "modeler/records/guarded.h"

namespace {

bool IsLive(const MDLFace* face) {
  return face->live;
}

/// Between pieces of one surface, so that the body gets whole faces.
void DropEdgesInside(const MOD_BODY& plug) {
  MODENT_LIST edges;
  plug.all_edges(edges);
  for (const MOD_EDGE handle : edges) {
    MDLEdge* const edge = Live(handle);
    if (edge && edge->coedges.size() == 2 &&
        MOD_FACE(edge->coedges[0]->loop->face).geometry_is_same(MOD_FACE(edge->coedges[1]->loop->face)))
      JoinOver(edge);
  }
}

bool AddPlug(MDLBody* body, MOD_BODY plug) {
  if (plug.isNULL()) return false;
  DropEdgesInside(plug);
  MODENT_LIST touched;
  if (SpliceIfFits(MOD_BODY(body), plug, true, touched) == Fit::exact) return true;
  plug.delete_body();
  return false;
}

/// The lids become part of the faces in which they close a mouth.
void JoinLids(const MODENT_LIST& sheets) {
  FaceSet lids;
  for (const MOD_FACE sheet : sheets) lids.insert(sheet.data());
  for (const MOD_FACE sheet : sheets) {
    MODENT_LIST edges;
    sheet.all_edges(edges);
    for (const MOD_EDGE handle : edges) {
      MDLEdge* const edge = Live(handle);
      if (edge && edge->coedges.size() == 2 &&
          MOD_FACE(edge->coedges[0]->loop->face).geometry_is_same(MOD_FACE(edge->coedges[1]->loop->face)))
        JoinOver(edge, lids);
    }
  }
}

/// A hollow grows no spikes beyond where it was.
bool IsWithin(const GapSurroundings& gap, const MOD_BODY& sheets) {
  for (const MDLFace* face : InOrder(sheets.data()->faces))
    if (!(gap.region >> BoxIn(gap.toFrame, face))) return false;
  return true;
}

bool PutCast(const FaceGroup& faces, const FaceSet& lids, const GapSurroundings& gap) {
  MOD_BODY sheets = HollowCast(faces, lids).MakeSheets();
  if (sheets.isNULL()) return false;
  MODENT_LIST list, put;
  for (MDLFace* face : faces) list.add(MOD_FACE(face));
  const ClosingCheck check(faces, 1);
  const bool isClosed = IsWithin(gap, sheets) && ReplaceFaces(MOD_BODY(faces.front()->body), list, sheets, put);
  sheets.delete_body();
  if (!isClosed) return false;
  JoinLids(put);
  for (const MDLFace* face : gap.neighbours) put.add(MOD_FACE(const_cast<MDLFace*>(face)));
  return check.IsClear(LiveFaces(check.Body(), put));
}

bool IsHollow(const FaceGroup& faces) {
  return DirectionOfGap(faces, BorderTells::always) >= 0;
}

double AreaOf(const FaceGroup& faces) {
  return std::accumulate(faces.begin(), faces.end(), 0.0,
                         [](double area, MDLFace* face) { return area + MomentsOf(face).area; });
}

/// The faces around a hollow. Nobody asked for them to go, but splinters between them may.
class Bystanders {
 public:
  explicit Bystanders(const GapSurroundings& gap) : m_sheets(gap.sheets) {
    for (const FaceGroup& sheet : m_sheets) m_areas.push_back(AreaOf(sheet));
  }

  double LostArea() const {
    double lost = 0;
    for (std::size_t i = 0; i < m_sheets.size(); ++i)
      if (std::none_of(m_sheets[i].begin(), m_sheets[i].end(), IsLive)) lost += m_areas[i];
    return lost;
  }

 private:
  const std::vector<FaceGroup> m_sheets;  // by the surface on which they lie
  std::vector<double> m_areas;
};

bool IsSoundAround(const GapSurroundings& gap, const MOD_BODY& body) {
  MODENT_LIST near;
  FacesNear(body, BoxBefore(gap.toFrame, gap.region), near);
  return std::all_of(near.begin(), near.end(), [](const MOD_FACE& face) { return IsStillSound(face.data()); });
}

template <class Way>
bool FillBy(const Way& way, const FaceGroup& faces) {
  constexpr double kSplinters = 0.01;  // of the hollow's walls
  MDLBody* const body = faces.front()->body;
  const GapSurroundings gap(faces);
  const Bystanders others(gap);
  const double area = AreaOf(faces);
  const int shells = CountShells(body);
  EditScope scope(body);
  return Guarded([&] { return way(gap); }) && std::none_of(faces.begin(), faces.end(), IsLive) &&
         others.LostArea() < kSplinters * area && CountShells(body) <= shells && IsSoundAround(gap, MOD_BODY(body)) &&
         scope.Keep();
}

bool FillHollow(const FaceGroup& faces) {
  const auto plug = [&](const GapSurroundings& gap) { return AddPlug(faces.front()->body, HollowPlug(gap).Make()); };
  if (!IsHollow(faces)) return false;
  std::vector<FaceSet> sets;
  Guarded([&] {
    sets = LidsOver(faces);
    return true;
  });
  for (const FaceSet& lids : sets)
    if (FillBy([&](const GapSurroundings& gap) { return PutCast(faces, lids, gap); }, faces)) return true;
  return FillBy(plug, faces);
}

/// What stands in the hollow, or was only listed with it, may come off by itself.
bool DeleteOrFill(const FaceGroup& faces) {
  MODENT_LIST list;
  for (MDLFace* face : faces) list.add(MOD_FACE(face));
  MOD_BODY body(faces.front()->body);
  if (body.delete_faces_heal(list)) return true;
  const RemovalRequest request(body, list, kFill);
  if (request.WasRefused()) return false;
  if (FillHollow(faces)) return true;
  request.NoteRefusal();
  return false;
}

/// A bore that slits part has several pieces, on one surface.
std::vector<FaceGroup> HollowsIn(const FaceGroup& faces) {
  std::vector<FaceGroup> hollows;
  for (FaceGroup& group : GroupsOf(faces)) {
    const auto continues = [&](const FaceGroup& hollow) {
      return std::any_of(hollow.begin(), hollow.end(), [&](MDLFace* face) {
        return std::any_of(group.begin(), group.end(),
                           [&](MDLFace* other) { return MOD_FACE(face).geometry_is_same(MOD_FACE(other)); });
      });
    };
    const auto rest = std::find_if(hollows.begin(), hollows.end(), continues);
    rest == hollows.end() ? hollows.push_back(std::move(group))
                          : void(rest->insert(rest->end(), group.begin(), group.end()));
  }
  return hollows;
}

}  // namespace

bool FillHollows(const MOD_BODY& body, const MODENT_LIST& list) {
  MDLBody* const record = Live(body);
  const FaceGroup faces = record ? LiveFaces(record, list) : FaceGroup();
  if (faces.empty() || static_cast<int>(faces.size()) == record->faces.count || !HaveSurfaces(record)) return false;
  const std::vector<FaceGroup> groups = GroupsOf(faces), hollows = HollowsIn(faces);
  return (hollows.size() < groups.size() && RemoveInTurn(record, hollows, DeleteOrFill)) ||
         RemoveInTurn(record, groups, DeleteOrFill);
}
