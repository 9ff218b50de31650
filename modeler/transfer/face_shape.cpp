#include "modeler/transfer/face_shape.h"

#include <BRepLib.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <Geom2d_Line.hxx>
#include <TopExp.hxx>
#include <TopoDS.hxx>
#include <algorithm>
#include <cmath>

#include "modeler/geometry/geometry.h"

// Open CASCADE wants every face to be a disc with holes in the parameter plane. A closed
// face is cut open for it: where its loops cross the line of the seam, they are led along
// one bank of the cut to the next crossing and come back along the other bank.

namespace {

/// An edge on its way round the face.
struct Piece {
  TopoDS_Edge edge;
  bool forward;
  Handle(Geom2d_Curve) curve;  // null on planes
  double low, high;
  int next;
  bool isSlit[2] = {false, false};  // see FlatSide::SlitAlong
  gp_XY shift{0, 0};                // by whole periods

  gp_XY At(double part) const {
    const double t = forward ? low + part * (high - low) : high - part * (high - low);
    return curve->Value(t).XY() + shift;
  }
  TopoDS_Vertex End() const { return forward ? TopExp::LastVertex(edge) : TopExp::FirstVertex(edge); }
};

/// A loop passing the line of the seam. It opens a run of the seam when the face lies
/// upwards from it.
struct Crossing {
  double height;
  bool opens;
  int in, out;  // the pieces before and after
};

Handle(Geom2d_Curve) StraightLine(const gp_XY& from, const gp_XY& to) {
  return new Geom2d_Line(gp_Pnt2d(from), gp_Dir2d(to - from));
}

class FaceMaker {
 public:
  FaceMaker(const FlatFace& face, EdgeShapes& edges) : m_face(face), m_edges(edges) {}

  TopoDS_Face Make() {
    for (const FlatLoop& loop : m_face.loops) AddLoop(loop);
    for (int d : {0, 1})
      if (m_face.seam[d]) CutOpen(d);
    TopoDS_Face shape;
    m_builder.MakeFace(shape, m_face.surface, FR_KERN_RESABS / 10);
    const std::vector<std::vector<int>> rings = Rings();
    if (!m_face.IsPlane()) PutParameterCurves();
    for (const auto& ring : rings) m_builder.Add(shape, WireOf(ring));
    // Planes need none, but Open CASCADE would work them out anew each time it looks.
    if (m_face.IsPlane())
      for (const Piece& piece : m_pieces) BRepLib::BuildPCurveForEdgeOnPlane(piece.edge, shape);
    return m_face.face->along ? shape : TopoDS::Face(shape.Reversed());
  }

 private:
  int Count() const { return static_cast<int>(m_pieces.size()); }

  int Add(const Piece& piece) {
    m_pieces.push_back(piece);
    return Count() - 1;
  }

  void AddLoop(const FlatLoop& loop) {
    const int first = Count();
    for (std::size_t i = 0; i < loop.sides.size(); ++i) {
      const FlatSide& side = loop.sides[i];
      const auto& shapes = m_edges.PiecesOf(side.coedge->edge);
      const int count = static_cast<int>(shapes.size());
      for (int k = 0; k < count; ++k) {
        const auto& shape = shapes[side.rising ? k : count - 1 - k];
        Piece piece{shape.shape, side.rising, side.curve, shape.low, shape.high, Count() + 1};
        if (!m_face.IsPlane())
          for (int d : {0, 1}) piece.isSlit[d] = side.SlitAlong(d).has_value();
        Add(piece);
      }
      if (!m_face.IsPlane()) AddPole(side, loop.sides[(i + 1) % loop.sides.size()]);
    }
    m_pieces.back().next = first;
  }

  /// A boundary that passes a pole gets the edge without length that belongs there.
  void AddPole(const FlatSide& side, const FlatSide& next) {
    const gp_XY end = side.End(), step = StepBetween(m_face, side, next);
    if (!IsRoundPole(end, step)) return;
    const TopoDS_Vertex vertex = m_pieces.back().End();
    AddPoleEdge(vertex, end, end + step);
    m_pieces.back().next = Count();
  }

  bool IsRoundPole(const gp_XY& from, const gp_XY& step) const {
    const FRParBox whole = NaturalSurface(m_face.surface).window;
    const double ranges[] = {whole.u_range().length(), whole.v_range().length()};
    gp_Pnt point;
    gp_Vec along[2];
    m_face.surface->D1(from.X(), from.Y(), point, along[0], along[1]);
    for (int d : {0, 1}) {
      const double way = std::fabs(step.Coord(d + 1));
      if (way > 1e-3 * ranges[d] && along[d].Magnitude() * way < 10 * FR_KERN_RESABS) return true;
    }
    return false;
  }

