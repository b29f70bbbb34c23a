#pragma once

#include <optional>
#include <utility>

namespace QuenlorNet::Utils {

// A value, or the reason why there is none.
template <class T, class U>
class Either {
 public:
  static Either newWithValue(T value) { return Either(std::move(value), std::nullopt); }
  static Either newWithError(U error) { return Either(std::nullopt, std::move(error)); }

  const std::optional<T>& Value() const { return _value; }
  const std::optional<U>& Error() const { return _error; }
  bool HasError() const { return _error.has_value(); }

 private:
  Either(std::optional<T> value, std::optional<U> error) : _value(std::move(value)), _error(std::move(error)) {}

  std::optional<T> _value;
  std::optional<U> _error;
};

}  // namespace QuenlorNet::Utils
