#include "ui/battle/units/pet_souls.h"

#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/soul_bosses.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/battles/battle_config.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/units/battle_units.h"

namespace game {

using engine::Callback;

namespace {

constexpr float gesture_seconds = 1;

int32_t Self() {
    return BattleUserDBManager::Instance().current_session_id;
}

}  // namespace

void PetSouls::Touch(engine::Vec3 ground) {
    const BattleConfigVO* level = BattleConfigManager::Instance().GetBattleConfigVO();
    if (!level || level->soul_boss_birth_pos.empty()) return;
    for (const int32_t player : BattleUserDBManager::Instance().userDB.sites) {
        const engine::Vec3 place = BattleField::Instance().ToWorld(GetSoulBossBirth(player));
        const PlayerInGameVO* owner = PlayerInGameManager::GetPlayer(player);
        if (owner && Distance(place, ground) < BattleField::pad_radius)
            EVENT_DEFINE::CLICK_SOUL_PLAY_ACTION(Self()).Queue(owner->is_blue_team);
    }
}

void PetSouls::Enter(const StageStart&, engine::SceneObject&) {
    Listen(EVENT_DEFINE::CLICK_SOUL_PLAY_ACTION(Self()), engine::Bind<&PetSouls::PlayShowAnimation>(this));
}

void PetSouls::Exit() {
    StagePart::Exit();
    heard_.clear();
}

void PetSouls::Follow(float) {
    for (const Unit& unit : BattleUnits::Instance().All()) {
        if (!unit.is_soul || !heard_.insert(unit.smid).second) continue;
        const auto show = [smid = unit.smid](Clip clip) {
            BattleUnits::Instance().Gesture(smid, clip, gesture_seconds);
        };
        Listen(EVENT_DEFINE::DELETE_SOUL_PET(unit.smid), Callback<void()>([show] { show(Clip::Attack); }));
        Listen(EVENT_DEFINE::DELETE_SOUL_PET_NOW(unit.smid),
               Callback<void()>([smid = unit.smid] { BattleUnits::Instance().Vanish(smid); }));
        Listen(EVENT_DEFINE::PET_PLAY_ANIMATION(unit.smid), Callback<void(int32_t)>([show](int32_t clip) {
                   constexpr int32_t summon = 5;
                   if (clip == summon) show(Clip::Cast);
               }));
    }
}

// A soul leaps when it's touched, but only while it still waits.
void PetSouls::PlayShowAnimation(bool is_blue_team) {
    const uint8_t side = is_blue_team ? EnemyConfigComponent::BLUE_GROUP : EnemyConfigComponent::RED_GROUP;
    for (const Unit& unit : BattleUnits::Instance().All()) {
        const EnemyConfigComponent* soul =
            unit.is_soul ? ECSDataManager::Instance().soliderConfigDataDict.TryGetRefValue(unit.smid)
                         : nullptr;
        if (soul && soul->owner_smid == Self() && soul->group == side && unit.clip == Clip::Idle &&
            unit.gesture_left <= 0)
            BattleUnits::Instance().Gesture(unit.smid, Clip::Jump, gesture_seconds);
    }
}

}  // namespace game

INSTANCE(game::PetSouls)
