#include "ui/battle/raid/level_1/dragon_effect.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "battle/loop/battle_user_db_manager.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "engine/render/world/draw_queue.h"
#include "engine/ui/look.h"
#include "ui/battle/effects/battle_effects.h"
#include "ui/battle/effects/flights.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/raid/raid_dragons.h"

namespace game {

using engine::Bind;
using engine::Vec3;

namespace {

constexpr uint32_t blue = 0x7fd0ff;

}  // namespace

void DragonEffect::Enter(const StageStart&, engine::SceneObject&) {
    balls_.clear();
    Listen(EVENT_DEFINE::RAID_CREATE_BALL_EFFECT, Bind<&DragonEffect::CreateBall>(this));
    Listen(EVENT_DEFINE::RAID_BALL_ATTACK_EFFECT, Bind<&DragonEffect::BallAttack>(this));
}

size_t DragonEffect::DragonOf(int32_t session_id) {
    const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
    const size_t own = std::ranges::find(sites, session_id) - sites.begin() < 2 ? 0 : 1;
    // Once that one has fallen, all aim at the other.
    RaidDragons& dragons = RaidDragons::Instance();
    return !dragons[own].IsShown() && dragons[1 - own].IsShown() ? 1 - own : own;
}

void DragonEffect::CreateBall(bool is_shown) {
    constexpr float above = 4;  // metres
    balls_.clear();
    if (!is_shown) return;
    for (const int32_t session_id : BattleUserDBManager::Instance().userDB.sites) {
        if (session_id <= 0) continue;
        const CrystalPos place = RaidGameDataInBattleManager::Instance().GetOwnerCrystalPos(session_id);
        balls_[session_id] = BattleField::Instance().ToWorld(Vec3(place.x, 0, place.z)) + Vec3(0, above, 0);
    }
}

void DragonEffect::BallAttack(int32_t session_id, int32_t) {
    const auto ball = balls_.find(session_id);
    if (ball == balls_.end()) return;
    Flights::Instance().Launch({.from = ball->second,
                                .to = RaidDragons::Instance().ChestOf(DragonOf(session_id)),
                                .bend = {0, 3, 0},
                                .seconds = 0.5f,
                                .color = engine::Hex(blue),
                                .size = 2.5f,
                                .arrived = [](Vec3 end) {
                                    BattleEffects::Instance().Play(
                                        {.address = "fx/battle/ice.prefab", .place = end, .size = 3});
                                }});
}

void DragonEffect::Draw(const StageFrame& frame) {
    seconds_ += frame.seconds;
    for (const auto& [session_id, place] : balls_) {
        const float beat = 1 + 0.12f * std::sin(seconds_ * 3 + static_cast<float>(session_id % 7));
        frame.world.DrawSprite(place, {1.6f * beat, 1.6f * beat},
                               {.color = engine::Hex(blue).WithAlpha(0.75f), .glow = 0.8f});
    }
}

}  // namespace game

INSTANCE(game::DragonEffect)
