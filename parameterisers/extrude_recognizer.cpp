/*
 * Finds the faces of an extruded feature from one picked face. The blind search settles on a flat
 * end face, takes the neighbours towards which the feature bends as walls, adds steps in the
 * floor, and hands what bends the other way to the others. The through search looks for an inner
 * loop beside the picked wall and takes the faces across its coedges. Search holds nothing but the
 * convexity that counts as inwards, so the same steps serve cuts and bosses. A search that fails
 * returns 0 before it touches the output lists.
 */
#include "fr/parameterisers/extrude_recognizer.h"

#include <algorithm>
#include <vector>

#include "cfl/model/leaning.h"
#include "fr/parameterisers/param_utils.h"
#include "fr/topology.h"
#include "topology/coedges.h"

namespace {

using Faces = AFREntList<FRFACE>;

const CflFeatureData* EdgeBlendAt(const MOD_FACE& face) {
  const CflFeature* blend = QueryCflFeatureFaceAttrib(FRFACE(face));
  return blend && blend->GetTopolType() != CflTopolType::Vertex ? blend->GetFeatureData() : nullptr;
}

/// Blends around the face that lean on an edge.
Faces CliffsAround(const Faces& faces) {
  Faces around, cliffs;
  FRFaceUtil::GetAdjacentFaces(faces, around);
  for (const MOD_FACE face : around) {
    const CflFeatureData* blend = EdgeBlendAt(face);
    // Support1 on both sides means that the blend leans on two faces; another type on either side
    // makes it a cliff here. Its whole face list is added, so pieces of it that don't touch the
    // given faces come along.
    const bool leansOnFaces = blend && blend->GetSupportCoedgeType1() == CflCoedgeType::Support1 &&
                              blend->GetSupportCoedgeType2() == CflCoedgeType::Support1;
    if (blend && !leansOnFaces && !faces.Contains(face)) cliffs.AddUniqueList(blend->GetFaceList());
  }
  return cliffs;
}

/// The face itself or, of a blend that leans on the given face, what lies beyond it.
void AddBeyondBlend(const MOD_FACE& face, const MOD_FACE& from, Faces& faces) {
  const CflFeature* mark = QueryCflFeatureFaceAttrib(FRFACE(face));
  const CflFeatureData* blend = EdgeBlendAt(face);
  // A mark without edge data, as at a corner, has no opposite side to cross to, so nothing is
  // added. An unmarked face goes on and is added itself.
  if (mark && !blend) return;
  const bool isFirst = blend && !blend->IsCliff() && blend->GetSpringFaces1().Contains(from);
  const bool isSecond = blend && !blend->IsCliff() && blend->GetSpringFaces2().Contains(from);
  if (isFirst)
    faces.AddUniqueList(blend->GetSpringFaces2());
  else if (isSecond)
    faces.AddUniqueList(blend->GetSpringFaces1());
  else
    faces.AddUnique(face);
}

/// Whether the face can't be a wall of an extrusion along the axis.
bool IsSpurious(const MOD_FACE& face, const FRUnitVector& axis) {
  MILSurfaceType type = MILSurfaceType::unknown;
  int simplified = 0;
  FRPosition point;
  FRUnitVector direction;
  double a = 0, b = 0;
  face.GetSimplifiedSurfParams2(type, simplified, point, direction, a, b);
  // A plane passes whichever way it faces, so leaning flat walls are kept. Cones and extrusions
  // pass if their direction is parallel to the axis, and any other type fails.
  const bool hasAxis = type == MILSurfaceType::cone || type == MILSurfaceType::extrusion;
  return type != MILSurfaceType::plane && !(hasAxis && parallel(direction, axis));
}

class Search {
 public:
  explicit Search(int cut) : m_inwards(cut ? FRConvexity::concave : FRConvexity::convex) {}

  int FindBlind(const MOD_FACE& picked, Faces& feature, Faces& others) const;
  int FindThrough(const MOD_FACE& picked, Faces& feature, Faces& others) const;

 private:
  /// Neighbours by how the feature bends there: towards its walls, and towards what lies around it.
  struct Neighbours {
    Faces inwards, outwards;
  };
  Neighbours NeighboursOf(const Faces& faces) const;
  bool LeadsInwards(const MOD_COEDGE& coedge) const { return ConvexityOf(coedge.edge_mid_convexity()) == m_inwards; }
  bool LeadsOutwards(const MOD_COEDGE& coedge) const;
  bool IsEndOfBrokenRim(const MOD_COEDGE& coedge) const;
  std::vector<MOD_COEDGE> BorderOf(const MOD_FACE& face) const;
  bool IsEndFace(const MOD_FACE& face) const;
  double EnclosedShare(const MOD_FACE& face) const;
  int WallsAround(const MOD_FACE& face) const;
  bool HasBetterEnd(const Faces& walls, const MOD_FACE& picked) const;
  MOD_FACE FindEndFace(const MOD_FACE& picked) const;
  /// An end face with blends alone around it that lean on edges.
  int FindCliffPocket(const MOD_FACE& end, Faces& feature, Faces& others) const;
  MOD_LOOP FindOpening(const MOD_FACE& picked) const;

