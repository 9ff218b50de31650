#include "modeler/healing/checks/sound_outcome.h"

#include <algorithm>
#include <cmath>

#include "modeler/faces/face_moments.h"
#include "modeler/faces/faces_near.h"
#include "modeler/healing/bumps/bump_ground.h"
#include "modeler/healing/checks/closing_check.h"
#include "modeler/healing/checks/line_of_sight.h"
#include "modeler/healing/hollows/shared_walls.h"
#include "modeler/healing/requests/face_groups.h"
#include "modeler/intersections/winding.h"
#include "modeler/records/facts.h"

namespace {

std::vector<FRPosition> PointsOf(const FaceGroup& faces) {
  std::vector<FRPosition> points;
  for (MDLFace* face : faces) {
    points.push_back(MOD_FACE(face).get_point_on_face());
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
      for (const MDLCoEdge* side : Ring(loop->start))
        if (const MDLVertex* corner = StartOf(side)) points.push_back(corner->point);
  }
  return points;
}

/// Area times radius of a face that runs on smoothly into others, 0 of any other.
double SizeOfRound(const MDLFace* face) {
  const FaceForm& form = FormOf(face);
  const bool isTorus = form.kind == MILSurfaceType::torus;
  const bool isCylinder = form.kind == MILSurfaceType::cone && form.b == 0;
  if (!isTorus && !isCylinder && form.kind != MILSurfaceType::sphere) return 0;
  bool isSmooth = false;
  ForEachSide(face, [&](MDLCoEdge* side) {
    const mil_ed_convexity convexity = MOD_COEDGE(side).edge_mid_convexity();
    isSmooth |= convexity == mil_ed_convexity::smoothConvex || convexity == mil_ed_convexity::smoothConcave ||
                convexity == mil_ed_convexity::smooth;
  });
  return isSmooth ? MomentsOf(face).area * (isTorus ? form.b : form.a) : 0;
}

double SizeOfRounds(const FaceGroup& faces) {
  double sum = 0;
  for (const MDLFace* face : faces) {
    const double size = SizeOfRound(face);
    if (size <= 0) return 0;
    sum += size;
  }
  return sum;
}

}  // namespace

SoundOutcome::SoundOutcome(const MODENT_LIST& list) {
  if (list.num_ents() == 0 || !Live(MOD_FACE(list[0]))) return;
  m_body = MOD_BODY(Live(MOD_FACE(list[0]))->body);
  const FaceGroup faces = LiveFaces(m_body.data(), list);
  m_rounds = SizeOfRounds(faces);
  if (m_rounds > 0) m_body.volume(m_volume);
  // A lug with its bore has walls that look at each other, too.
  if (SurroundMaterial(faces))
    FindBores(faces);
  else if (DirectionOfGap(faces, BorderTells::always) > 0 && LookAtEachOther(faces))
    m_hollow = PointsOf(faces);
}

void SoundOutcome::FindBores(const FaceGroup& bump) {
  constexpr std::size_t kEnough = 8;    // of the faces
  constexpr double kJustBehind = 0.98;  // of the way to the bore
  FRBox box;
  for (MDLFace* face : bump) box |= MOD_FACE(face).get_box();
  MODENT_LIST near;
  FacesNear(m_body, box, near);
  const FaceGroup all = LiveFaces(m_body.data(), near);
  for (std::size_t i = 0; i < std::min(kEnough, bump.size()); ++i) {
    const FRPosition from = MOD_FACE(bump[i]).get_point_on_face();
    const Sight sight = FirstSeen(from, -MOD_FACE(bump[i]).normal(from), all);
    const bool isOwn = std::find(bump.begin(), bump.end(), sight.face) != bump.end();
    if (!sight.face || isOwn || !IsHollowRound(sight.face)) continue;
    const Bore bore{MOD_FACE(sight.face), from + sight.distance * sight.way,
                    from + kJustBehind * sight.distance * sight.way};
    if (IsInside(m_body, bore.behind) == true) m_bores.push_back(bore);  // else another face lies between
  }
}

/// Where the outside of a pipe closes at both ends, what the pipe leads stays as a surface without material behind it.
bool SoundOutcome::IsInTheAir(const Bore& bore) const {
  return Live(bore.wall) && bore.wall.isOnFace(bore.point) && IsInside(m_body, bore.behind) == false;
}

/// The faces beside the rounded end of a thin wall are nearly parallel, and meet far outside the part.
bool SoundOutcome::LeavesSpike() const {
  constexpr double kFarthest = 2;  // of area times radius: as much is added where they meet at 16 degrees
  double volume = 0;
  return m_rounds > 0 && m_body.volume(volume) && std::abs(volume - m_volume) > kFarthest * m_rounds;
}

bool SoundOutcome::Holds() const {
  constexpr double kSplinters = 0.15;  // of the points: of a hollow with a rugged rim a little may go
  const auto wentOff = std::count_if(m_hollow.begin(), m_hollow.end(),
                                     [&](const FRPosition& p) { return IsInside(m_body, p) == false; });
  return !LeavesSpike() && wentOff <= kSplinters * m_hollow.size() &&
         std::none_of(m_bores.begin(), m_bores.end(), [&](const Bore& bore) { return IsInTheAir(bore); });
}
