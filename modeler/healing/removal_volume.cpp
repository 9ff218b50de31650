#include "modeler/healing/removal_volume.h"

#include <Geom_Line.hxx>
#include <algorithm>
#include <cmath>
#include <memory>

#include "modeler/bodies/volume_checks.h"
#include "modeler/boundary/flat_face.h"
#include "modeler/construction/stitch.h"
#include "modeler/edits/copy_contents.h"
#include "modeler/edits/edit.h"
#include "modeler/faces/face_moments.h"
#include "modeler/geometry/geometry.h"
#include "modeler/healing/bounded_faces.h"
#include "modeler/healing/drop_loops.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

namespace {

/// A face beside the gap, as it was.
struct Neighbour {
  MOD_FACE face;
  SurfaceState surface;
  bool along;
  Border border;        // with the loops that touch the gap
  bool isWhole = true;  // these are all
};

void Append(Border& border, const MDLLoop* loop) {
  const Border sides = BorderOf(loop);
  border.insert(border.end(), sides.begin(), sides.end());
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
  if (face->surface->geom == gone.surface.geom) return true;
  MOD_BODY sheet(NewBody());
  MDLFace* former = NewFace(sheet.data());
  AttachSurface(former, gone.surface, true);
  AddLoop(former, gone.border);
  const bool isSame = MOD_FACE(former).geometry_is_same(MOD_FACE(const_cast<MDLFace*>(face)));
  sheet.delete_body();
  return isSame;
}

/// How often the solid winds round what lies before the point on a ray.
int WindingAt(const MOD_BODY& solid, const FRPosition& p, const FRUnitVector& ray) {
  const MOD_CURVE line = FreeCurve(NaturalCurve(new Geom_Line(ToPnt(p), ToDir(ray))));
  MODENT_LIST faces;
  solid.all_faces(faces);
  int winding = 0;
  for (const MOD_FACE face : faces) {
    int count = 0;
    FRPosition* points = nullptr;
    MilIntersectors::IntersectSurfaceWithCurve(face.geometry(), line, count, points);
    const std::unique_ptr<FRPosition[]> owner(points);
    for (int i = 0; i < count; ++i)
      if ((points[i] - p) % ray > 10 * FR_KERN_RESABS && face.isOnFace(points[i]))
        winding += face.normal(points[i]) % ray > 0 ? 1 : -1;
  }
  return winding;
}

/// Three rays, as one may leave through an edge.
bool IsBehind(const MOD_FACE& face, const MOD_BODY& solid) {
  const FRPosition p = face.get_point_on_face();
  const FRVector rays[] = {{0.31, 0.52, 0.79}, {-0.67, 0.29, 0.71}, {0.43, -0.83, 0.37}};
  return std::count_if(std::begin(rays), std::end(rays), [&](const FRVector& ray) {
           return WindingAt(solid, p, normalise(ray % face.normal(p) < 0 ? ray : -ray)) == 1;
         }) > 1;
}

/// The borders on one surface beside the gap, as they were and as they are.
struct Change {
  const MDLFace* face;  // null when all of it is gone
  SurfaceState surface;
  bool along;
  Border before, now;
};

}  // namespace

namespace {

/// Adds a face for each piece that a surface beside the gap gained or lost, and lists the lost ones.
bool AddPieces(const std::vector<Change>& changes, MDLBody* body, std::vector<MDLFace*>& lost) {
  for (const Change& change : changes) {
    std::vector<Border> loops;
    if (!BorderChange(change.before, change.now, loops)) return false;
    for (MDLFace* face : AddFaces(body, change.surface, loops))
      if (face->along == change.along) lost.push_back(face);
  }
  return true;
}

}  // namespace

struct RemovalVolume::Before {
  /// `loops`: those around the faces.
  Before(const std::vector<const MDLFace*>& faces, const std::vector<MDLLoop*>& loops) : gone(NewBody()) {
    CopyFaces(faces, gone.data());
    apex = MOD_FACE(const_cast<MDLFace*>(faces.front())).get_box().low();
    for (const MDLFace* face : faces) volume += MomentsOf(face).Volume(apex);
    const std::unordered_set<const MDLLoop*> touching(loops.begin(), loops.end());
    std::unordered_set<const MDLFace*> seen;
    for (const MDLLoop* loop : loops)
      if (seen.insert(loop->face).second) AddNeighbour(loop->face, touching);
  }
  ~Before() { gone.delete_body(); }

