#include <BOPAlgo_MakerVolume.hxx>
#include <TopExp_Explorer.hxx>

#include "fr/occt.h"
#include "modeler/bodies/volume_checks.h"
#include "modeler/edits/copy_contents.h"
#include "modeler/edits/edit.h"
#include "modeler/records/guarded.h"
#include "modeler/transfer/transfer.h"

// The volume of a feature, without taking the feature away for good: it lies between the
// feature's faces and those that grow over the gap when these are deleted. Only they are
// looked at, so that it costs the same on a large body, and the rest of two nearly equal
// bodies can't do any harm.

namespace {

std::vector<MDLFace*> LiveFaces(const MODENT_LIST& list) {
  std::vector<MDLFace*> faces;
  for (int i = 0; i < list.num_ents(); ++i)
    if (MDLFace* face = Live(MOD_FACE(list[i]))) faces.push_back(face);
  return faces;
}

/// The faces round the feature, with it and without.
struct Surroundings {
  TopoDS_Shape before, after;  // null when the feature can't be taken away
  double volumeBefore = 0, volumeAfter = 0;
  bool WasHollow() const { return volumeAfter > volumeBefore; }
};

Surroundings LookAround(MOD_BODY body, const MODENT_LIST& feature) {
  MODENT_LIST around;
  FRBox region;
  for (MDLFace* face : LiveFaces(feature)) {
    MOD_FACE(face).get_edge_and_vertex_adjacent_faces(around);
    region |= MOD_FACE(face).get_box();
  }
  for (int i = 0; i < feature.num_ents(); ++i) around.remove(feature[i]);
  Surroundings found;
  found.before = ShapeNear(LiveFaces(around), region).shape;
  body.volume(found.volumeBefore);
  EditScope justToLook(body.data());
  if (!body.delete_faces_heal(feature)) return found;
  body.volume(found.volumeAfter);
  found.after = ShapeNear(LiveFaces(around), region).shape;
  return found;
}

/// The cell lies on that side of a face of the feature.
bool IsBehind(const MOD_BODY& cell, const MODENT_LIST& feature, bool outside) {
  MODENT_LIST faces;
  cell.all_faces(faces);
  for (int i = 0; i < faces.num_ents(); ++i) {
    const MOD_FACE face = faces[i];
    const FRPosition point = face.get_point_on_face();
    for (int k = 0; k < feature.num_ents(); ++k)
      if (MOD_FACE(feature[k]).isOnFace(point))
        return (face.normal(point) % MOD_FACE(feature[k]).normal(point) < 0) == outside;
  }
  return false;
}

/// The volumes that the faces enclose, as far as they lie behind the feature.
MOD_BODY Enclosed(const MODENT_LIST& feature, const std::vector<TopoDS_Shape>& faces, bool outside) {
  BOPAlgo_MakerVolume maker;
  maker.AddArgument(ShapeOf(LiveFaces(feature)).shape);
  for (const TopoDS_Shape& shape : faces) maker.AddArgument(shape);
  maker.SetIntersect(true);
  maker.SetNonDestructive(true);
  maker.Perform();
  MOD_BODY solid;
  if (maker.HasErrors()) return solid;
  for (TopExp_Explorer cells(maker.Shape(), TopAbs_SOLID); cells.More(); cells.Next()) {
    MOD_BODY cell = BodyFromShape(cells.Current());
    if (!IsBehind(cell, feature, outside)) {
      cell.delete_body();
    } else if (solid.isNULL()) {
      solid = cell;
    } else {
      CopyContents(cell.data(), solid.data(), false);
      cell.delete_body();
    }
  }
  return solid;
}

}  // namespace

MOD_BODY MOD_BODY::create_solid(const MODENT_LIST& faces, int) {
  if (!Live(*this) || LiveFaces(faces).empty()) return {};
  return Guarded([&]() -> MOD_BODY {
    const Surroundings around = LookAround(*this, faces);
    if (around.after.IsNull()) return {};
    // Where a fillet or rib ends, its neighbours lose a piece when it goes: the faces as they were
    // are needed as well. Without them only some of the volumes may be closed.
    const std::vector<TopoDS_Shape> closing[] = {{around.after}, {around.after, around.before}};
    for (const std::vector<TopoDS_Shape>& shapes : closing) {
      MOD_BODY solid = Enclosed(faces, shapes, around.WasHollow());
      if (IsWholeChange(solid, around.volumeBefore, around.volumeAfter)) return solid;
      solid.delete_body();
    }
    return {};
  });
}
