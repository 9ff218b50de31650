#include "modeler/healing/hollows/fill_hollow.h"

#include <algorithm>

#include "modeler/booleans/splice.h"
#include "modeler/boundary/flat_face.h"
#include "modeler/healing/bumps/cut_off_bump.h"
#include "modeler/healing/changes/join_over.h"
#include "modeler/healing/checks/broken_edges.h"
#include "modeler/healing/checks/closing_check.h"
#include "modeler/healing/checks/other_faces.h"
#include "modeler/healing/checks/sound_removal.h"
#include "modeler/healing/hollows/faces_beyond.h"
#include "modeler/healing/hollows/fill_between.h"
#include "modeler/healing/hollows/fill_over.h"
#include "modeler/healing/hollows/hollow_plug.h"
#include "modeler/healing/hollows/put_cast.h"
#include "modeler/healing/hollows/shared_walls.h"
#include "modeler/healing/requests/face_groups.h"
#include "modeler/healing/requests/removal_request.h"
#include "modeler/records/guarded.h"

namespace {

bool IsLive(const MDLFace* face) {
  return face->live;
}

bool AddPlug(const GapSurroundings& gap, HollowPlug& hollow, const FaceSet& shared) {
  MDLBody* const body = gap.faces.front()->body;
  const int before = body->faces.count;
  MOD_BODY plug = hollow.Make(shared);
  if (plug.isNULL()) return false;
  MODENT_LIST edges;
  plug.all_edges(edges);
  JoinPieces(edges);
  MODENT_LIST touched;
  if (SpliceIfFits(MOD_BODY(body), plug, true, touched) != Fit::exact) {
    plug.delete_body();
    return false;
  }
  // Apart from covers it ends in the faces around it.
  const auto lost = std::count_if(gap.faces.begin(), gap.faces.end(), [](const MDLFace* face) { return !face->live; });
  return body->faces.count <= before - lost + hollow.Covers();
}

/// What fills it has to leave a sound body, in which nothing else is gone.
class Hollow {
 public:
  explicit Hollow(const FaceGroup& walls) : m_gap(walls), m_others(m_gap), m_area(AreaOf(walls)) {}

  const GapSurroundings& Gap() const { return m_gap; }
  /// `own`: the walls that go altogether.
  bool FillBy(const std::function<bool()>& put, const FaceGroup& own) const {
    constexpr double kSplinters = 0.05;  // of the hollow's walls
    return RemoveSoundly(own, [&] {
      return put() && std::none_of(own.begin(), own.end(), IsLive) && m_others.LostArea() < kSplinters * m_area;
    });
  }

 private:
  const GapSurroundings m_gap;
  const OtherFaces m_others;
  const double m_area;
};

enum class CastOutcome { failed, leftBreaks, filled };

CastOutcome FillByCast(const FaceGroup& walls) {
  const Hollow hollow(walls);
  const BrokenEdges breaks(walls);
  CastOutcome outcome = CastOutcome::failed;
  for (const FacesBeyond& beyond : FacesBeyondWalls(walls)) {
    const auto put = [&] {
      if (!PutCast(walls, beyond, hollow.Gap())) return false;
      if (breaks.AreLeftAlone()) outcome = CastOutcome::leftBreaks;
      return true;
    };
    if (hollow.FillBy(put, walls)) return CastOutcome::filled;
  }
  return outcome;
}

/// Those that go altogether: a shared wall only does where this hollow is. None when there are so few that it is only a
/// corner of another hollow.
FaceGroup OwnWalls(const FaceGroup& walls, const FaceSet& shared) {
  FaceGroup own;
  std::copy_if(walls.begin(), walls.end(), std::back_inserter(own), [&](MDLFace* wall) { return !shared.count(wall); });
  if (own.size() < shared.size() && 2 * AreaOf(own) < AreaOf(walls)) return {};
  return own;
}

/// Alone, or else beside another hollow that shares some of its walls.
bool FillByPlug(const FaceGroup& walls) {
  const Hollow hollow(walls);
  HollowPlug plugs[] = {{hollow.Gap(), HollowPlug::Growing::all}, {hollow.Gap(), HollowPlug::Growing::flat}};
  const auto fill = [&](const FaceSet& shared) {
    const FaceGroup own = OwnWalls(walls, shared);
    return !own.empty() && std::any_of(std::begin(plugs), std::end(plugs), [&](HollowPlug& plug) {
      return hollow.FillBy([&] { return AddPlug(hollow.Gap(), plug, shared); }, own);
    });
  };
  if (fill({})) return true;
  const FaceSet shared = SharedWalls(walls);
  return !shared.empty() && fill(shared);
}

bool FillWithContents(const FaceGroup& walls) {
  return LookAtEachOther(walls) && RemoveSoundly(walls, [&] { return FillOver(walls); });
}

bool FillAsFarAsWallsReach(const FaceGroup& walls) {
  return LookAtEachOther(walls) && RemoveSoundly(walls, [&] { return FillBetween(walls); });
}

/// All that may fill a hollow that no cast does, the quick ones first.
constexpr bool (*kFillings[])(const FaceGroup& walls) = {FillByPlug, FillWithContents, FillAsFarAsWallsReach};

/// A cast that closes the hollow but leaves the chamfers around it alone shows that these weren't named. Other fillings
/// hardly ever do better then, and may take seconds to find out.
bool FillHollow(const FaceGroup& walls) {
  if (DirectionOfGap(walls, BorderTells::always) < 0) return false;
  const CastOutcome cast = Guarded([&] { return FillByCast(walls); });
  if (cast != CastOutcome::failed) return cast == CastOutcome::filled;
  return std::any_of(std::begin(kFillings), std::end(kFillings),
                     [&](const auto& fill) { return Guarded([&] { return fill(walls); }); });
}

/// What stands in the hollow, or was only listed with it, may come off by itself.
bool DeleteOrFill(const FaceGroup& faces) {
  const MODENT_LIST list = ListOf(faces);
  MOD_BODY body(faces.front()->body);
  if (body.delete_faces_heal(list)) return true;
  const RemovalRequest request(body, list, kFill);
  if (request.WasRefused()) return false;
  if (RemoveSoundly(faces, [&] { return CutOffBump(faces); }) || FillHollow(faces)) return true;
  request.NoteRefusal();
  return false;
}

}  // namespace

bool FillHollows(const MOD_BODY& body, const MODENT_LIST& list) {
  MDLBody* const record = Live(body);
  const FaceGroup faces = record ? LiveFaces(record, list) : FaceGroup();
  if (faces.empty() || static_cast<int>(faces.size()) == record->faces.count || !IsComplete(record)) return false;
  return DeleteOrFill(faces) || RemoveInTurn(record, GroupsOf(faces), DeleteOrFill);
}
