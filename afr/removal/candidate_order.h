#pragma once

#include "afr/model/face_list.h"

/// What may stand on a face: nothing that can be told for the third.
enum class VolumeKind { depression, protrusion, undecided };
VolumeKind CandidateVolumeKind(const AFR_FACE* face);

/// Puts the faces first from which extraction should start: plain clues before odd ones,
/// depressions before protrusions, then faces with few edges, then those seen last.
void SortCandidates(FaceList& faces);
