#include "modeler/healing/fill_cells.h"

#include <BOPAlgo_BuilderSolid.hxx>
#include <BOPAlgo_MakerVolume.hxx>
#include <BOPTools_AlgoTools3D.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepGProp.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <GProp_GProps.hxx>
#include <Geom_BSplineSurface.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_ElementarySurface.hxx>
#include <Geom_Plane.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_ToroidalSurface.hxx>
#include <IntTools_Context.hxx>
#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopLoc_Location.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Compound.hxx>
#include <algorithm>

#include "fr/occt.h"
#include "modeler/booleans/splice.h"
#include "modeler/faces/external_loops.h"
#include "modeler/faces/faces_near.h"
#include "modeler/faces/framed_box.h"
#include "modeler/geometry/geometry.h"
#include "modeler/healing/hopeless_gap.h"
#include "modeler/healing/least_cut.h"
#include "modeler/healing/step_limit.h"
#include "modeler/intersections/elementary_intersection.h"
#include "modeler/records/facts.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"
#include "modeler/transfer/transfer.h"

namespace {

constexpr std::size_t kMostSheets = 12;
constexpr std::size_t kPolesForEach = 8;     // face to go
constexpr std::size_t kGoneForSlowPair = 3;  // faces, at least
constexpr std::size_t kFewFaces = 30;
constexpr int kMostSteps = 15000;   // gaps that close take up to 8000
constexpr double kSmallest = 5e-3;  // gap, and the largest: Open CASCADE's tolerance is a fixed length,
constexpr double kLargest = 1e5;    // and it cuts edges to pieces for minutes where that doesn't fit
constexpr double kMargin = 0.2;     // of the gap's size, in which its neighbours may grow
constexpr double kSameAxis = 0.01;  // radians

// The cells on both sides of a removed face become the same. Where a neighbour's surface is between two
// cells, these may differ, with material on its inner side. Of all ways to choose, the one that changes
// the least volume is what closes the gap.

// ---- what cuts the space

/// A surface on which neighbours of the gap lie.
struct Sheet {
  std::vector<MDLFace*> faces;
  TopoDS_Shape shape;
};

/// Endless directions go as far as needed, others all the way.
FRInterval Within(const FRInterval& natural, double low, double high) {
  constexpr double kEndless = 1e4;
  return {natural.low() < -kEndless ? low : natural.low(), natural.high() > kEndless ? high : natural.high()};
}

/// The same surface with its seam on the far side, where it is in nobody's way. A ball's poles go aside.
Handle(Geom_Surface) TurnedAwayFrom(const gp_Pnt& gap, const Handle(Geom_Surface) & geom) {
  const auto round = Handle(Geom_ElementarySurface)::DownCast(geom);
  if (round.IsNull() || !PeriodU(geom)) return geom;
  const gp_Ax3 frame = round->Position();
  const gp_Vec towards(frame.Location(), gap), axis(frame.Direction());
  const bool isBall = geom->IsKind(STANDARD_TYPE(Geom_SphericalSurface));
  const gp_Vec away = isBall ? -towards : axis * towards.Dot(axis) - towards;
  if (away.Magnitude() < FR_KERN_RESABS) return geom;
  const auto turned = Handle(Geom_ElementarySurface)::DownCast(geom->Copy());
  gp_Ax3 better(frame.Location(), isBall ? gp_Ax2(gp::Origin(), away).XDirection() : frame.Direction(), away);
  if (!frame.Direct()) better.YReverse();
  turned->SetPosition(better);
  return Handle(Geom_Surface)(turned);
}

/// The face's surface over the region; closed directions go all round.
TopoDS_Shape SheetOver(MDLFace* face, const gp_Trsf& toFrame, const FRBox& region) {
  SurfaceState own = *face->surface;
  own.geom = Handle(Geom_Surface)::DownCast(own.geom->Transformed(toFrame));
  own.samples.reset();
  MOD_SURFACE grown;
  if (!mil_modeler->CreateExtendedSurface(MOD_BODY(face->body), FreeSurface(own), region, grown)) return {};
  MDLSurface surface;
  static_cast<SurfaceState&>(surface) = NaturalSurface(TurnedAwayFrom(gp::Origin(), grown.data()->geom));
  double low[] = {HUGE_VAL, HUGE_VAL}, high[] = {-HUGE_VAL, -HUGE_VAL};
  for (int corner = 0; corner < 8; ++corner) {
    const FRPosition p((corner & 1 ? region.high() : region.low()).x(), (corner & 2 ? region.high() : region.low()).y(),
                       (corner & 4 ? region.high() : region.low()).z());
    double uv[2];
    if (!NearestParameters(surface, p, uv[0], uv[1])) return {};
    // The foot may lie beyond the apex, where nothing of the face is.
    if (const auto cone = Handle(Geom_ConicalSurface)::DownCast(surface.geom)) {
      const gp_Ax1& axis = cone->Axis();
      uv[1] = gp_Vec(axis.Location(), ToPnt(p)).Dot(axis.Direction()) / std::cos(cone->SemiAngle());
    }
    for (int d : {0, 1}) low[d] = std::min(low[d], uv[d]), high[d] = std::max(high[d], uv[d]);
  }
  const FRInterval u = Within(surface.window.u_range(), low[0], high[0]),
                   v = Within(surface.window.v_range(), low[1], high[1]);
  return BRepBuilderAPI_MakeFace(surface.geom, u.low(), u.high(), v.low(), v.high(), FR_KERN_RESABS).Shape();
}

/// In lines and conics, which Open CASCADE finds at once. Any other pair takes it long, some minutes.
bool MeetInClosedForms(const MDLFace* a, const MDLFace* b) {
  return ElementaryIntersection(a->surface->geom, b->surface->geom).has_value();
}

bool MeetInClosedForms(const std::vector<Sheet>& sheets) {
  for (std::size_t i = 0; i < sheets.size(); ++i)
    for (std::size_t k = 0; k < i; ++k)
      if (!MeetInClosedForms(sheets[i].faces.front(), sheets[k].faces.front())) return false;
  return true;
}

bool IsPlain(const MDLFace* face) {
  const Handle(Geom_Surface)& geom = face->surface->geom;
  if (!geom->IsKind(STANDARD_TYPE(Geom_ElementarySurface)) || geom->IsKind(STANDARD_TYPE(Geom_ToroidalSurface)))
    return false;
  for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
    for (const MDLCoEdge* coedge : Ring(loop->start))
      if (!coedge->edge->curve || coedge->edge->curve->type == mil_curve_type::general) return false;
  return true;
}

bool LieOnOne(MDLFace* a, MDLFace* b) {
  return MOD_FACE(a).geometry_is_same(MOD_FACE(b));
}

/// The normal of a plane, the axis of other elementary surfaces.
bool HasAxis(const MDLFace* face, gp_Dir& axis) {
  const auto geom = Handle(Geom_ElementarySurface)::DownCast(face->surface->geom);
  if (geom.IsNull() || geom->IsKind(STANDARD_TYPE(Geom_SphericalSurface))) return false;
  axis = geom->Axis().Direction();
  return true;
}

/// Turns the part so that these lie along the axes: the surfaces beside the gap and, where they are all parallel, the
/// faces that go. Open CASCADE's answers hang on how a shape lies in space, and boxes do: turned like this, a part
/// gives the same ones wherever it lies.
gp_Trsf TurnAlong(const std::vector<MDLFace*>& faces) {
  gp_Ax3 frame;
  bool hasMain = false;
  for (const MDLFace* face : faces) {
    gp_Dir axis;
    if (!HasAxis(face, axis)) continue;
    if (!hasMain) {
      frame = gp_Ax3(gp::Origin(), axis);
      hasMain = true;
    } else if (!axis.IsParallel(frame.Direction(), kSameAxis)) {
      frame = gp_Ax3(gp::Origin(), frame.Direction(), axis);
      break;
    }
  }
  gp_Trsf turn;
  turn.SetTransformation(frame);
  return turn;
}

/// Round the box as it lies before the motion.
FRBox BoxBefore(const gp_Trsf& motion, const FRBox& box) {
  return FromOcct(ToBndBox(box).Transformed(motion.Inverted()));
}

/// A point in the face and the surface's normal there.
bool LookInside(const TopoDS_Face& face, const Handle(IntTools_Context) & context, gp_Pnt& point, gp_Dir& normal) {
  gp_Pnt2d uv;
  // It throws when an edge is too short to have parameters of its own.
  bool found = Guarded([&] { return BOPTools_AlgoTools3D::PointInFace(face, point, uv, context) == 0; });
  for (TopExp_Explorer edges(face, TopAbs_EDGE); edges.More() && !found; edges.Next()) {
    const TopoDS_Edge& edge = TopoDS::Edge(edges.Current());
    if (BRep_Tool::Degenerated(edge)) continue;
    double low, high;
    BRep_Tool::Range(edge, low, high);
    found = BOPTools_AlgoTools3D::PointNearEdge(edge, face, (low + high) / 2, uv, point, context) == 0;
  }
  return found && BOPTools_AlgoTools3D::GetNormalToSurface(BRep_Tool::Surface(face), uv.X(), uv.Y(), normal);
}

// ---- the cells

/// A face between two cells: `cell[0]` behind it, against its normal, `cell[1]` before it.
struct Wall {
  TopoDS_Face shape;
  int cell[2] = {-1, -1};  // -1 for the open space around
  bool isGone = false;
  bool stays = false;                // another face of the body lies there
  int material = -1;                 // the side that was material, when a face of the body lies there
  bool mayHold[2] = {false, false};  // a neighbour may bound material on this side
};

class Cells {
 public:
  explicit Cells(const std::vector<MDLFace*>& gone) : m_gone(gone), m_goneSet(gone.begin(), gone.end()) {
    MODENT_LIST around;
    for (MDLFace* face : gone) MOD_FACE(face).get_edge_and_vertex_adjacent_faces(around);
    for (int i = 0; i < around.num_ents(); ++i)
      if (MDLFace* face = Live(MOD_FACE(around[i])); !m_goneSet.count(face)) AddNeighbour(face);
    PlaceRegion();
    FindFacesInside();
  }

