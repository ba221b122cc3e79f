#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "tools/pack_content/content_feature.h"
#include "tools/pack_content/source.h"

namespace game {

// A square of a picture, in its pixels from the upper left corner.
struct ArtSquare {
    int x = 0;
    int y = 0;
    int size = 0;
};

// A row of the art table: which file of the art package serves for what.
struct ArtRow {
    std::string place;  // "art.tsv:12"
    std::string kind, key;
    std::string file;  // below the package's folder
    ArtSquare head{};  // of heroes and enemies
};

// Of all parts of the table in the folder: art.tsv, art.tower.tsv... Rows that make no sense are left out,
// and named by line.
std::vector<ArtRow> ReadArtTables(const std::string& folder, Problems& problems);

struct ArtAsset {
    std::string bundle;
    std::string address;  // with the suffix of its file
    ArtKind::Part part = ArtKind::Part::Whole;
};
std::vector<ArtAsset> AssetsOf(const ArtRow& row);

}  // namespace game
