#pragma once

#include "cfl/interface/attribute_types.h"
#include "fr/modeler.h"

/// A mark by which a face or an edge knows what it belongs to: names an object that it does not own.
/// An entity keeps its first mark of a kind.
class McPocketAttrib : public MOD_ATTRIB {
 public:
  McPocketAttrib(const MOD_ENT& entity, const MOD_ATTRIB_DEF& type, void* payload)
      : MOD_ATTRIB(entity, type), m_payload(payload) {}
  ~McPocketAttrib() override;
  void* GetPayload() const { return m_payload; }

 private:
  void* m_payload;
};

inline McPocketAttrib* MarkOf(const MOD_ENT& entity, const CflAttribTypeHandle& kind) {
  return static_cast<McPocketAttrib*>(MOD_ATTRIB::find_attrib(entity, kind.Get()));
}

/// Entities that are marked already keep their mark. One that is gone ends the marking.
template <class Entities>
McPocketAttrib* Tag(const Entities& entities, CflAttribTypeHandle& kind, void* payload) {
  McPocketAttrib* last = nullptr;
  for (const auto& entity : entities) {
    last = MarkOf(entity, kind);
    if (last) continue;
    if (entity.isNULL()) return nullptr;
    kind.Define(entity);
    last = new McPocketAttrib(entity, *kind.Get(), payload);
  }
  return last;
}

template <class Entities>
void Untag(const Entities& entities, const CflAttribTypeHandle& kind) {
  for (const auto& entity : entities) {
    const McPocketAttrib* const mark = MarkOf(entity, kind);
    MOD_ATTRIB::cleanup_attrib(entity, kind.Get());
    delete mark;
  }
}
