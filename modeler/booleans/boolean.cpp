#include <BOPAlgo_PaveFiller.hxx>
#include <BRepAlgoAPI_Common.hxx>
#include <BRepAlgoAPI_Cut.hxx>
#include <BRepAlgoAPI_Fuse.hxx>
#include <BRepGProp.hxx>
#include <BRep_Tool.hxx>
#include <GProp_GProps.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <algorithm>
#include <cmath>

#include "modeler/bodies/lumps.h"
#include "modeler/bodies/volume_checks.h"
#include "modeler/booleans/narrow_face.h"
#include "modeler/booleans/reduced_body.h"
#include "modeler/booleans/write_back.h"
#include "modeler/edits/edit.h"
#include "modeler/records/guarded.h"

// Open CASCADE now and then makes a valid solid that is not the one asked for. What both
// bodies have in common costs little once they are intersected, and tells how much the
// volume must change.

namespace {

constexpr double kVolumePlay = 1e-3;  // of the smaller body's volume

/// Both bodies as shapes, intersected.
class Intersection {
 public:
  Intersection(const Operand& body, const Operand& tool) {
    m_body.Append(body.shape.shape);
    m_tool.Append(tool.shape.shape);
    TopTools_ListOfShape both;
    both.Append(body.shape.shape);
    both.Append(tool.shape.shape);
    m_filler.SetArguments(both);
    m_filler.SetNonDestructive(true);
    m_filler.Perform();
  }

  template <class Operation>
  Outcome Take() {
    return Take<Operation>(m_body, m_tool);
  }
  TopoDS_Shape ToolWithoutBody() { return Take<BRepAlgoAPI_Cut>(m_tool, m_body).shape; }

 private:
  template <class Operation>
  Outcome Take(const TopTools_ListOfShape& of, const TopTools_ListOfShape& with) {
    if (m_filler.HasErrors()) return {};
    Operation operation(m_filler);
    operation.SetArguments(of);
    operation.SetTools(with);
    operation.Build();
    if (operation.HasErrors()) return {};
    return {operation.Shape(), operation.History()};
  }

  BOPAlgo_PaveFiller m_filler;
  TopTools_ListOfShape m_body, m_tool;
};

double VolumeOf(const TopoDS_Shape& shape) {
  GProp_GProps properties;
  if (!shape.IsNull()) BRepGProp::VolumeProperties(shape, properties, kVolumePlay / 10);
  return properties.Mass();
}

/// Sheets that meet above one another never have quite the same outline.
void DropNarrowFaces(MDLBody* sheet, std::vector<MDLFace*>& touched) {
  std::vector<MDLFace*> narrow;
  for (MDLFace* face : InOrder(sheet->faces))
    if (IsNarrow(MOD_FACE(face))) narrow.push_back(face);
  const auto isNarrow = [&](MDLFace* face) { return std::find(narrow.begin(), narrow.end(), face) != narrow.end(); };
  touched.erase(std::remove_if(touched.begin(), touched.end(), isNarrow), touched.end());
  RemoveFaces(narrow);
}

bool HasSeam(const TopoDS_Shape& face) {
  for (TopExp_Explorer edge(face, TopAbs_EDGE); edge.More(); edge.Next())
    if (BRep_Tool::IsClosed(TopoDS::Edge(edge.Current()), TopoDS::Face(face))) return true;
  return false;
}

class Change {
 public:
  Change(MDLBody* body, MDLBody* tool, bool cuts) : m_body(body), m_tool(tool), m_cuts(cuts) {}

  bool withLumps = false;
  std::vector<MOD_BODY> lumps;  // when there are several
  std::vector<MDLFace*> touched;

