#pragma once

#include <string>
#include <string_view>

#include "engine/ui/graphic.h"

namespace game {

struct PlayWithOrnament;

// What stands in for the art of an ornament: the icon that its address names, in its own colour.
struct OrnamentArt {
    static OrnamentArt Of(const PlayWithOrnament& ornament);

    void Paint(const engine::Sheet& sheet, const engine::Rect& place) const;
    // Behind a face, whose place this is, and beyond it. A small one has no room for it.
    void PaintFrame(const engine::Sheet& sheet) const;

    bool operator==(const OrnamentArt&) const = default;

    std::string icon;  // empty: none
    engine::Color color;
    bool has_picture = false;  // there is real art
};

// "ffc04a" in a table. What is no colour, such as "-1", is the other one.
engine::Color ColorFrom(std::string_view text, const engine::Color& otherwise);

// Those that move, by the addresses of their effects: a frame turns about a face, others float in their
// place. "ui_prefabs/frame/ff7a3c/fire-ring" is such an icon in that colour.
void DefineMovingOrnaments();

}  // namespace game
