#pragma once

#include <memory>

#include "fr/export.h"
#include "fr/foundation/list.h"

/// Tells others whether its owner still lives. A copy has a life of its own.
class FR_API FRLifeline {
 public:
  FRLifeline() = default;
  FRLifeline(const FRLifeline&) {}
  FRLifeline& operator=(const FRLifeline&) { return *this; }
  ~FRLifeline() {
    if (m_lives) *m_lives = false;
  }

  std::shared_ptr<const bool> Watch() const {
    if (!m_lives) m_lives = std::make_shared<bool>(true);
    return m_lives;
  }

 private:
  mutable std::shared_ptr<bool> m_lives;  // made for the first that watches
};

/// Refers to somebody else's feature, chain or cluster, and to nothing once that has been deleted.
template <class T>
class FRWatched {
 public:
  FRWatched() = default;
  FRWatched(T* object) : m_object(object) {
    if (object) m_lives = object->Lifeline().Watch();
  }

  T* Get() const { return m_lives && *m_lives ? m_object : nullptr; }
  /// Not the object's address, which a later object may get.
  void* data() const { return const_cast<bool*>(m_lives.get()); }

 private:
  T* m_object = nullptr;
  std::shared_ptr<const bool> m_lives;
};

/// Objects of others in order. Those that have been deleted are no longer among them.
template <class T>
class FRWatchedList {
 public:
  FRWatchedList() = default;
  FRWatchedList(const AFRList<T*>& objects) {
    for (T* object : objects) Append(object);
  }

  void Append(T* object) {
    if (object) m_objects.Append(object);
  }
  void AddUnique(T* object) {
    if (object) m_objects.AddUnique(object);
  }
  AFRList<T*> Living() const {
    AFRList<T*> living;
    for (const FRWatched<T>& watched : m_objects)
      if (T* object = watched.Get()) living.Append(object);
    return living;
  }

 private:
  AFRList<FRWatched<T>> m_objects;
};
