#include "ui/battle/raid/raid_cannons.h"

#include <algorithm>

#include "base/invoke_delegate_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/raid/raid_events.h"
#include "ui/battle/effects/battle_effects.h"
#include "ui/battle/effects/flights.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/field/camera_events.h"
#include "ui/battle/raid/raid_dragons.h"
#include "ui/battle/raid/raid_rooms.h"

namespace game {

using engine::Bind;
using engine::Vec3;

void RaidCannons::Enter(const StageStart&, engine::SceneObject&) {
    rooms_.clear();
    Listen(EVENT_DEFINE::RAID_CANNON_EFFECT_INIT, Bind<&RaidCannons::InitCannons>(this));
    Listen(EVENT_DEFINE::RAID_CANNON_ATTACK_EFFECT, Bind<&RaidCannons::CannonAttack>(this));
    Listen(EVENT_DEFINE::RAID_CANNON_LAST_ATTACK_EFFECT, Bind<&RaidCannons::CannonLastAttack>());
    Listen(EVENT_DEFINE::RAID_CANNON_FIRE, Bind<&RaidCannons::CannonFire>());
}

void RaidCannons::Draw(const StageFrame& frame) {
    forward_ = Normalized(Vec3(frame.forward.x, 0, frame.forward.z));
}

// Shots of all rooms fly from before the field, side by side in the colours of the rooms.
void RaidCannons::CannonAttack() {
    constexpr float aside = 6, before = 9, flies = 0.9f;
    const Vec3 right = {forward_.z, 0, -forward_.x};
    const Vec3 middle = RaidDragons::Instance().OwnField() - forward_ * before + Vec3(0, 1, 0);
    const auto count = static_cast<float>(rooms_.size());
    float shot = 0;
    for (const int32_t room : rooms_) {
        const float side = count > 1 ? shot / (count - 1) * 2 - 1 : 0;
        Flights::Instance().Launch({.from = middle + right * (side * aside),
                                    .to = RaidDragons::Instance().ChestOf(0),
                                    .bend = {0, 5, 0},
                                    .seconds = flies,
                                    .color = RaidRooms::ColorOf(room),
                                    .size = 3,
                                    .arrived = [](Vec3 end) {
                                        BattleEffects::Instance().Play(
                                            {.address = "fx/battle/fire.prefab", .place = end, .size = 4});
                                    }});
        ++shot;
    }
}

// The camera first moves to the dragon, then the last shot is fired.
void RaidCannons::CannonLastAttack() {
    constexpr float arrives = 2;
    EVENT_DEFINE::RAID_DRAGON_ATTACK_CAMERA_MOVE.Raise(false, RaidDragons::Instance().PlaceOf(0));
    tolvi::InvokeDelegateManager::Instance().InvokeDelegate(
        engine::Callback<void()>([] { EVENT_DEFINE::RAID_CANNON_ATTACK_EFFECT.Raise(); }), arrives);
}

// The shot comes from the gate through which the enemies of this player walk.
void RaidCannons::CannonFire(int32_t session_id, int32_t pad) {
    constexpr float flies = 0.7f;
    const BattleField& field = BattleField::Instance();
    const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
    const auto seat = static_cast<int32_t>(std::ranges::find(sites, session_id) - sites.begin());
    const std::optional<BattleField::Gate> gate = field.FindGate(seat, 0);
    const BattleField::Pad* target = field.FindPad(pad);
    if (!gate || !target) return;
    Flights::Instance().Launch(
        {.from = gate->place + Vec3(0, 2, 0),
         .to = target->place,
         .bend = {0, 4, 0},
         .seconds = flies,
         .color = engine::Hex(0xff8a2b),
         .size = 2,
         .arrived = [](Vec3 end) {
             BattleEffects::Instance().Play(
                 {.address = "fx/bullet/fuben_pao_mingzhong.prefab", .place = end, .size = 2});
         }});
}

}  // namespace game

INSTANCE(game::RaidCannons)
