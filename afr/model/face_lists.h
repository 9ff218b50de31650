#pragma once

#include <vector>

#include "fr/afr.h"

/// The faces of a list, each once, without null entries.
std::vector<AFR_FACE*> FacesOf(const AFR_Lin_List& list);
/// The same by their ids. They were found round borders, which a mirrored part has the other way.
std::vector<AFR_FACE*> FacesInOrder(const AFR_Lin_List& list);
void PutInOrder(AFR_Lin_List& list);

/// Numbers and classifies faces whose loops are linked, all but dfs3. It goes over the faces
/// several times, as later numbers read earlier ones of the neighbours. False when a face
/// misses a number or `may_go_on`, asked before each step, says no.
bool NumberFaces(const std::vector<AFR_FACE*>& faces, bool (*mayGoOn)() = nullptr);
