#pragma once

#include "fr/modeler.h"

/// Marks a face or an edge of a template. The marks travel to copies of a body.
class FR_API UdfAttribute : public MOD_ATTRIB {
 public:
  UdfAttribute(const MOD_ENT& entity, const MOD_ATTRIB_DEF& type, int kind = 3)
      : MOD_ATTRIB(entity, type), m_kind(kind) {}
  /// 0 on edges, 1 on faces.
  int GetKind() const { return m_kind; }

 private:
  int m_kind;
};

class FR_API UdfFaceAttribute : public UdfAttribute {
 public:
  UdfFaceAttribute(const MOD_ENT& face, const MOD_ATTRIB_DEF& type) : UdfAttribute(face, type, 1) {}
  MOD_ATTRIB* clone(bool split) const override;
};

class FR_API UdfEdgeAttribute : public UdfAttribute {
 public:
  UdfEdgeAttribute(const MOD_ENT& edge, const MOD_ATTRIB_DEF& type) : UdfAttribute(edge, type, 0) {}
  MOD_ATTRIB* clone(bool split) const override;
};

/// Null when the entity carries none.
FR_API UdfAttribute* QueryUdfAttibOnEntity(const MOD_ENT& entity);
// Null for a null entity.
FR_API UdfFaceAttribute* AttachUdfFaceAttrib(const FRFACE& face);
FR_API UdfEdgeAttribute* AttachUdfEdgeAttrib(const FREDGE& edge);
FR_API void RemoveUdfAttribOnEntity(const MOD_ENT& entity);
FR_API void RemoveUdfAttribsOnBody(const MOD_BODY& body);
FR_API void CleanUp_InitializeBody(const MOD_BODY& body);
