#pragma once

// The layer through which every module sees and changes a solid model: bodies, faces,
// loops, coedges, edges and vertices on surfaces and curves. Handles are values that name
// one entity. Null and deleted entities are legal arguments: queries give the neutral
// answer, edits refuse (0) and change nothing. Nothing throws.

#include "fr/modeler/attributes.h"
#include "fr/modeler/body.h"
#include "fr/modeler/boundary.h"
#include "fr/modeler/entity_list.h"
#include "fr/modeler/face.h"
#include "fr/modeler/geometry.h"
#include "fr/modeler/handles.h"
#include "fr/modeler/operations.h"

inline FRBODY::FRBODY(const MOD_BODY& other) : FRENTITYBASE(other) {}
inline FRFACE::FRFACE(const MOD_FACE& other) : FRENTITYBASE(other) {}
inline FRLOOP::FRLOOP(const MOD_LOOP& other) : FRENTITYBASE(other) {}
inline FRCOEDGE::FRCOEDGE(const MOD_COEDGE& other) : FRENTITYBASE(other) {}
inline FREDGE::FREDGE(const MOD_EDGE& other) : FRENTITYBASE(other) {}
inline FRVERTEX::FRVERTEX(const MOD_VERTEX& other) : FRENTITYBASE(other) {}
inline FRSURFACE::FRSURFACE(const MOD_SURFACE& other) : FRENTITYBASE(other) {}
inline FRCURVE::FRCURVE(const MOD_CURVE& other) : FRENTITYBASE(other) {}
inline MOD_BODY::MOD_BODY(const FRBODY& other) : FRENTITYBASE(other) {}
inline MOD_FACE::MOD_FACE(const FRFACE& other) : FRENTITYBASE(other) {}
inline MOD_LOOP::MOD_LOOP(const FRLOOP& other) : FRENTITYBASE(other) {}
inline MOD_COEDGE::MOD_COEDGE(const FRCOEDGE& other) : FRENTITYBASE(other) {}
inline MOD_EDGE::MOD_EDGE(const FREDGE& other) : FRENTITYBASE(other) {}
inline MOD_VERTEX::MOD_VERTEX(const FRVERTEX& other) : FRENTITYBASE(other) {}
inline MOD_SURFACE::MOD_SURFACE(const FRSURFACE& other) : FRENTITYBASE(other) {}
inline MOD_CURVE::MOD_CURVE(const FRCURVE& other) : FRENTITYBASE(other) {}

inline MOD_BODY MOD_FACE::GetBody() const {
  return body();
}
inline MOD_COEDGE MOD_COEDGE::GetPartner() const {
  return partner();
}
inline MOD_FACE MOD_COEDGE::GetFace() const {
  return owner_face();
}
inline MOD_FACE MOD_COEDGE::GetPartnerFace() const {
  return owner_face_partner();
}
