#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/bytes.h"
#include "engine/render/image.h"
#include "tools/pack_content/art_table.h"

namespace game {

struct PackedArt {
    std::map<std::string, engine::Bytes, std::less<>> files;  // bundles and their catalogue, by name
    std::vector<std::string> skipped;                         // why, a line for each
};

// Makes asset bundles of the files that the art table of the content names, below the folder of the art
// package. PackContent adds them to those of the content. What is missing or broken is skipped.
PackedArt PackArt(const std::string& content, const std::string& package);

// Cuts out a square and gives it another size. It lies inside the picture.
engine::Image CutOut(const engine::Image& picture, const ArtSquare& square, int size);

}  // namespace game
