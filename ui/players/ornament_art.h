#pragma once

#include <string>
#include <string_view>

#include "engine/ui/graphic.h"

namespace game {

struct PlayWithOrnament;

// Stands in for the missing art of an ornament: the icon that its address names, in its own colour.
struct OrnamentArt {
    static OrnamentArt Of(const PlayWithOrnament& ornament);

    void Paint(const engine::Sheet& sheet, const engine::Rect& place) const;
    // Paints the frame behind and around a face, whose place is that of `sheet`. A small face has none.
    void PaintFrame(const engine::Sheet& sheet) const;

    bool operator==(const OrnamentArt&) const = default;

    std::string icon;  // empty: none
    engine::Color color;
    bool has_picture = false;  // the ornament has art of its own
};

// Reads a colour such as "ffc04a" from a table; `otherwise` for any other text, such as "-1".
engine::Color ColorFrom(std::string_view text, const engine::Color& otherwise);

// Registers the templates of moving ornaments by their addresses: a frame turns around a face, others float
// in their place. "ui_prefabs/frame/ff7a3c/fire-ring" is the icon fire-ring in that colour.
void DefineMovingOrnaments();

}  // namespace game
