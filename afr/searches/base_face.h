#pragma once

#include "afr/model/face_list.h"

/// The face of a feature on which it is best described: one whose walls are swept along its normal,
/// rather with one draft. `floor` if it is one, else the one with the most edges and the fewest
/// changes among them; null when there is none.
AFR_FACE* choose_base_face(AFR_FACE* floor, const FaceList& faces);
