#include <BRepBndLib.hxx>
#include <BRepClass3d_SolidClassifier.hxx>
#include <BRepGProp.hxx>
#include <GProp_GProps.hxx>

#include "modeler/booleans/misplaced_holes.h"
#include "modeler/booleans/narrow_face.h"
#include "modeler/booleans/shadows.h"
#include "modeler/booleans/split.h"
#include "modeler/booleans/write_back.h"
#include "modeler/edits/edit.h"
#include "modeler/records/facts.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

namespace {

constexpr double kSameBorder = 100 * FR_RESABS;  // outlines above one another are never quite the same
constexpr double kLostArea = 1e-6;               // of the whole

double AreaOf(const TopoDS_Shape& sheet) {
  GProp_GProps properties;
  BRepGProp::SurfaceProperties(sheet, properties, kLostArea / 10);
  return properties.Mass();
}

FRBox BoxAround(const TopTools_ListOfShape& shapes) {
  Bnd_Box box;
  for (const TopoDS_Shape& shape : shapes) BRepBndLib::Add(shape, box);
  return FromOcct(box);
}

/// Open CASCADE now and then loses a face; the areas tell.
int Divide(const Operand& near, const TopTools_ListOfShape& tools, double play) {
  const Outcome pieces = Split(near.shape.shape, tools, play);
  if (pieces.shape.IsNull()) return 0;
  const Outcome divided = PutHolesInPlace(pieces);
  const double before = AreaOf(near.shape.shape);
  if (std::fabs(AreaOf(divided.shape) - before) > kLostArea * before) return 0;
  EditScope scope(near.body);
  MODENT_LIST made;
  if (!WriteImprint(near, divided, made)) return 0;
  MergeNarrowFaces(made);
  return scope.Keep();
}

/// Divides the faces of the body along tools, each of which doesn't cut itself.
int Divide(MDLBody* body, const TopTools_ListOfShape& tools) {
  if (tools.IsEmpty()) return 1;
  const Operand near = PartNear(body, BoxAround(tools).expand(2 * kSameBorder));
  if (near.faces.empty()) return 1;
  if (near.shape.shape.IsNull()) return 0;
  for (const double play : {kSameBorder, kSameBorder / 10, kSameBorder / 100})
    if (Guarded([&] { return Divide(near, tools, play); })) return 1;
  return 0;
}

/// The planar face of a sheet, null when it has another one.
MOD_FACE PlanarFace(const MOD_BODY& sheet) {
  const MOD_FACE face = sheet.face();
  return !face.isNULL() && face.planar_normal().len() > 0 ? face : MOD_FACE();
}

double Diagonal(const FRBox& box) {
  return (box.high() - box.low()).len();
}

/// Whether the point lies in the face's shadow.
bool IsUnder(const MOD_FACE& face, const FRVector& along, const FRPosition& point) {
  const FRUnitVector normal = face.planar_normal();
  const double slope = normal % along;
  if (std::abs(slope) < FR_RESNOR * along.len()) return false;
  const double steps = (face.get_point_on_face() - point) % normal / slope;
  return face.isOnFace(point + along * steps);
}

/// Around the box's shadow on a plane.
FRBox ShadowOf(const FRBox& box, const FRVector& along, const FRPosition& onPlane, const FRVector& normal) {
  FRBox shadow;
  for (int i = 0; i < 8; ++i) {
    const FRPosition corner((i & 1 ? box.low() : box.high()).x(), (i & 2 ? box.low() : box.high()).y(),
                            (i & 4 ? box.low() : box.high()).z());
    FRPosition foot;
    if (FRIntersectLinePlane(corner, along, onPlane, normal, foot)) shadow |= FRBox(foot, foot);
  }
  return shadow;
}

bool IsUnder(const MOD_BODY& profile, const FRVector& along, const FRPosition& point) {
  MODENT_LIST faces;
  profile.all_faces(faces);
  for (int i = 0; i < faces.num_ents(); ++i)
    if (IsUnder(MOD_FACE(faces[i]), along, point)) return true;
  return false;
}

}  // namespace

int MIL_MODELER::ImprintBodies(MOD_BODY& sheet, const MOD_BODY& solid, MOD_FACE& inside) {
  inside = MOD_FACE();
  MDLBody *target = Live(sheet), *tool = Live(solid);
  if (!target || !tool || target == tool) return 0;
  return Guarded([&] {
    const TopoDS_Shape shape = ShapeOf(tool).shape;
    TopTools_ListOfShape tools;
    tools.Append(shape);
    if (shape.IsNull() || !Divide(target, tools)) return 0;
    BRepClass3d_SolidClassifier place(shape);
    const FRBox region = solid.get_box().expand(2 * kSameBorder);
    MODENT_LIST faces;
    sheet.all_faces(faces);
    double largest = 0;
    for (int i = 0; i < faces.num_ents(); ++i) {
      const MOD_FACE face(faces[i]);
      if (!(region >> face.get_box())) continue;
      place.Perform(ToPnt(face.get_point_on_face()), FR_RESABS);
      const double size = Diagonal(face.get_box());
      if (place.State() == TopAbs_OUT || size <= largest) continue;
      largest = size;
      inside = face;
    }
    return inside.isNULL() ? 0 : 1;
  });
}

int MIL_MODELER::ImprintEdgesNormalToBody(const MODENT_LIST& edges, MOD_BODY& sheet) {
  FRPosition root;
  FRUnitVector normal;
  if (!PlanarFace(sheet).GetSimplifiedPlaneParams(root, normal)) return 0;
  return Guarded([&] {
    Shadows shadows(root, normal, normal);
    for (int i = 0; i < edges.num_ents(); ++i) shadows.Add(Live(MOD_EDGE(edges[i])));
    return Divide(sheet.data(), shadows.Edges());
  });
}

int MIL_MODELER::ProjectProfilesAndImprint(const MODENT_LIST& profiles, const FRVector& v, MOD_BODY& sheet,
                                           MILMap<FRBODY, MODENT_LIST>& faces) {
  FRPosition root;
  FRUnitVector normal;
  if (!PlanarFace(sheet).GetSimplifiedPlaneParams(root, normal) || std::abs(normal % v) < FR_RESNOR * v.len()) return 0;
  return Guarded([&] {
    Shadows shadows(root, normal, v);
    for (int i = 0; i < profiles.num_ents(); ++i) {
      MODENT_LIST edges;
      MOD_BODY(profiles[i]).all_edges(edges);
      for (int j = 0; j < edges.num_ents(); ++j) shadows.Add(Live(MOD_EDGE(edges[j])));
    }
    if (!Divide(sheet.data(), shadows.Edges())) return 0;
    MODENT_LIST pieces;
    sheet.all_faces(pieces);
    for (const MOD_BODY profile : profiles) {
      const FRBox shadow = ShadowOf(profile.get_box(), v, root, normal).expand(2 * kSameBorder);
      for (const MOD_FACE piece : pieces)
        if (shadow >> piece.get_box() && IsUnder(profile, v, piece.get_point_on_face())) faces[profile].push(piece);
    }
    return 1;
  });
}
