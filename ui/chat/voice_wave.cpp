#include "ui/chat/voice_wave.h"

#include <algorithm>
#include <cstdint>
#include <random>
#include <utility>

#include "engine/ui/look.h"

namespace game {

namespace look = engine::look;

void VoiceWave::Show(std::vector<float> heights, float heard) {
    if (heights == heights_ && heard == heard_) return;
    heights_ = std::move(heights);
    heard_ = heard;
    Repaint();
}

void VoiceWave::ShowAny(size_t seed, float heard) {
    constexpr size_t bars = 13;
    std::minstd_rand random(static_cast<uint32_t>(seed));
    std::vector<float> heights(bars);
    std::ranges::generate(heights, [&] { return 0.25f + static_cast<float>(random() % 76) / 100; });
    Show(std::move(heights), heard);
}

void VoiceWave::Paint(const engine::Sheet& sheet) {
    if (heights_.empty()) return;
    const float step = sheet.area.width / static_cast<float>(heights_.size());
    const float width = sheet.Line(3);
    for (size_t i = 0; i < heights_.size(); ++i) {
        const auto place = static_cast<float>(i);
        const bool is_heard = place < heard_ * static_cast<float>(heights_.size());
        const engine::Color& color = is_heard ? look::gold : look::note;
        const float height = std::max(width, heights_[i] * sheet.area.height);
        sheet.list.Box({place * step, (sheet.area.height - height) / 2, width, height},
                       {.top = color, .bottom = color, .radius = width / 2});
    }
}

}  // namespace game