  int AddPoleEdge(const TopoDS_Vertex& vertex, const gp_XY& from, const gp_XY& to) {
    TopoDS_Edge edge;
    m_builder.MakeEdge(edge);
    m_builder.Add(edge, vertex.Oriented(TopAbs_FORWARD));
    m_builder.Add(edge, vertex.Oriented(TopAbs_REVERSED));
    m_builder.Degenerated(edge, true);
    return Add({edge, true, StraightLine(from, to), 0, (to - from).Modulus(), -1});
  }

  // ---- cutting open. `d` is the parameter that is constant along the seam. Heights run
  // along it so that the seam's way up has the face's parameter `d` growing to its right.

  double Height(int d, const gp_XY& uv) const { return d == 0 ? uv.Y() : -uv.X(); }
  gp_XY OnSeam(int d, double place, double height) const {
    return d == 0 ? gp_XY(place, height) : gp_XY(-height, place);
  }

  std::vector<Crossing> CrossingsOf(int d) {
    const double place = *m_face.seam[d], period = m_face.period[d];
    for (Piece& piece : m_pieces) {
      const double turns = (piece.At(0.5).Coord(d + 1) - place) / period;
      const bool isBank = piece.isSlit[d] && std::fabs(std::remainder(turns, 1)) < FR_RESANG;
      const bool isRight = isBank && Height(d, piece.At(1)) > Height(d, piece.At(0));
      piece.shift.ChangeCoord(d + 1) -= period * (isBank ? std::round(turns) - isRight : std::floor(turns));
    }
    std::vector<Crossing> crossings;
    for (int i = 0; i < Count(); ++i) {
      const gp_XY end = m_pieces[i].At(1);
      const double jump = m_pieces[m_pieces[i].next].At(0).Coord(d + 1) - end.Coord(d + 1);
      if (std::fabs(jump) > period / 2) crossings.push_back({Height(d, end), jump < 0, i, m_pieces[i].next});
    }
    return crossings;
  }

  void CutOpen(int d) {
    std::vector<Crossing> crossings = CrossingsOf(d);
    const double turn = m_face.seam[1 - d] && d == 1 ? 0 : m_face.period[1 - d];
    // An edge that has the face on both sides ends a run and opens the next at one height.
    const auto before = [](const Crossing& c) { return c.opens ? 0 : FR_RESANG; };
    if (turn)
      for (Crossing& c : crossings) c.height = IntoPeriod(c.height, before(c), turn);
    std::sort(crossings.begin(), crossings.end(),
              [&](const Crossing& a, const Crossing& b) { return a.height - before(a) < b.height - before(b); });
    for (std::size_t i = 1; i < crossings.size(); ++i)
      if (crossings[i].opens == crossings[i - 1].opens) throw Standard_Failure("a seam doesn't stay in its face");

    if (crossings.empty()) return turn ? CloseSeam(d, turn) : Seam(d, nullptr, nullptr);
    if (!crossings.front().opens && !turn) Seam(d, nullptr, &crossings.front());
    for (std::size_t i = 0; i < crossings.size(); ++i) {
      if (!crossings[i].opens) continue;
      if (i + 1 < crossings.size()) {
        Seam(d, &crossings[i], &crossings[i + 1]);
      } else if (turn) {
        Crossing around = crossings.front();
        around.height += turn;
        Seam(d, &crossings[i], &around);
      } else {
        Seam(d, &crossings[i], nullptr);
      }
    }
  }

  struct Bank {
    int first, last;
  };

  /// Cuts from one crossing up to another, or to the pole where there is none.
  void Seam(int d, const Crossing* from, const Crossing* to) {
    const double place = *m_face.seam[d], period = m_face.period[d];
    const TopoDS_Vertex bottom = from ? m_pieces[from->in].End() : PoleVertex(d, false);
    const TopoDS_Vertex top = to ? m_pieces[to->in].End() : PoleVertex(d, true);
    const double low = from ? from->height : PoleHeight(d, false), high = to ? to->height : PoleHeight(d, true);
    const auto [up, down] = AddBanks(d, bottom, low, top, high);
    if (to) {
      m_pieces[up.last].next = to->out;
      m_pieces[to->in].next = down.first;
    } else {
      const int pole = AddPoleEdge(top, OnSeam(d, place + period, high), OnSeam(d, place, high));
      m_pieces[up.last].next = pole;
      m_pieces[pole].next = down.first;
    }
    if (from) {
      m_pieces[from->in].next = up.first;
      m_pieces[down.last].next = from->out;
    } else {
      const int pole = AddPoleEdge(bottom, OnSeam(d, place, low), OnSeam(d, place + period, low));
      m_pieces[down.last].next = pole;
      m_pieces[pole].next = up.first;
    }
  }

