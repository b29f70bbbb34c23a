#pragma once

#include <utility>
#include <variant>

namespace Tessivar {

// A value, or the reason why there is none.
template <class T, class U>
class Either {
 public:
  static Either newWithValue(T value) { return Either(Content(std::in_place_index<0>, std::move(value))); }
  static Either newWithError(U error) { return Either(Content(std::in_place_index<1>, std::move(error))); }

  // One of these is none.
  const T* Value() const { return std::get_if<0>(&_content); }
  const U* Error() const { return std::get_if<1>(&_content); }
  bool HasError() const { return Error() != nullptr; }

 private:
  using Content = std::variant<T, U>;
  explicit Either(Content content) : _content(std::move(content)) {}

  Content _content;
};

}  // namespace Tessivar
