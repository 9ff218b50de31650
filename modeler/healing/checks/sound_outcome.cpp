#include "modeler/healing/checks/sound_outcome.h"

#include <algorithm>
#include <cmath>

#include "modeler/bodies/volume_gain.h"
#include "modeler/faces/face_moments.h"
#include "modeler/faces/faces_near.h"
#include "modeler/healing/checks/closing_check.h"
#include "modeler/healing/checks/line_of_sight.h"
#include "modeler/healing/checks/walls.h"
#include "modeler/healing/hollows/shared_walls.h"
#include "modeler/healing/requests/face_groups.h"
#include "modeler/intersections/winding.h"
#include "modeler/records/facts.h"

namespace {

/// Area times radius, 0 of a face that is no round.
double SizeOfRound(const MDLFace* face) {
  const FaceForm& form = FormOf(face);
  return IsRound(face) ? MomentsOf(face).area * (form.kind == MILSurfaceType::torus ? form.b : form.a) : 0;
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

bool IsBump(const FaceGroup& faces) {
  return DirectionOfGap(faces, BorderTells::always) < 0;
}

/// A lug with its bore has walls that look at each other, too, and so have the rounded corners of a window. Where a
/// bump goes at the same time, the part may well lose more than it gains.
bool AreOfHollow(const FaceGroup& faces) {
  if (SurroundMaterial(faces) || DirectionOfGap(faces, BorderTells::always) <= 0 || !LookAtEachOther(faces))
    return false;
  const std::vector<FaceGroup> groups = GroupsOf(faces);
  return std::none_of(groups.begin(), groups.end(), IsBump);
}

/// As the other half of a round face does.
bool GoOnBeside(const FaceGroup& faces) {
  const FaceSet gone(faces.begin(), faces.end());
  bool goOn = false;
  for (MDLFace* face : faces)
    ForEachSide(face, [&](const MDLCoEdge* side) {
      MDLFace* const beyond = FaceAcross(side);
      goOn = goOn || (beyond && !gone.count(beyond) && MOD_FACE(beyond).geometry_is_same(MOD_FACE(face)));
    });
  return goOn;
}

/// More than rounding can add. But where the rest of a surface grows over the piece that goes, nothing is added.
std::optional<double> LeastGainOf(const FaceGroup& faces) {
  if (!AreOfHollow(faces)) return std::nullopt;
  const double rounding = FR_RESABS * AreaOf(faces);
  return GoOnBeside(faces) ? -rounding : rounding;
}

}  // namespace

SoundOutcome::SoundOutcome(const FaceGroup& faces)
    : m_body(faces.front()->body),
      m_rounds(SizeOfRounds(faces)),
      m_leastGain(m_rounds == 0 ? LeastGainOf(faces) : std::nullopt) {}

bool SoundOutcome::Holds() const {
  constexpr double kFarthest = 2;  // of area times radius: as much is added where they meet at 16 degrees
  if (!m_leastGain && m_rounds == 0) return true;
  const double gained = VolumeGained(m_body);
  return m_leastGain ? gained > *m_leastGain : std::abs(gained) < kFarthest * m_rounds;
}