  /// A torus that no loop crosses here: the seam goes all the way round.
  void CloseSeam(int d, double turn) {
    const double start = m_face.seam[1 - d] ? Height(d, OnSeam(1 - d, *m_face.seam[1 - d], 0)) : 0;
    const gp_XY uv = OnSeam(d, *m_face.seam[d], start);
    const TopoDS_Vertex vertex = NewVertex(uv);
    const auto [up, down] = AddBanks(d, vertex, start, vertex, start + turn);
    m_pieces[up.last].next = up.first;
    m_pieces[down.last].next = down.first;
  }

  /// The two sides of a run of the seam, the right one upwards, the left one back. Where
  /// the other seam of a torus will pass, it gets a vertex.
  std::pair<Bank, Bank> AddBanks(int d, const TopoDS_Vertex& bottom, double low, const TopoDS_Vertex& top,
                                 double high) {
    std::vector<std::pair<double, TopoDS_Vertex>> stops{{low, bottom}};
    if (m_face.seam[1 - d] && d == 0) {
      const double turn = m_face.period[1 - d], between = IntoPeriod(*m_face.seam[1 - d], low, turn);
      const double margin = FR_RESANG * turn;
      if (between > low + margin && between < high - margin)
        stops.push_back({between, NewVertex(OnSeam(d, *m_face.seam[d], between))});
    }
    stops.push_back({high, top});

    const double place = *m_face.seam[d], period = m_face.period[d];
    Bank up{Count(), 0}, down{0, 0};
    std::vector<TopoDS_Edge> edges;
    for (std::size_t i = 1; i < stops.size(); ++i) {
      edges.push_back(SeamEdge(d, stops[i - 1], stops[i]));
      up.last = AddBank(d, edges.back(), place + period, stops[i - 1].first, stops[i].first, true);
    }
    down.first = Count();
    for (std::size_t i = stops.size() - 1; i > 0; --i)
      down.last = AddBank(d, edges[i - 1], place, stops[i - 1].first, stops[i].first, false);
    return {up, down};
  }

  /// Seam edges run along the parameter, which is downwards on the second kind of seam.
  TopoDS_Edge SeamEdge(int d, const std::pair<double, TopoDS_Vertex>& from,
                       const std::pair<double, TopoDS_Vertex>& to) {
    const Handle(Geom_Curve) line =
        d == 0 ? m_face.surface->UIso(*m_face.seam[d]) : m_face.surface->VIso(*m_face.seam[d]);
    const auto &start = d == 0 ? from : to, &end = d == 0 ? to : from;
    const double low = d == 0 ? from.first : -to.first, high = d == 0 ? to.first : -from.first;
    TopoDS_Edge edge;
    m_builder.MakeEdge(edge, NaturalCurve(line).geom, FR_KERN_RESABS / 10);
    m_builder.Add(edge, start.second.Oriented(TopAbs_FORWARD));
    m_builder.Add(edge, end.second.Oriented(TopAbs_REVERSED));
    m_builder.Range(edge, low, high);
    for (const auto& [vertex, t] : {std::pair(start.second, low), std::pair(end.second, high)})
      m_builder.UpdateVertex(vertex, 1.01 * line->Value(t).Distance(BRep_Tool::Pnt(vertex)));
    return edge;
  }

  int AddBank(int d, const TopoDS_Edge& edge, double place, double low, double high, bool up) {
    const double from = d == 0 ? low : -high, to = d == 0 ? high : -low;
    const gp_XY origin = d == 0 ? gp_XY(place, 0) : gp_XY(0, place), way = d == 0 ? gp_XY(0, 1) : gp_XY(1, 0);
    return Add({edge, up == (d == 0), StraightLine(origin, origin + way), from, to, Count() + 1});
  }

  TopoDS_Vertex NewVertex(const gp_XY& uv) const {
    TopoDS_Vertex vertex;
    m_builder.MakeVertex(vertex, m_face.surface->Value(uv.X(), uv.Y()), FR_KERN_RESABS / 10);
    return vertex;
  }
  double PoleHeight(int d, bool top) const {
    const FRParBox whole = NaturalSurface(m_face.surface).window;
    const FRInterval along = d == 0 ? whole.v_range() : whole.u_range();
    return d == 0 ? (top ? along.high() : along.low()) : (top ? -along.low() : -along.high());
  }
  TopoDS_Vertex PoleVertex(int d, bool top) const {
    if (!HasPole(m_face.surface, d, d == 0 ? top : !top)) throw Standard_Failure("a closed face without an end");
    return NewVertex(OnSeam(d, *m_face.seam[d], PoleHeight(d, top)));
  }

