#include "modeler/construction/curve_through.h"

#include <GeomAPI_Interpolate.hxx>
#include <TColgp_HArray1OfPnt.hxx>

#include "modeler/geometry/geometry.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

MOD_CURVE CurveThrough(const std::vector<FRPosition>& points) {
  if (points.size() < 2) return {};
  return Guarded([&]() -> MOD_CURVE {
    const Handle(TColgp_HArray1OfPnt) places = new TColgp_HArray1OfPnt(1, static_cast<int>(points.size()));
    for (int i = 1; i <= places->Length(); ++i) places->SetValue(i, ToPnt(points[static_cast<std::size_t>(i - 1)]));
    GeomAPI_Interpolate through(places, false, FR_RESNOR);
    through.Perform();
    return through.IsDone() ? FreeCurve(NaturalCurve(through.Curve())) : MOD_CURVE();
  });
}
