#pragma once

#include <cstdint>
#include <type_traits>

/// The key under which lists and maps index a pointer (itself) or a number.
template <class T>
struct voidkey {
  static void* Key(const T& element) {
    if constexpr (std::is_pointer_v<T>) {
      return const_cast<void*>(static_cast<const void*>(element));
    } else {
      // The table expects keys as far apart as objects are; neighbouring numbers would pile up.
      constexpr std::intptr_t kSpacing = 16;
      return reinterpret_cast<void*>(static_cast<std::intptr_t>(element) * kSpacing);
    }
  }
};

/// The key of an entity handle: the entity, so that two handles of one entity have one key.
template <class Handle>
struct FRVirtualvoidkey {
  static void* Key(const Handle& element) { return element.data(); }
};

template <class T>
using FRKeyOf = std::conditional_t<std::is_class_v<T>, FRVirtualvoidkey<T>, voidkey<T>>;
