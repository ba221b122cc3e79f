#include "tests/support/temporary_folder.h"

#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <vector>

namespace test {

namespace {

void Remove(const std::string& folder) {
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);
}

// Preferences are saved once more when the process ends, which makes their folder anew.
struct FoldersOfThisProcess {
    ~FoldersOfThisProcess() {
        for (const std::string& path : paths) Remove(path);
    }
    std::vector<std::string> paths;
};

}  // namespace

TemporaryFolder::TemporaryFolder() : path_(std::filesystem::temp_directory_path() / "client-test-XXXXXX") {
    static FoldersOfThisProcess all;
    if (!mkdtemp(path_.data())) throw std::runtime_error("no folder for temporary files");
    all.paths.push_back(path_);
}

TemporaryFolder::~TemporaryFolder() {
    Remove(path_);
}

}  // namespace test