  const FRConvexity m_inwards;
};

// Not the negation of LeadsInwards: an edge of undetermined convexity is neither, so it doesn't
// rule out an end face and doesn't count towards one.
bool Search::LeadsOutwards(const MOD_COEDGE& coedge) const {
  const FRConvexity convexity = ConvexityOf(coedge.edge_mid_convexity());
  return convexity != FRConvexity::undetermined && convexity != m_inwards;
}

Search::Neighbours Search::NeighboursOf(const Faces& faces) const {
  Faces convex, concave;
  TXPParamUtils().GetNeigborFacesIgnoringChamfil(faces, convex, concave);
  return m_inwards == FRConvexity::convex ? Neighbours{convex, concave} : Neighbours{concave, convex};
}

int Search::FindBlind(const MOD_FACE& picked, Faces& feature, Faces& others) const {
  const MOD_FACE end = FindEndFace(picked);
  if (end.isNULL()) return 0;
  Faces own;
  TXPParamUtils().CollectSplitFaces(end, own);
  // Counted before the walls join: if the number is the same afterwards, no usable wall was found
  // and the cliff blends are tried.
  const int pieces = own.Count();
  const FRUnitVector normal = end.planar_normal();
  for (const MOD_FACE wall : NeighboursOf(own).inwards) {
    if (!IsSpurious(wall, normal)) own.AddUnique(wall);
  }
  if (own.Count() == pieces) return FindCliffPocket(end, feature, others);
  // Steps in the floor. A wall that goes on beyond the mouth leads to the face around it as well.
  for (const MOD_FACE face : NeighboursOf(own).inwards) {
    // The neighbours were collected before the loop, so a step reached only through another step
    // isn't added. Of a border of length 40, 25 leading inwards gives 0.625 and the face joins; 20
    // gives 0.5 and it stays out.
    if (face.is_planar() && parallel(face.planar_normal(), normal) && EnclosedShare(face) > 0.5) own.AddUnique(face);
  }
  others.AddUniqueList(NeighboursOf(own).outwards);
  feature.Remove(end);
  feature.Insert(end, 0);
  feature.AddUniqueList(own);
  return 1;
}

int Search::FindCliffPocket(const MOD_FACE& end, Faces& feature, Faces& others) const {
  Faces own;
  own.Append(end);
  const Faces cliffs = CliffsAround(own);
  if (cliffs.Count() == 0) return 0;
  // The second round asks around the end face and the first blends together, which reaches blends
  // that touch only other blends. It depends on the first list having joined already.
  own.AddUniqueList(cliffs).AddUniqueList(CliffsAround(own));
  others.AddUniqueList(NeighboursOf(own).outwards);
  feature.Remove(end);
  feature.Insert(end, 0);
  return 1;
}

/// A flat face all of whose edges lead inwards. Blends count as they are: where they leave no wall, what
/// lies beyond them is outside.
bool Search::IsEndFace(const MOD_FACE& face) const {
  int inwards = 0;
  for (const MOD_COEDGE& coedge : CoedgesOf(face)) {
    // A seam or split line has the same surface on both sides and tells nothing about walls. Of
    // the other edges, a single outward one is enough to fail the face.
    if (face.geometry_is_same(coedge.owner_face_partner())) continue;
    if (LeadsOutwards(coedge)) return false;
    inwards += LeadsInwards(coedge);
  }
  return face.is_planar() && inwards > 0;
}

bool Search::IsEndOfBrokenRim(const MOD_COEDGE& coedge) const {
  const CflAngleType outwards = m_inwards == FRConvexity::concave ? CflAngleType::Convex : CflAngleType::Concave;
  return EndsAt(QueryCflFeatureFaceAttrib(FRFACE(coedge.owner_face_partner())), outwards, coedge.owner_face());
}

/// Without openings in the face, what stands on it, and seams in its surface.
std::vector<MOD_COEDGE> Search::BorderOf(const MOD_FACE& face) const {
  MODENT_LIST coedges;
  face.external_loop().all_coedges(coedges);
  std::vector<MOD_COEDGE> border;
  for (const MOD_COEDGE coedge : coedges)
    if (!face.geometry_is_same(coedge.owner_face_partner()) && !IsEndOfBrokenRim(coedge)) border.push_back(coedge);
  return border;
}

/// How much of the border leads inwards.
double Search::EnclosedShare(const MOD_FACE& face) const {
  // Edges of undetermined convexity count in the whole alone. A 20 by 10 floor open at one short
  // side has 50 of 60 leading inwards, about 0.83. Where all do, both sums add the same lengths in
  // the same order, so the share is exactly 1 and HasBetterEnd can compare with ==.
  double inwards = 0, all = 0;
  for (const MOD_COEDGE& coedge : BorderOf(face)) {
    const double length = coedge.edge().length();
    all += length;
    if (LeadsInwards(coedge)) inwards += length;
  }
  return all > 0 ? inwards / all : 0;
}

/// Pieces of one surface count once.
int Search::WallsAround(const MOD_FACE& face) const {
  std::vector<MOD_FACE> walls;
  for (const MOD_COEDGE& coedge : BorderOf(face)) {
    const MOD_FACE across = coedge.owner_face_partner();
    const auto isPiece = [&](const MOD_FACE& wall) { return wall.geometry_is_same(across); };
    // Compared by geometry: a rectangular pocket with one wall split in two still gives 4, not 5.
    if (LeadsInwards(coedge) && std::none_of(walls.begin(), walls.end(), isPiece)) walls.push_back(across);
  }
  return static_cast<int>(walls.size());
}

/// Among the walls of the picked face. A step has none: its faces meet as many others each, so that the pick decides.
bool Search::HasBetterEnd(const Faces& walls, const MOD_FACE& picked) const {
  // From a side wall of a rectangular pocket, own is 3 (the floor and two walls) and the floor has
  // 4, so the floor is better. In a triangular pocket both have 3, and the floor wins by its share
  // of 1. In a plain step both have 1 and neither is enclosed all round, so the picked face stays.
  const int own = WallsAround(picked);
  return std::any_of(walls.begin(), walls.end(), [&](const MOD_FACE& wall) {
    return wall.is_planar() && (WallsAround(wall) > own || EnclosedShare(wall) == 1);
  });
}

/// The flat face with most walls around it: the picked one or a neighbour.
MOD_FACE Search::FindEndFace(const MOD_FACE& picked) const {
  if (IsEndFace(picked)) return picked;
  Faces itself;
  itself.Append(picked);
  const Neighbours around = NeighboursOf(itself);
  if (picked.is_planar() && WallsAround(picked) > 0 && !HasBetterEnd(around.inwards, picked)) return picked;
  Faces candidates = around.inwards.Count() > 0 ? itself : Faces();
  candidates.AddUniqueList(around.inwards);
  MOD_FACE end;
  double most = 0;
  for (const MOD_FACE candidate : candidates) {
    const double enclosed = candidate.is_planar() ? EnclosedShare(candidate) : 0;
    // Starting from 0 keeps out curved faces and those without an inward border; if nothing else
    // is left, the face stays null and FindBlind gives up. Within the tolerance the earlier
    // candidate wins, and the picked face comes first.
    if (enclosed <= most + FR_RESABS) continue;
    most = enclosed;
    end = candidate;
  }
  return end;
}

MOD_LOOP Search::FindOpening(const MOD_FACE& picked) const {
  for (const MOD_COEDGE& coedge : CoedgesOf(picked)) {
    const MOD_COEDGE partner = coedge.partner();
    if (partner.isNULL() || !LeadsOutwards(coedge)) continue;
    if (!partner.loop().external()) return partner.loop();
    // On an outer loop, the partner may belong to a blend around the rim. The opening is then one
    // step further, beyond the spring coedges on the blend's other side.
    const CflFeatureData* blend = EdgeBlendAt(partner.owner_face());
    if (!blend || blend->IsCliff()) continue;
    const bool isFirst = blend->GetSpringCoedges1().Contains(partner);
    for (const MOD_COEDGE far : isFirst ? blend->GetSpringCoedges2() : blend->GetSpringCoedges1()) {
      if (!far.partner().isNULL() && !far.partner().loop().external()) return far.partner().loop();
    }
  }
  return {};
}

int Search::FindThrough(const MOD_FACE& picked, Faces& feature, Faces& others) const {
  const MOD_LOOP opening = FindOpening(picked);
  if (opening.isNULL()) return 0;
  MODENT_LIST coedges;
  opening.all_coedges(coedges);
  Faces own;
  // A blend around the rim is replaced by what lies across it from the face with the opening, so
  // the wall joins instead of the rounding.
  for (const MOD_COEDGE coedge : coedges) AddBeyondBlend(coedge.owner_face_partner(), opening.face(), own);
  others.AddUniqueList(NeighboursOf(own).outwards);
  feature.AddUniqueList(own);
  return 1;
}

}  // namespace

int TXPExtrudeRecognizer::RecognizeBlindPocket(const MOD_FACE& picked, int cut, Faces& feature, Faces& others) const {
  return !picked.isNULL() && Search(cut).FindBlind(picked, feature, others);
}

int TXPExtrudeRecognizer::RecognizeThroughPocket(const MOD_FACE& picked, int cut, Faces& feature, Faces& others) const {
  return !picked.isNULL() && Search(cut).FindThrough(picked, feature, others);
}

void TXPExtrudeRecognizer::GetNonExtrudeSpuriousFeatureFaces(const FRUnitVector& axis, const Faces& faces,
                                                             Faces& spurious) const {
  if (axis == FRNullUnitVector) return;
  for (const FRFACE& face : Faces(faces))
    if (IsSpurious(face, axis)) spurious.AddUnique(face);
}
