#include "ui/battle/effects/pad_countdowns.h"

#include <string>

#include "battle/combat/effect_events.h"
#include "battle/modes/wave_events.h"
#include "engine/render/paint_list.h"
#include "engine/ui/look.h"
#include "ui/battle/field/battle_field.h"

namespace game {

using engine::Bind;

void PadCountdowns::Enter(const StageStart&, engine::SceneObject&) {
    Listen(EVENT_DEFINE::BATTLE_PLAY_DITAI_EFFECT, Bind<&PadCountdowns::Begin>(this));
    Listen(EVENT_DEFINE::DITAI_BUFF_EFFECT_UPDATE_WAVE, Bind<&PadCountdowns::SetWave>(this));
}

// They are told once, so they outlast a time in which nobody watches.
void PadCountdowns::Exit() {
    waves_.clear();
    wave_ = 0;
    StagePart::Exit();
}

void PadCountdowns::Begin(int32_t pad, std::string_view, int32_t wave) {
    waves_[pad] = wave;
}

void PadCountdowns::SetWave(int32_t wave) {
    wave_ = wave;
    std::erase_if(waves_, [&](const auto& pad) { return pad.second <= wave; });
}

void PadCountdowns::Draw(const StageFrame& frame) {
    for (const auto& [index, wave] : waves_) {
        const BattleField::Pad* pad = BattleField::Instance().FindPad(index);
        const std::optional<engine::Vec2> place =
            pad ? frame.ToScreen(pad->place + engine::Vec3(0, 0.3f, 0)) : std::nullopt;
        if (!place) continue;
        const float width = 60 * frame.point, height = 26 * frame.point;
        frame.above.Text(std::to_string(wave - wave_),
                         {place->x - width / 2, place->y - height / 2, width, height},
                         {.size = 20 * frame.point, .color = engine::look::gold, .outline = 2 * frame.point},
                         engine::AlignX::Center);
    }
}

}  // namespace game

INSTANCE(game::PadCountdowns)
