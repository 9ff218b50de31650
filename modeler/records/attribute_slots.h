#pragma once

#include <memory>
#include <vector>

class MOD_ATTRIB;
class MOD_ATTRIB_DEF;
struct MDLEntity;

/// The attributes on one entity, newest last. Two stand in the record itself, since
/// finding one is among the most frequent questions and most entities carry few.
class AttributeSlots {
 public:
  AttributeSlots() = default;
  AttributeSlots(const AttributeSlots&) = delete;
  AttributeSlots& operator=(const AttributeSlots&) = delete;

  bool empty() const { return m_count == 0; }
  MOD_ATTRIB* Newest(const MOD_ATTRIB_DEF* type) const;
  void Attach(MOD_ATTRIB* attrib, const MOD_ATTRIB_DEF* type);
  void Detach(const MOD_ATTRIB* attrib);
  void DetachAll(const MOD_ATTRIB_DEF* type);
  /// Deletes every attribute, as when the body ends. The caller holds the entity, which these kept.
  void DeleteAll();
  /// Hang on the other entity whatever travels to a copied body, or to a piece cut off.
  void CopyTo(MDLEntity* copy) const { CloneTo(copy, false); }
  void SplitTo(MDLEntity* piece) const { CloneTo(piece, true); }

 private:
  struct Slot {
    const MOD_ATTRIB_DEF* type = nullptr;
    MOD_ATTRIB* attrib = nullptr;
  };
  Slot& At(int i) { return i < 2 ? m_inline[i] : (*m_more)[static_cast<std::size_t>(i - 2)]; }
  void CloneTo(MDLEntity* other, bool split) const;
  const Slot& At(int i) const { return const_cast<AttributeSlots*>(this)->At(i); }

  int m_count = 0;
  Slot m_inline[2];
  std::unique_ptr<std::vector<Slot>> m_more;
};
