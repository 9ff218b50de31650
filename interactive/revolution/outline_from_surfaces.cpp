#include "fr/interactive/revolved_volume.h"
#include "interactive/revolution/outline.h"
#include "profiles/profile_chains.h"

namespace {

using Faces = AFREntList<FRFACE>;

/// Of a closed section two stretches join the limits. The right one passes where a point of the face comes
/// when it is turned into the half plane.
void ChooseStretch(FRProfileSegment& segment, const MOD_FACE& face, const RevolveAxis& axis, const FRUnitVector& out) {
  const MOD_CURVE section = segment.GetCurve();
  int isClosed = 0;
  double period = 0, start = 0, end = 0, inside = 0;
  if (!FRParamUtils().GetCurvePeriodicity(section, isClosed, period) || !isClosed) return;
  const FRPosition onFace = face.get_point_on_face();
  section.GetParam(segment.StartPos(), start);
  section.GetParam(segment.EndPos(), end);
  section.GetParam(axis.Foot(onFace) + out * axis.Radius(onFace), inside);
  const auto fromStart = [&](double at) { return at < start ? at - start + period : at - start; };
  segment.SetCurveOrientation(fromStart(inside) < fromStart(end) ? ProfileOrientation::Along
                                                                 : ProfileOrientation::Against);
}

/// Puts the segments into one chain; false when they don't form one.
bool Chain(FRParamUtils& utils, FRProfile& section) {
  utils.FilterProfileList(section);
  if (!PutInOrder(utils, section)) return false;
  utils.ArrangeProfileList(section, 0);
  return true;
}

/// Where the half plane meets the surfaces, in order; null when that is no chain.
FRProfile* SectionOf(const AFR_Lin_List& infos, const RevolveAxis& axis, const MOD_BODY& halfPlane,
                     const FRUnitVector& out) {
  FRParamUtils utils;
  FRParamUtilsControls controls;
  controls.SetSheetBodyCreationFlag(0);
  utils.SetControls(controls);
  FRProfile* section = nullptr;
  if (utils.CreateProfileSketchUsingIntersection(infos, halfPlane, section, 1, 0)) {
    for (const auto& [segment, face] : utils.GetProfileFaceIndexMap()) ChooseStretch(*segment, face, axis, out);
    if (Chain(utils, *section)) return section;
  }
  DeleteFRProfile(section);
  return nullptr;
}

}  // namespace

int AFRRevFeature::CreateFeatureSolidUsingSurfIntersection(const Faces& faces, const Faces* caps, double& angle,
                                                           FRUnitVector& direction, FRPosition& onAxis,
                                                           MOD_BODY& sheet) {
  Faces closed = faces;
  if (caps) closed.AddUniqueList(*caps);
  const RevolveAxis axis{onAxis, direction};
  MOD_BODY plane, unused;
  if (!InterAFRUtils::GetCuttingPlaneSheet(faces, direction, onAxis, plane, unused)) return 0;
  const FRUnitVector out = axis.Radial(plane.face().get_point_on_face()), normal = plane.face().planar_normal();
  AFR_Lin_List infos;
  FRProfile* const section =
      CreateFaceInfoList(infos, closed, onAxis, out, direction) ? SectionOf(infos, axis, plane, out) : nullptr;
  FRParamUtils().DeleteFaceInfoList(infos);
  plane.delete_body();
  if (!section) return 0;
  Outline outline(section);
  outline.Close(axis, Opening::AtAxis);
  sheet = outline.MakeSheet(normal);
  angle = PutAtStart(sheet, faces, axis);
  return !sheet.isNULL();
}
