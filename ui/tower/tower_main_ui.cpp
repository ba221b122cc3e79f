#include "ui/tower/tower_main_ui.h"

#include "app/chat/chat_data_manager.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/states/state_events.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/message_catalogue.h"
#include "net/messages/tower.h"
#include "ui/base/ui_utils.h"
#include "ui/tower/tower_ui_events.h"

namespace game {

FIELDS(TowerMainUI, close_button, homeUI, prepareUI, mapUI, battleResultUI, warHeroUI, collectUI,
       battleFinishUI, itemChangeUI, hykesTipsUI);

namespace {

// Messages with which the server refuses a request. Those about the home aren't listed, as the home shows
// them itself.
constexpr int32_t refusals[] = {
    1001815, 1001816, 1001818, 1001821, 1001822, 1001823, 1001824, 1001825, 1001826, 1001827, 1001845,
    1001847, 1001851, 1001852, 1001854, 1001862, 1001833, 1001834, 1001836, 1001838, 1001839, 1001840,
    1001841, 1001842, 1001843, 1001844, 1001846, 1001848, 1001855, 1001863, 1001865, 1002600, 1002601,
    1002602, 1002604, 1002605, 1002606, 1002607, 1002068, 1002609, 1002610, 1002611, 1002612, 1002613,
    1002629, 1002631, 1002638, 1002645, 1002656, 1002658, 1002660, 1002662, 1002664, 1002665};

}  // namespace

void TowerMainUI::OnShow() {
    TowerScreen::OnShow();
    using namespace S2C_MESSAGE_TYPE;
    for (const auto climb : {TOWER_CREATE_SINGLE_ROOM, TOWER_CONTINUE_ARCHIVE,
                             ACTIVITY_TOWER_CREATE_SINGLE_ROOM, ACTIVITY_TOWER_CONTINUE_ARCHIVE})
        Listen(climb, Bind<&TowerMainUI::TakeClimb>(this));
    Listen(TOWER_TEAM_CONTINUE_ARCHIVE, Bind<&TowerMainUI::RefreshTeamTowerInfo>(this));
    Listen(tower::ask_for_rewards, Bind<&TowerMainUI::TakeRewards>(this));
    for (const int32_t refusal : refusals) Listen(refusal, Bind<&TowerMainUI::CommonErrorUI>(this));

    Listen(EVENT_DEFINE::TOWER_INIT_RECRUIT_HERO_FINISH, Bind<&TowerMainUI::Begin>(this));
    Listen(EVENT_DEFINE::TOWER_BATTLE_FINISH_CLOSE, Bind<&TowerMainUI::LeaveEnd>(this));
    Listen(EVENT_DEFINE::TOWER_BATTLE_CONTINUE_ARCHIVE, Bind<&TowerMainUI::ContinueAfterBattle>(this));
    Listen(EVENT_DEFINE::TOWER_SHOW_HYKES_TIPS, Bind<&TowerMainUI::ShowPerk>(this));
    Listen(EVENT_DEFINE::TOWER_OPEN_WAR_HERO_UI,
           engine::Callback<void()>([this] { warHeroUI->Open(false); }));
    Listen(EVENT_DEFINE::TOWER_OPEN_COLLECT_UI, Bind<&TowerMainUI::ShowRelics>(this));
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, Bind<&TowerMainUI::AskAgain>(this));
}

void TowerMainUI::Open(TowerUI page) {
    Object().SetActive(true);
    if (page == TowerUI::HOME) homeUI->Open();
    if (page == TowerUI::PREPARE) prepareUI->Open();
    if (page == TowerUI::BATTLE_RESULT) battleResultUI->Open();
    if (page == TowerUI::BATTLE_FINISH) {
        Store().ForgetClimb();  // the player may be called away from its result
        battleFinishUI->Open();
    }
}

