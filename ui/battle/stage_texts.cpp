#include "ui/battle/stage_texts.h"

#include <functional>
#include <iterator>
#include <utility>

namespace game {

const engine::TextBlock& StageTexts::Find(std::string_view text, const engine::TextStyle& style,
                                          float width) {
    const size_t hash = std::hash<std::string_view>()(text);
    const auto [first, last] = lines_.equal_range(hash);
    for (auto known = first; known != last; ++known) {
        Line& line = known->second;
        if (line.text != text || line.style != style || line.width != width) continue;
        line.is_shown = true;
        return line.block;
    }
    const engine::TextBlock block(text, style, {.width = width, .lines = 1});
    return lines_.emplace(hash, Line{std::string(text), style, width, block})->second.block;
}

void StageTexts::BeginFrame() {
    for (auto line = lines_.begin(); line != lines_.end();)
        line = std::exchange(line->second.is_shown, false) ? std::next(line) : lines_.erase(line);
}

}  // namespace game
