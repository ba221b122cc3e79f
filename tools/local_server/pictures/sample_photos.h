#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/image.h"

namespace game {

// Photos for the walls of sample players. Each shows an evening above the hills, in other colours.
struct SamplePhotos {
    static constexpr int32_t most = 5;
    static constexpr std::string_view small = ".small";  // behind the name of a picture

    static int32_t CountOf(int32_t player);
    static std::string NameOf(int32_t player, int32_t place);
    static bool Has(const std::string& name) { return SeedOf(name) != 0; }
    // Paths of all photos and their small versions.
    static std::vector<std::string> Paths();
    static std::string FileOf(const std::string& path);

  private:
    static int32_t SeedOf(const std::string& name);  // 0: there is none
    static engine::Image Paint(int32_t seed, int size);
};

}  // namespace game