void TowerMainUI::Close() {
    Object().SetActive(false);
    homeUI.SetActive(false);
    prepareUI.SetActive(false);
    mapUI.SetActive(false);
    warHeroUI.SetActive(false);
    collectUI.SetActive(false);
    battleFinishUI.SetActive(false);
    battleResultUI.SetActive(false);
    hykesTipsUI.SetActive(false);
}

void TowerMainUI::GetBattleContinueArchive(int32_t archive_index) {
    using namespace C2S_MESSAGE_TYPE;
    if (archive_index != -1) {
        Server::Send(TOWER_TEAM_CONTINUE_ARCHIVE, {.int_value = archive_index});
    } else if (Store().is_activity) {
        Server::Send(ACTIVITY_TOWER_CONTINUE_ARCHIVE, {.int_value = Store().activity_id});
    } else {
        Server::Send(TOWER_CONTINUE_ARCHIVE);
    }
}

// ---- a climb is there

// If the reward of the last battle hasn't been chosen yet, that comes first.
void TowerMainUI::TakeClimb() {
    if (warHeroUI.Active()) warHeroUI->Refresh();  // it lies over the map
    const S2C_TowerBattleEvent* battle = Climb().current_event.Battle();
    if (battle && battle->is_fighting_end) {
        TowerRequests::Send(tower::ask_for_rewards, battle->room_id);
    } else {
        ShowClimb();
        if (Store().is_activity) EVENT_DEFINE::ACTIVITY_TOWER_CLOSE_HOME_UI.Raise();
    }
    EVENT_DEFINE::TOWER_CONTINUE_ARCHIVE_FINISH.Raise();
}

void TowerMainUI::RefreshTeamTowerInfo(const S2C_TeamTowerInfo& info) {
    Store().UpdateTeamTowerInfo(info);
    if (Climb().is_team) ChatDataManager::Instance().JoinTowerCommonChannel();
    TakeClimb();
}

void TowerMainUI::ShowClimb() {
    Store().recruit_heros.Clear();
    if (Climb().start_sign) {
        prepareUI.SetActive(false);
        mapUI->Open(is_battle_continue_);
    } else {
        prepareUI->Open();
    }
    is_battle_continue_ = false;
}

void TowerMainUI::Begin() {
    Store().recruit_heros.Clear();
    prepareUI->Close();
    mapUI->Open(false);
}

bool TowerMainUI::IsClimbing() const {
    return mapUI.Active() || prepareUI.Active() || battleResultUI.Active();
}

// Called after a reconnect, as requests on the old connection may never be answered.
void TowerMainUI::AskAgain() {
    if (IsClimbing()) {
        // What is open would close with the answer, and not hear what became of a press before it.
        mapUI->shopUI->Close();
        mapUI->eventUI->Close();
        LockUntilClimb(mapUI->nodeDetailUI->into_button);
        battleResultUI->WaitForClimb();
        GetBattleContinueArchive(Store().team_archive_index);
    } else {
        EVENT_DEFINE::TOWER_CHALLENGE_INFO.Raise();
    }
}

// ---- after a battle

void TowerMainUI::TakeRewards(const S2C_TowerBattleRewards& rewards) {
    battleResultUI->Open();
    battleResultUI->BattleResult(rewards);
}

void TowerMainUI::ContinueAfterBattle() {
    is_battle_continue_ = true;
    GetBattleContinueArchive(Store().team_archive_index);
}

void TowerMainUI::LeaveEnd() {
    mapUI.SetActive(false);
    if (Store().is_activity) return YVKBridgeManager::Instance().OpenActivityTowerUI();
    homeUI->Open();
}

void TowerMainUI::ShowRelics() {
    if (Climb().collects.empty()) return UIUtils::ShowTip("TOWER_ITEM_TIPS_01");
    collectUI->Open(Climb().collects);
}

void TowerMainUI::ShowPerk() {
    if (!Climb().buffs.empty()) hykesTipsUI->Open(Climb().buffs.front());
}

}  // namespace game
