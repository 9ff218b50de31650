#include <algorithm>

#include "modeler/faces/face_moments.h"
#include "modeler/records/guarded.h"
#include "modeler/records/records.h"

// Whether one face cuts into another, asked for every new face of a removal against each
// face near it.

namespace {

/// A sheet's face with the outline that it should have. That of a new face still runs backwards before it is
/// merged: all that lies outside would count as its inside.
class FaceOfSheet {
 public:
  explicit FaceOfSheet(const MOD_BODY& sheet) : m_face(sheet.face()) {
    if (!Live(m_face) || MomentsOf(m_face.data()).area >= 0) return;
    m_turned = m_face.make_sheet();
    m_face = m_turned.face();
    MilSetGeometry::SetFaceGeometry(m_face, m_face, !m_face.sense());
  }
  ~FaceOfSheet() { m_turned.delete_body(); }
  FaceOfSheet(const FaceOfSheet&) = delete;
  FaceOfSheet& operator=(const FaceOfSheet&) = delete;
  const MOD_FACE& Get() const { return m_face; }

 private:
  MOD_FACE m_face;
  MOD_BODY m_turned;
};

bool RunsInside(const MOD_FACE& face, const MOD_FACE& other) {
  MODENT_LIST edges;
  other.all_edges(edges);
  for (int i = 0; i < edges.num_ents(); ++i)
    if (face.isOnFace(MOD_EDGE(edges[i]).mid_pos(), 1)) return true;
  return false;
}

bool Overlap(const MOD_FACE& face, const MOD_FACE& other) {
  return face.isOnFace(other.get_point_on_face(), 1) || other.isOnFace(face.get_point_on_face(), 1) ||
         RunsInside(face, other) || RunsInside(other, face);
}

void AddCrossings(const MOD_CURVE& curve, const MOD_FACE& face, std::vector<double>& parameters) {
  MODENT_LIST edges;
  face.all_edges(edges);
  for (int i = 0; i < edges.num_ents(); ++i) {
    int count = 0;
    FRPosition* points = nullptr;
    MilIntersectors::IntersectCurveWithCurve(curve, MOD_EDGE(edges[i]).geometry(), count, points);
    const std::unique_ptr<FRPosition[]> owned(points);
    for (int j = 0; j < count; ++j) {
      double t = 0;
      if (curve.GetParam(points[j], t)) parameters.push_back(t);
    }
  }
}

/// Between two neighbouring crossings with the faces' edges the curve is either on both
/// faces all the way or nowhere, so one point of each stretch tells.
bool RunsInBoth(const MOD_CURVE& curve, const MOD_FACE& cut, const MOD_FACE& cutter) {
  FRInterval limits;
  curve.getInterval(limits);
  std::vector<double> parameters{limits.low(), limits.high()};
  AddCrossings(curve, cut, parameters);
  AddCrossings(curve, cutter, parameters);
  std::sort(parameters.begin(), parameters.end());
  for (std::size_t i = 1; i < parameters.size(); ++i) {
    FRPosition a, b, middle;
    curve.eval_position(parameters[i - 1], a);
    curve.eval_position(parameters[i], b);
    curve.eval_position((parameters[i - 1] + parameters[i]) / 2, middle);
    if (a == middle || b == middle) continue;
    if (cut.isOnFace(middle, 1) && cutter.isOnFace(middle, 0)) return true;
  }
  return false;
}

}  // namespace

int MIL_MODELER::CheckImprint(const MOD_BODY& f, const MOD_BODY& g) {
  const FaceOfSheet first(f), second(g);
  const MOD_FACE &cut = first.Get(), &cutter = second.Get();
  if (!Live(cut) || !Live(cutter) || (cut.get_box() & cutter.get_box()).is_empty()) return 0;
  return Guarded([&] {
    if (cut.geometry_is_same2(cutter)) return Overlap(cut, cutter) ? 1 : 0;
    MODENT_LIST curves;
    MilIntersectors::IntersectSurfaceWithSurface(cut.geometry(), cutter.geometry(), curves);
    for (int i = 0; i < curves.num_ents(); ++i)
      if (RunsInBoth(MOD_CURVE(curves[i]), cut, cutter)) return 1;
    return 0;
  });
}