  void AddNeighbour(MDLFace* face, const std::unordered_set<const MDLLoop*>& touching) {
    Neighbour neighbour{MOD_FACE(face), *face->surface, face->along, {}};
    constexpr int kManyLoops = 16;
    for (MDLLoop* loop = face->loops; loop; loop = loop->next) {
      if (face->loopCount <= kManyLoops || touching.count(loop)) {
        Append(neighbour.border, loop);
      } else {
        apart.emplace_back(loop);
        neighbour.isWhole = false;
      }
    }
    volume += MomentsOf(face).Volume(apex);
    around.push_back(std::move(neighbour));
  }

  /// The face that the neighbour is now; null when it is gone.
  const MDLFace* Now(const Neighbour& neighbour) const {
    if (const MDLFace* face = Live(neighbour.face)) return face;
    for (const Neighbour& other : around)
      if (const MDLFace* face = Live(other.face); face && LiesOn(neighbour, face)) return face;
    return nullptr;
  }

  /// False when a face is gone of which not all was noted, or came out without curves.
  bool FindChanges(std::vector<Change>& changes) const {
    for (const Neighbour& neighbour : around) {
      const MDLFace* now = Now(neighbour);
      if (now ? !HasGeometry(now) : !neighbour.isWhole) return false;
      auto change = std::find_if(changes.begin(), changes.end(), [&](const Change& c) { return now && c.face == now; });
      if (change == changes.end())
        change = changes.insert(
            change, {now, now ? *now->surface : neighbour.surface, now ? now->along : neighbour.along, {}, {}});
      change->before.insert(change->before.end(), neighbour.border.begin(), neighbour.border.end());
    }
    std::unordered_set<const MDLLoop*> unchanged;
    for (const Ref<MDLLoop>& loop : apart) unchanged.insert(loop.get());
    for (Change& change : changes)
      for (const MDLLoop* loop = change.face ? change.face->loops : nullptr; loop; loop = loop->next)
        if (!unchanged.count(loop)) Append(change.now, loop);
    return true;
  }

  MOD_BODY gone;  // copies of the faces
  std::vector<Neighbour> around;
  std::vector<Ref<MDLLoop>> apart;  // of faces with many loops those that don't touch the gap, and so stay
  FRPosition apex;                  // volumes are seen from here
  double volume = 0;                // of all these faces
};

RemovalVolume::RemovalVolume(const MODENT_LIST& list) {
  std::vector<const MDLFace*> faces;
  for (int i = 0; i < list.num_ents(); ++i)
    if (const MDLFace* face = Live(MOD_FACE(list[i]))) faces.push_back(face);
  const std::vector<MDLLoop*> loops = LoopsAround(faces, FaceSet(faces.begin(), faces.end()));
  const bool isKnown =
      std::all_of(faces.begin(), faces.end(), HasGeometry) &&
      std::all_of(loops.begin(), loops.end(), [](const MDLLoop* loop) { return HasGeometry(loop->face); });
  if (!faces.empty() && isKnown) m_before = std::make_unique<Before>(faces, loops);
}

RemovalVolume::~RemovalVolume() = default;

double RemovalVolume::Gained() const {
  if (!m_before) return 0;
  double gained = -m_before->volume;
  for (const Neighbour& neighbour : m_before->around)
    if (const MDLFace* face = Live(neighbour.face)) gained += MomentsOf(face).Volume(m_before->apex);
  return gained;
}

// The solid has the sides out that the body had, so that what was added comes out inside out. Where a neighbour lost a
// piece without getting another, as at the end of a rib, the body may as well have lost material that nobody meant.
MOD_BODY RemovalVolume::Make() const {
  constexpr double kOfChange = 1e-4;  // edges in files are off by more than they say
  if (!m_before) return {};
  MOD_BODY solid = m_before->gone.copy();
  const bool isMade = Guarded([&] {
    std::vector<Change> changes;
    std::vector<MDLFace*> lost;
    if (!m_before->FindChanges(changes) || !AddPieces(changes, solid.data(), lost)) return false;
    const double gained = Gained();
    double volume = 0;
    if (!JoinOpenEdges(solid.data()) || !solid.volume(volume)) return false;
    if (std::fabs(volume + gained) > kOfChange * std::fabs(gained) + FR_RESABS) return false;
    if (gained > 0) solid.reverse();
    return IsRightWayOut(solid) &&
           std::all_of(lost.begin(), lost.end(), [&](MDLFace* face) { return IsBehind(MOD_FACE(face), solid); });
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
    std::vector<MDLFace*> lost;
    return m_before->FindChanges(changes) && AddPieces(changes, sheets.data(), lost) && lost.empty();
  });
  if (isMade) {
    sheets.reverse();
    return sheets;
  }
  sheets.delete_body();
  return {};
}
