#include "modeler/healing/hollows/space_between.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepAdaptor_Surface.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_Transform.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <BRep_Builder.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <TopExp_Explorer.hxx>
#include <TopLoc_Location.hxx>
#include <TopoDS.hxx>
#include <algorithm>
#include <cmath>
#include <optional>

#include "modeler/faces/framed_box.h"
#include "modeler/healing/cells/cut_space.h"
#include "modeler/healing/checks/line_of_sight.h"
#include "modeler/healing/checks/walls.h"
#include "modeler/healing/hollows/mouths_in.h"
#include "modeler/records/occt_values.h"
#include "modeler/transfer/transfer.h"

// From each edge where the walls end, a curtain hangs along the way. Walls and curtains part the space into cells, and
// from all of a cell one sees the same: walls on both sides, or not.

namespace {

constexpr int kMostSteps = 10000;
constexpr double kStraight = 1e-5;
constexpr std::size_t kMostCurtains = 50;

/// A flat curtain, as a line across the way.
struct Line {
  gp_Pnt2d from, to;
};

/// Where the edge lies when one looks along z, if that is straight.
std::optional<Line> StraightAcross(const TopoDS_Edge& edge) {
  constexpr int kSteps = 8;
  const BRepAdaptor_Curve curve(edge);
  const double from = curve.FirstParameter(), to = curve.LastParameter();
  std::vector<gp_Pnt2d> points;
  for (int i = 0; i <= kSteps; ++i) {
    const gp_Pnt p = curve.Value(from + (to - from) * i / kSteps);
    points.emplace_back(p.X(), p.Y());
  }
  const auto farthestFrom = [&](const gp_Pnt2d& p) {
    return *std::max_element(points.begin(), points.end(), [&](const gp_Pnt2d& a, const gp_Pnt2d& b) {
      return a.SquareDistance(p) < b.SquareDistance(p);
    });
  };
  const Line line{farthestFrom(points.front()), farthestFrom(farthestFrom(points.front()))};
  const gp_Vec2d along(line.from, line.to);
  const bool isStraight = std::all_of(points.begin(), points.end(), [&](const gp_Pnt2d& p) {
    return std::fabs(along.Crossed(gp_Vec2d(line.from, p))) <= kStraight * along.Magnitude();
  });
  if (!isStraight) return {};
  return line;
}

/// Curtains in one plane become one.
bool Join(Line& line, const Line& other) {
  const gp_Vec2d along(line.from, line.to);
  const double length = along.Magnitude();
  const gp_Vec2d way = along / length;
  double low = 0, high = length;
  for (const gp_Pnt2d& p : {other.from, other.to}) {
    const gp_Vec2d reach(line.from, p);
    if (std::fabs(way.Crossed(reach)) > kStraight) return false;
    low = std::min(low, way.Dot(reach)), high = std::max(high, way.Dot(reach));
  }
  line = {line.from.Translated(way * low), line.from.Translated(way * high)};
  return true;
}

class Curtains {
 public:
  Curtains(double low, double high) : m_low(low), m_high(high), m_over(0.01 * (high - low)) {}

  /// From an edge in which a wall meets the surface.
  void Hang(const TopoDS_Edge& edge, const Handle(Geom_Surface) & beyond) {
    const std::optional<Line> line = StraightAcross(edge);
    if (!line && HangRound(edge, Handle(Geom_CylindricalSurface)::DownCast(beyond))) return;
    if (!line) {
      gp_Trsf down;
      down.SetTranslation(gp_Vec(0, 0, m_low - m_high));
      const TopoDS_Shape low = BRepBuilderAPI_Transform(edge, down, true).Shape();
      m_round.push_back(BRepPrimAPI_MakePrism(low, gp_Vec(0, 0, 2 * (m_high - m_low))).Shape());
      return;
    }
    if (line->from.Distance(line->to) < FR_SPLINE_POS_TOL) return;
    if (std::none_of(m_lines.begin(), m_lines.end(), [&](Line& other) { return Join(other, *line); }))
      m_lines.push_back(*line);
  }

  std::vector<TopoDS_Shape> Shapes() const {
    std::vector<TopoDS_Shape> shapes = m_round;
    for (const Line& line : m_lines) {
      const gp_Vec along(line.to.X() - line.from.X(), line.to.Y() - line.from.Y(), 0);
      const gp_Ax3 frame(gp_Pnt(line.from.X(), line.from.Y(), 0), along ^ gp_Vec(gp::DZ()), along);
      // The frame's y is along z, or against it.
      const double up = frame.YDirection().Z();
      const double a = up > 0 ? m_low : -m_high, b = up > 0 ? m_high : -m_low;
      shapes.push_back(BRepBuilderAPI_MakeFace(gp_Pln(frame), -m_over, along.Magnitude() + m_over, a, b).Shape());
    }
    return shapes;
  }

