#include <Geom_Plane.hxx>
#include <Geom_SurfaceOfLinearExtrusion.hxx>
#include <algorithm>
#include <cmath>

#include "modeler/construction/profile.h"
#include "modeler/edits/edit.h"
#include "modeler/geometry/geometry.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

// Prisms over planar profiles, written directly as records: they are the main way to a
// feature's volume, so they have to be exact and cheap.

namespace {

/// The prism of one corner of the profile: its two ends and the edge between them.
struct Pillar {
  MDLVertex *bottom, *top;
  MDLEdge* edge;  // upwards; null in a loop of one closed side, whose wall has no seam
};

void AttachPrismWall(MDLFace* wall, const ProfileSide& side, const FRVector& v) {
  const FRUnitVector up = normalise(v);
  const Handle(Geom_Surface) swept = new Geom_SurfaceOfLinearExtrusion(side.curve.geom, ToDir(up));
  const double bounds[] = {std::min(side.t0, side.t1), std::max(side.t0, side.t1), 0, v.len()};
  bool changed;
  const SurfaceState surface = ExactSurface(swept, bounds, changed);
  AttachWall(wall, side, surface, up);
}

ProfileSide Moved(const ProfileSide& side, const FRVector& v) {
  ProfileSide moved = side;
  moved.curve.samples = nullptr;
  moved.curve.geom = Handle(Geom_Curve)::DownCast(side.curve.geom->Translated(ToVec(v)));
  return moved;
}

/// Walls over one loop that runs with the profile on its left, seen against `v`.
void AddWalls(MDLFace* bottom, MDLFace* top, const ProfileLoop& sides, const FRVector& v) {
  MDLBody* body = bottom->body;
  const std::size_t n = sides.size();
  const bool ring = n == 1;
  std::vector<Pillar> pillars;
  for (const ProfileSide& side : sides) {
    const FRPosition foot = side.Start();
    Pillar pillar{NewVertex(body, foot), NewVertex(body, foot + v), nullptr};
    if (!ring) pillar.edge = AddSide(body, StraightSide(foot, foot + v), pillar.bottom, pillar.top);
    pillars.push_back(pillar);
  }

  std::vector<std::pair<MDLEdge*, bool>> topRing, bottomRing;
  for (std::size_t i = 0; i < n; ++i) {
    const Pillar &here = pillars[i], &next = pillars[(i + 1) % n];
    MDLEdge* low = AddSide(body, sides[i], here.bottom, next.bottom);
    MDLEdge* high = AddSide(body, Moved(sides[i], v), here.top, next.top);
    MDLFace* wall = NewFace(body);
    AttachPrismWall(wall, sides[i], v);
    if (ring) {
      AddRing(wall, {{low, true}});
      AddRing(wall, {{high, false}});
    } else {
      AddRing(wall, {{low, true}, {next.edge, true}, {high, false}, {here.edge, false}});
    }
    ChooseWindow(wall);
    topRing.emplace_back(high, true);
    bottomRing.insert(bottomRing.begin(), {low, false});
  }
  AddRing(top, topRing);
  AddRing(bottom, bottomRing);
}

/// `loops` run with the profile on their left, seen from the tip of `normal`.
MOD_BODY Prism(std::vector<ProfileLoop> loops, const FRUnitVector& normal, const FRVector& v, MOD_FACE* caps) {
  const double height = normal % v;
  if (loops.empty() || std::abs(height) < FR_RESABS * FR_RESABS || std::abs(normal % normalise(v)) < FR_RESNOR)
    return {};
  if (height < 0)
    for (ProfileLoop& loop : loops) {
      std::reverse(loop.begin(), loop.end());
      for (ProfileSide& side : loop) side = side.Reversed();
    }
  const FRUnitVector up = height > 0 ? normal : -normal;
  const FRPosition root = loops.front().front().Start();
  MDLBody* body = NewBody();
  const MOD_BODY prism(body);
  MDLFace* bottom = AddCap(body, root, -up);
  MDLFace* top = AddCap(body, root + v, up);
  for (const ProfileLoop& loop : loops) AddWalls(bottom, top, loop, v);
  for (MDLEdge* edge : InOrder(body->edges)) PairCoEdges(edge);
  if (caps) {
    caps[0] = MOD_FACE(top);
    caps[1] = MOD_FACE(bottom);
  }
  return prism;
}

/// Leans the walls out along `v` by the draft; false when the profile vanishes on the way.
bool LeanWalls(MOD_BODY& prism, const FRPosition& foot, const FRVector& v, double draft) {
  double before = 0, after = 0;
  prism.volume(before);
  MODENT_LIST walls;
  prism.all_faces(walls);
  walls.remove(walls[0]);  // the caps
  walls.remove(walls[0]);
  if (!prism.taper_faces(walls, foot, normalise(v), draft) || !prism.volume(after)) return false;
  return after > 0 && prism.check();
}

MOD_BODY DraftedPrism(const std::vector<ProfileLoop>& loops, const FRUnitVector& normal, const FRVector& v,
                      double draft, MOD_FACE* caps) {
  if (normal.len() == 0 || std::abs(draft) >= FR_PI_by_2) return {};
  MOD_BODY prism = Prism(loops, normal, v, caps);
  if (prism.isNULL() || std::abs(draft) < FR_RESABS) return prism;
  if (LeanWalls(prism, loops.front().front().Start(), v, draft)) return prism;
  prism.delete_body();
  return {};
}

bool HasCurves(const std::vector<ProfileLoop>& loops) {
  return !loops.empty() && !loops.front().empty();
}

}  // namespace

