#include "ui/battle/raid/level_4/raid_level4_phase1_ui.h"

#include <utility>

#include "app/text/text_of.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_events.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_sync.h"
#include "config/constants/battle_notice.h"
#include "config/managers/levels/raid_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "ui/battle/raid/level_4/raid_level4_boss.h"
#include "ui/battle/raid/raid_dragons.h"

namespace game {

using engine::BigInt;

FIELDS(RaidLevel4Phase1UI, bossHpUI, Hidden(In(kill_boss_gob, kill_boss_title, kill_boss_progress_text)),
       btn_team_buff, Hidden(In(buff_content_gob, team_buff_desc_text)));

namespace {

int32_t LabelOfRoom() {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    return FieldOf(RaidConfigManager::Instance().GetPhaseRoom({.phase = battle.phase,
                                                               .difficulty = battle.difficulty,
                                                               .room_id = battle.room_index,
                                                               .level = battle.level}),
                   &RaidPhaseRoom::room_label);
}

}  // namespace

void RaidLevel4Phase1UI::OnCreate() {
    RaidPhaseUI::OnCreate();
    ListenForLife(EVENT_DEFINE::RAID_L4_P1_CREATE_BOSS_HP, Bind<&RaidLevel4Phase1UI::CreateBossHp>(this));
    ListenForLife(EVENT_DEFINE::RAID_L4_P1_UPATE_BOSS_HP, Bind<&RaidLevel4Phase1UI::UpdateBossHp>(this));
    ListenForLife(EVENT_DEFINE::RAID_L4_P1_UPDATE_BOSS_STATE, Bind<&RaidLevel4Phase1UI::ShowBoss>(this));
    ListenForLife(EVENT_DEFINE::RAID_L4_P1_BOSS_STATE, Bind<&RaidLevel4Phase1UI::UpdateBossState>(this));
    ListenForLife(EVENT_DEFINE::RAID_L4_P1_UPDATE_KILL_BOSS,
                  Bind<&RaidLevel4Phase1UI::UpdateKillBossProgress>(this));
}

void RaidLevel4Phase1UI::OnShow() {
    RaidPhaseUI::OnShow();
    Listen(btn_team_buff, [this] { buff_content_gob.SetActive(!buff_content_gob.Active()); });
}

void RaidLevel4Phase1UI::InitData() {
    constexpr int32_t first_team = 12, second_team = 10;
    const int32_t label = LabelOfRoom();
    team_buff_desc_text->SetValue(TextOf(label == first_team    ? "SYSTEM_TIPS_1713"
                                         : label == second_team ? "SYSTEM_TIPS_1714"
                                                                : "SYSTEM_TIPS_1715"));
    kill_boss_title->SetValue(TextOf("RAID_L4_CLONES"));
}

int32_t RaidLevel4Phase1UI::EndFrame() const {
    return RaidSyncMeaasgeManager::Instance().Now()->GetRemainedTimeIndex();
}

void RaidLevel4Phase1UI::CreateBossHp(const BigInt& total_hp) {
    RaidLevel4Boss::Open(*bossHpUI, total_hp);
    UpdateBossHp(total_hp);
}

void RaidLevel4Phase1UI::UpdateBossHp(const BigInt& hp) {
    constexpr int32_t of_life = 2;  // argument of the phase
    const auto room = RaidGameDataInBattleManager::Instance().GetVo();
    RaidLevel4Boss::ShowHp(*bossHpUI, hp, room ? room->Arg(of_life) : 0);
}

void RaidLevel4Phase1UI::ShowBoss(bool is_there) {
    if (is_there) {
        RaidLevel4Boss::Come();
    } else {
        RaidDragons::Instance()[0].SetState(DragonState::LEAVE);
    }
}

void RaidLevel4Phase1UI::UpdateBossState(bool is_invincible) {
    bossHpUI->SetInvincible(is_invincible);
    kill_boss_gob.SetActive(is_invincible);
    if (std::exchange(is_invincible_, is_invincible) == is_invincible) return;
    RaidLevel4Boss::Protect(is_invincible);
    if (is_invincible)
        EVENT_DEFINE::COMMON_ANI_TIPS(BattleUserDBManager::Instance().current_session_id.Get())
            .Queue(BattleNotice::clones_protect_king);
}

void RaidLevel4Phase1UI::UpdateKillBossProgress(int32_t kill_count, int32_t total) {
    kill_boss_progress_text->SetValue(engine::Concat(kill_count, '/', total));
}

}  // namespace game