 private:
  /// All edges on an upright cylinder share one curtain.
  bool HangRound(const TopoDS_Edge& edge, const Handle(Geom_CylindricalSurface) & beyond) {
    if (beyond.IsNull() || !beyond->Axis().Direction().IsParallel(gp::DZ(), FR_RESNOR)) return false;
    const gp_Pnt at = beyond->Location();
    const gp_Pnt middle(at.X(), at.Y(), 0);
    const auto isSame = [&](const gp_Cylinder& other) {
      return other.Location().Distance(middle) < FR_SPLINE_POS_TOL &&
             std::fabs(other.Radius() - beyond->Radius()) < FR_SPLINE_POS_TOL;
    };
    if (std::any_of(m_cylinders.begin(), m_cylinders.end(), isSame)) return true;
    const BRepAdaptor_Curve curve(edge);
    const gp_Pnt p = curve.Value((curve.FirstParameter() + curve.LastParameter()) / 2);
    const gp_Ax3 frame(middle, gp::DZ(), gp_Vec(gp_Pnt(p.X(), p.Y(), 0), middle));  // the seam on the far side
    m_cylinders.emplace_back(frame, beyond->Radius());
    m_round.push_back(BRepBuilderAPI_MakeFace(m_cylinders.back(), 0, 2 * M_PI, m_low, m_high).Shape());
    return true;
  }

  const double m_low, m_high;
  const double m_over;  // so that curtains cross where they meet
  std::vector<Line> m_lines;
  std::vector<gp_Cylinder> m_cylinders;
  std::vector<TopoDS_Shape> m_round;
};

gp_Trsf TurnUpright(const FaceGroup& walls, const FRUnitVector& way) {
  const FRBox box = BoxOf(walls);
  gp_Trsf turn;
  turn.SetTransformation(gp_Ax3(ToPnt(box.low() + (box.high() - box.low()) / 2), ToDir(way)));
  return turn;
}

bool FaceEachOther(const FRPosition& p, const FRUnitVector& way, const FaceGroup& walls) {
  const auto isFaced = [&](const FRUnitVector& look) {
    const Sight sight = FirstSeen(p, look, walls);
    return sight.face && MOD_FACE(sight.face).normal(p + sight.distance * look) % look < 0;
  };
  return isFaced(way) && isFaced(-way);
}

/// The cells that lie between walls.
std::vector<bool> CellsBetween(const CutSpace& space, const FRUnitVector& way, const FaceGroup& walls, double size) {
  constexpr double kAside = 1e-3;  // of all the size
  std::vector<bool> are(space.Volumes().size());
  for (const CutSpace::Wall& wall : space.Walls()) {
    const auto spot = space.SpotInside(wall);
    if (!spot) continue;
    for (const int side : {0, 1}) {
      const int cell = wall.cell[side];
      if (cell < 0 || are[cell]) continue;
      are[cell] = FaceEachOther(spot->point + (side ? kAside : -kAside) * size * spot->normal, way, walls);
    }
  }
  return are;
}

/// From all edges in which walls end.
std::vector<TopoDS_Shape> CurtainsAround(const FaceGroup& walls, const BodyShape& shapes, const gp_Trsf& toFrame,
                                         const FRBox& region) {
  const double margin = 0.1 * (region.high() - region.low()).len();
  const TopLoc_Location place(toFrame);
  const FaceSet set(walls.begin(), walls.end());
  Curtains curtains(region.low().z() - margin, region.high().z() + margin);
  for (const MDLFace* wall : walls)
    ForEachSide(wall, [&](const MDLCoEdge* side) {
      const MDLFace* const beyond = FaceAcross(side);
      if (!beyond || set.count(beyond)) return;
      const auto surface = Handle(Geom_Surface)::DownCast(beyond->surface->geom->Transformed(toFrame));
      for (const TopoDS_Shape& image : shapes.Images(side->edge))
        curtains.Hang(TopoDS::Edge(image.Moved(place)), surface);
    });
  return curtains.Shapes();
}

/// To unite a filling that has some with the faces around the slot takes seconds, and nothing can stop that.
bool HasFreeForms(const TopoDS_Shape& shape) {
  for (TopExp_Explorer faces(shape, TopAbs_FACE); faces.More(); faces.Next())
    if (BRepAdaptor_Surface(TopoDS::Face(faces.Current()), false).GetType() > GeomAbs_Torus) return true;
  return false;
}

}  // namespace

MOD_BODY SpaceBetween(const FaceGroup& walls, const FRUnitVector& way) {
  const std::vector<MDLLoop*> mouths = MouthsIn(walls);  // closed: what runs into the slot there has no say
  const BodyShape shapes = ShapeOf(walls, {mouths.begin(), mouths.end()});
  if (shapes.shape.IsNull() || HasFreeForms(shapes.shape)) return {};
  const gp_Trsf toFrame = TurnUpright(walls, way);
  FRBox region;
  for (const MDLFace* wall : walls) region |= BoxIn(toFrame, wall);
  const std::vector<TopoDS_Shape> curtains = CurtainsAround(walls, shapes, toFrame, region);
  if (curtains.size() > kMostCurtains || std::any_of(curtains.begin(), curtains.end(), HasFreeForms)) return {};
  CutSpace space(toFrame);
  space.Add(shapes.shape.Moved(TopLoc_Location(toFrame)));
  for (const TopoDS_Shape& curtain : curtains) space.Add(curtain);
  if (!space.Cut(kMostSteps)) return {};
  const double size = (region.high() - region.low()).len();
  return space.SolidsOf(CellsBetween(space, way, walls, size));
}
