#include "ui/battle/effects/battle_effects.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "app/services/setting_manager.h"
#include "app/services/sound_play_manager.h"
#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/constants/battle_define.h"
#include "ui/battle/effects/battle_requests.h"
#include "ui/battle/effects/effect_places.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/units/battle_units.h"

namespace game {

using engine::Vec3;

namespace {

constexpr float longest = 0.8f;  // seconds: without art nobody wants to look at it longer
constexpr float round_of_lasting = 1.6f;
constexpr size_t most_effects = 300;
constexpr int most_hits = 5;  // of one target at a time
constexpr int32_t plain_quality = 1;

}  // namespace

BattleEffects::Playing* BattleEffects::Add(const PlayedEffect& effect) {
    const EffectLook& look = EffectLook::Of(effect.address);
    const bool is_wanted = effect.tells || SettingManager::Instance().GetEffectType() > 0;
    if (look.shape == EffectLook::Shape::None || effect.seconds <= 0 || playing_.size() >= most_effects ||
        !is_wanted) {
        return nullptr;
    }
    const std::optional<Vec3> foot = effect.follows ? FootOf(*effect.follows) : std::nullopt;
    playing_.push_back({.look = &look,
                        .ends_with = effect.ends_with.empty() ? nullptr : &EffectLook::Of(effect.ends_with),
                        .place = effect.place,
                        .offset = foot ? effect.place - *foot : Vec3(),
                        .follows = effect.follows,
                        .waits_for = effect.waits_for,
                        .size = effect.size,
                        .turn = std::fmod(effect.place.x * 7 + effect.place.z * 3, 6.0f),
                        .seconds = effect.lasts ? effect.seconds : std::min(effect.seconds, longest),
                        .lasts = effect.lasts});
    return &playing_.back();
}

float BattleEffects::SecondsOf(int32_t frames) {
    return static_cast<float>(frames) / BATTLE_DEFINE::FRAME_RATE;
}

void BattleEffects::Play(const PlayedEffect& effect) {
    Add(effect);
}

void BattleEffects::End(std::string_view address) {
    const EffectLook* look = &EffectLook::Of(address);
    std::erase_if(playing_, [&](const Playing& effect) { return effect.lasts && effect.look == look; });
}

void BattleEffects::PlayHit(std::string_view address, Vec3 place, int32_t target) {
    const auto hits = std::count_if(playing_.begin(), playing_.end(),
                                    [&](const Playing& effect) { return effect.hits == target; });
    if (hits >= most_hits) return;
    if (Playing* hit = Add({.address = address, .place = place, .seconds = 0.4f})) hit->hits = target;
}

void BattleEffects::PlayOnPad(std::string_view address, int32_t pad) {
    std::erase_if(playing_, [&](const Playing& effect) { return effect.pad == pad; });
    const BattleField::Pad* found = BattleField::Instance().FindPad(pad);
    if (!found) return;
    Playing* glow = Add(
        {.address = address, .place = found->place + Vec3(0, 0.2f, 0), .seconds = for_ever, .lasts = true});
    if (glow) glow->pad = pad;
}

bool BattleEffects::IsOnPad(int32_t pad) const {
    return std::ranges::any_of(playing_, [&](const Playing& effect) { return effect.pad == pad; });
}

void BattleEffects::PassOn(int32_t session_id, int32_t smid) {
    for (Playing& effect : playing_) {
        if (effect.waits_for != session_id) continue;
        effect.follows = smid;
        effect.waits_for.reset();
    }
}

void BattleEffects::Enter(const StageStart&, engine::SceneObject&) {
    for (const BattleRequest& request : AllBattleRequests()) {
        request.listen();
        WhenItEnds(request.ignore);
    }
    for (const int32_t player : BattleUserDBManager::Instance().userDB.sites) {
        Listen(EVENT_DEFINE::PVP_CHARGIN_EFFECT_CHANGE(player),
               engine::Callback<void(int32_t)>([this, player](int32_t boss) { PassOn(player, boss); }));
    }
    SoundPlayManager::Instance().Init();
    WhenItEnds([] { SoundPlayManager::Instance().Clear(); });
}

// The battle asks only once for what glows on a pad. So it stays when the player leaves the view, until the
// battle is cleared.
void BattleEffects::Exit() {
    for (Playing& effect : playing_) effect.pad.reset();
    StagePart::Exit();
}

void BattleEffects::Clear() {
    std::erase_if(playing_, [](const Playing& effect) { return !effect.pad; });
}

bool BattleEffects::GoOn(Playing& effect, const StageFrame& frame) {
    const bool is_new = effect.played == 0;
    effect.played += frame.seconds;
    if (effect.follows) {
        const std::optional<Vec3> foot = FootOf(*effect.follows);
        const Unit* unit = BattleUnits::Instance().Find(*effect.follows);
        const bool has_gone = unit ? unit->left >= 0 : !foot;
        if (foot) effect.place = *foot + effect.offset;
        if (has_gone && effect.lasts && !effect.waits_for) effect.seconds = 0;
    }
    if (effect.played < effect.seconds) {
        // An effect that begins out of sight is left out.
        return !is_new || effect.lasts || frame.Sees(effect.place, 2 * effect.size);
    }
    if (!effect.ends_with) return false;
    effect = {.look = std::exchange(effect.ends_with, nullptr),
              .place = effect.place,
              .size = effect.size,
              .turn = effect.turn,
              .seconds = longest};
    return true;
}

void BattleEffects::Draw(const StageFrame& frame) {
    std::erase_if(playing_, [&](Playing& effect) { return !GoOn(effect, frame); });
    const bool is_plain = SettingManager::Instance().GetEffectType() <= plain_quality;
    for (const Playing& effect : playing_) {
        if (!frame.Sees(effect.place, 3 * effect.size)) continue;
        const float part =
            effect.lasts ? std::fmod(effect.played / round_of_lasting, 1.0f) : effect.played / effect.seconds;
        DrawEffect(frame, *effect.look, {effect.place, effect.size, part, effect.turn, is_plain});
    }
}

}  // namespace game

INSTANCE(game::BattleEffects)
