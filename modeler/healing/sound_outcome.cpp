#include "modeler/healing/sound_outcome.h"

#include <algorithm>

#include "modeler/faces/faces_near.h"
#include "modeler/healing/bump_ground.h"
#include "modeler/healing/closing_check.h"
#include "modeler/healing/face_groups.h"
#include "modeler/healing/line_of_sight.h"
#include "modeler/healing/shared_walls.h"
#include "modeler/intersections/winding.h"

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

}  // namespace

SoundOutcome::SoundOutcome(const MODENT_LIST& list) {
  if (list.num_ents() == 0 || !Live(MOD_FACE(list[0]))) return;
  m_body = MOD_BODY(Live(MOD_FACE(list[0]))->body);
  const FaceGroup faces = LiveFaces(m_body.data(), list);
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

bool SoundOutcome::Holds() const {
  constexpr double kSplinters = 0.15;  // of the points: of a hollow with a rugged rim a little may go
  const auto wentOff = std::count_if(m_hollow.begin(), m_hollow.end(),
                                     [&](const FRPosition& p) { return IsInside(m_body, p) == false; });
  return wentOff <= kSplinters * m_hollow.size() &&
         std::none_of(m_bores.begin(), m_bores.end(), [&](const Bore& bore) { return IsInTheAir(bore); });
}
