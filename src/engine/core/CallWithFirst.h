#pragma once

#include <cstddef>
#include <tuple>
#include <type_traits>
#include <utility>

namespace Engine {

// Calls a function with as many of the arguments, from the first, as it takes. The tuple holds references.
template <size_t Count, class F, class... Args>
void CallWithFirst(F& function, std::tuple<Args...>&& args) {
  [&]<size_t... I>(std::index_sequence<I...>) {
    if constexpr (std::is_invocable_v<F&, std::tuple_element_t<I, std::tuple<Args...>>...>) {
      function(std::get<I>(std::move(args))...);
    } else {
      static_assert(Count > 0, "this handler takes other arguments than it is given");
      if constexpr (Count > 0) CallWithFirst<Count - 1>(function, std::move(args));
    }
  }
  (std::make_index_sequence<Count>());
}

}  // namespace Engine
