#include <filesystem>

#include "app/feature.h"
#include "app/films/avpk_sources.h"

namespace game {

namespace {

constexpr LaunchOption options[] = {{"--films", "FOLDER",
                                     "where films are for --screen and --scene; the game downloads them",
                                     [](const char* folder) {
                                         VideoAvpkSource::folder = std::filesystem::absolute(folder).string();
                                         return true;
                                     }}};

}  // namespace

namespace features {
extern const Feature films{.options = game::options};
}

}  // namespace game
