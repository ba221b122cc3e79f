/*
 * Turns the rows of the art tables into asset bundles with a catalogue. PackArt reads the file of
 * a row, makes the parts that its assets ask for, and gathers the bytes by bundle and address;
 * packing starts when all rows are done. Parts that aren't whole go through CutFile, which
 * decodes, cuts, scales and encodes again. A row that fails leaves a line in skipped, and the work
 * goes on with the next.
 */
#include "tools/pack_art/pack_art.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/core/text.h"
#include "engine/io/files.h"
#include "tools/pack_content/asset_bundle.h"

namespace game {

namespace {

constexpr int head_size = 128;
// Covers the pixels 4 to 55 in both directions, so a picture needs at least 56 x 56. It's cut to
// its own size and thus not scaled.
constexpr ArtSquare inside_frame = {4, 4, 52};

// The sums are made in 64 bits because x and size come from a table and could overflow an int.
// That x and y aren't negative is up to the caller; ReadSquare sees to it for heads.
bool Holds(const engine::Image& picture, const ArtSquare& square) {
    return square.x + int64_t{square.size} <= picture.width &&
           square.y + int64_t{square.size} <= picture.height;
}

// Answers nothing when the picture is broken or too small.
std::optional<engine::Bytes> CutFile(engine::ByteView file, const ArtSquare& square, int size) {
    const std::optional<engine::Image> picture = engine::DecodeImage(file);
    if (!picture || !Holds(*picture, square)) return std::nullopt;
    return engine::EncodePng(CutOut(*picture, square, size));
}

bool IsPicture(std::string_view address) {
    return address.ends_with(".png") || address.ends_with(".jpg");
}

}  // namespace

// Lays a grid of size x size over the square and averages the old pixels below each cell by the
// area covered. From 192 to 128 the step is 1.5: new column 1 covers 1.5 to 3, which is half of
// old column 1 and all of column 2.
engine::Image CutOut(const engine::Image& picture, const ArtSquare& square, int size) {
    engine::Image result(size, size);
    const float step = static_cast<float>(square.size) / static_cast<float>(size);
    // Rows of an image count from the bottom, those of the square from the top. With height 100, y
    // 10 and size 40 the lowest row of the square is 50.
    const int bottom = picture.height - square.y - square.size;
    // Each new pixel is the average of what it covers. What is transparent has no colour.
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            const float left = static_cast<float>(x) * step;
            const float low = static_cast<float>(y) * step;
            float red = 0, green = 0, blue = 0, opacity = 0, area = 0;
            // The test against square.size keeps a rounding error in low + step from reaching a
            // row outside the square.
            for (int row = static_cast<int>(low); static_cast<float>(row) < low + step && row < square.size;
                 ++row) {
                const float height = std::min(low + step, static_cast<float>(row + 1)) -
                                     std::max(low, static_cast<float>(row));
                for (int column = static_cast<int>(left);
                     static_cast<float>(column) < left + step && column < square.size; ++column) {
                    const float width = std::min(left + step, static_cast<float>(column + 1)) -
                                        std::max(left, static_cast<float>(column));
                    const engine::Pixel& pixel = picture.At(square.x + column, bottom + row);
                    const float covered = width * height;
                    // Colours count by opacity as well as area. A red pixel with alpha 255 beside
                    // a transparent one gives full red with alpha 128, not a darker red.
                    const float weight = covered * static_cast<float>(pixel.a);
                    area += covered;
                    opacity += weight;
                    red += weight * static_cast<float>(pixel.r);
                    green += weight * static_cast<float>(pixel.g);
                    blue += weight * static_cast<float>(pixel.b);
                }
            }
            // Nothing visible below this cell: the division by opacity must not happen, and the
            // pixel stays as Image made it.
            if (opacity <= 0) continue;
            const auto byte = [](float value) { return static_cast<uint8_t>(std::lround(value)); };
            result.At(x, y) = {byte(red / opacity), byte(green / opacity), byte(blue / opacity),
                               byte(opacity / area)};
        }
    }
    return result;
}

PackedArt PackArt(const std::string& content, const std::string& package) {
    PackedArt art;
    Problems problems;
    const std::vector<ArtRow> rows = ReadArtTables(content, problems);
    art.skipped = problems.Lines();
    // By bundle, then by address. Both maps are sorted, so the order of the rows doesn't change
    // the order of packing.
    std::map<std::string, std::map<std::string, engine::Bytes>> bundles;
    for (const ArtRow& row : rows) {
        const auto skip = [&](std::string_view why) {
            art.skipped.push_back(engine::Concat(row.place, ": ", row.file, " ", why));
        };
        const std::optional<engine::Bytes> file = engine::ReadFile(engine::Concat(package, "/", row.file));
        if (!file) {
            skip("isn't there");
            continue;
        }
        // Keeps each part once for this row. A hero has three assets but two parts: icon and card
        // are both Head, so the second takes the cut of the first.
        std::map<ArtKind::Part, std::optional<engine::Bytes>> parts;
        for (const ArtAsset& asset : AssetsOf(row)) {
            auto [part, is_new] = parts.try_emplace(asset.part);
            if (is_new && asset.part == ArtKind::Part::Whole) {
                // The picture is decoded merely to see whether it can be; the bytes go in as they
                // are. Other files, such as sounds, aren't tested.
                if (!IsPicture(asset.address) || engine::DecodeImage(*file)) part->second = *file;
            } else if (is_new) {
                const bool is_head = asset.part == ArtKind::Part::Head;
                part->second = is_head ? CutFile(*file, row.head, head_size)
                                       : CutFile(*file, inside_frame, inside_frame.size);
            }
            // Parts that worked are packed even if another part of the row failed: a portrait goes
            // in although the head's square lies outside the picture.
            if (part->second) bundles[asset.bundle][asset.address] = *part->second;
        }
        // One line for the row, however many of its parts are empty.
        if (std::any_of(parts.begin(), parts.end(), [](const auto& part) { return !part.second; })) {
            skip("is broken, or smaller than the part that's wanted");
        }
    }
    AssetCatalogueVO catalogue;
    for (const auto& [name, files] : bundles) {
        engine::Bytes packed;
        catalogue.bundles.push_back(PackAssets("art_" + name, files, packed));
        // PackAssets makes the final name from the packed bytes, so the key is known only now, and
        // the bytes may be moved away only after it.
        art.files[catalogue.bundles.back().name] = std::move(packed);
    }
    art.files[std::string(art_catalogue)] = CatalogueFile(catalogue);
    return art;
}

}  // namespace game
