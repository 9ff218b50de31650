#pragma once

#include "compound/hole_word.h"
#include "fr/holes.h"

/// How the one hole is spelled that has exactly these faces. False when they aren't those of
/// one hole.
bool SpellHoleWithFaces(const AFREntList<FRFACE>& faces, HoleWord& word);
