#include "modeler/booleans/splice.h"

#include <BOPAlgo_Builder.hxx>
#include <BOPAlgo_PaveFiller.hxx>
#include <BOPTools_AlgoTools.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <IntTools_Context.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Compound.hxx>
#include <algorithm>
#include <cmath>
#include <set>

#include "modeler/booleans/write_back.h"
#include "modeler/edits/edit.h"
#include "modeler/faces/external_loops.h"
#include "modeler/records/guarded.h"

namespace {

constexpr double kVolumePlay = 1e-4;  // of the part's volume

FRBox BoxOf(const MDLLoop* loop) {
  FRBox box, edge;
  for (const MDLCoEdge* coedge : Ring(loop->start))
    if (MOD_EDGE(coedge->edge).GetBox(edge)) box |= edge;
  return box;
}

/// The faces as far as they meet the region, without their holes elsewhere.
Operand PartNear(MDLBody* body, const MODENT_LIST& faces, const FRBox& region) {
  Operand near;
  near.body = body;
  near.closes = true;
  for (MDLFace* face : InOrder(body->faces)) {
    if (!faces.find(MOD_FACE(face)) || !(MOD_FACE(face).get_box() && region)) continue;
    near.faces.push_back(face);
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
      if (IsHole(loop) && !(BoxOf(loop) && region)) near.without.insert(loop);
  }
  near.shape = ShapeOf(near.faces, near.without);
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

/// Both sides cut along each other. What lies on both is where the body ended and doesn't any more.
class Pieces {
 public:
  Pieces(const TopoDS_Compound& body, const TopoDS_Compound& part) : m_body(body), m_part(part) {
    TopTools_ListOfShape both;
    both.Append(body);
    both.Append(part);
    m_filler.SetArguments(both);
    m_filler.SetNonDestructive(true);
    m_filler.Perform();
    m_builder.SetArguments(both);
    if (!m_filler.HasErrors()) m_builder.PerformWithFiller(m_filler);
  }

  Outcome WithoutCommon(bool turned) {
    if (m_filler.HasErrors() || m_builder.HasErrors()) return {};
    Faces own = Of(m_body), others = Of(m_part);
    DropCommon(own, others);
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
  BOPAlgo_Builder m_builder;
  const Handle(IntTools_Context) m_context = new IntTools_Context;
};

int SpliceNear(MDLBody* body, const MODENT_LIST& around, const MOD_BODY& part, bool added, MODENT_LIST& touched) {
  const Operand near = PartNear(body, around, part.get_box()), tool = WholeBody(part.data());
  if (near.faces.empty() || near.shape.shape.IsNull() || tool.shape.shape.IsNull()) return 0;
  const Outcome outcome = Pieces(FacesOf(near.shape.shape), FacesOf(tool.shape.shape)).WithoutCommon(!added);
  if (outcome.shape.IsNull()) return 0;
  EditScope scope(body);
  Rewritten rewritten;
  double volume = 0;
  part.volume(volume);
  if (!WriteBack(near, outcome, &tool, !added, rewritten)) return 0;
  if (std::fabs(rewritten.volume - (added ? volume : -volume)) > kVolumePlay * std::fabs(volume) + FR_RESABS) return 0;
  for (MDLFace* face : rewritten.touched) touched.add(MOD_FACE(face));
  KillBody(part.data());
  return scope.Keep();
}

}  // namespace

int Splice(const MOD_BODY& body, const MODENT_LIST& around, const MOD_BODY& part, bool added, MODENT_LIST& touched) {
  return Guarded([&] { return SpliceNear(body.data(), around, part, added, touched); });
}
