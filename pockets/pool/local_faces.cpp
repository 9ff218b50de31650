#include "pockets/pool/pocket_util.h"

/// Blends beside the picked faces decide how their edges are read, so recognition around picked
/// faces looks at everything whose box meets one of theirs.
void McPocketUtil::CollectLocalFaces(const MODENT_LIST& bodyFaces, const Faces& picked, Faces& faces) const {
  std::vector<FRBox> boxes;
  for (const MOD_FACE face : picked) boxes.push_back(face.get_box());
  faces.AddUniqueList(picked);
  for (const MOD_FACE face : bodyFaces) {
    if (faces.Contains(face)) continue;
    const FRBox box = face.get_box();
    if (std::any_of(boxes.begin(), boxes.end(), [&](const FRBox& near) { return near && box; })) faces.Append(face);
  }
}
