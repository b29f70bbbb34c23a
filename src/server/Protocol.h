#pragma once

#include <functional>
#include <optional>

#include "request.pb.h"

namespace Tessivar {

// What travels between the client and the game server, in the names of its schemas (src/protocol/).
namespace mm = com::velmarch::mm;
namespace async = com::velmarch::async;

// None: it worked. What else a completion is given is none whenever there is a code.
using OptionalErrorCode = std::optional<async::ErrorCode>;

}  // namespace Tessivar
