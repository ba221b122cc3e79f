#include <cstdlib>

#include "tests/support/temporary_folder.h"

namespace test {
namespace {

// Every test program keeps settings and records in a folder of its own: whoever runs it keeps his, and
// programs that run side by side don't meet. One that a test starts anew, such as a death test, shares that
// test's folder, as it may not live to clear up.
const bool has_own_settings = [] {
    constexpr const char* owned = "TEST_HAS_OWN_SETTINGS";
    if (std::getenv(owned)) return true;
    static const TemporaryFolder folder;
    setenv("XDG_DATA_HOME", folder.Path().c_str(), true);
    setenv(owned, "yes", true);
    return true;
}();

}  // namespace
}  // namespace test