int MOD_BODY::Sweep(const FRVector& v, double draft, MOD_BODY& result) const {
  result = MOD_BODY();
  const MDLBody* sheet = Live(*this);
  if (!sheet || !sheet->faces.first) return 0;
  return Guarded([&] {
    const MOD_FACE face(sheet->faces.first);
    const std::vector<ProfileLoop> loops = LoopsOf(face.data());
    if (!HasCurves(loops)) return 0;
    result = DraftedPrism(loops, face.planar_normal(), v, draft, nullptr);
    return result.isNULL() ? 0 : 1;
  });
}

MOD_BODY MOD_LOOP::sweep(const FRVector& v, double draft, MOD_FACE* caps) const {
  const MDLLoop* loop = Live(*this);
  if (!loop) return {};
  return Guarded([&]() -> MOD_BODY {
    const FRUnitVector normal = face().planar_normal();
    ProfileLoop sides = LoopOf(loop);
    if (normal.len() == 0 || sides.empty()) return {};
    const bool outlinesArea = SignedArea(sides, normal) > 0;  // an inner loop has it on its right
    return DraftedPrism({sides}, outlinesArea ? normal : -normal, v, draft, caps);
  });
}

MOD_BODY MIL_MODELER::create_body_from_cyl(const FRPosition& base, const FRUnitVector& axis, double radius,
                                           double height) {
  const MOD_CURVE circle = CreateCircle(base, axis, radius, base);
  if (!circle.data()) return {};
  return Guarded([&] { return Prism({{{*circle.data(), 0, 2 * FR_PI}}}, axis, axis * height, nullptr); });
}

MOD_BODY MIL_MODELER::create_body_from_box(const FRBox& box, const FRUnitVector&) {
  if (box.is_empty()) return {};
  return Guarded([&]() -> MOD_BODY {
    const FRPosition a = box.low(), c = box.high();
    const FRPosition b(c.x(), a.y(), a.z()), d(a.x(), c.y(), a.z()), far(c.x(), c.y(), a.z());
    if (b == a || d == a) return {};
    return Prism({{StraightSide(a, b), StraightSide(b, far), StraightSide(far, d), StraightSide(d, a)}}, FRZAxis,
                 FRVector(0, 0, c.z() - a.z()), nullptr);
  });
}
