#include <BOPTools_AlgoTools3D.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRep_Builder.hxx>
#include <IntTools_Context.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Compound.hxx>

#include "modeler/bodies/lumps.h"
#include "modeler/bodies/volume_checks.h"
#include "modeler/booleans/split.h"
#include "modeler/booleans/write_back.h"
#include "modeler/edits/edit.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

// A body cut by a plane. One algorithm makes both sides, so that the border in the plane is
// the same on both.

namespace {

struct Plane {
  FRPosition root;
  FRUnitVector normal;

  double HeightOf(const FRPosition& p) const { return (p - root) % normal; }
};

/// In the plane, and larger than the body.
TopoDS_Face Blade(const Plane& plane, const FRBox& box) {
  const FRVector diagonal = box.high() - box.low();
  const FRPosition middle = (box.low() + diagonal / 2).project_on_plane(plane.root, plane.normal);
  const double size = diagonal.len();
  return BRepBuilderAPI_MakeFace(gp_Pln(ToPnt(middle), ToDir(plane.normal)), -size, size, -size, size);
}

bool IsCutBy(const FRBox& box, const Plane& plane) {
  bool front = false, back = false;
  for (const double x : {box.low().x(), box.high().x()})
    for (const double y : {box.low().y(), box.high().y()})
      for (const double z : {box.low().z(), box.high().z()}) {
        front |= plane.HeightOf({x, y, z}) > FR_RESABS;
        back |= plane.HeightOf({x, y, z}) < -FR_RESABS;
      }
  return front && back;
}

/// The height above the plane of that face of the piece that is farthest from it.
double HeightOf(const TopoDS_Shape& piece, const Plane& plane) {
  const Handle(IntTools_Context) context = new IntTools_Context;
  double farthest = 0;
  for (TopExp_Explorer face(piece, TopAbs_FACE); face.More(); face.Next()) {
    gp_Pnt point;
    gp_Pnt2d parameters;
    BOPTools_AlgoTools3D::PointInFace(TopoDS::Face(face.Current()), point, parameters, context);
    const double height = plane.HeightOf(FromOcct(point));
    if (std::abs(height) > std::abs(farthest)) farthest = height;
  }
  return farthest;
}

/// What lies on one side. Faces of a sheet that lie in the plane go to the front.
Outcome SideOf(const Outcome& all, TopAbs_ShapeEnum kind, const Plane& plane, bool front) {
  TopoDS_Compound side;
  BRep_Builder builder;
  builder.MakeCompound(side);
  for (TopExp_Explorer piece(all.shape, kind); piece.More(); piece.Next())
    if ((HeightOf(piece.Current(), plane) > -FR_RESABS) == front) builder.Add(side, piece.Current());
  return {side, all.history};
}

/// The body as it would be with only that side left.
std::vector<MOD_BODY> LumpsOf(const Operand& whole, const Outcome& side) {
  EditScope untilCopied(whole.body);
  Rewritten rewritten;
  if (!WriteBack(whole, side, nullptr, false, rewritten)) return {};
  return CopyLumps(whole.body);
}

/// Open CASCADE now and then loses a piece, or makes one that isn't closed.
bool AddUpTo(const MOD_BODY& whole, const std::vector<MOD_BODY> (&halves)[2]) {
  constexpr double kOfWhole = 1e-4;
  double volume = 0;
  whole.volume(volume);
  double left = volume;
  for (const std::vector<MOD_BODY>& half : halves)
    for (const MOD_BODY& piece : half) {
      double part = 0;
      piece.volume(part);
      left -= part;
    }
  return std::abs(left) <= kOfWhole * std::abs(volume) + VolumeNoise(whole);
}

}  // namespace

int MOD_BODY::section(const FRPosition& p, const FRUnitVector& n, MODENT_LIST& front, MODENT_LIST& back) const {
  const Plane plane{p, n};
  if (!Live(*this) || n.len() == 0 || !IsCutBy(get_box(), plane)) return 0;
  MOD_BODY work = copy();
  std::vector<MOD_BODY> halves[2];
  Guarded([&] {
    const Operand whole = WholeBody(work.data());
    TopTools_ListOfShape blades;
    blades.Append(Blade(plane, get_box()));
    const Outcome pieces = Split(whole.shape.shape, blades);
    if (pieces.shape.IsNull()) return false;
    const TopAbs_ShapeEnum kind = IsSolid(whole) ? TopAbs_SOLID : TopAbs_FACE;
    for (const bool inFront : {false, true}) halves[inFront] = LumpsOf(whole, SideOf(pieces, kind, plane, inFront));
    return true;
  });
  work.delete_body();
  const bool isCut = !halves[0].empty() && !halves[1].empty() && AddUpTo(*this, halves);
  for (const bool inFront : {false, true})
    for (MOD_BODY& piece : halves[inFront]) isCut ? (inFront ? front : back).add(piece) : piece.delete_body();
  return isCut;
}
