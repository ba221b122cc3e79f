#include "engine/render/icons.h"

#include <algorithm>
#include <fstream>
#include <iterator>

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/render/vector_shape.h"

namespace engine {

namespace {

constexpr float side = 512;

// In place of icons that are not there: gem, shield, drop, hexagon, star, crown.
constexpr std::string_view plain_shapes[] = {
    "M256 48L432 256 256 464 80 256z",
    "M256 48L432 112V256C432 360 352 432 256 464 160 432 80 360 80 256V112z",
    "M256 48C320 160 400 224 400 320A144 144 0 0 1 112 320C112 224 192 160 256 48z",
    "M256 48L436 152V360L256 464 76 360V152z",
    "M256 48L312 184 458 195 346 290 381 433 256 356 131 433 166 290 54 195 200 184z",
    "M64 400V144L170 250 256 96 342 250 448 144V400z",
};

// What says at a glance where a button leads, also without the file.
const std::map<std::string_view, std::string_view> own_shapes = {
    {"arrow-left", "M40 256L232 72V184H472V328H232V440z"},
    {"arrow-right", "M472 256L280 72V184H40V328H280V440z"},
    {"arrow-up", "M256 40L448 232H328V472H184V232H64z"},
    {"arrow-down", "M256 472L448 280H328V40H184V280H64z"},
    {"cross", "M116 68L256 208 396 68 444 116 304 256 444 396 396 444 256 304 116 444 68 396 208 256 68 116z"},
};

}  // namespace

Icons::Icons() : paths_(own_shapes) {}

Icons& Icons::Shared() {
    static Icons& icons = *new Icons;
    return icons;
}

bool Icons::Load(const std::string& file) {
    std::ifstream stream(file, std::ios::binary);
    if (!stream) {
        LogWarning("No icons in ", file, ": plain shapes take their place");
        return false;
    }
    text_.assign(std::istreambuf_iterator<char>(stream), {});
    paths_ = own_shapes;
    pictures_.clear();
    std::string_view left = text_;
    while (!left.empty()) {
        const std::string_view line = left.substr(0, left.find('\n'));
        left.remove_prefix(std::min(left.size(), line.size() + 1));
        const size_t space = line.find(' ');
        if (space != std::string_view::npos) paths_.emplace(line.substr(0, space), line.substr(space + 1));
    }
    return true;
}

const GlyphPicture& Icons::Find(std::string_view name, int size) {
    const std::pair key(size, std::string(name));
    const auto present = pictures_.find(key);
    if (present != pictures_.end()) return present->second;
    const std::vector<uint8_t> coverage = Fill(name, size);
    GlyphPicture picture;
    if (!coverage.empty()) picture = GlyphAtlas::Shared().Add(size, size, coverage);
    return pictures_.emplace(key, picture).first->second;
}

std::vector<uint8_t> Icons::Fill(std::string_view name, int size) const {
    const auto path = paths_.find(name);
    const std::string_view shape =
        path != paths_.end() ? path->second : plain_shapes[StableHash(name) % std::size(plain_shapes)];
    return FillPath(shape, side, size);
}

float Icons::EmptyBelow(std::string_view name) const {
    constexpr int size = 64;
    const std::vector<uint8_t> coverage = Fill(name, size);
    const auto lowest =
        std::find_if(coverage.begin(), coverage.end(), [](uint8_t amount) { return amount > 127; });
    if (lowest == coverage.end()) return 0;
    return static_cast<float>((lowest - coverage.begin()) / size) / size;
}

}  // namespace engine
