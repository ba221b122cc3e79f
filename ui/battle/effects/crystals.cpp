#include "ui/battle/effects/crystals.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "app/services/setting_manager.h"
#include "app/services/sound_play_manager.h"
#include "battle/combat/effect_events.h"
#include "battle/loop/battle_setting_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/modes/angels/angels_events.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/modes/bsyz/bsyz_data.h"
#include "config/constants/sound_define.h"
#include "engine/core/text.h"
#include "engine/render/display.h"
#include "engine/render/paint_list.h"
#include "engine/ui/look.h"
#include "ui/battle/effects/battle_effects.h"
#include "ui/battle/effects/damage_tips_system.h"
#include "ui/battle/effects/effect_places.h"
#include "ui/battle/effects/flights.h"
#include "ui/battle/field/battle_field.h"

namespace game {

using engine::Vec3;

namespace {

constexpr float flash_seconds = 0.2f;
constexpr float warning_seconds = 3;
constexpr int32_t nearly_broken = 5;

// Null without a castle. Where several players have one each, that of this player.
const BattleField::Gate* CastleOf(bool is_blue_team) {
    const BattleField& field = BattleField::Instance();
    const BattleUserDBManager& battle = BattleUserDBManager::Instance();
    const std::vector<int32_t>& sites = battle.userDB.sites;
    const auto seat = std::ranges::find(sites, battle.current_session_id.Get()) - sites.begin();
    const std::optional<BattleField::Gate> gate = field.FindGate(static_cast<int32_t>(seat), 0);
    const BattleField::Gate* own = nullptr;
    for (const BattleField::Gate& castle : field.Castles()) {
        if (IsOfBlueTeam(castle.place) != is_blue_team) continue;
        const bool is_nearer =
            !own || (gate && Distance(castle.place, gate->place) < Distance(own->place, gate->place));
        if (is_nearer) own = &castle;
    }
    return own;
}

std::string_view CrystalOf(bool is_blue_team) {
    return is_blue_team ? "FX/crystal/shuijing_blue" : "FX/crystal/shuijing_red";
}

}  // namespace

void Crystals::Enter(const StageStart&, engine::SceneObject&) {
    Listen(EVENT_DEFINE::CRYSTAL_ATTACK, engine::Bind<&Crystals::Strike>(this));
}

void Crystals::Clear() {
    last_hp_ = {};
    cracks_.reset();
    flash_ = 0;
    warns_.reset();
}

// One crystal strikes the other.
void Crystals::Strike(bool is_blue_team, int32_t) {
    const BattleField::Gate* from = CastleOf(is_blue_team);
    const BattleField::Gate* to = CastleOf(!is_blue_team);
    if (!from || !to) return;
    Flights::Instance().Launch({.from = from->place + BattleField::castle_crystal,
                                .to = to->place + BattleField::castle_crystal,
                                .bend = {0, 4, 0},
                                .seconds = 0.5f,  // as long as in the battle
                                .color = EffectLook::Of(CrystalOf(is_blue_team)).color,
                                .size = 2,
                                .arrived = [is_blue_team](Vec3 end) {
                                    BattleEffects::Instance().Play(
                                        {.address = CrystalOf(is_blue_team), .place = end, .size = 2});
                                }});
}

void Crystals::Follow(float) {
    const BattleUserDB& user = BattleUserDBManager::Instance().userDB;
    BaseGameDataInBattleManager* battle = BaseGameDataInBattleManager::Of(user.current_game_mode);
    if (IsMode(user.current_game_mode, ModeFamily::bsyz))
        ShowCracks(BSYZGameDataInBattleManager::Instance().cracks());
    for (const bool is_blue_team : {false, true}) {
        const auto [hp, total] =
            battle ? battle->BaseOf(is_blue_team) : BaseGameDataInBattleManager::BaseHp();
        if (total <= 0) continue;
        const int32_t now = std::max(hp, 0);
        const int32_t last = std::exchange(last_hp_[is_blue_team], now).value_or(now);
        if (now < last) Hurt(is_blue_team, last - now, static_cast<float>(now) / static_cast<float>(total));
        if (now < last && now <= nearly_broken && is_blue_team == user.is_blue_team && !warns_)
            warns_ = warning_seconds;
    }
}

void Crystals::ShowCracks(int32_t cracks) {
    const std::optional<int32_t> last = std::exchange(cracks_, cracks);
    if (last == cracks) return;
    BattleField::Instance().SetCrystalSize(1 - 0.25f * static_cast<float>(cracks));
    const BattleField::Gate* castle = CastleOf(true);
    if (!last || cracks < *last || !castle) return;
    BattleEffects::Instance().Play(
        {.address = CrystalOf(true), .place = castle->place + BattleField::castle_crystal, .size = 2});
}

void Crystals::Hurt(bool is_blue_team, int32_t lost, float left) {
    constexpr float little = 0.1f;
    if (BattleSettingManager::Instance().GetIsHasDamageTip() == 0) return;
    if (const BattleField::Gate* castle = CastleOf(is_blue_team))
        DamageTipsSystem::Instance().ShowDamageTipLabel(lost, castle->place + BattleField::castle_crystal);
    if (is_blue_team != BattleUserDBManager::Instance().userDB.is_blue_team) return;
    const bool is_low = left <= little;
    if (is_low && flash_ <= 0) flash_ = flash_seconds;
    if (is_low) EVENT_DEFINE::PVP_CRYSTAL_ON_HURT.Raise();
    const int32_t sound =
        is_low ? SOUND_DEFINE::function_shuijingxueliangdi : SOUND_DEFINE::function_shuijingshouji;
    if (IsMode(BattleUserDBManager::Instance().userDB.current_game_mode, ModeFamily::versus)) {
        SoundPlayManager::Instance().PlayFunctionSound(sound);
    } else {  // a crowd may strike all the time, and is only heard now and then
        EVENT_DEFINE::EVENT_ATTACK_HIT_SOUND.Raise(sound);
    }
}

void Crystals::DrawBar(const StageFrame& frame, bool is_blue_team) {
    const BattleUserDB& user = BattleUserDBManager::Instance().userDB;
    BaseGameDataInBattleManager* battle = BaseGameDataInBattleManager::Of(user.current_game_mode);
    const bool is_defended = IsMode(user.current_game_mode, ModeFamily::story) && is_blue_team;
    // The loser's crystal breaks at the end, even if it isn't empty.
    const bool has_bar = battle && battle->battle_runing() && (battle->SideHp(is_blue_team) || is_defended);
    const BattleField::Gate* castle = has_bar ? CastleOf(is_blue_team) : nullptr;
    const auto [hp, total] = castle ? battle->BaseOf(is_blue_team) : BaseGameDataInBattleManager::BaseHp();
    if (hp <= 0 || total <= 0) return;
    const std::optional<engine::Vec2> pixel = frame.ToScreen(castle->place + Vec3(0, 5.2f, 0));
    if (!pixel) return;
    const float point = std::max(1.0f, std::round(frame.point));
    engine::Rect bar = {std::round(pixel->x - 40 * point), std::round(pixel->y), 80 * point, 12 * point};
    if (engine::Display::Exists()) {  // the castle may stand at the edge
        const float margin = 8 * point;
        const auto width = static_cast<float>(engine::Display::Current().Screen().Width());
        bar.x = std::max(std::min(bar.x, width - bar.width - margin), margin);
    }
    const bool is_own = is_blue_team == user.is_blue_team;
    frame.above.Box(bar.Grown(point), engine::look::field, 3 * point);
    const float part = std::min(static_cast<float>(hp) / static_cast<float>(total), 1.0f);
    frame.above.Box({bar.x, bar.y, std::round(bar.width * part), bar.height},
                    is_own ? engine::look::good : engine::look::bad, 2 * point);
    frame.Write(engine::Concat(hp, '/', total), {bar.x, bar.y + bar.height, bar.width, 20 * point},
                {.size = 15 * point, .color = engine::look::text, .outline = 2 * point},
                engine::AlignX::Center);
}

void Crystals::DrawWarning(const StageFrame& frame) {
    if (warns_.value_or(0) <= 0) return;
    *warns_ -= frame.seconds;
    const BattleField::Gate* castle = CastleOf(BattleUserDBManager::Instance().userDB.is_blue_team);
    const std::optional<engine::Vec2> pixel =
        castle ? frame.ToScreen(castle->place + Vec3(0, 5.2f, 0)) : std::nullopt;
    if (!pixel) return;
    const float size = frame.point * (44 + 6 * std::sin(*warns_ * 12));
    frame.above.Icon("hazard-sign", {pixel->x - size / 2, pixel->y - 1.2f * size, size, size},
                     engine::look::bad);
}

void Crystals::Draw(const StageFrame& frame) {
    if (SettingManager::Instance().GetIsHasMpBar()) {
        for (const bool is_blue_team : {false, true}) DrawBar(frame, is_blue_team);
    }
    DrawWarning(frame);
    if (flash_ <= 0 || !engine::Display::Exists()) return;
    constexpr float strongest = 0.35f;
    const float part = flash_ / flash_seconds;
    flash_ -= frame.seconds;
    const engine::Host& screen = engine::Display::Current().Screen();
    frame.above.Box({0, 0, static_cast<float>(screen.Width()), static_cast<float>(screen.Height())},
                    engine::look::bad.WithAlpha(strongest * (1 - std::abs(2 * part - 1))));
}

}  // namespace game

INSTANCE(game::Crystals)
