#include "ui/battle/raid/level_4/raid_level4_phase2_ui.h"

#include <utility>

#include "app/text/text_of.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/raid/level_4/treasure_map.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_sync.h"
#include "config/managers/lookup.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/slide_bar.h"
#include "ui/battle/raid/phase_arg.h"
#include "ui/battle/raid/raid_rooms.h"

namespace game {

using engine::BigInt;

FIELDS(RaidLevel4Phase2UI, progress_text, progress_bar, bossHpUI, Hidden(open_map_button), challengeVotingUI,
       mapUI);

void RaidLevel4Phase2UI::OnCreate() {
    RaidPhaseUI::OnCreate();
    ListenForLife(EVENT_DEFINE::UPDATE_CURRENT_HP, Bind<&RaidLevel4Phase2UI::UpdateHp>(this));
    ListenForLife(EVENT_DEFINE::RAID_L4_P2_UDPATE_BOSS_HP, Bind<&RaidLevel4Phase2UI::UpdateBossHp>(this));
    ListenForLife(EVENT_DEFINE::RAID_L4_P2_CHANGE_STATE, Bind<&RaidLevel4Phase2UI::ChangeState>(this));
    ListenForLife(EVENT_DEFINE::RAID_TREASURE_MAP_SEND_FRAGMENT,
                  Bind<&RaidLevel4Phase2UI::RefreshKillBoss>(this));
}

void RaidLevel4Phase2UI::OnShow() {
    RaidPhaseUI::OnShow();
    Listen(open_map_button, Bind<&RaidLevel4Phase2UI::ShowMapUI>(this));
}

void RaidLevel4Phase2UI::InitData() {
    total_hp_ = current_hp_ =
        FieldOf(BattleConfigManager::Instance().GetBattleConfigVO(), &BattleConfigVO::hp);
    InitVote(PhaseArg(treasure::FIRST_VOTE));
    open_map_button->SetLabel(TextOf("RAID_L4_MAP"));
    bossHpUI->name_text->SetValue(TextOf("RAID_L4_OWN_CLONE"));
}

void RaidLevel4Phase2UI::InitVote(int32_t wait) {
    challengeVotingUI->InitData({.wait = wait,
                                 .short_wait = PhaseArg(treasure::PAUSE_AFTER_REFUSAL),
                                 .vote = PhaseArg(treasure::VOTE_LENGTH),
                                 .name = "RAID_L4_HUNT",
                                 .note = "RAID_L4_HUNT_NOTE",
                                 .icon = "treasure-map"});
}

int32_t RaidLevel4Phase2UI::EndFrame() const {
    return RaidRooms::Decisions()->GetRemainedTimeIndex();
}

// The bar of solved maps only moves when the map has closed, so that the player sees it.
void RaidLevel4Phase2UI::OnStep() {
    open_map_button.SetActive(!mapUI.Active() && EndFrame() != -1);
    if (mapUI.Active() || std::exchange(shown_hp_, current_hp_) == current_hp_) return;
    const int32_t solved = total_hp_ - current_hp_;
    progress_text->SetValue(engine::Concat(TextOf("RAID_L4_SOLVED"), ' ', solved, '/', total_hp_));
    SlideBar::On(progress_bar)
        ->SlideTo(total_hp_ > 0 ? static_cast<float>(solved) / static_cast<float>(total_hp_) : 0);
}

void RaidLevel4Phase2UI::UpdateBossHp(const BigInt& hp, const BigInt& total_hp) {
    const bool is_beaten = hp <= 0 || RaidRooms::Decisions()->HasPlayerKilledCloneBoss(
                                          BattleUserDBManager::Instance().current_session_id);
    if (is_beaten) return bossHpUI->Close();
    if (!bossHpUI.Active()) bossHpUI->Init(total_hp);
    bossHpUI->SetHp(hp, total_hp);
}

// A player who has got his tiles sees the map at once.
void RaidLevel4Phase2UI::RefreshKillBoss(int32_t session_id) {
    if (session_id != BattleUserDBManager::Instance().current_session_id) return;
    bossHpUI->Close();
    ShowMapUI();
}

void RaidLevel4Phase2UI::ChangeState(int32_t step) {
    constexpr int32_t votes = 1;
    engine::LogInfo("step ====== ", step);
    if (step != votes) {
        hunted_hp_ = current_hp_;
        return InitVote(PhaseArg(treasure::NEXT_VOTE));  // the whole time until the next vote
    }
    if (std::exchange(hunted_hp_, -1) == current_hp_) UIUtils::ShowTip("RAID_L4_HUNT_LATE");
    bossHpUI->Close();
    if (!mapUI->IsSolved()) mapUI->Close();
}

void RaidLevel4Phase2UI::ShowMapUI() {
    mapUI->Open(RaidRooms::Decisions()->GetRemainedTimeIndex(), PhaseArg(treasure::HUNT_LENGTH));
}

}  // namespace game
