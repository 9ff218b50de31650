#include "modeler/booleans/splice.h"

#include <BOPAlgo_Alerts.hxx>
#include <BOPAlgo_Builder.hxx>
#include <BOPAlgo_PaveFiller.hxx>
#include <BOPTools_AlgoTools.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <Geom_Plane.hxx>
#include <IntTools_Context.hxx>
#include <TopAbs.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Compound.hxx>
#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "modeler/bodies/volume_checks.h"
#include "modeler/booleans/hollow_out.h"
#include "modeler/booleans/pierced_solid.h"
#include "modeler/booleans/write_back.h"
#include "modeler/edits/edit.h"
#include "modeler/faces/external_loops.h"
#include "modeler/faces/faces_near.h"
#include "modeler/records/facts.h"
#include "modeler/records/guarded.h"

namespace {

constexpr double kVolumePlay = 1e-3;  // of the part's volume

/// The faces as far as they meet the region, without their holes elsewhere.
Operand PartNear(MDLBody* body, const MODENT_LIST& faces, const FRBox& region) {
  Operand near;
  near.body = body;
  near.closes = true;
  for (MDLFace* face : InOrder(body->faces)) {
    if (!faces.find(MOD_FACE(face)) || !(MOD_FACE(face).get_box() && region)) continue;
    near.faces.push_back(face);
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
      if (IsHole(loop) && !(BoxOfEdges(loop) && region)) near.without.insert(loop);
  }
  return near;
}

TopoDS_Compound FacesOf(const TopoDS_Shape& shape) {
  TopoDS_Compound faces;
  BRep_Builder().MakeCompound(faces);
  for (TopExp_Explorer face(shape, TopAbs_FACE); face.More(); face.Next()) BRep_Builder().Add(faces, face.Current());
  return faces;
}

using Faces = std::vector<TopoDS_Face>;

/// The edges round faces that hang together: those inside, seams too, are met twice.
std::set<const TopoDS_TShape*> BorderOf(const Faces& faces) {
  std::set<const TopoDS_TShape*> border;
  for (const TopoDS_Face& face : faces)
    for (TopExp_Explorer edges(face, TopAbs_EDGE); edges.More(); edges.Next()) {
      const TopoDS_Edge& edge = TopoDS::Edge(edges.Current());
      if (BRep_Tool::Degenerated(edge) || edge.Orientation() == TopAbs_INTERNAL) continue;
      const auto [known, isNew] = border.insert(edge.TShape().get());
      if (!isNew) border.erase(known);
    }
  return border;
}

bool HaveCommonEdge(const TopoDS_Face& a, const TopoDS_Face& b) {
  for (TopExp_Explorer one(a, TopAbs_EDGE); one.More(); one.Next())
    for (TopExp_Explorer other(b, TopAbs_EDGE); other.More(); other.Next())
      if (one.Current().IsSame(other.Current())) return true;
  return false;
}

/// Where two faces meet at a glance an edge may get no course on one of them, and nothing works on such a face.
class Builder : public BOPAlgo_Builder {
  void PostTreat(const Message_ProgressRange& range) override {
    if (!HasCourses(Shape())) return AddError(new BOPAlgo_AlertPostTreatFF);
    BOPAlgo_Builder::PostTreat(range);
  }

  static bool HasCourses(const TopoDS_Shape& shape) {
    for (TopExp_Explorer face(shape, TopAbs_FACE); face.More(); face.Next()) {
      const TopoDS_Face& on = TopoDS::Face(face.Current());
      if (BRep_Tool::Surface(on)->IsKind(STANDARD_TYPE(Geom_Plane))) continue;
      for (TopExp_Explorer edge(on, TopAbs_EDGE); edge.More(); edge.Next()) {
        double from = 0, to = 0;
        if (BRep_Tool::CurveOnSurface(TopoDS::Edge(edge.Current()), on, from, to).IsNull()) return false;
      }
    }
    return true;
  }
};

/// Both sides cut along each other. What lies on both is where the body ended and doesn't any more.
class Pieces {
 public:
  Pieces(const TopoDS_Compound& body, const TopoDS_Compound& part, BOPAlgo_GlueEnum glue) : m_body(body), m_part(part) {
    TopTools_ListOfShape both;
    both.Append(body);
    both.Append(part);
    m_filler.SetArguments(both);
    m_filler.SetNonDestructive(true);
    m_filler.SetGlue(glue);
    m_filler.Perform();
    m_builder.SetArguments(both);
    if (!m_filler.HasErrors()) m_builder.PerformWithFiller(m_filler);
  }