  /// Cells are for gaps that few surfaces close where many faces were, such as a hollow or a chain of blends, and for
  /// plain surroundings. Elsewhere edges that run on close the gap, or nothing does: the faces are no whole feature.
  bool AreWorthMaking() const {
    const double size = (m_region.high() - m_region.low()).len();
    return size > kSmallest && size < kLargest && (FewCloseMany() || IsPlainAround()) &&
           !IsHopeless({m_real, m_goneSet, m_neighbours, m_toFrame, m_region});
  }

  bool Make() {
    OrderFaces();
    m_faces = ShapeOf(m_real, HolesElsewhere());
    if (m_faces.shape.IsNull()) return false;
    const TopLoc_Location place(m_toFrame);  // one for all: edges are shared only in the same place
    for (auto& [record, images] : m_faces.images)
      for (TopoDS_Shape& image : images) image.Move(place);
    AddFaces();
    for (Sheet& sheet : m_sheets) {
      sheet.shape = SheetOver(sheet.faces.front(), m_toFrame, m_region);
      if (sheet.shape.IsNull()) return false;
      m_maker.AddArgument(sheet.shape);
    }
    const Handle(StepLimit) limit = new StepLimit(kMostSteps);
    m_maker.SetIntersect(true);
    m_maker.SetAvoidInternalShapes(true);
    m_maker.SetNonDestructive(true);
    m_maker.Perform(limit->Start());
    if (m_maker.HasErrors()) return false;
    FindWalls();
    if (m_volumes.empty()) return false;
    for (Wall& wall : m_walls)
      if (!Describe(wall)) return false;
    return FindMaterial();
  }

