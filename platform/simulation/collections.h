#pragma once
// What the records and rules of a match may use in place of the standard containers: nothing here allocates.

#include <memory>
#include <span>
#include <type_traits>
#include <utility>

namespace simulation {

namespace detail {
[[noreturn]] void ThrowIndexOutOfRange();
}

template <class T, int Capacity>
struct FixedArray {
  T items[Capacity];

  static constexpr int Size() { return Capacity; }
  constexpr T& operator[](int index) {
    if (static_cast<unsigned>(index) >= static_cast<unsigned>(Capacity)) detail::ThrowIndexOutOfRange();
    return items[index];
  }
  constexpr const T& operator[](int index) const { return const_cast<FixedArray&>(*this)[index]; }
  constexpr T* begin() { return items; }
  constexpr T* end() { return items + Capacity; }
  constexpr const T* begin() const { return items; }
  constexpr const T* end() const { return items + Capacity; }
  friend constexpr bool operator==(const FixedArray&, const FixedArray&) = default;
};

template <class... T>
struct TypeList {};

// A callable that is used during the call only; it does not own what it calls. One without a target is false.
template <class Signature>
class FunctionRef;

template <class Result, class... A>
class FunctionRef<Result(A...)> {
 public:
  FunctionRef() = default;

  template <class Callable>
  requires(!std::is_same_v<std::remove_cvref_t<Callable>, FunctionRef> &&
           std::is_invocable_r_v<Result, Callable&, A...>) FunctionRef(Callable&& callable) {
    if constexpr (std::is_function_v<std::remove_reference_t<Callable>>) {
      m_target = reinterpret_cast<void*>(&callable);
      m_call = [](void* target, A... a) -> Result {
        return reinterpret_cast<std::remove_reference_t<Callable>*>(target)(std::forward<A>(a)...);
      };
    } else {
      m_target = const_cast<void*>(static_cast<const void*>(std::addressof(callable)));
      m_call = [](void* target, A... a) -> Result {
        return (*static_cast<std::remove_reference_t<Callable>*>(target))(std::forward<A>(a)...);
      };
    }
  }

  explicit operator bool() const { return m_call != nullptr; }
  Result operator()(A... a) const { return m_call(m_target, std::forward<A>(a)...); }

 private:
  void* m_target = nullptr;
  Result (*m_call)(void*, A...) = nullptr;
};

// An insertion sort, because the library's sort may order equal elements differently on another device. Contradictory
// comparisons give some order, never an access outside.
template <class Items, class Less>
void SortStable(Items&& sorted, Less less) {
  std::span items(sorted);
  for (std::size_t i = 1; i < items.size(); ++i) {
    auto item = std::move(items[i]);
    std::size_t at = i;
    for (; at > 0 && less(std::as_const(item), std::as_const(items[at - 1])); --at) {
      items[at] = std::move(items[at - 1]);
    }
    items[at] = std::move(item);
  }
}

}  // namespace simulation
