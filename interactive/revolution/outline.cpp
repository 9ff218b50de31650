#include "interactive/revolution/outline.h"

#include <cmath>

#include "interactive/revolution/angle.h"

void Outline::Add(const MOD_CURVE& curve, const FRPosition& from, const FRPosition& to) {
  double start[3], end[3];
  from.get(start);
  to.get(end);
  m_segments->Append(new FRProfileSegment(curve, start, end));
}

void Outline::AddLine(const FRPosition& from, const FRPosition& to) {
  if (from == to) return;
  MOD_CURVE line = mil_modeler->CreateLineSegment(from, to, 0);
  Add(line, from, to);
  line.delete_curve();
}

/// The hole in a boss may lead on into the part, below the foot of the boss. The line from there to the axis would
/// cross the outline, which ends where it meets that line.
void Outline::EndAbreast(const RevolveAxis& axis) {
  FRProfile& segments = *m_segments;
  const int count = segments.Count();
  const FRPosition start = segments[0]->StartPos(), end = segments[count - 1]->EndPos();
  if (std::abs(axis.Radius(start) - axis.Radius(end)) < FR_RESABS) return;
  const bool isFootAtStart = axis.Radius(start) > axis.Radius(end);
  const double foot = axis.Station(isFootAtStart ? start : end);
  for (int i = 1; i < count; ++i) {
    FRProfileSegment& segment = *segments[isFootAtStart ? i : count - 1 - i];
    const FRPosition near = isFootAtStart ? segment.StartPos() : segment.EndPos();
    const FRPosition far = isFootAtStart ? segment.EndPos() : segment.StartPos();
    const double above = axis.Station(near) - foot, below = foot - axis.Station(far);
    if (above * below <= 0 || std::min(std::abs(above), std::abs(below)) < FR_RESABS) continue;
    if (segment.GetCurveType() != FR_CURVE_TYPE::Line) return;
    double last[3];
    interpolate(near, far, above / (above + below)).get(last);
    isFootAtStart ? segment.SetEndPos(last) : segment.SetStartPos(last);
    for (int beyond = count - 1 - i; beyond > 0; --beyond) {
      const int place = isFootAtStart ? segments.Count() - 1 : 0;
      delete segments[place];
      segments.RemoveAt(place);
    }
    return;
  }
}

void Outline::Close(const RevolveAxis& axis, Opening opening) {
  if (opening == Opening::AtAxis) EndAbreast(axis);
  const FRPosition start = (*m_segments)[0]->StartPos(), end = (*m_segments)[m_segments->Count() - 1]->EndPos();
  if (std::abs(axis.Station(start) - axis.Station(end)) < FR_RESABS) return;
  if (opening == Opening::AtAxis) {
    AddLine(end, axis.Foot(end));
    AddLine(axis.Foot(end), axis.Foot(start));
    AddLine(axis.Foot(start), start);
    return;
  }
  const bool keepsEnd = (axis.Radius(end) > axis.Radius(start)) == (opening == Opening::Outwards);
  const FRPosition &kept = keepsEnd ? end : start, &other = keepsEnd ? start : end;
  const FRPosition corner = axis.Foot(other) + axis.Radial(kept) * axis.Radius(kept);
  AddLine(end, corner);
  AddLine(corner, start);
}

MOD_BODY Outline::MakeSheet(const FRUnitVector& normal) const {
  MOD_BODY sheet;
  FRParamUtils().CreateSheetBodyFromProfile(*m_segments, normal, sheet, 1, 1, 0.0);
  return sheet;
}

double PutAtStart(MOD_BODY& sheet, const AFREntList<FRFACE>& faces, const RevolveAxis& axis) {
  const RevolveTurn turn = MeasureTurn(faces, axis);
  if (sheet.isNULL() || !turn.IsPartial()) return 2 * FR_PI;
  const double toStart = axis.Turn(sheet.face().get_point_on_face(), turn.start);
  sheet.transform(GetRotateTransf(toStart, axis.point, axis.direction));
  return turn.angle;
}
