#pragma once

#include <atomic>

namespace Tessivar {

inline std::atomic<bool> isAuthoringTool{false};

// Whether this is a tool that edits the application's data, not the running application: nobody plays, and
// translations that wait for their translator are welcome.
inline bool IsAuthoringTool() { return isAuthoringTool; }
inline void SetIsAuthoringTool(bool value) { isAuthoringTool = value; }

}  // namespace Tessivar
