#pragma once

// Features recognised from what the user picks: extrusions from an outline, from end faces or from one
// face; revolutions and grooves from faces; and their removal.

#include "fr/interactive/recognition.h"
#include "fr/interactive/records.h"
#include "fr/interactive/rev_face_chain.h"
#include "fr/interactive/revolved_volume.h"
#include "fr/interactive/suppressor.h"
#include "fr/interactive/utils.h"
