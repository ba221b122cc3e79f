#include "ui/battle/effects/pad_countdowns.h"

#include <string>

#include "battle/combat/effect_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "engine/core/text.h"
#include "engine/render/paint_list.h"
#include "engine/ui/look.h"
#include "ui/battle/field/battle_field.h"

namespace game {

using engine::Bind;

void PadCountdowns::Enter(const StageStart&, engine::SceneObject&) {
    Listen(EVENT_DEFINE::BATTLE_PLAY_DITAI_EFFECT, Bind<&PadCountdowns::Begin>(this));
    Listen(EVENT_DEFINE::DITAI_BUFF_EFFECT_UPDATE_WAVE, Bind<&PadCountdowns::SetWave>(this));
}

// The battle tells the countdowns of pads only once, so those stay when the player leaves the view.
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

namespace {

void Write(const StageFrame& frame, engine::Vec3 place, const std::string& number) {
    const std::optional<engine::Vec2> pixel = frame.ToScreen(place);
    if (!pixel) return;
    const float width = 60 * frame.point, height = 26 * frame.point;
    frame.Write(number, {pixel->x - width / 2, pixel->y - height / 2, width, height},
                {.size = 20 * frame.point, .color = engine::look::gold, .outline = 2 * frame.point},
                engine::AlignX::Center);
}

// How many formations work on this pad of the player.
int32_t FormationsOn(const BattleField::Pad& pad, const PlayerInGameVO& player) {
    const DiTaiBuff* buffs = player.ditai_has_buff_dict.TryGetRefValue(pad.index);
    return buffs && *buffs ? (*buffs)->magic_formation_buff_list.Count() : 0;
}

}  // namespace

void PadCountdowns::Draw(const StageFrame& frame) {
    const engine::Vec3 above_stone = {0, 0.3f, 0};
    for (const auto& [index, wave] : waves_) {
        const BattleField::Pad* pad = BattleField::Instance().FindPad(index);
        if (pad) Write(frame, pad->place + above_stone, std::to_string(wave - wave_));
    }
    const PlayerInGameVO* me =
        PlayerInGameManager::GetPlayer(BattleUserDBManager::Instance().current_session_id);
    if (!me) return;
    const engine::Vec3 to_player = Normalized(engine::Vec3(-frame.forward.x, 0, -frame.forward.z));
    for (const BattleField::Pad& pad : BattleField::Instance().Pads()) {
        const int32_t count = FormationsOn(pad, *me);
        if (count > 0) Write(frame, pad.place + to_player + above_stone, engine::Concat("×", count));
    }
}

}  // namespace game

INSTANCE(game::PadCountdowns)
