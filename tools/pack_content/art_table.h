#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "tools/pack_content/source.h"

namespace game {

// A square of a picture, in its pixels from the upper left corner.
struct ArtSquare {
    int x = 0;
    int y = 0;
    int size = 0;
};

// A row of art.tsv: which file of the art package serves for what.
struct ArtRow {
    int line = 0;
    std::string kind, key;
    std::string file;  // below the package's folder
    ArtSquare head;    // of heroes and enemies
};

// Rows that make no sense are left out, and named by line.
std::vector<ArtRow> ReadArtTable(std::string_view text, std::string_view file, Problems& problems);

// What becomes of a file.
struct ArtAsset {
    enum class Part {
        Whole,   // as it is
        Head,    // cut out, in the size of icons
        Inside,  // of an icon, without its painted frame
    };
    std::string bundle;
    std::string address;  // with the suffix of its file
    Part part = Part::Whole;
};
std::vector<ArtAsset> AssetsOf(const ArtRow& row);

}  // namespace game
