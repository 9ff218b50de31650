#include <algorithm>
#include <cmath>
#include <vector>

#include "../print.h"

// Ribs of one height that cross or branch share their top, which is no wall's own: its border tells where they run.

namespace {

/// The sides in one plane, as others part them, and their edges at the top.
struct Flank {
  FRPosition place;
  FRUnitVector out, along;
  std::vector<MOD_COEDGE> edges;
  Faces sides;
};

struct Rib {
  double Length() const { return last - first; }

  const Flank *a, *b;
  double thickness;
  double first, last;  // along the flank `a`, from its place
};

/// Below that edge, not only beside others that lean on it.
bool StandsOnGround(const MOD_FACE& side, const MOD_COEDGE& top) {
  return side.is_planar() && AnyOf(OuterEdges(side), [&](const MOD_COEDGE& edge) {
           return IsHollowCorner(edge) && std::abs(edge.mid_tangent() % top.mid_tangent()) > 0.9;
         });
}

std::vector<Flank> FlanksAround(const MOD_FACE& top) {
  constexpr double kRoughness = 0.01;  // millimetres
  std::vector<Flank> flanks;
  for (const MOD_COEDGE& edge : EdgesOf(top)) {
    const MOD_FACE side = edge.owner_face_partner();
    if (IsHollowCorner(edge) || !StandsOnGround(side, edge)) continue;
    const FRUnitVector out = side.planar_normal();
    const auto isInPlane = [&](const Flank& flank) {
      return flank.out % out > 0.999 && std::abs((edge.mid_pos() - flank.place) % out) < kRoughness;
    };
    auto flank = std::find_if(flanks.begin(), flanks.end(), isInPlane);
    if (flank == flanks.end()) {
      flanks.push_back({edge.mid_pos(), out, normalise(edge.end_pos() - edge.start_pos()), {}, {}});
      flank = std::prev(flanks.end());
    }
    flank->edges.push_back(edge);
    flank->sides.AddUnique(side);
  }
  return flanks;
}

Rib RibBetween(const Flank& a, const Flank& b) {
  double first = 1e99, last = -1e99;
  for (const Flank* flank : {&a, &b})
    for (const MOD_COEDGE& edge : flank->edges)
      for (const FRPosition& end : {edge.start_pos(), edge.end_pos()}) {
        first = std::min(first, (end - a.place) % a.along);
        last = std::max(last, (end - a.place) % a.along);
      }
  return {&a, &b, (a.place - b.place) % a.out, first, last};
}

/// The nearest one that looks the other way, with the top between them; null if there is none.
const Flank* Behind(const Flank& flank, const std::vector<Flank>& flanks) {
  constexpr double kAlmostOpposite = -0.95;
  const Flank* nearest = nullptr;
  double least = 0;
  for (const Flank& other : flanks) {
    const double depth = (flank.place - other.place) % flank.out;
    if (other.out % flank.out > kAlmostOpposite || depth < FR_RESABS || (nearest && depth > least)) continue;
    nearest = &other;
    least = depth;
  }
  return nearest;
}

std::vector<Rib> RibsBetween(const std::vector<Flank>& flanks) {
  std::vector<Rib> ribs;
  for (const Flank& flank : flanks) {
    const Flank* other = Behind(flank, flanks);
    if (other && &flank < other && Behind(*other, flanks) == &flank) ribs.push_back(RibBetween(flank, *other));
  }
  return ribs;
}

/// Long enough to be no arm of a cross and no stroke of a letter, and not too low.
bool IsWall(const Rib& rib) {
  constexpr double kShortest = 8.95, kLowest = 0.49;  // thicknesses; no round ratios, as parts have
  const double height = AreaOf(rib.a->sides) / rib.Length();
  return rib.Length() > kShortest * rib.thickness && height > kLowest * rib.thickness;
}

/// Between its ends. Else they are the sides of a frame.
bool Meets(const Rib& rib, const Rib& other) {
  const auto isBetweenEnds = [&](const Flank* flank) {
    const double along = rib.a->along % flank->out, way = (flank->place - rib.a->place) % flank->out / along;
    return std::abs(along) > 0.1 && way > rib.first + rib.thickness && way < rib.last - rib.thickness;
  };
  return isBetweenEnds(other.a) && isBetweenEnds(other.b);
}

/// All of the top lies between the sides of some rib.
bool CoverTop(const std::vector<Rib>& ribs, const MOD_FACE& top) {
  constexpr double kMost = 0.9;
  double area = 0;
  for (const Rib& rib : ribs) area += rib.thickness * rib.Length();
  return area > kMost * top.area(1e-3);
}

bool DoCross(const std::vector<Rib>& ribs) {
  return AnyPair(ribs, Meets);
}

}  // namespace

void PrintCrossingRibs(Part& part) {
  for (const MOD_FACE& top : FacesOn(part.body)) {
    if (!top.is_live() || !top.is_planar()) continue;
    const std::vector<Flank> flanks = FlanksAround(top);
    const std::vector<Rib> ribs = RibsBetween(flanks);
    if (ribs.size() < 2 || !AllOf(ribs, IsWall) || !DoCross(ribs) || !CoverTop(ribs, top)) continue;
    Faces walls;
    walls.Append(top);
    for (const Rib& rib : ribs) {
      Faces faces = rib.a->sides;
      faces.AddUniqueList(rib.b->sides).Append(top);
      part.Print("rib", part.FacesToTakeOff(faces), Word("width", rib.thickness) + HeightOf(faces));
      walls.AddUniqueList(faces);
    }
    RemoveBlock(part, walls);
    part.known.AddUniqueList(walls);
  }
}