  /// Chooses what is material in the end.
  bool Choose() {
    const int count = static_cast<int>(m_volumes.size());
    LeastCut cut(count);
    double all = 0;
    for (const double volume : m_volumes) all += volume;
    for (int i = 0; i < count; ++i) cut.Want(i, m_was[i], m_volumes[i] / all);
    for (const Wall& wall : m_walls)
      for (const int side : {0, 1}) {
        // The side would be material, the other one not.
        const bool isRight = !wall.isGone && (wall.stays ? wall.material == side : wall.mayHold[side]);
        const int a = wall.cell[side], b = wall.cell[1 - side];
        if (wall.stays && a >= 0) cut.Want(a, wall.material == side, LeastCut::kNever);
        if (isRight || a == b) continue;
        if (a >= 0 && b >= 0) cut.Part(a, b, LeastCut::kNever);
        if (a < 0 && OutsideWas(wall, side)) cut.Want(b, true, LeastCut::kNever);
        if (b < 0 && !OutsideWas(wall, 1 - side)) cut.Want(a, false, LeastCut::kNever);
      }
    return cut.Solve(m_is);
  }

  /// The cells that become material, or no longer are.
  MOD_BODY Changed(bool added) const {
    TopTools_ListOfShape faces;
    const auto changes = [&](int cell) { return cell >= 0 && m_is[cell] == added && m_was[cell] != added; };
    for (const Wall& wall : m_walls)
      if (changes(wall.cell[0]) != changes(wall.cell[1]))
        faces.Append(wall.shape.Oriented(changes(wall.cell[0]) ? TopAbs_FORWARD : TopAbs_REVERSED));
    if (faces.IsEmpty()) return {};
    BOPAlgo_BuilderSolid builder;
    builder.SetShapes(faces);
    builder.Perform();
    TopoDS_Compound solids;
    BRep_Builder().MakeCompound(solids);
    for (const TopoDS_Shape& solid : builder.Areas()) BRep_Builder().Add(solids, solid);
    return BodyFromShape(solids.Moved(TopLoc_Location(m_toFrame.Inverted())));
  }

