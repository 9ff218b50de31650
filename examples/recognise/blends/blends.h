#pragma once

#include <unordered_map>
#include <vector>

#include "../numbering.h"
#include "fr/foundation.h"

class CflFeature;

/// The fillets and chamfers of a part, by the faces that they lean on.
class Blends {
 public:
  void Add(const CflFeature& blend);
  /// A face that slots cut off a known chamfer.
  void AddPiece(const FRFACE& piece, const CflFeature& chamfer);
  /// Those between faces that have copies, which stand in their place.
  Blends Of(const Twins& twins) const;
  /// Where a wall has grown together with another one, they lean on that.
  void FollowMerges(const Numbering& number);
  /// The rounds between the walls of a pocket are the pocket's too. Chamfers pass for walls only where walls stand all
  /// around.
  void AddThoseBetween(AFREntList<FRFACE>& faces, bool withChamfers) const;
  /// A boss with the rounds and bevels between its walls.
  AFREntList<FRFACE> WithCorners(AFREntList<FRFACE> boss, AFREntList<FRFACE> walls) const;
  /// All that stands out: a boss with what rounds or bevels its edges and its foot.
  AFREntList<FRFACE> WithEdges(AFREntList<FRFACE> boss) const;
  bool IsConvex(const FRFACE& blend) const;
  /// A fillet leans on the face.
  bool Round(const FRFACE& face) const { return RoundsOn(face).Count() > 0; }
  AFREntList<FRFACE> RoundsOn(const FRFACE& face) const;
  /// Those on the edges of a hollow's mouth lead out of it.
  AFREntList<FRFACE> WithoutRim(AFREntList<FRFACE> hollow) const;
  bool Contain(const FRFACE& face) const;
  /// The coedge on the other side of an edge, and of the blend along it where that couldn't be removed.
  MOD_COEDGE Beyond(const MOD_COEDGE& edge) const;

 private:
  struct Blend {
    AFREntList<FRFACE> faces, supports;
    bool isChamfer, isConvex;
  };
  void Add(const Blend& blend);

  std::vector<Blend> m_blends;
  std::unordered_map<const MDLEntity*, std::size_t> m_byFace;
  std::unordered_map<const MDLEntity*, std::vector<std::size_t>> m_bySupport;
};
