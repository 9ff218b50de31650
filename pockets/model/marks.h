#pragma once

#include "topology/attribute_type.h"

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

using McPocketMarks = AttributeType<McPocketAttrib>;

/// Entities that are marked already keep their mark. One that is gone ends the marking.
template <class Entities>
McPocketAttrib* Tag(const Entities& entities, McPocketMarks& kind, void* payload) {
  McPocketAttrib* last = nullptr;
  for (const auto& entity : entities) {
    last = kind.Find(entity);
    if (last) continue;
    last = kind.Attach(entity, payload);
    if (!last) return nullptr;
  }
  return last;
}

template <class Entities>
void Untag(const Entities& entities, const McPocketMarks& kind) {
  for (const auto& entity : entities) {
    const McPocketAttrib* const mark = kind.Find(entity);
    kind.Detach(entity);
    delete mark;
  }
}