  /// Open CASCADE may stumble over one form of the body and not over another. A tool that fits to the body often has
  /// a seam or an edge right where the body has a seam.
  bool Run() {
    Operand reduced = Guarded([&] { return ReducedBody(m_body, MOD_BODY(m_tool).get_box()); });
    const bool isWhole = reduced.without.empty() && static_cast<int>(reduced.faces.size()) == m_body->faces.count;
    return Guarded([&] { return Try(reduced); }) || (!isWhole && Guarded([&] { return Try(WholeBody(m_body)); })) ||
           Guarded([&] { return MoveSeams(reduced) && Try(reduced); });
  }

 private:
  /// False without seams near the tool.
  bool MoveSeams(Operand& body) const {
    const FRBox region = MOD_BODY(m_tool).get_box();
    const bool isAnyNear = std::any_of(body.faces.begin(), body.faces.end(), [&](MDLFace* face) {
      return (MOD_FACE(face).get_box() && region) && HasSeam(body.shape.Images(face).First());
    });
    if (isAnyNear) body.shape = ShapeOf(body.faces, body.without, Seams::elsewhere);
    return isAnyNear;
  }

  bool Try(const Operand& body) {
    const Operand tool = WholeBody(m_tool);
    if (body.shape.shape.IsNull() || tool.shape.shape.IsNull()) return false;
    Intersection intersection(body, tool);
    const Outcome outcome = m_cuts ? intersection.Take<BRepAlgoAPI_Cut>() : intersection.Take<BRepAlgoAPI_Fuse>();
    if (outcome.shape.IsNull()) return false;

    EditScope scope(m_body);
    Rewritten rewritten;
    if (!WriteBack(body, outcome, &tool, m_cuts, rewritten)) return false;
    if (IsSolid(body) && !IsRight(rewritten.volume, intersection)) return false;
    if (m_cuts && !IsSolid(body)) DropNarrowFaces(m_body, rewritten.touched);
    if (withLumps && CountShells(m_body) > 1) lumps = CopyLumps(m_body);
    touched = rewritten.touched;
    KillBody(m_tool);
    return scope.Keep();
  }

  /// What the tool shares with the body tells, or what of it lies outside, as either comes out wrong now and then.
  bool IsRight(double gained, Intersection& intersection) const {
    double volume = 0;
    MOD_BODY(m_tool).volume(volume);
    const double play = kVolumePlay * std::fabs(volume) + VolumeNoise(MOD_BODY(m_tool));
    const double shared = (m_cuts ? 0 : volume) - gained;
    const auto is = [&](double common) { return std::fabs(shared - common) < play; };
    return is(VolumeOf(intersection.Take<BRepAlgoAPI_Common>().shape)) ||
           is(volume - VolumeOf(intersection.ToolWithoutBody()));
  }

  MDLBody *m_body, *m_tool;
  const bool m_cuts;
};

bool CanChange(const MDLBody* body, const MDLBody* tool) {
  return body && tool && body != tool && body->faces.first && tool->faces.first;
}

void Deliver(const std::vector<MDLFace*>& faces, MODENT_LIST* list) {
  if (list)
    for (MDLFace* face : faces) list->add(MOD_FACE(face));
}

}  // namespace

int MOD_BODY::unite(const MOD_BODY& tool, MODENT_LIST* touched) {
  if (!CanChange(Live(*this), Live(tool))) return 0;
  Change change(data(), tool.data(), false);
  if (!change.Run()) return 0;
  Deliver(change.touched, touched);
  return 1;
}

int MOD_BODY::subtract(const MOD_BODY& tool, MODENT_LIST* results, MODENT_LIST* touched) {
  if (!CanChange(Live(*this), Live(tool))) return 0;
  Change change(data(), tool.data(), true);
  change.withLumps = results != nullptr;
  if (!change.Run()) return 0;
  Deliver(change.touched, touched);
  if (change.lumps.size() > 1) {
    for (const MOD_BODY& lump : change.lumps) results->add(lump);
    delete_body();
  } else if (results && num_faces() > 0) {
    results->add(*this);
    for (MOD_BODY& lump : change.lumps) lump.delete_body();  // a void is no lump of its own
  }
  return 1;
}