  /// No face is cut, and none lies on another.
  bool AreApart() const { return !m_filler.HasErrors() && !m_builder.HasErrors() && m_builder.Images().IsEmpty(); }

  Outcome WithoutCommon(bool turned) {
    if (m_filler.HasErrors() || m_builder.HasErrors()) return {};
    Faces own = Of(m_body), others = Of(m_part);
    const std::size_t count = own.size() + others.size();
    DropCommon(own, others);
    if (own.size() + others.size() == count) return {};  // they don't touch
    TopoDS_Compound left;
    BRep_Builder().MakeCompound(left);
    for (const TopoDS_Face& piece : own) BRep_Builder().Add(left, piece);
    for (TopoDS_Face& piece : others) {
      if (turned) piece.Reverse();
      BRep_Builder().Add(left, piece);
    }
    return {left, m_builder.History()};
  }

 private:
  bool Coincide(const TopoDS_Face& a, const TopoDS_Face& b) {
    return a.IsSame(b) || (HaveCommonEdge(a, b) && (BOPTools_AlgoTools::AreFacesSameDomain(a, b, m_context) ||
                                                    BOPTools_AlgoTools::AreFacesSameDomain(b, a, m_context)));
  }

  /// Takes out of `from` what coincides with any of these.
  Faces Coinciding(const Faces& with, Faces& from) {
    const auto left = std::stable_partition(from.begin(), from.end(), [&](const TopoDS_Face& face) {
      return std::none_of(with.begin(), with.end(), [&](const TopoDS_Face& other) { return Coincide(face, other); });
    });
    const Faces found(left, from.end());
    from.erase(left, from.end());
    return found;
  }

  /// Closed faces may have their seams in different places, so that one piece lies on several of the other side.
  void DropCommon(Faces& own, Faces& others) {
    Faces left;
    while (!own.empty()) {
      Faces here{own.back()}, there;
      own.pop_back();
      for (Faces more = here; !more.empty();) {
        const Faces across = Coinciding(more, others);
        there.insert(there.end(), across.begin(), across.end());
        more = Coinciding(across, own);
        here.insert(here.end(), more.begin(), more.end());
      }
      if (!there.empty() && BorderOf(here) == BorderOf(there)) continue;
      left.insert(left.end(), here.begin(), here.end());
      others.insert(others.end(), there.begin(), there.end());
    }
    own = left;
  }

  Faces Of(const TopoDS_Compound& faces) {
    Faces pieces;
    for (TopExp_Explorer face(faces, TopAbs_FACE); face.More(); face.Next())
      for (const TopoDS_Face& piece : ImagesOf(TopoDS::Face(face.Current()))) pieces.push_back(piece);
    return pieces;
  }

  /// Each facing as the face did.
  Faces ImagesOf(const TopoDS_Face& face) {
    const TopTools_ListOfShape* images = m_builder.Images().Seek(face);
    if (!images) return {face};
    Faces faces;
    for (const TopoDS_Shape& image : *images) {
      const TopoDS_Shape* same = m_builder.ShapesSD().Seek(image);
      faces.push_back(TopoDS::Face(same ? *same : image));
      if (BOPTools_AlgoTools::IsSplitToReverse(faces.back(), face, m_context)) faces.back().Reverse();
    }
    return faces;
  }

  const TopoDS_Compound m_body, m_part;
  BOPAlgo_PaveFiller m_filler;
  Builder m_builder;
  const Handle(IntTools_Context) m_context = new IntTools_Context;
};

/// A solid and the faces of the body that it touches, joined but not yet written to the body.
struct Joint {
  /// Glued, faces aren't asked where they cross, which takes most of the time.
  Joint(Operand around, const MOD_BODY& part, bool added, BOPAlgo_GlueEnum glue)
      : near(std::move(around)), tool(WholeBody(part.data())) {
    isApart = near.faces.empty();
    if (isApart) return;
    near.shape = ShapeOf(near.faces, near.without);
    if (near.shape.shape.IsNull() || tool.shape.shape.IsNull()) return;
    Pieces pieces(FacesOf(near.shape.shape), FacesOf(tool.shape.shape), glue);
    isApart = pieces.AreApart();
    if (!isApart) outcome = pieces.WithoutCommon(!added);
  }

  Operand near, tool;
  bool isApart = false;
  Outcome outcome;
};

/// The faces that came out, in groups that hang together.
class Surfaces {
 public:
  explicit Surfaces(const TopoDS_Shape& shape) {
    for (TopExp_Explorer face(shape, TopAbs_FACE); face.More(); face.Next()) {
      const int own = static_cast<int>(m_into.size());
      m_into.push_back(own);
      for (TopExp_Explorer edges(face.Current(), TopAbs_EDGE); edges.More(); edges.Next()) {
        const TopoDS_Edge& edge = TopoDS::Edge(edges.Current());
        if (!BRep_Tool::Degenerated(edge) && edge.Orientation() != TopAbs_INTERNAL) AddSide(edge, own);
      }
    }
  }

