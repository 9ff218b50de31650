/*
 * Builds a sheet from the faces of a revolved feature and turns it into a solid. init2 settles the
 * axis, makes the sheet, stores axis and angle in the parameters and passes both to EAFRRevSolid,
 * whose constructor does the turning. A failure in there shows only as a null solid, which init2
 * tests last. A finished solid can append its mass properties to a text file.
 */
#include "fr/interactive/revolved_volume.h"

#include "interactive/revolution/surfaces.h"
#include "values/entries.h"

namespace {

/// Only these have an axis of their own that can be trusted: a sphere has any.
bool HasAxis(const MOD_FACE& face) {
  const int kind = GetFaceSurfaceClass(face);
  return kind == static_cast<int>(MILSurfaceType::cone) || kind == static_cast<int>(MILSurfaceType::torus) ||
         kind == static_cast<int>(MILSurfaceType::revolution);
}

RevolveAxis AxisOf(const AFREntList<FRFACE>& faces) {
  // At least one face must pass HasAxis, which init2 has made sure of before it calls; the first
  // such face decides.
  const auto first = std::find_if(faces.begin(), faces.end(), [](const MOD_FACE& face) { return HasAxis(face); });
  RevolveAxis axis;
  GetFaceRevolveAxis(*first, axis.direction, &axis.point);
  return axis;
}

}  // namespace

void EAFRSolid::OutputAutoTestInfo(const char* path) const {
  FILE* file = std::fopen(path, "a");
  if (!file) return;
  if (m_solid.isNULL()) {
    std::fclose(file);
    return;
  }
  FRPosition centre;
  double volume = 0, area = 0, mass = 0;
  m_solid.get_mass_properties(&centre, &volume, &area, &mass);
  std::fprintf(file, "\nVolume: \n%g \n\nSurface Area: \n%g \n\nMass: \n%g\n\nCenter of Mass: \n%g \n%g \n%g", volume,
               area, mass, centre.x(), centre.y(), centre.z());
  std::fclose(file);
}

EAFRRevSolid::EAFRRevSolid(const MOD_BODY& sheet, const EAFRRevParam* param) : m_loop(sheet.face().loop()) {
  if (!param) return;
  double x = 0, y = 0, z = 0, angle = 0;
  param->getAxis(x, y, z);
  const FRUnitVector axis(x, y, z);
  // This overwrites x, y and z, so the axis has to be built from them beforehand.
  param->getAxisRefPos(x, y, z);
  param->getRevAngle(angle);
  const MOD_BODY solid = m_loop.revolvePlanarLoop(FRPosition(x, y, z), axis, angle);
  if (solid.isNULL()) return;
  SetSolid(solid);
  m_creationType = SOLID_BY_REVOLUTION;
}

void EAFRVolFeature::setCreatedFaceList(AFR_Lin_List faces) {
  for (const FRFACE* face : EntriesOf<FRFACE>(faces)) m_createdFaces.Append(*face);
}

unsigned char AFRRevFeature::init2(Faces& faces, const double (*axis)[3], const double (*onAxis)[3], const Faces* keep,
                                   const Faces* caps, int isGroove) {
  // This holds even when the caller supplies an axis: flat faces and spheres alone are turned
  // down.
  if (std::none_of(faces.begin(), faces.end(), [](const MOD_FACE& face) { return HasAxis(face); })) return 0;
  m_createdFaces.AddList(faces);
  // A direction without a point, or a point without a direction, is ignored and the faces give the
  // axis.
  RevolveAxis line = axis && onAxis ? RevolveAxis{FRPosition(*onAxis), FRUnitVector(*axis)} : AxisOf(faces);
  double angle = 0;
  // A groove skips this test, so its angle is still 0 when CreateRevSheetBody gets it.
  const bool isWhole = !isGroove && InterAFRUtils::IsLoopPiercingAxis(faces, line.point, line.direction, angle);
  if (!isWhole || !CreateFeatureSolidUsingSurfIntersection(faces, caps, angle, line.direction, line.point, m_sheet))
    m_sheet = CreateRevSheetBody(faces, angle, line.direction, line.point, keep, isGroove);
  if (!m_sheet.check()) return 0;
  m_param.setAxis(line.direction.x(), line.direction.y(), line.direction.z());
  m_param.setAxisRefPos(line.point.x(), line.point.y(), line.point.z());
  m_param.setRevAngle(angle);
  m_solid = std::make_unique<EAFRRevSolid>(m_sheet, &m_param);
  return !MOD_BODY(m_solid->getSolid()).isNULL();
}