  // ---- wires

  /// The rings, each unwrapped, the outer one first and the others inside it.
  std::vector<std::vector<int>> Rings() {
    std::vector<std::vector<int>> rings;
    std::vector<bool> seen(m_pieces.size());
    for (int first = 0; first < Count(); ++first) {
      if (seen[first]) continue;
      rings.emplace_back();
      for (int i = first; !seen[i]; i = m_pieces[i].next) {
        seen[i] = true;
        rings.back().push_back(i);
      }
    }
    if (m_face.IsPlane()) return rings;
    for (const auto& ring : rings)
      for (std::size_t i = 1; i < ring.size(); ++i)
        ShiftBy(ring[i], m_pieces[ring[i - 1]].At(1) - m_pieces[ring[i]].At(0));
    const auto outer =
        std::max_element(rings.begin(), rings.end(), [&](const auto& a, const auto& b) { return Area(a) < Area(b); });
    std::iter_swap(rings.begin(), outer);
    const gp_XY middle = Middle(rings.front());
    for (std::size_t r = 1; r < rings.size(); ++r) {
      const gp_XY way = middle - Middle(rings[r]);
      for (const int i : rings[r]) ShiftBy(i, way);
    }
    return rings;
  }

  /// Shifts by the whole periods nearest to the way.
  void ShiftBy(int piece, const gp_XY& way) {
    for (int d : {1, 2}) {
      const double period = m_face.period[d - 1];
      if (period) m_pieces[piece].shift.ChangeCoord(d) += period * std::round(way.Coord(d) / period);
    }
  }

  double Area(const std::vector<int>& ring) const {
    double area = 0;
    const gp_XY origin = m_pieces[ring.front()].At(0);
    for (const int i : ring)
      for (int k = 0; k < 8; ++k)
        area += (m_pieces[i].At(k / 8.0) - origin).Crossed(m_pieces[i].At((k + 1) / 8.0) - origin) / 2;
    return area;
  }

  gp_XY Middle(const std::vector<int>& ring) const {
    gp_XY low = m_pieces[ring.front()].At(0), high = low;
    for (const int i : ring)
      for (int k = 0; k < 8; ++k)
        for (int d : {1, 2}) {
          const double x = m_pieces[i].At(k / 8.0).Coord(d);
          low.SetCoord(d, std::min(low.Coord(d), x));
          high.SetCoord(d, std::max(high.Coord(d), x));
        }
    return (low + high) / 2;
  }

  /// An edge that the face has on both sides carries a curve for each.
  void PutParameterCurves() {
    std::unordered_map<const TopoDS_TShape*, std::pair<const Piece*, const Piece*>> uses;
    for (const Piece& piece : m_pieces) {
      auto& [forward, reversed] = uses[piece.edge.TShape().get()];
      (piece.forward ? forward : reversed) = &piece;
    }
    const TopLoc_Location here;
    for (const auto& entry : uses) {
      const auto [forward, reversed] = entry.second;
      const Piece& piece = forward ? *forward : *reversed;
      const double tolerance = BRep_Tool::Tolerance(piece.edge);
      const bool isSeam = forward && reversed && (forward->At(0.5) - reversed->At(0.5)).Modulus() > FR_RESANG;
      if (isSeam)
        m_builder.UpdateEdge(piece.edge, Shifted(*forward), Shifted(*reversed), m_face.surface, here, tolerance);
      else
        m_builder.UpdateEdge(piece.edge, Shifted(piece), m_face.surface, here, tolerance);
      m_builder.Range(piece.edge, piece.low, piece.high);
    }
  }

  static Handle(Geom2d_Curve) Shifted(const Piece& piece) {
    if (piece.shift.SquareModulus() == 0) return piece.curve;
    return Handle(Geom2d_Curve)::DownCast(piece.curve->Translated(gp_Vec2d(piece.shift)));
  }

  TopoDS_Wire WireOf(const std::vector<int>& ring) {
    TopoDS_Wire wire;
    m_builder.MakeWire(wire);
    for (const int i : ring)
      m_builder.Add(wire, m_pieces[i].edge.Oriented(m_pieces[i].forward ? TopAbs_FORWARD : TopAbs_REVERSED));
    wire.Closed(true);
    return wire;
  }

  const FlatFace& m_face;
  EdgeShapes& m_edges;
  BRep_Builder m_builder;
  std::vector<Piece> m_pieces;
};

}  // namespace

TopoDS_Face MakeFace(const FlatFace& face, EdgeShapes& edges) {
  return FaceMaker(face, edges).Make();
}
