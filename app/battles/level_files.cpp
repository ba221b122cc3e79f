#include "app/battles/level_files.h"

#include <utility>

#include "engine/core/error.h"
#include "engine/core/text.h"
#include "engine/io/files.h"

namespace game {

ContentFiles LevelFilesIn(std::string folder) {
    return [folder = std::move(folder)](std::string_view path) {
        auto bytes = engine::ReadFile(engine::Concat(folder, '/', path));
        if (!bytes) engine::Throw(engine::ErrorKind::Io, engine::Concat("cannot read ", path));
        return *std::move(bytes);
    };
}

ContentFiles& LevelFiles() {
    static ContentFiles files = LevelFilesIn(".");
    return files;
}

}  // namespace game
