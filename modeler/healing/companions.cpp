#include "modeler/healing/companions.h"

#include <algorithm>

#include "modeler/edits/edit.h"
#include "modeler/faces/external_loops.h"
#include "modeler/faces/face_moments.h"
#include "modeler/faces/framed_box.h"
#include "modeler/healing/face_groups.h"
#include "modeler/healing/gap_geometry.h"
#include "modeler/healing/gap_surroundings.h"
#include "modeler/healing/quick_removal.h"
#include "modeler/healing/removal_volume.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

// Who points at a feature names the walls and the floor that make it. The fillet round its mouth, an island in the
// hollow of a letter or the ledge through which a bore opens into a nut trap have nothing to stand on without it, so
// the gap only closes when they go as well. They lie in the room that the feature takes up and are small against it.

namespace {

constexpr double kMargin = 0.1;  // of the feature's size, round its room
constexpr int kMostRounds = 3;   // companions have companions, as the fillet round an island

double AreaOf(const FaceGroup& faces) {
  double area = 0;
  for (const MDLFace* face : faces) area += MomentsOf(face).area;
  return area;
}

/// The faces of a hollow look at each other, those of a bump away from each other.
bool IsHollow(const FaceGroup& faces) {
  const FRPosition from = MomentsOf(faces.front()).origin;
  FRVector middle;
  for (const MDLFace* face : faces) {
    const FaceMoments& own = MomentsOf(face);
    middle += ((own.origin - from) * own.area + own.first) / AreaOf(faces);
  }
  double volume = 0;
  for (const MDLFace* face : faces) volume += MomentsOf(face).Volume(from + middle);
  return volume < 0;
}

MODENT_LIST ListOf(const FaceGroup& faces) {
  MODENT_LIST list;
  for (MDLFace* face : faces) list.push(MOD_FACE(face));
  return list;
}

/// A feature with what has been found to go along.
class WholeFeature {
 public:
  explicit WholeFeature(const FaceGroup& own)
      : m_toFrame(GapSurroundings(own).toFrame),
        m_geometry(own),
        m_isHollow(IsHollow(own)),
        m_mostArea(2 * AreaOf(own)),
        m_faces(own) {
    for (const MDLFace* face : own) m_room |= BoxIn(m_toFrame, face);
    m_room.expand(kMargin * (m_room.high() - m_room.low()).len());
  }

  /// Takes in the faces beside the gap that keep it from closing. False when there are none.
  bool Grow() {
    std::vector<GapRing> rings;
    if (!FindGapRings(m_faces, FaceSet(m_faces.begin(), m_faces.end()), rings)) return false;
    const std::size_t before = m_faces.size();
    for (const GapRing& ring : rings)
      if (!ClosesAlone(ring)) TakeIn(ring);
    if (m_faces.size() == before)
      for (const GapRing& ring : rings) TakeIn(ring);
    return m_faces.size() > before && AreaOf(m_faces) < m_mostArea;
  }

  bool Remove(MOD_BODY* solid) const {
    const MODENT_LIST faces = ListOf(m_faces);
    const RemovalVolume removal(faces);
    MODENT_LIST around;
    for (const MOD_FACE face : faces) face.get_edge_and_vertex_adjacent_faces(around);
    std::vector<FRBox> rooms;
    for (const MOD_FACE face : around) rooms.push_back(BoxIn(m_toFrame, face.data()));
    EditScope scope(m_faces.front()->body);
    const bool isGone = DeleteFacesQuickly(MOD_BODY(m_faces.front()->body), faces);
    if (!isGone || (removal.Gained() > 0) != m_isHollow || !GrewInRoom(around, rooms) || IsInsideOut(rooms))
      return false;
    if (solid) *solid = removal.Make();
    return scope.Keep();
  }

 private:
  bool ClosesAlone(const GapRing& ring) {
    if (ring.arms.empty()) return IsHole(ring.border.front()->loop);
    Choices choices;
    GapPlan plan;
    return Guarded([&] { return PlanGap({ring}, m_geometry, GapFreedom::none, choices, plan); });
  }

  void TakeIn(const GapRing& ring) {
    for (const MDLCoEdge* side : ring.border) {
      MDLFace* const face = side->loop->face;
      const bool isIn = std::find(m_faces.begin(), m_faces.end(), face) != m_faces.end();
      if (!isIn && (m_room >> BoxIn(m_toFrame, face))) m_faces.push_back(face);
    }
  }

  /// The faces around end where they did, or in the room, or where one ended that they have joined.
  bool GrewInRoom(const MODENT_LIST& around, const std::vector<FRBox>& rooms) const {
    FRBox free = m_room;
    for (int i = 0; i < around.num_ents(); ++i)
      if (!around[i].is_live()) free |= rooms[i];
    for (int i = 0; i < around.num_ents(); ++i)
      if (around[i].is_live() && !((rooms[i] | free) >> BoxIn(m_toFrame, MOD_FACE(around[i]).data()))) return false;
    return true;
  }

  /// Without its outside a hollow part would only have its hollows left. The feature reaches all round it then.
  bool IsInsideOut(const std::vector<FRBox>& rooms) const {
    double volume = 0;
    return std::all_of(rooms.begin(), rooms.end(), [this](const FRBox& room) { return m_room >> room; }) &&
           MOD_BODY(m_faces.front()->body).volume(volume) && volume < 0;
  }

  const gp_Trsf m_toFrame;
  FRBox m_room;  // in the frame
  GapGeometry m_geometry;
  const bool m_isHollow;
  const double m_mostArea;
  FaceGroup m_faces;
};

}  // namespace

bool DeleteWithCompanions(const MOD_BODY& body, const MODENT_LIST& faces, MOD_BODY* solid) {
  const FaceGroup own = LiveFaces(Live(body), faces);
  if (own.empty()) return false;
  return Guarded([&] {
    WholeFeature feature(own);
    for (int round = 0; round < kMostRounds && feature.Grow(); ++round)
      if (feature.Remove(solid)) return true;
    return false;
  });
}
