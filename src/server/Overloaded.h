#pragma once

namespace Tessivar {

// One handler made of several, each for a kind of answer of its own.
template <class... Handlers>
struct Overloaded : Handlers... {
  using Handlers::operator()...;
};
template <class... Handlers>
Overloaded(Handlers...) -> Overloaded<Handlers...>;

}  // namespace Tessivar
