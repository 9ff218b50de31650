#pragma once

#include "modeler/records/records.h"

/// Appends copies of all faces, loops, coedges, edges and vertices of a body to another,
/// in the same order, with senses, tolerances and ranges. Geometry objects are shared.
/// Attributes travel as their classes say.
void CopyContents(const MDLBody* from, MDLBody* into);
/// The same without attributes.
void CopyShape(const MDLBody* from, MDLBody* into);

/// Appends a copy of one face with what bounds it, without attributes. Edges to other faces
/// are open.
void CopyFace(const MDLFace* face, MDLBody* into);
/// The same with some of its loops only.
void CopyFace(const MDLFace* face, const std::vector<const MDLLoop*>& loops, MDLBody* into);

/// Appends copies of some faces of a body, without attributes.
void CopyFaces(const std::vector<const MDLFace*>& faces, MDLBody* into);

/// Appends copies of some faces of a body as a piece cut off it, with the attributes that
/// follow one.
void CopyPart(const std::vector<const MDLFace*>& faces, MDLBody* into);