  /// The faces that touch a cell which changes.
  MODENT_LIST Touched() {
    TopTools_IndexedMapOfShape edges;
    const auto changes = [&](int cell) { return cell >= 0 && m_is[cell] != m_was[cell]; };
    for (const Wall& wall : m_walls)
      if (changes(wall.cell[0]) || changes(wall.cell[1])) TopExp::MapShapes(wall.shape, TopAbs_EDGE, edges);
    const auto touches = [&](const TopoDS_Shape& piece) {
      for (TopExp_Explorer edge(piece, TopAbs_EDGE); edge.More(); edge.Next())
        if (edges.Contains(edge.Current())) return true;
      return false;
    };
    MODENT_LIST touched;
    for (MDLFace* face : m_real) {
      bool isTouched = m_neighbours.count(face) > 0;
      VisitPieces(m_faces.Images(face), [&](const TopoDS_Shape& piece) { isTouched = isTouched || touches(piece); });
      if (isTouched) touched.push(MOD_FACE(face));
    }
    return touched;
  }

  /// Nobody asked for those on any of the surfaces to go.
  bool NeighboursAreLeft() const {
    return std::all_of(m_sheets.begin(), m_sheets.end(), [](const Sheet& sheet) {
      return std::any_of(sheet.faces.begin(), sheet.faces.end(), [](const MDLFace* face) { return face->live; });
    });
  }

 private:
  /// The frame has its origin in the middle of the gap.
  void PlaceRegion() {
    std::vector<MDLFace*> leading;
    for (const Sheet& sheet : m_sheets) leading.push_back(sheet.faces.front());
    leading.insert(leading.end(), m_gone.begin(), m_gone.end());
    const gp_Trsf turn = TurnAlong(leading);
    for (const MDLFace* face : m_gone) m_region |= BoxIn(turn, face);
    const FRVector half = (m_region.high() - m_region.low()) / 2;
    gp_Trsf toMiddle;
    toMiddle.SetTranslation(ToPnt(m_region.low() + half), gp::Origin());
    m_toFrame = toMiddle * turn;
    m_region = FRBox(FRPosition() - half, FRPosition() + half);
    m_region.expand(kMargin * 2 * half.len());
  }

  void FindFacesInside() {
    MODENT_LIST near;
    FacesNear(MOD_BODY(m_gone.front()->body), BoxBefore(m_toFrame, m_region), near);
    for (const MOD_FACE face : near)
      if (BoxIn(m_toFrame, face.data()) && m_region) m_real.push_back(face.data());
  }

  /// As the body has them: they were found in an order that hangs on how the part lies.
  void OrderFaces() {
    const FaceSet inside(m_real.begin(), m_real.end());
    m_real.clear();
    for (MDLFace* face : InOrder(m_gone.front()->body->faces))
      if (inside.count(face)) m_real.push_back(face);
  }

  /// A face may have thousands of them.
  std::unordered_set<const MDLLoop*> HolesElsewhere() const {
    std::unordered_set<const MDLLoop*> elsewhere;
    const FRBox around = BoxBefore(m_toFrame, m_region);
    for (const MDLFace* face : m_real)
      for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
        if (IsHole(loop) && !((BoxOfEdges(loop) && around) && (BoxIn(m_toFrame, loop) && m_region)))
          elsewhere.insert(loop);
    return elsewhere;
  }

