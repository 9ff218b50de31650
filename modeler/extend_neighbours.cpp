#include "modeler/extend_neighbours.h"

#include <BOPAlgo_RemoveFeatures.hxx>

#include "modeler/reduced_body.h"
#include "modeler/time_limit.h"
#include "modeler/write_back.h"

namespace {

constexpr double kSeconds = 1;  // what succeeds at all takes a few hundredths

/// Leaves out the last step, which joins faces that the host keeps apart.
class FeatureRemover : public BOPAlgo_RemoveFeatures {
 public:
  void Perform(const Message_ProgressRange& range) override {
    Message_ProgressScope scope(range, "", 10);
    CheckData();
    if (!HasErrors()) PrepareFeatures(scope.Next());
    if (!HasErrors()) RemoveFeatures(scope.Next(8));
    if (!HasErrors()) UpdateHistory(scope.Next());
    if (!HasErrors()) PostTreat();
  }
};

/// Faces that reach all over the body in two directions carry it. Their neighbours have nowhere to grow,
/// which Open CASCADE takes seconds to find out.
bool CarryBody(const FRBox& faces, const FRBox& body) {
  const FRVector reach = faces.high() - faces.low(), size = body.high() - body.low();
  const auto spans = [](double part, double whole) { return part > whole - FR_RESABS; };
  return spans(reach.x(), size.x()) + spans(reach.y(), size.y()) + spans(reach.z(), size.z()) >= 2;
}

}  // namespace

bool ExtendNeighbours(const std::vector<MDLFace*>& faces, std::vector<MDLFace*>& touched) {
  FRBox region;
  for (MDLFace* face : faces) region |= MOD_FACE(face).get_box();
  if (CarryBody(region, MOD_BODY(faces.front()->body).get_box())) return false;
  region.expand((region.high() - region.low()).len() / 4);
  const Operand reduced = ReducedBody(faces.front()->body, region, faces);
  if (reduced.shape.shape.IsNull()) return false;

  FeatureRemover remover;
  remover.SetShape(reduced.shape.shape);
  for (const MDLFace* face : faces) remover.AddFacesToRemove(reduced.shape.Images(face));
  const Handle(TimeLimit) limit = new TimeLimit(kSeconds);
  remover.Perform(limit->Start());
  if (remover.HasErrors()) return false;
  for (const MDLFace* face : faces)
    for (const TopoDS_Shape& image : reduced.shape.Images(face))
      if (!remover.IsDeleted(image)) return false;
  Rewritten rewritten;
  const bool written = WriteBack(reduced, {remover.Shape(), remover.History()}, nullptr, false, rewritten);
  touched = rewritten.touched;
  return written;
}
