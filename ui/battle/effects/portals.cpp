#include "ui/battle/effects/portals.h"

#include <algorithm>
#include <cmath>

#include "app/services/setting_manager.h"
#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "battle/modes/wave_events.h"
#include "ui/battle/effects/battle_effects.h"
#include "ui/battle/effects/effect_places.h"
#include "ui/battle/field/battle_field.h"

namespace game {

using engine::Bind;
using engine::Vec3;

namespace {

constexpr std::string_view address = "fx/enemy/cng_chuansong/cng_chongnengguai_chuansong.prefab";
// Of gates, which are open for most of a battle.
constexpr std::string_view gate_address = "fx/map/ring_purple.prefab";
constexpr float closing = 0.5f;  // seconds

}  // namespace

void Portals::Enter(const StageStart&, engine::SceneObject&) {
    Listen(EVENT_DEFINE::GVE_DOOR_EFFECT_SHOW(0), Bind<&Portals::OpenGates>(this));
    Listen(EVENT_DEFINE::PVP_DOOR_EFFECT_SHOW, Bind<&Portals::OpenGatesOf>(this));
    Listen(EVENT_DEFINE::PVP_CHARGE_DOOR_EFFECT_SHOW, Bind<&Portals::ShowDoorEffect>(this));
    Listen(EVENT_DEFINE::PVP_CHARGE_DOOR_EFFECT_HIDE, Bind<&Portals::HideDoorEffect>(this));
}

void Portals::Clear() {
    gates_.clear();
    own_.clear();
}

size_t Portals::OpenCount() const {
    return own_.size() +
           static_cast<size_t>(std::ranges::count_if(gates_, [](float left) { return left > 0; }));
}

void Portals::OpenGates(int32_t frames) {
    const BattleField& field = BattleField::Instance();
    for (size_t gate = 0; gate < field.Gates().size(); ++gate) {
        if (field.IsInUse(field.Gates()[gate])) Open(gate, BattleEffects::SecondsOf(frames) - closing);
    }
}

void Portals::OpenGatesOf(bool is_blue_team, int32_t frames) {
    const auto gates = BattleField::Instance().Gates();
    for (size_t gate = 0; gate < gates.size(); ++gate) {
        if (IsOfBlueTeam(gates[gate].place) == is_blue_team) Open(gate, BattleEffects::SecondsOf(frames));
    }
}

// Of two requests for the same gate, the one that lasts longer counts.
void Portals::Open(size_t gate, float seconds) {
    gates_.resize(BattleField::Instance().Gates().size());
    gates_[gate] = std::max(gates_[gate], seconds);
}

void Portals::ShowDoorEffect(int32_t owner, engine::FixedVec3 place) {
    own_[owner] = BattleField::Instance().ToWorld(place);
}

void Portals::HideDoorEffect(int32_t owner, engine::FixedVec3) {
    own_.erase(owner);
}

void Portals::Draw(const StageFrame& frame) {
    constexpr float round = 1.2f;  // seconds
    constexpr int32_t none = 0, plain = 1;
    const int32_t quality = SettingManager::Instance().GetEffectType();
    shone_ = std::fmod(shone_ + frame.seconds, round);
    const auto shine = [&](std::string_view effect, Vec3 place) {
        constexpr float size = 2;
        if (quality == none || !frame.Sees(place, 2 * size)) return;
        DrawEffect(frame, EffectLook::Of(effect),
                   {.place = place, .size = size, .part = shone_ / round, .is_plain = quality == plain});
    };
    const auto gates = BattleField::Instance().Gates();
    for (size_t gate = 0; gate < std::min(gates_.size(), gates.size()); ++gate) {
        if (gates_[gate] <= 0) continue;
        gates_[gate] -= frame.seconds;
        shine(gate_address, gates[gate].place);
        if (gates_[gate] <= 0)
            BattleEffects::Instance().Play(
                {.address = gate_address, .place = gates[gate].place, .seconds = closing});
    }
    for (const auto& [owner, place] : own_) shine(address, place);
}

}  // namespace game

INSTANCE(game::Portals)