  /// No edge has more than two faces, and these look the same way.
  bool AreSimple() const { return m_areSimple; }
  bool IsOne() const {
    return CountIf([](int) { return true; }) == 1;
  }
  bool IsAnyClosed() const {
    std::set<int> open;
    for (const auto& [side, face] : m_sides)
      if (!m_sides.count({side.first, TopAbs::Reverse(side.second)})) open.insert(Of(face));
    return CountIf([&](int group) { return !open.count(group); }) > 0;
  }

 private:
  using Side = std::pair<const TopoDS_TShape*, TopAbs_Orientation>;

  void AddSide(const TopoDS_Edge& edge, int face) {
    m_areSimple &= m_sides.insert({{edge.TShape().get(), edge.Orientation()}, face}).second;
    const auto across = m_sides.find({edge.TShape().get(), TopAbs::Reverse(edge.Orientation())});
    if (across != m_sides.end()) m_into[Of(face)] = Of(across->second);
  }
  int Of(int face) const {
    while (m_into[face] != face) face = m_into[face];
    return face;
  }
  template <class Test>
  int CountIf(const Test& test) const {
    int count = 0;
    for (std::size_t i = 0; i < m_into.size(); ++i) count += Of(i) == static_cast<int>(i) && test(static_cast<int>(i));
    return count;
  }

  std::map<Side, int> m_sides;  // with its face
  std::vector<int> m_into;      // by face, another of its group
  bool m_areSimple = true;
};

/// Where part and body have room in common, either their faces cross, or those around that room hang together with no
/// others.
Fit FitOf(const Joint& joint) {
  if (joint.outcome.shape.IsNull()) return Fit::unknown;
  const Surfaces surfaces(joint.outcome.shape);
  if (!surfaces.AreSimple()) return Fit::overlaps;
  const bool isWhole = static_cast<int>(joint.near.faces.size()) == joint.near.body->faces.count;
  return (isWhole && surfaces.IsOne()) || !surfaces.IsAnyClosed() ? Fit::exact : Fit::unknown;
}

int Take(const Joint& joint, const MOD_BODY& part, bool added, MODENT_LIST& touched) {
  if (joint.outcome.shape.IsNull()) return 0;
  EditScope scope(joint.near.body);
  Rewritten rewritten;
  double volume = 0;
  part.volume(volume);
  if (!WriteBack(joint.near, joint.outcome, &joint.tool, !added, rewritten)) return 0;
  const double play = kVolumePlay * std::fabs(volume) + VolumeNoise(part);
  if (!(std::fabs(rewritten.volume - (added ? volume : -volume)) <= play)) return 0;
  for (MDLFace* face : rewritten.touched) touched.add(MOD_FACE(face));
  KillBody(part.data());
  return scope.Keep();
}

}  // namespace

int Splice(const MOD_BODY& body, const MODENT_LIST& around, const MOD_BODY& part, bool added, MODENT_LIST& touched) {
  return Guarded([&] {
    const Operand near = PartNear(body.data(), around, part.get_box());
    return Take(Joint(near, part, added, BOPAlgo_GlueShift), part, added, touched);
  });
}

Fit SpliceIfFits(const MOD_BODY& body, const MOD_BODY& part, bool added, MODENT_LIST& touched) {
  if (!Live(body) || !Live(part)) return Fit::unknown;
  // Of a body that goes as a whole, the hollows would be left inside out.
  if (!added && (part.get_box() >> body.get_box())) return Fit::unknown;
  MODENT_LIST around;
  FacesNear(body, part.get_box(), around);
  return Guarded(
      [&] {
        const Operand near = PartNear(body.data(), around, part.get_box());
        if (added && IsPierced(part.data(), near)) return Fit::overlaps;
        const Joint joint(near, part, added, BOPAlgo_GlueOff);
        if (joint.isApart) return !added && HollowOut(body, part) ? Fit::exact : Fit::unknown;
        const Fit fit = FitOf(joint);
        return fit != Fit::exact || Take(joint, part, added, touched) ? fit : Fit::unknown;
      },
      Fit::unknown);
}

int SpliceOrBoolean(MOD_BODY body, const MOD_BODY& part, bool added) {
  MODENT_LIST touched;
  if (SpliceIfFits(body, part, added, touched) == Fit::exact) return 1;
  return added ? body.unite(part) : body.subtract(part);
}
