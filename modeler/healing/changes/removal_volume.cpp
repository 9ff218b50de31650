#include "modeler/healing/changes/removal_volume.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <unordered_map>

#include "modeler/bodies/volume_checks.h"
#include "modeler/boundary/flat_face.h"
#include "modeler/construction/stitch.h"
#include "modeler/edits/copy_contents.h"
#include "modeler/edits/edit.h"
#include "modeler/faces/face_moments.h"
#include "modeler/geometry/geometry.h"
#include "modeler/healing/changes/bounded_faces.h"
#include "modeler/healing/checks/closing_check.h"
#include "modeler/healing/edges/drop_loops.h"
#include "modeler/intersections/winding.h"
#include "modeler/records/facts.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

namespace {

/// A face beside the gap, as it was.
struct Neighbour {
  MOD_FACE face;
  SurfaceState surface;
  bool along;
  Border border;                       // with the loops that touch the gap
  std::vector<Ref<MDLLoop>> touching;  // these, if it has many others: a plate may have thousands, which all stay
  int lastOther = 0;                   // the place of the last one that stays: what comes behind it touches or is new

  bool IsWhole() const { return touching.empty(); }
};

using LoopList = std::vector<const MDLLoop*>;

/// The loops that touch the gap, or what has become of them; all when the neighbour is noted whole.
LoopList LoopsAtGap(const Neighbour& neighbour, const MDLFace* face) {
  LoopList loops;
  const MDLLoop* loop = face->lastLoop;
  for (; loop && (neighbour.IsWhole() || loop->place > neighbour.lastOther); loop = loop->previous)
    loops.push_back(loop);
  for (const Ref<MDLLoop>& former : neighbour.touching)
    if (former->live && former->face == face && former->place <= neighbour.lastOther) loops.push_back(former.get());
  return loops;
}

/// Faces on one surface may become one.
bool MayMerge(const MDLFace* face, const std::vector<MDLFace*>& others) {
  const MOD_FACE handle(const_cast<MDLFace*>(face));
  return std::any_of(others.begin(), others.end(),
                     [&](MDLFace* other) { return other != face && handle.geometry_is_same(MOD_FACE(other)); });
}

void Append(Border& border, const LoopList& loops) {
  for (const MDLLoop* loop : loops) {
    const Border sides = BorderOf(loop);
    border.insert(border.end(), sides.begin(), sides.end());
  }
}

bool HaveCurves(const LoopList& loops) {
  return std::all_of(loops.begin(), loops.end(), HasCurves);
}

/// The loops of other faces that touch these, if only in a corner.
std::vector<MDLLoop*> LoopsAround(const std::vector<const MDLFace*>& faces, const FaceSet& set) {
  std::vector<MDLLoop*> loops;
  std::unordered_set<const MDLLoop*> seen;
  std::unordered_set<const MDLVertex*> passed;
  const auto add = [&](MDLLoop* loop) {
    if (!set.count(loop->face) && seen.insert(loop).second) loops.push_back(loop);
  };
  for (const MDLFace* face : faces)
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
      for (const MDLCoEdge* coedge : Ring(loop->start)) {
        for (const MDLCoEdge* other : coedge->edge->coedges) add(other->loop);
        const MDLVertex* corner = StartOf(coedge);
        if (!corner || !passed.insert(corner).second) continue;
        for (const MDLEdge* edge : corner->edges)
          for (const MDLCoEdge* other : edge->coedges) add(other->loop);
      }
  return loops;
}

/// Whether the face that is gone could have become part of this one.
bool LiesOn(const Neighbour& gone, const MDLFace* face) {
  if (face->surface->geom == gone.surface.geom) return face->along == gone.along;
  MOD_BODY sheet(NewBody());
  MDLFace* former = NewFace(sheet.data());
  AttachSurface(former, gone.surface, gone.along);
  AddLoop(former, gone.border);
  const MOD_FACE one(former), other(const_cast<MDLFace*>(face));
  const FRPosition p = gone.border.front().start;
  const bool isSame = one.geometry_is_same(other) && one.normal(p) % other.normal(p) > 0;
  sheet.delete_body();
  return isSame;
}

/// The borders on one surface beside the gap, as they were and as they are.
struct Change {
  const MDLFace* face;  // null when all of it is gone
  SurfaceState surface;
  bool along;
  Border before, now;
};

/// A face that is gone may be part of any on its surface: where the halves of a shaft became one, the next halves lie
/// there as well. So these are looked at together.
void AddGone(const Neighbour& gone, std::vector<Change>& changes) {
  const auto onSurface = std::stable_partition(
      changes.begin(), changes.end(), [&](const Change& change) { return !change.face || !LiesOn(gone, change.face); });
  Change all{nullptr, gone.surface, gone.along, gone.border, {}};
  if (onSurface != changes.end()) {
    all.face = onSurface->face;
    all.surface = onSurface->surface;
    all.along = onSurface->along;
  }
  for (auto change = onSurface; change != changes.end(); ++change) {
    all.before.insert(all.before.end(), change->before.begin(), change->before.end());
    all.now.insert(all.now.end(), change->now.begin(), change->now.end());
  }
  changes.erase(onSurface, changes.end());
  changes.push_back(std::move(all));
}

double AreaOf(const MOD_BODY& solid) {
  double area = 0;
  for (const MDLFace* face : InOrder(solid.data()->faces)) area += MomentsOf(face).area;
  return area;
}

/// How far the solid's volume may be off. Edges in files miss their faces by more than they say: then the borders lie a
/// little beside where the body's own faces end, and the larger the solid's surface, the more that makes.
double Doubt(const MOD_BODY& solid, double gained) {
  constexpr double kOfChange = 1e-4, kBeside = 1e-4;
  return kOfChange * std::fabs(gained) + kBeside * AreaOf(solid);
}

}  // namespace

