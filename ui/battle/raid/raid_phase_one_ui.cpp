#include "ui/battle/raid/raid_phase_one_ui.h"

#include "app/text/text_of.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/raid/raid_events.h"
#include "config/managers/lookup.h"
#include "ui/battle/raid/raid_rooms.h"

namespace game {

FIELDS(RaidPhaseOneUI, hpItems, Hidden(In(wait_win_gob, wait_tip_text)));

void RaidPhaseOneUI::OnCreate() {
    RaidPhaseUI::OnCreate();
    ListenForLife(EVENT_DEFINE::RAID_UDPATE_CRYSTAL_HP, Bind<&RaidPhaseOneUI::SetHpData>(this));
    ListenForLife(EVENT_DEFINE::RAID_WAIT_WIN, Bind<&RaidPhaseOneUI::SetWait>(this));
}

void RaidPhaseOneUI::InitData() {
    for (const Widget<RaidHpBarItem>& bar : hpItems) bar.SetActive(false);
    const int32_t hp = FieldOf(BattleConfigManager::Instance().GetBattleConfigVO(), &BattleConfigVO::hp);
    for (const int32_t room : RaidRooms::Fighting()) {
        if (room < static_cast<int32_t>(hpItems.size()))
            hpItems[static_cast<size_t>(room)]->InitData(room, hp, hp);
    }
    wait_tip_text->SetValue(TextOf("SYSTEM_TIPS_1131"));
    wait_win_gob.SetActive(false);
}

void RaidPhaseOneUI::SetHpData(int32_t room, int32_t hp) {
    if (room >= 0 && room < static_cast<int32_t>(hpItems.size()))
        hpItems[static_cast<size_t>(room)]->SetHp(hp);
}

void RaidPhaseOneUI::SetWait(bool is_shown) {
    wait_win_gob.SetActive(is_shown && RaidRooms::Fighting().size() > 1);
}

}  // namespace game
