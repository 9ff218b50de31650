#include "modeler/healing/requests/one_by_one.h"

#include <algorithm>
#include <cmath>

#include "modeler/boundary/coedge_samples.h"
#include "modeler/edits/edit.h"
#include "modeler/healing/changes/removal_volume.h"
#include "modeler/healing/checks/closing_check.h"
#include "modeler/healing/requests/quick_removal.h"
#include "modeler/healing/requests/removal_request.h"

namespace {

/// Of faces that all go in the end, few have to wait for others. These may be many in a long chain.
constexpr int kMostWaiting = 4;

/// How strongly the face bends along the edge, and away from it.
struct Bend {
  explicit Bend(const MDLCoEdge* edge) {
    const double middle = (edge->edge->t0 + edge->edge->t1) / 2;
    const FRUnitVector tangent = TangentAt(edge, middle);
    along = CurvatureAt(edge, middle, tangent);
    away = CurvatureAt(edge, middle, FRUnitVector(NormalAt(edge, middle) * tangent));
  }
  /// A round bends most across its length: along the edge where its next piece follows, and away from the edge where it
  /// leans on a face. Above 0 for the first, below for the second.
  double AlongMore() const { return std::fabs(along) - std::fabs(away); }

  double along, away;
};

/// A round that leans on another one goes first. The ball in a corner leans on nothing. A round of several radii has
/// pieces that go on from each other.
bool JoinsPieces(const MDLCoEdge* edge) {
  constexpr double kHardlyBent = 1e-6;
  const Bend own(edge), other(edge->partner[0]);
  const auto [least, most] = std::minmax({own.AlongMore(), other.AlongMore()});
  if (most < -kHardlyBent) return own.away * other.away > 0;
  return least > -kHardlyBent && most > kHardlyBent;
}

/// The longest first: it runs over the ends of others.
std::vector<FaceGroup> RoundsOf(const FaceGroup& faces) {
  std::vector<FaceGroup> rounds = GroupsOf(faces, JoinsPieces);
  std::stable_sort(rounds.begin(), rounds.end(),
                   [](const FaceGroup& a, const FaceGroup& b) { return a.size() > b.size(); });
  return rounds;
}

MODENT_LIST ListOf(const FaceGroup& faces) {
  MODENT_LIST list;
  for (MDLFace* face : faces) list.add(MOD_FACE(face));
  return list;
}

/// A bevel may end at others where its border bends the other way, so that it doesn't tell whether material is to be
/// added or taken. Then the whole chain does. A round shows it by itself.
bool RemovePiece(const FaceGroup& piece, int chainDirection) {
  const MODENT_LIST faces = ListOf(piece);
  const MOD_BODY body(piece.front()->body);
  if (!MOD_FACE(piece.front()).is_planar()) return DeleteFacesQuickly(body, faces);
  const RemovalRequest request(body, faces, kPiece + 1 + chainDirection);
  if (request.WasRefused()) return false;
  const int own = DirectionOfGap(piece, BorderTells::always);
  const int direction = own ? own : chainDirection;
  const RemovalVolume volume(faces);
  if (DeleteFacesQuickly(body, faces, [&] { return volume.Gained() * direction >= -FR_RESABS; })) return true;
  request.NoteRefusal();
  return false;
}

/// Again as long as any of them goes. Gives the faces that are still there.
FaceGroup RemoveEachInTurn(std::vector<FaceGroup> pieces, int direction) {
  int waiting = 0;
  const auto remove = [&](const FaceGroup& piece) {
    if (waiting == kMostWaiting) return false;
    const bool isGone = RemovePiece(piece, direction);
    waiting += isGone ? -1 : 1;
    return isGone;
  };
  for (std::size_t before = pieces.size() + 1; pieces.size() < before;) {
    before = pieces.size();
    pieces.erase(std::remove_if(pieces.begin(), pieces.end(), remove), pieces.end());
  }
  FaceGroup rest;
  for (const FaceGroup& piece : pieces) rest.insert(rest.end(), piece.begin(), piece.end());
  return rest;
}

/// Whole rounds first, and of those that stay each face: what has gone needn't go again.
bool RemovePieces(const FaceGroup& faces, int direction) {
  EditScope scope(faces.front()->body);
  FaceGroup rest = faces;
  if (const std::vector<FaceGroup> rounds = RoundsOf(faces); rounds.size() > 1 && rounds.size() < faces.size()) {
    rest = RemoveEachInTurn(rounds, direction);
  }
  std::vector<FaceGroup> each;
  for (MDLFace* face : rest) each.push_back({face});
  return RemoveEachInTurn(each, direction).empty() && scope.Keep();
}

}  // namespace

bool RemoveOneByOne(const FaceGroup& faces) {
  const RemovalRequest request(MOD_BODY(faces.front()->body), ListOf(faces), kOneByOne);
  if (request.WasRefused()) return false;
  const int direction = DirectionOfGap(faces, BorderTells::always);
  if (RemovePieces(faces, direction)) return true;
  request.NoteRefusal();
  return false;
}