namespace {

/// What the surfaces beside the gap gained or lost.
struct Pieces {
  std::vector<MDLFace*> all, lost;
};

/// Adds a face for each piece.
bool AddPieces(const std::vector<Change>& changes, MDLBody* body, Pieces& pieces) {
  for (const Change& change : changes) {
    std::vector<Border> loops;
    if (!BorderChange(change.before, change.now, loops)) return false;
    for (MDLFace* face : AddFaces(body, change.surface, loops)) {
      pieces.all.push_back(face);
      if (face->along == change.along) pieces.lost.push_back(face);
    }
  }
  return true;
}

/// A face that is gone may be covered by one that grew over it, as the top of an island by the face around the pocket.
/// Nothing has changed there: it is taken out of the solid and counts as part of the other one's former border.
void TakeOutCovered(MDLBody* solid, std::vector<Change>& changes) {
  std::vector<MDLFace*> covered;
  for (MDLFace* gone : InOrder(solid->faces)) {
    const MOD_FACE own(gone);
    const FRPosition p = own.get_point_on_face();
    const auto covers = [&](const Change& change) {
      const MOD_FACE face(const_cast<MDLFace*>(change.face));
      return change.face && face.geometry_is_same(own) && face.normal(p) % own.normal(p) > 0 && face.isOnFace(p);
    };
    const auto cover = std::find_if(changes.begin(), changes.end(), covers);
    if (cover == changes.end()) continue;
    for (const MDLLoop* loop = gone->loops; loop; loop = loop->next) Append(cover->before, {loop});
    covered.push_back(gone);
  }
  RemoveFaces(covered);
}

}  // namespace

struct RemovalVolume::Before {
  /// `loops`: those around the faces.
  Before(const std::vector<const MDLFace*>& faces, const std::vector<MDLLoop*>& loops) : gone(NewBody()) {
    CopyFaces(faces, gone.data());
    apex = MOD_FACE(const_cast<MDLFace*>(faces.front())).get_box().low();
    for (const MDLFace* face : faces) volume += MomentsOf(face).Volume(apex);
    std::vector<MDLFace*> beside;
    std::unordered_map<const MDLFace*, std::vector<MDLLoop*>> touching;
    for (MDLLoop* loop : loops) {
      std::vector<MDLLoop*>& own = touching[loop->face];
      if (own.empty()) beside.push_back(loop->face);
      own.push_back(loop);
    }
    for (MDLFace* face : beside) AddNeighbour(face, touching[face], beside);
  }
  ~Before() { gone.delete_body(); }

  void AddNeighbour(MDLFace* face, const std::vector<MDLLoop*>& touching, const std::vector<MDLFace*>& beside) {
    Neighbour neighbour{MOD_FACE(face), *face->surface, face->along, {}, {}};
    const MDLLoop* other = face->lastLoop;
    while (other && std::find(touching.begin(), touching.end(), other) != touching.end()) other = other->previous;
    if (other && HasManyLoops(face) && !MayMerge(face, beside)) {
      neighbour.touching.assign(touching.begin(), touching.end());
      neighbour.lastOther = other->place;
    }
    const LoopList loops = LoopsAtGap(neighbour, face);
    isKnown = isKnown && HaveCurves(loops);
    if (!isKnown) return;
    Append(neighbour.border, loops);
    volume += MomentsOf(face).Volume(apex);
    around.push_back(std::move(neighbour));
  }

