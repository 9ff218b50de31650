#include <algorithm>
#include <cmath>

#include "../print.h"
#include "../rooms.h"
#include "../shape_rules.h"

namespace {

/// One edge of a band's top, the side below it, and where that stands on what.
struct Flank {
  MOD_COEDGE edge, foot;
  MOD_FACE side, ground;
};

FRUnitVector DirectionOf(const MOD_COEDGE& edge) {
  return normalise(edge.end_pos() - edge.start_pos());
}

bool RunAlong(const MOD_COEDGE& a, const MOD_COEDGE& b) {
  return AreParallel(DirectionOf(a), DirectionOf(b));
}

std::vector<MOD_COEDGE> StraightBorder(const MOD_FACE& face) {
  std::vector<MOD_COEDGE> straight;
  for (const MOD_COEDGE& coedge : OuterEdges(face)) {
    const FRVector way = coedge.end_pos() - coedge.start_pos();
    const FRVector half = coedge.mid_pos() - coedge.start_pos();
    if (way.len() > FR_KERN_RESABS && (way * half).len() < FR_KERN_RESABS * way.len()) straight.push_back(coedge);
  }
  return straight;
}

/// Also on the outside of a tube or an arch.
bool LooksLike(const MOD_FACE& top, const MOD_COEDGE& foot) {
  const MOD_FACE ground = foot.owner_face_partner();
  return ground.is_planar() ? LooksTo(top.planar_normal(), ground)
                            : SideOfAxis(ground) > 0 && foot.partner().mid_norm() % top.planar_normal() > 0.9;
}

/// The edges at which a side stands on faces that look the same way as the top, and lie below it: solids that were
/// joined inexactly have steps that nobody sees.
std::vector<MOD_COEDGE> FeetOf(const MOD_FACE& side, const MOD_FACE& top) {
  constexpr double kLowest = 0.01;  // millimetres
  std::vector<MOD_COEDGE> feet = StraightBorder(side);
  const auto isNone = [&](const MOD_COEDGE& edge) {
    return !IsSharpCorner(edge) || !LooksLike(top, edge) ||
           (top.get_point_on_face() - edge.mid_pos()) % top.planar_normal() < kLowest;
  };
  feet.erase(std::remove_if(feet.begin(), feet.end(), isNone), feet.end());
  return feet;
}

/// No wider than its top edge: else it is a side of the part, which goes on beside the block.
bool IsBelow(const MOD_COEDGE& top, const MOD_FACE& side) {
  constexpr double kMostAslant = 1.2;
  double first = 0, last = 0;
  for (const MOD_COEDGE& edge : OuterEdges(side)) {
    const double along = (edge.start_pos() - top.mid_pos()) % DirectionOf(top);
    first = std::min(first, along);
    last = std::max(last, along);
  }
  return last - first < kMostAslant * top.edge().length();
}

std::vector<Flank> FlanksOf(const MOD_FACE& top) {
  std::vector<Flank> flanks;
  for (const MOD_COEDGE& edge : StraightBorder(top)) {
    const MOD_FACE side = edge.owner_face_partner();
    if (!IsSharpEdge(edge) || !side.is_planar() || !IsBelow(edge, side)) continue;
    for (const MOD_COEDGE& foot : FeetOf(side, top))
      if (RunAlong(edge, foot)) flanks.push_back({edge, foot, side, foot.owner_face_partner()});
  }
  return flanks;
}

/// Not high, and with much more ground beside it, the more the higher it is: otherwise it is what two steps left.
bool IsBand(const MOD_FACE& top, const Flank& a, const Flank& b) {
  constexpr struct {
    double higher, ground;                               // at most, than wide; at least, than its top
  } kBands[] = {{0.51, 3.1}, {1.01, 6.1}, {3.1, 10.1}};  // no round numbers, as parts have
  if (a.side == b.side || !RunAlong(a.edge, b.edge) || !a.ground.geometry_is_same(b.ground)) return false;
  const FRVector across = b.edge.mid_pos() - a.edge.mid_pos();
  const double width = (across * DirectionOf(a.edge)).len();
  const double height = (a.edge.mid_pos() - a.foot.mid_pos()) % top.planar_normal();
  const double ground = a.ground.area(1e-3) + (a.ground == b.ground ? 0 : b.ground.area(1e-3));
  return std::any_of(std::begin(kBands), std::end(kBands), [&](const auto& band) {
    return height < band.higher * width && band.ground * top.area(1e-3) < ground;
  });
}

/// Below its top edge a line parts it from the side of the part with which it is flush.
bool EndsAtLine(const MOD_FACE& side, const MOD_COEDGE& top) {
  return AnyOf(StraightBorder(side), [&](const MOD_COEDGE& edge) {
    return RunAlong(edge, top) && edge.edge().length() > 0.99 * top.edge().length() &&
           AreInOnePlane(edge.owner_face_partner(), side);
  });
}

/// Those below a top stand on a floor, or end at a line in a side of the part; others go on in it, or lean on a wall.
struct Sides {
  int standing = 0, lined = 0, flush = 0, leaning = 0;
};

/// The fewer sides are free, the smaller it has to be: steps may have left what is larger.
bool IsBlock(const Sides& sides, double top, double floors) {
  constexpr struct {
    int free, flush, leaning, smaller;  // at least, at most, at most, times
  } kBlocks[] = {{2, 0, 0, 1}, {3, 1, 0, 1}, {3, 0, 1, 1}, {3, 2, 0, 10}, {3, 1, 1, 10}, {3, 3, 0, 20}, {1, 4, 0, 100}};
  return std::any_of(std::begin(kBlocks), std::end(kBlocks), [&](const auto& block) {
    return sides.standing + sides.lined >= block.free && sides.standing >= std::min(block.free, 2) &&
           sides.flush <= block.flush && sides.leaning <= block.leaning && block.smaller * top < floors;
  });
}

/// The top and the free sides of what may be a block.
struct Candidate {
  Faces faces, floors;
  Sides sides;
  double height = 0;
};

Candidate CandidateUnder(const MOD_FACE& top) {
  Candidate block;
  block.faces.Append(top);
  for (const MOD_COEDGE& edge : OuterEdges(top)) {
    const MOD_FACE side = edge.owner_face_partner();
    const std::vector<MOD_COEDGE> feet = FeetOf(side, top);
    const bool isOwn = side.is_planar() && IsBelow(edge, side) && (!feet.empty() || EndsAtLine(side, edge));
    if (!IsSharpEdge(edge)) {
      ++block.sides.leaning;
    } else if (!isOwn) {
      ++block.sides.flush;
    } else {
      ++(feet.empty() ? block.sides.lined : block.sides.standing);
      block.faces.AddUnique(side);
      for (const MOD_COEDGE& foot : feet) {
        block.floors.AddUnique(foot.owner_face_partner());
        block.height = std::max(block.height, (top.get_point_on_face() - foot.mid_pos()) % top.planar_normal());
      }
    }
  }
  return block;
}

/// At the end of an arm, as wide as this: plain and low, or it would be the arm's own end that is bent up.
bool IsPadAtEnd(const Candidate& block) {
  constexpr double kLowest = 0.5, kSmaller = 20;  // widths; times
  const MOD_FACE top = block.faces[0];
  const std::vector<MOD_COEDGE> border = OuterEdges(top);
  const bool isPlain = AllOf(border, [&](const MOD_COEDGE& edge) {
    const MOD_FACE side = edge.owner_face_partner();
    return side.is_planar() && std::abs(side.planar_normal() % top.planar_normal()) < 0.001;
  });
  const double area = top.area(1e-3);
  return isPlain && border.size() == 4 && block.sides.standing == 1 && block.sides.leaning == 0 &&
         block.height < kLowest * std::sqrt(area) && kSmaller * area < AreaOf(block.floors);
}

bool IsBlock(const Candidate& block) {
  return IsBlock(block.sides, MOD_FACE(block.faces[0]).area(1e-3), AreaOf(block.floors));
}

/// Something that stands on the band may part its flanks: their pieces lie in one plane.
Faces BandUnder(const MOD_FACE& top) {
  Faces band;
  band.Append(top);
  std::vector<Flank> sides;
  for (const Flank& flank : FlanksOf(top)) {
    band.AddUnique(flank.side);
    const auto goesOn = [&](const Flank& side) { return AreInOnePlane(side.side, flank.side); };
    if (NoneOf(sides, goesOn)) sides.push_back(flank);
  }
  const bool isBand = sides.size() == 2 && IsBand(top, sides[0], sides[1]);
  return isBand ? band : Faces();
}

/// What is higher than wide and so large is rather the part.
bool IsMostOf(double partVolume, const Faces& block) {
  constexpr double kLargest = 0.25;
  const double area = MOD_FACE(block[0]).area(1e-3), height = DepthBehind(block[0], block);
  return height * height > area && height * area > kLargest * partVolume;
}

Faces BlockUnder(const MOD_FACE& top) {
  const Candidate block = CandidateUnder(top);
  return IsBlock(block) ? block.faces : BandUnder(top);
}

Faces PadUnder(const MOD_FACE& top) {
  const Candidate block = CandidateUnder(top);
  return IsPadAtEnd(block) ? block.faces : Faces();
}

/// On the outside of a tube no others tell it from a low block. A lip around a box turns its corners.
bool IsRib(const Faces& block) {
  constexpr double kLeastWidth = 4, kStraight = 1.5;  // thicknesses; times a side
  const MOD_FACE top = block[0], side = LargestFace(Without(block, Faces().Append(top)));
  const double thickness = ThicknessBehind(side);
  return thickness > 0 && IsThinWall(side, thickness, kLeastWidth) &&
         top.area(1e-3) < kStraight * thickness * LengthOf(side);
}

template <typename Under>
std::vector<Faces> BlocksOn(const MOD_BODY& body, const Faces& known, const Under& under) {
  const double partVolume = VolumeOf(body);
  std::vector<Faces> blocks;
  Faces taken = known;
  for (const MOD_FACE& top : FacesOn(body)) {
    if (!top.is_planar() || taken.Contains(top)) continue;
    const Faces faces = under(top);
    if (faces.Count() == 0 || IsMostOf(partVolume, faces)) continue;
    taken.AddUniqueList(faces);
    blocks.push_back(faces);
  }
  return blocks;
}

template <typename Under>
void PrintThose(Part& part, const Under& under) {
  std::vector<Faces> blocks = BlocksOn(part.body, part.known, under);
  for (; !blocks.empty(); blocks = BlocksOn(part.body, part.known, under))  // without them others show below
    for (const Faces& faces : blocks) {
      const std::string height = HeightOf(faces), kind = IsRib(faces) ? "rib" : "boss";
      const Faces walls = WallsOf(faces), hollows = RemoveBlock(part, faces);
      const Faces own = part.blends.WithCorners(Without(faces, hollows), Without(walls, hollows));
      part.Print(kind, part.FacesToTakeOff(own), height);
      part.known.AddUniqueList(faces);
    }
}

}  // namespace

void PrintBlocks(Part& part) {
  PrintThose(part, BlockUnder);
}

void PrintPadsAtEnds(Part& part) {
  PrintThose(part, PadUnder);
}
