#include "pockets/setup/hidden_sheets.h"

#include <algorithm>
#include <array>
#include <limits>

#include "pockets/setup/line_of_sight.h"

// Seen from the side, a plate is full of holes behind its narrow faces. Each of them is framed by
// a rectangle; when a nearer face fills a part of that, the rest has to be filled by others.

namespace {

constexpr double kStrip = 10 * FR_RESABS;  // too narrow to show anything

struct Rectangle {
  FRInterval x, y;

  bool IsNarrow() const { return x.length() < kStrip || y.length() < kStrip; }
  /// Whether the other one reaches farther in than a strip along the border.
  bool IsEnteredBy(const Rectangle& other) const {
    const auto overlap = [](const FRInterval& a, const FRInterval& b) {
      return b.high() > a.low() + kStrip && b.low() < a.high() - kStrip;
    };
    return overlap(x, other.x) && overlap(y, other.y);
  }
};

Rectangle Common(const Rectangle& a, const Rectangle& b) {
  return {{std::max(a.x.low(), b.x.low()), std::min(a.x.high(), b.x.high())},
          {std::max(a.y.low(), b.y.low()), std::min(a.y.high(), b.y.high())}};
}

/// What lies left, right, below and above of a part.
std::array<Rectangle, 4> Rest(const Rectangle& whole, const Rectangle& part) {
  return {{{{whole.x.low(), part.x.low()}, whole.y},
           {{part.x.high(), whole.x.high()}, whole.y},
           {part.x, {whole.y.low(), part.y.low()}},
           {part.x, {part.y.high(), whole.y.high()}}}};
}

class Covers {
 public:
  Covers(const McPocketReferencePlane& plane, const McPocketFaceSheets& sheets)
      : m_plane(plane),
        m_x(plane.Direction * (std::fabs(plane.Direction.x()) < 0.5 ? FRXAxis : FRYAxis)),
        m_y(plane.Direction * m_x) {
    for (const auto& sheet : sheets)
      if (!sheet->TurnsAway()) Add(sheet->Face);
  }

  bool Hide(const McPocketFaceSheet& sheet) const { return Hide(FrameOf(sheet.SheetBox), sheet.Depth, 0); }

 private:
  struct Cover {
    MOD_FACE face;
    double farthest;
    Rectangle frame;
    std::vector<Rectangle> border;
  };

  Rectangle FrameOf(const FRBox& box) const { return {box % m_x, box % m_y}; }

  void Add(const MOD_FACE& face) {
    const FRBox box = face.get_box();
    Cover cover{face, m_plane.Depth(GetFarthestPointOnBoxAlongDirection(box, -m_plane.Direction)), FrameOf(box), {}};
    MODENT_LIST edges;
    face.all_edges(edges);
    for (const MOD_EDGE edge : edges) {
      FRBox reach;
      edge.GetBox(reach);
      cover.border.push_back(FrameOf(reach));
    }
    m_covers.push_back(std::move(cover));
  }

  bool Hide(const Rectangle& frame, double depth, int cuts) const {
    constexpr int kMostCuts = 6;
    if (frame.IsNarrow()) return true;
    if (cuts == kMostCuts) return false;
    for (const Cover& cover : m_covers) {
      if (cover.farthest > depth - FR_RESABS) continue;
      const Rectangle part = Common(frame, cover.frame);
      if (part.IsNarrow() || !IsFilledBy(cover, part)) continue;
      const auto rest = Rest(frame, part);
      return std::all_of(rest.begin(), rest.end(), [&](const Rectangle& r) { return Hide(r, depth, cuts + 1); });
    }
    return false;
  }

  /// No border inside, and the middle lies on the face.
  bool IsFilledBy(const Cover& cover, const Rectangle& part) const {
    for (const Rectangle& edge : cover.border)
      if (part.IsEnteredBy(edge)) return false;
    const FRVector origin = m_plane.Position - FRPosition();
    const FRPosition middle =
        m_plane.Position + m_x * (part.x.mid_pt() - origin % m_x) + m_y * (part.y.mid_pt() - origin % m_y);
    constexpr double kNowhere = std::numeric_limits<double>::infinity();
    return McPocketLineOfSight(middle, m_plane).DepthOf(cover.face, kNowhere) < kNowhere;
  }

  const McPocketReferencePlane& m_plane;
  const FRUnitVector m_x, m_y;
  std::vector<Cover> m_covers;
};

}  // namespace

void DropHiddenSheets(const McPocketReferencePlane& plane, McPocketFaceSheets& sheets) {
  const Covers covers(plane, sheets);
  sheets.erase(std::remove_if(sheets.begin(), sheets.end(), [&](const auto& sheet) { return covers.Hide(*sheet); }),
               sheets.end());
}
