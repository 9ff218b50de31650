#pragma once

#include "modeler/booleans/operand.h"

/// What writing a result has changed.
struct Rewritten {
  std::vector<MDLFace*> touched;  // surviving faces with another boundary, in the body's order
  double volume = 0;              // that a solid has gained
};

/// Makes the body what an algorithm made of it. Whatever the history finds again keeps its
/// record, a split entity on its largest piece; faces whose boundary is as it was are not
/// written at all. Faces and loops that did not go in stay as they are.
///
/// The tool's faces become new ones of the body; `turned`, with their other side out, as
/// those that cut do. Call it inside an EditScope, and keep that only when the answer is
/// true.
bool WriteBack(const Operand& body, const Outcome& outcome, const Operand* tool, bool turned, Rewritten& rewritten);

/// The same for an algorithm that divides the body's faces on purpose. `pieces` gets the new ones.
bool WriteImprint(const Operand& body, const Outcome& outcome, MODENT_LIST& pieces);