  /// False when a face is gone of which not all was noted, or came out without curves.
  bool FindChanges(std::vector<Change>& changes) const {
    for (const Neighbour& neighbour : around) {
      const MDLFace* face = Live(neighbour.face);
      if (!face) continue;
      const LoopList loops = LoopsAtGap(neighbour, face);
      if (!HaveCurves(loops)) return false;
      changes.push_back({face, *face->surface, face->along, neighbour.border, {}});
      Append(changes.back().now, loops);
    }
    for (const Neighbour& neighbour : around) {
      if (Live(neighbour.face)) continue;
      if (!neighbour.IsWhole()) return false;
      AddGone(neighbour, changes);
    }
    return true;
  }

  bool isKnown = true;  // all loops at the gap have their curves
  MOD_BODY gone;        // copies of the faces
  std::vector<Neighbour> around;
  FRPosition apex;    // volumes are seen from here
  double volume = 0;  // of all these faces
};

RemovalVolume::RemovalVolume(const MODENT_LIST& list) {
  std::vector<const MDLFace*> faces;
  for (int i = 0; i < list.num_ents(); ++i)
    if (const MDLFace* face = Live(MOD_FACE(list[i]))) faces.push_back(face);
  const std::vector<MDLLoop*> loops = LoopsAround(faces, FaceSet(faces.begin(), faces.end()));
  const bool haveSurfaces =
      std::all_of(loops.begin(), loops.end(), [](const MDLLoop* loop) { return bool(loop->face->surface); });
  if (faces.empty() || !haveSurfaces || !std::all_of(faces.begin(), faces.end(), HasGeometry)) return;
  m_before = std::make_unique<Before>(faces, loops);
  if (!m_before->isKnown) m_before.reset();
}

RemovalVolume::~RemovalVolume() = default;

double RemovalVolume::Gained() const {
  if (!m_before) return 0;
  double gained = -m_before->volume;
  for (const Neighbour& neighbour : m_before->around)
    if (const MDLFace* face = Live(neighbour.face)) gained += MomentsOf(face).Volume(m_before->apex);
  return gained;
}

FRBox RemovalVolume::Room() const {
  if (!m_before) return {};
  MOD_BODY patches = m_before->gone.copy();
  Guarded([&] {
    std::vector<Change> changes;
    Pieces pieces;
    return m_before->FindChanges(changes) && AddPieces(changes, patches.data(), pieces);
  });
  const FRBox room = patches.get_box();
  patches.delete_body();
  return room;
}

// The solid has the sides out that the body had, so that what was added comes out inside out. Where a neighbour lost a
// piece without getting another, as at the end of a rib, the body may as well have lost material that nobody meant.
MOD_BODY RemovalVolume::Make(Crossing crossing) const {
  if (!m_before) return {};
  MOD_BODY solid = m_before->gone.copy();
  const bool isMade = Guarded([&] {
    std::vector<Change> changes;
    Pieces pieces;
    if (!m_before->FindChanges(changes)) return false;
    TakeOutCovered(solid.data(), changes);
    if (!AddPieces(changes, solid.data(), pieces)) return false;
    const double gained = Gained();
    double volume = 0;
    if (!JoinOpenEdges(solid.data()) || !solid.volume(volume)) return false;
    if (!(std::fabs(volume + gained) <= Doubt(solid, gained))) return false;
    if (std::fabs(volume) <= FR_RESABS * AreaOf(solid)) return false;  // a patch that is only drawn in another face
    if (gained > 0) solid.reverse();
    const auto isBehind = [&](MDLFace* face) { return IsBehind(solid, MOD_FACE(face)); };
    return IsRightWayOut(solid) && std::all_of(pieces.lost.begin(), pieces.lost.end(), isBehind) &&
           (crossing == Crossing::allowed || AreValid(pieces.all));
  });
  if (isMade) return solid;
  solid.delete_body();
  return {};
}

MOD_BODY RemovalVolume::MakeGrowth() const {
  if (!m_before) return {};
  MOD_BODY sheets(NewBody());
  const bool isMade = Guarded([&] {
    std::vector<Change> changes;
    Pieces pieces;
    return m_before->FindChanges(changes) && AddPieces(changes, sheets.data(), pieces) && pieces.lost.empty();
  });
  if (isMade) {
    sheets.reverse();
    return sheets;
  }
  sheets.delete_body();
  return {};
}
