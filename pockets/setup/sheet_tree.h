#pragma once

#include "fr/pockets/sheet_feature.h"

/// Links the sheets of a view, so that a sheet is the parent of those that open onto its floor,
/// and puts children first: what is sunk into a floor has to go before that floor does.
class McPocketSheetTree {
 public:
  /// Always 1. A single sheet stays as it is.
  int Build(AFRList<McPocketSheetFeature*>& sheets);

 private:
  using Sheets = AFRList<McPocketSheetFeature*>;

  Sheets CollectCandidates(const McPocketSheetFeature& sheet) const;
  void LinkParents(const Sheets& sheets) const;
  void LinkRemaining(const Sheets& sheets) const;
  static Sheets OrderChildrenFirst(const Sheets& sheets);

  FRMap<McPocketVisibleFaceGroup*, McPocketSheetFeature*> m_sheetOfFloor;  // the last of several
};
