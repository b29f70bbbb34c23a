/*
 * Groups two values of independent types, with open access to both.
 */
#pragma once

namespace Tessivar {

template <class T1, class T2>
struct Tuple {
  T1 Item1;
  T2 Item2;
};

}  // namespace Tessivar