  bool FewCloseMany() const {
    return m_sheets.size() <= std::min(kMostSheets, m_gone.size() + 1) &&
           m_real.size() <= m_gone.size() + m_neighbours.size() + kFewFaces && MeetInClosedForms(m_sheets) &&
           PolesAround() <= kPolesForEach * m_gone.size() && SlowPairs() <= m_gone.size() / kGoneForSlowPair;
  }

  /// Of free-form faces, each of which takes its time with every sheet.
  std::size_t PolesAround() const {
    std::size_t poles = 0;
    for (const MDLFace* face : m_real)
      if (const auto free = Handle(Geom_BSplineSurface)::DownCast(face->surface->geom))
        poles += free->NbUPoles() * free->NbVPoles();
    return poles;
  }

  /// Round sheets and faces that stay there which don't meet in closed forms, as a cone and a bore across.
  std::size_t SlowPairs() const {
    std::size_t count = 0;
    for (const Sheet& sheet : m_sheets)
      for (MDLFace* face : m_real)
        count += !m_neighbours.count(face) && !m_goneSet.count(face) && !MOD_FACE(sheet.faces.front()).is_planar() &&
                 !MeetInClosedForms(sheet.faces.front(), face);
    return count;
  }

  /// Few planes, cylinders, cones and balls that end in lines and conics.
  bool IsPlainAround() const {
    return m_real.size() <= kFewFaces && std::all_of(m_real.begin(), m_real.end(), IsPlain);
  }

  /// Of the neighbours only the edges, as they lie on the sheets: Open CASCADE doesn't reliably see that
  /// closed faces coincide. All of it goes in as one: a body doesn't cut itself, and looking for that in each
  /// pair of its faces takes as long as all the rest.
  void AddFaces() {
    BRep_Builder builder;
    TopoDS_Compound all;
    builder.MakeCompound(all);
    for (const MDLFace* face : m_real)
      for (const TopoDS_Shape& image : m_faces.Images(face)) {
        if (!m_neighbours.count(face)) {
          builder.Add(all, image);
          continue;
        }
        for (TopExp_Explorer edges(image, TopAbs_EDGE); edges.More(); edges.Next()) {
          const TopoDS_Edge& edge = TopoDS::Edge(edges.Current());
          if (!BRep_Tool::Degenerated(edge) && !BRep_Tool::IsClosed(edge, TopoDS::Face(image))) builder.Add(all, edge);
        }
      }
    m_maker.AddArgument(all);
  }

  void AddNeighbour(MDLFace* face) {
    if (!m_neighbours.insert(face).second) return;
    const auto known = std::find_if(m_sheets.begin(), m_sheets.end(),
                                    [&](const Sheet& sheet) { return LieOnOne(sheet.faces.front(), face); });
    if (known == m_sheets.end())
      m_sheets.push_back({{face}, {}});
    else
      known->faces.push_back(face);
  }

  void FindWalls() {
    TopTools_IndexedMapOfShape known;
    for (TopExp_Explorer cells(m_maker.Shape(), TopAbs_SOLID); cells.More(); cells.Next()) {
      const int cell = static_cast<int>(m_volumes.size());
      GProp_GProps properties;
      BRepGProp::VolumeProperties(cells.Current(), properties);
      m_volumes.push_back(std::fabs(properties.Mass()));
      for (TopExp_Explorer faces(cells.Current(), TopAbs_FACE); faces.More(); faces.Next()) {
        const int index = known.Add(faces.Current()) - 1;
        if (index == static_cast<int>(m_walls.size())) {
          m_walls.emplace_back();
          m_walls.back().shape = TopoDS::Face(faces.Current().Oriented(TopAbs_FORWARD));
        }
        m_walls[index].cell[faces.Current().Orientation() == TopAbs_REVERSED] = cell;
      }
    }
    m_origins.resize(m_walls.size());
    for (MDLFace* face : m_real)
      if (!m_neighbours.count(face)) NoteOrigin(face, m_faces.Images(face), known);
    for (const Sheet& sheet : m_sheets) {
      TopTools_ListOfShape own;
      own.Append(sheet.shape);
      for (MDLFace* face : sheet.faces) NoteOrigin(face, own, known);
    }
  }

  template <class Visit>
  void VisitPieces(const TopTools_ListOfShape& images, const Visit& visit) {
    for (const TopoDS_Shape& image : images) {
      const TopTools_ListOfShape& pieces = m_maker.Modified(image);
      for (const TopoDS_Shape& piece : pieces) visit(piece);
      if (pieces.IsEmpty()) visit(image);
    }
  }

