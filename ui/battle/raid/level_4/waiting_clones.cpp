#include "ui/battle/raid/level_4/waiting_clones.h"

#include "battle/loop/battle_user_db_manager.h"
#include "battle/raid/raid_events.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/units/unit_figures.h"

namespace game {

void WaitingClones::Enter(const StageStart&, engine::SceneObject&) {
    Clear();
    Listen(EVENT_DEFINE::RAID_L4_P3_UPDATE_CLONE_BOSS_STATE,
           engine::Bind<&WaitingClones::UpdateCloneBoss>(this));
}

void WaitingClones::UpdateCloneBoss(int32_t session_id, bool is_to_come) {
    if (is_to_come) {
        players_.insert(session_id);
    } else {
        players_.erase(session_id);
    }
}

void WaitingClones::Draw(const StageFrame& frame) {
    constexpr int32_t door = 2;  // through which they come
    constexpr float size = 1.5f;
    seconds_ += frame.seconds;
    if (players_.empty()) return;
    UnitFigures& figures = UnitFigures::Instance();
    int32_t seat = 0;
    for (const int32_t session_id : BattleUserDBManager::Instance().userDB.sites) {
        const auto gate = BattleField::Instance().FindGate(seat++, door);
        if (!gate || !players_.contains(session_id)) continue;
        figures.Show({.figure = figures.Find("enemy/ghost"),
                      .place = gate->place,
                      .forward = gate->forward,
                      .size = size,
                      .shadow_size = size,
                      .seconds = seconds_,
                      .is_black = true});
    }
}

}  // namespace game

INSTANCE(game::WaitingClones)
