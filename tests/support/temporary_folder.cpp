#include "tests/support/temporary_folder.h"

#include <cstdlib>
#include <filesystem>
#include <stdexcept>

namespace test {

TemporaryFolder::TemporaryFolder() : path_(std::filesystem::temp_directory_path() / "client-test-XXXXXX") {
    if (!mkdtemp(path_.data())) throw std::runtime_error("no folder for temporary files");
}

TemporaryFolder::~TemporaryFolder() {
    std::error_code ignored;
    std::filesystem::remove_all(path_, ignored);
}

}  // namespace test