  void NoteOrigin(MDLFace* origin, const TopTools_ListOfShape& images, const TopTools_IndexedMapOfShape& known) {
    VisitPieces(images, [&](const TopoDS_Shape& piece) {
      if (const int index = known.FindIndex(piece)) m_origins[index - 1].push_back(origin);
    });
  }

  bool Describe(Wall& wall) {
    gp_Pnt point;
    gp_Dir normal;
    if (!LookInside(wall.shape, m_context, point, normal)) return false;
    const gp_Trsf back = m_toFrame.Inverted();
    const FRPosition p = FromOcct(point.Transformed(back));
    const FRUnitVector before = FromOcct(normal.Transformed(back));
    for (MDLFace* face : m_origins[&wall - m_walls.data()]) {
      const int side = MOD_FACE(face).normal(p) % before > 0 ? 0 : 1;
      const bool isNeighbour = m_neighbours.count(face) > 0;
      wall.mayHold[side] |= isNeighbour;
      wall.isGone |= m_goneSet.count(face) > 0;
      wall.stays |= !isNeighbour && !m_goneSet.count(face);
      if (!isNeighbour || MOD_FACE(face).isOnFace(p)) wall.material = side;
    }
    return true;
  }

  /// Of a side in the open space.
  bool OutsideWas(const Wall& wall, int side) const {
    if (wall.material >= 0) return wall.material == side;
    return m_was[wall.cell[1 - side]];
  }

  /// The faces of the body tell, and what no face parts is the same.
  bool FindMaterial() {
    std::vector<int> material(m_volumes.size(), -1);
    bool isConsistent = true;
    const auto set = [&](int cell, int value) {
      if (cell < 0 || value < 0 || material[cell] == value) return false;
      if (material[cell] >= 0) return isConsistent = false;
      material[cell] = value;
      return true;
    };
    for (bool more = true; more && isConsistent;) {
      more = false;
      for (const Wall& wall : m_walls)
        for (const int side : {0, 1}) {
          const int other = wall.cell[1 - side];
          more |= set(wall.cell[side], wall.material >= 0 ? wall.material == side : other < 0 ? -1 : material[other]);
        }
    }
    m_was.assign(material.begin(), material.end());
    return isConsistent && std::find(material.begin(), material.end(), -1) == material.end();
  }

  const std::vector<MDLFace*>& m_gone;
  const FaceSet m_goneSet;
  FaceSet m_neighbours;
  gp_Trsf m_toFrame;             // where the cells are made
  FRBox m_region;                // round the gap, in the frame
  std::vector<MDLFace*> m_real;  // of the body, in the region
  BodyShape m_faces;             // these, in the frame
  std::vector<Sheet> m_sheets;
  BOPAlgo_MakerVolume m_maker;
  Handle(IntTools_Context) m_context = new IntTools_Context;

  std::vector<Wall> m_walls;
  std::vector<std::vector<MDLFace*>> m_origins;  // of the walls
  std::vector<double> m_volumes;                 // of the cells
  std::vector<bool> m_was, m_is;                 // material
};

/// Gives the body the material of the cells that were chosen, and takes what they lose.
bool Change(const MOD_BODY& body, Cells& cells, MODENT_LIST& changed) {
  MODENT_LIST around = cells.Touched();
  for (const bool added : {true, false}) {
    MOD_BODY part = cells.Changed(added);
    if (part.isNULL()) continue;
    if (Splice(body, around, part, added, changed)) continue;
    part.delete_body();
    return false;
  }
  return changed.num_ents() > 0 && cells.NeighboursAreLeft();
}

}  // namespace

bool FillCells(const std::vector<MDLFace*>& gone, std::vector<MDLFace*>& touched) {
  // Nothing can be cut where a damaged part has a face without a surface.
  for (const MDLFace* face : InOrder(gone.front()->body->faces))
    if (!face->surface) return false;
  Cells cells(gone);
  MODENT_LIST changed;
  if (!cells.AreWorthMaking() || !cells.Make() || !cells.Choose() ||
      !Change(MOD_BODY(gone.front()->body), cells, changed))
    return false;
  for (int i = 0; i < changed.num_ents(); ++i)
    if (MDLFace* face = Live(MOD_FACE(changed[i]))) touched.push_back(face);
  return true;
}
