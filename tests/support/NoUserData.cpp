// Linked into every program of the tests and benchmarks, so that none touches the user's own data: without a
// TestFolder, whatever reads or writes there fails with an error in the log.
#include <cstdlib>

namespace {

[[maybe_unused]] const int kNowhere = setenv("XDG_DATA_HOME", "/dev/null", 1);

}  // namespace
