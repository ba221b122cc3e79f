#include "ui/battle/units/speech_bubble.h"

#include <algorithm>

#include "engine/render/display.h"
#include "engine/render/paint_list.h"
#include "ui/battle/stage_part.h"

namespace game {

using engine::Vec2;

bool DrawSpeech(const StageFrame& frame, Vec2 head, const std::string& text, float seconds,
                float seconds_shown) {
    constexpr engine::Color paper = engine::Hex(0xf7f3e8), ink = engine::Hex(0x2a3346);
    if (seconds > seconds_shown) return false;
    const float point = frame.point;
    const float shown = std::clamp(std::min(seconds, seconds_shown - seconds) * 6, 0.0f, 1.0f);
    const engine::TextBlock block(text, {.size = 16 * point, .color = ink.WithAlpha(shown)},
                                  {.width = 230 * point, .lines = 3});
    const Vec2 size = block.Size() + Vec2{24, 12} * point;
    engine::Rect bubble = {head.x - size.x / 2, head.y + (4 + 6 * shown) * point, size.x, size.y};
    const float tail = 10 * point;
    Vec2 tip = {head.x, bubble.y};
    // The waves stand at the upper edge of the screen. A hero near them has his bubble on the right.
    constexpr float waves = 80, to_face = 62, beside_head = 36;
    const auto top = static_cast<float>(engine::Display::Current().Screen().Height());
    if (bubble.y + size.y > top - waves * point) {
        tip = {head.x + (beside_head + 6 * shown) * point, head.y - to_face * point};
        bubble.x = tip.x;
        bubble.y = tip.y - size.y / 2;
    }
    frame.above.Shadow(bubble, 12 * point,
                       {.offset = {0, -3 * point}, .blur = 8 * point, .color = {0, 0, 0, 0.5f * shown}});
    frame.above.Box({tip.x - tail / 2, tip.y - tail / 2, tail, tail}, paper.WithAlpha(shown), tail / 3);
    frame.above.Box(bubble, paper.WithAlpha(shown), 12 * point);
    frame.above.Text(block, bubble, engine::AlignX::Center);
    return true;
}

}  // namespace game
