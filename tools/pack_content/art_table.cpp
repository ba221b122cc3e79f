/*
 * Reads the art tables of a folder and tells which assets a row yields. ReadArtTables hands one
 * file after another to ReadArtTable, which keeps the good rows and reports the others to Problems
 * by file and line. Which kinds exist is decided by the families in ContentFeatures. AssetsOf asks
 * them again for bundles and addresses, so it expects rows whose kind was accepted here.
 */
#include "tools/pack_content/art_table.h"

#include <algorithm>
#include <set>

#include "engine/core/text.h"
#include "engine/io/files.h"

namespace game {

namespace {

using Part = ArtKind::Part;

// The reader takes cells by their number, so this order and the indices in ReadArtTable and
// ReadSquare belong together. The last three columns aren't read, but their tabs must be there.
constexpr std::string_view head_line = "kind\tkey\tfile\tx\ty\tsize\tquality\tname\tnote";
constexpr size_t columns = 9;

// One name can stand for several assets: "hero" gives a portrait, an icon and a card. An empty
// answer means that no family knows the kind.
std::vector<ArtKind> KindsOf(std::string_view name) {
    std::vector<ArtKind> kinds;
    for (const ContentFeature* const family : ContentFeatures()) {
        for (const ArtKind& kind : family->art) {
            if (kind.kind == name) kinds.push_back(kind);
        }
    }
    return kinds;
}

// Keeps empty parts: "a,,b" gives three, and an empty text gives one empty part. The parts are
// views into the text, which has to outlive them.
std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    for (size_t end = 0; end != std::string_view::npos;) {
        end = text.find(separator);
        parts.push_back(text.substr(0, end));
        if (end != std::string_view::npos) text.remove_prefix(end + 1);
    }
    return parts;
}

// The key becomes a piece of an address in AssetsOf, so it can't hold a slash, a dot or a star.
bool IsKey(std::string_view key) {
    const auto fits = [](char c) { return (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') || c == '_'; };
    return !key.empty() && std::all_of(key.begin(), key.end(), fits);
}

// It leads nowhere but below the folder of the package.
bool IsInside(std::string_view path) {
    const std::vector<std::string_view> names = Split(path, '/');
    return std::all_of(names.begin(), names.end(),
                       [](std::string_view name) { return engine::IsPlainFileName(std::string(name)); });
}

bool HasHead(const std::vector<ArtKind>& kinds) {
    return std::ranges::any_of(kinds, [](const ArtKind& kind) { return kind.part == Part::Head; });
}

// Needs a row with all its columns. Whether the square fits into the picture can't be known here;
// CutFile finds out after decoding.
bool ReadSquare(const std::vector<std::string_view>& cells, ArtSquare& square) {
    return engine::ParseNumber(cells[3], square.x) && engine::ParseNumber(cells[4], square.y) &&
           engine::ParseNumber(cells[5], square.size) && square.x >= 0 && square.y >= 0 && square.size > 0;
}

using KnownRows = std::set<std::pair<std::string, std::string>>;  // kind and key

void ReadArtTable(std::string_view text, std::string_view file, KnownRows& known, std::vector<ArtRow>& rows,
                  Problems& problems) {
    int number = 0;
    for (std::string_view line : Split(text, '\n')) {
        // Empty lines count too, so the number is the one an editor shows.
        ++number;
        if (number == 1) {
            // A wrong first line is reported, yet the rows below it are still read.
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
        ArtRow row{.place = engine::Concat(file, ":", number),
                   .kind = std::string(cells[0]),
                   .key = std::string(cells[1]),
                   .file = std::string(cells[2])};
        // The first check that fails is the one reported. Adding to known comes last, so a row
        // rejected for another reason doesn't block a later, correct row with the same kind and
        // key.
        const std::vector<ArtKind> kinds = KindsOf(row.kind);
        if (kinds.empty()) {
            complain(engine::Concat("there is no kind ", row.kind));
        } else if (!IsKey(row.key)) {
            complain(engine::Concat("the key may have small letters, digits and _: ", row.key));
        } else if (!IsInside(row.file)) {
            complain(engine::Concat("is no file of the package: ", row.file));
        } else if (HasHead(kinds) && !ReadSquare(cells, row.head)) {
            // Kinds without a Head part never get here, and their x, y and size may hold anything.
            complain("needs x, y and size of the head");
        } else if (!known.emplace(row.kind, row.key).second) {
            complain(engine::Concat("is there already: ", row.kind, " ", row.key));
        } else {
            rows.push_back(std::move(row));
        }
    }
}

}  // namespace

std::vector<ArtRow> ReadArtTables(const std::string& folder, Problems& problems) {
    std::vector<ArtRow> rows;
    // Shared by all files of the folder, so a kind and key that stand in art.tsv are refused in
    // art.tower.tsv.
    KnownRows known;
    for (const std::string& file : engine::ListFiles(folder)) {
        if (!file.starts_with("art.") || !file.ends_with(".tsv")) continue;
        const std::string text = engine::ReadTextFile(engine::Concat(folder, "/", file)).value_or("");
        ReadArtTable(text, file, known, rows, problems);
    }
    return rows;
}

// For the kind "hero", the key "7" and the file "pics/a.jpg" this gives hero/7/portrait.jpg,
// hero/7/icon.png and hero/7/card.png.
std::vector<ArtAsset> AssetsOf(const ArtRow& row) {
    std::vector<ArtAsset> assets;
    for (const ArtKind& kind : KindsOf(row.kind)) {
        std::string address(kind.address);
        // Each address in the families must contain a star; without one, replace would throw.
        address.replace(address.find('*'), 1, row.key);
        const size_t dot = row.file.rfind('.');
        const bool is_copied = kind.part == Part::Whole && dot != std::string::npos;
        // Parts that are cut out are encoded as PNG, whatever the file was; a whole file keeps its
        // suffix.
        address += is_copied ? row.file.substr(dot) : ".png";
        assets.push_back({std::string(kind.bundle), std::move(address), kind.part});
    }
    return assets;
}

}  // namespace game
