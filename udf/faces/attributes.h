#pragma once

#include "fr/udf/attributes.h"

/// On the faces and edges of a copied body: what each was copied from.
class PartlinkAttrib : public MOD_ATTRIB {
 public:
  using MOD_ATTRIB::MOD_ATTRIB;
  MOD_ATTRIB* clone(bool split) const override;

  MOD_ENT source;
};

MOD_BODY CopyBodyWithPartLinks(const MOD_BODY& body);
// Null when the entity has no link.
MOD_FACE GetPartLinkFace(const MOD_FACE& face);
MOD_EDGE GetPartLinkEdge(const MOD_EDGE& edge);
void RemovePartLinks(const MOD_BODY& body);

/// The attribute types of the module, which the session defines and removes.
void DefineUdfAttributeTypes(const MOD_ENT& anchor);
void RemoveUdfAttributeTypes();
