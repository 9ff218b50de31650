#pragma once

#include "pockets/pool/pocket_util.h"

/// The faces of fillets and chamfers, without those that lost theirs.
AFREntList<FRFACE> FacesOfFillets(const AFRList<CflFeature*>& fillets);

/// The faces that are no fillets or chamfers; all when there are no others.
AFREntList<FRFACE> WithoutBlends(const McPocketUtil& util, const AFREntList<FRFACE>& faces);

/// A pocket through the part, by its walls and the faces at its ends, for measuring.
FRUtilPocketFeature PassageOf(const McPocketFeatureData& record);

/// Puts the bottom on the pocket's middle line, level with the end towards which its direction runs;
/// 0 when it has no ends.
int FindBottomPoint(const FRUtilPocketFeature& passage, McPocketFeatureData& record);
