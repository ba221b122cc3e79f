#include "tools/pack_content/art_table.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <set>

#include "engine/core/text.h"
#include "engine/io/files.h"

namespace game {

namespace {

using Part = ArtAsset::Part;

constexpr std::string_view head_line = "kind\tkey\tfile\tx\ty\tsize\tquality\tname\tnote";
constexpr size_t columns = 9;

// What each kind is packed as, and where: "*" is the key.
constexpr struct {
    std::string_view kind, bundle, address;
    Part part;
} kinds[] = {
    {"hero", "heroes", "hero/*/portrait", Part::Whole},
    {"hero", "heads", "hero/*/icon", Part::Head},
    {"hero", "heads", "hero/*/card", Part::Head},
    {"enemy", "enemies", "enemy/*/portrait", Part::Whole},
    {"enemy", "heads", "enemy/*/icon", Part::Head},
    {"equipment", "icons", "equipment/*", Part::Inside},
    {"skill", "icons", "skill/*", Part::Inside},
    {"backdrop", "backdrops", "backdrop/*", Part::Whole},
    {"sound", "sounds", "sound/*", Part::Whole},
    {"music", "music", "sound/*", Part::Whole},
};

std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    for (size_t end = 0; end != std::string_view::npos;) {
        end = text.find(separator);
        parts.push_back(text.substr(0, end));
        if (end != std::string_view::npos) text.remove_prefix(end + 1);
    }
    return parts;
}

bool IsKey(std::string_view key) {
    const auto fits = [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') || c == '_';
    };
    return !key.empty() && std::all_of(key.begin(), key.end(), fits);
}

// It leads nowhere but below the folder of the package.
bool IsInside(std::string_view path) {
    const std::vector<std::string_view> names = Split(path, '/');
    return std::all_of(names.begin(), names.end(),
                       [](std::string_view name) { return engine::IsPlainFileName(std::string(name)); });
}

bool HasHead(std::string_view kind) {
    return std::any_of(std::begin(kinds), std::end(kinds),
                       [&](const auto& row) { return row.kind == kind && row.part == Part::Head; });
}

bool ReadSquare(const std::vector<std::string_view>& cells, ArtSquare& square) {
    return engine::ParseNumber(cells[3], square.x) && engine::ParseNumber(cells[4], square.y) &&
           engine::ParseNumber(cells[5], square.size) && square.x >= 0 && square.y >= 0 && square.size > 0;
}

}  // namespace

std::vector<ArtRow> ReadArtTable(std::string_view text, std::string_view file, Problems& problems) {
    std::vector<ArtRow> rows;
    std::set<std::pair<std::string, std::string>> known;
    int number = 0;
    for (std::string_view line : Split(text, '\n')) {
        ++number;
        if (number == 1) {
            if (line != head_line) problems.Add({file, number}, "", engine::Concat("must be: ", head_line));
            continue;
        }
        if (line.empty()) continue;
        const std::vector<std::string_view> cells = Split(line, '\t');
        const auto complain = [&](std::string_view what) { problems.Add({file, number}, "", what); };
        if (cells.size() != columns) {
            complain(engine::Concat("has ", cells.size(), " columns in place of ", columns));
            continue;
        }
        ArtRow row{number, std::string(cells[0]), std::string(cells[1]), std::string(cells[2]), {}};
        const bool is_known = std::any_of(std::begin(kinds), std::end(kinds),
                                          [&](const auto& kind) { return kind.kind == row.kind; });
        if (!is_known) {
            complain(engine::Concat("there is no kind ", row.kind));
        } else if (!IsKey(row.key)) {
            complain(engine::Concat("the key may have small letters, digits and _: ", row.key));
        } else if (!IsInside(row.file)) {
            complain(engine::Concat("is no file of the package: ", row.file));
        } else if (HasHead(row.kind) && !ReadSquare(cells, row.head)) {
            complain("needs x, y and size of the head");
        } else if (!known.emplace(row.kind, row.key).second) {
            complain(engine::Concat("is there already: ", row.kind, " ", row.key));
        } else {
            rows.push_back(std::move(row));
        }
    }
    return rows;
}

std::vector<ArtAsset> AssetsOf(const ArtRow& row) {
    std::vector<ArtAsset> assets;
    for (const auto& kind : kinds) {
        if (kind.kind != row.kind) continue;
        std::string address(kind.address);
        address.replace(address.find('*'), 1, row.key);
        const size_t dot = row.file.rfind('.');
        const bool is_copied = kind.part == Part::Whole && dot != std::string::npos;
        address += is_copied ? row.file.substr(dot) : ".png";
        assets.push_back({std::string(kind.bundle), std::move(address), kind.part});
    }
    return assets;
}

}  // namespace game
