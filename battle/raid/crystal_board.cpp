/*
 * Keeps the health left in the live rooms and passes it on to the screens. Lower just notes that
 * something has changed; Update then shows all rooms together, so several reports in a tick cost
 * one showing.
 */
#include "battle/raid/crystal_board.h"

#include <utility>

#include "battle/loop/show.h"
#include "battle/raid/raid_events.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/levels/raid_config_manager.h"

namespace game {

int32_t HpOfRoom(const RaidRoom& room, int32_t room_index) {
    const RaidPhaseRoom* row = RaidConfigManager::Instance().GetPhaseRoom(
        {.phase = room.phase, .difficulty = room.difficulty, .room_id = room_index, .level = room.level});
    const BattleConfigVO* level =
        row ? RaidBattleConfigManager::Instance().GetBattleConfigVO(row->battle_level) : nullptr;
    // A room without a row, or a row without a level, ends here as a null level.
    return FieldOf(level, &BattleConfigVO::hp);
}

CrystalBoard::CrystalBoard(const RaidRoom& room) {
    for (int32_t i = 0; i < room.RoomCount(); ++i) {
        if (room.IsLive(i)) current_hp_[i] = HpOfRoom(room, i);
    }
}

void CrystalBoard::Lower(int32_t room_index, int32_t hp) {
    const auto found = current_hp_.find(room_index);
    // Rooms that weren't live at the start stay unknown, and a report that isn't lower than the
    // known health is dropped as old.
    if (found == current_hp_.end() || hp >= found->second) return;
    found->second = hp;
    need_update_hp_ = true;
}

void CrystalBoard::Update() {
    if (std::exchange(need_update_hp_, false)) Show();
}

void CrystalBoard::Show() const {
    // The game:: is needed, as the member Show hides the free function.
    for (const auto& [room, hp] : current_hp_) game::Show(EVENT_DEFINE::RAID_UDPATE_CRYSTAL_HP, room, hp);
}

void CrystalBoard::AddTo(StateDigest& digest) const {
    for (const auto& [room, hp] : current_hp_) digest.AddAll(room, hp);
}

}  // namespace game
