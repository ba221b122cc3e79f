#include <cstdio>
#include <exception>
#include <string>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/table_loaders.h"
#include "tools/pack_content/pack_content.h"

namespace {

constexpr const char* usage =
    "pack_content [--host URL] [--user-center URL] [--lobby ADDRESS:PORT] SOURCES FOLDER\n"
    "Packs the sources of tables and texts into a folder that any HTTP server can serve at the URL.\n";

// What only the client's own managers know: repeated ids, rows that must be there. They log what is wrong.
bool CanBeLoaded(const game::PackedContent& content) {
    bool good = true;
    for (const game::TableLoader& table : game::TableLoaders()) {
        if (table.manager().Read(content.Resource(table.file))) continue;
        std::fprintf(stderr, "%s: the client cannot load this table\n", std::string(table.file).c_str());
        good = false;
    }
    return good;
}

int Pack(const std::vector<std::string>& words) {
    game::HostSettings hosts;
    std::vector<std::string> folders;
    for (size_t i = 0; i < words.size(); ++i) {
        if (!words[i].starts_with("--")) {
            folders.push_back(words[i]);
            continue;
        }
        if (i + 1 == words.size() || !hosts.ReadOption(words[i], words[i + 1])) {
            folders.clear();
            break;
        }
        ++i;
    }
    if (folders.size() != 2) {
        std::fputs(usage, stderr);
        return 2;
    }
    const game::PackedContent content = game::PackContent(folders[0], hosts);
    for (const std::string& problem : content.problems) {
        std::fprintf(stderr, "%s/%s\n", folders[0].c_str(), problem.c_str());
    }
    if (!content.problems.empty() || !CanBeLoaded(content)) return 1;
    game::WriteFiles(content.files, folders[1]);
    return 0;
}

}  // namespace

int main(int count, char** words) {
    try {
        return Pack({words + 1, words + count});
    } catch (const std::exception& error) {
        std::fprintf(stderr, "pack_content: %s\n", error.what());
        return 1;
    }
}
