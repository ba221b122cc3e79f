#include "app/accounts/login_events.h"
#include "app/chat/chat_data_manager.h"
#include "app/feature.h"
#include "app/services/red_dot_manager.h"
#include "app/states/current_state.h"
#include "app/stores/player/data_state_manager.h"
#include "app/stores/player/energy_and_limits.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/game_notice_manager.h"
#include "app/stores/player/held_records.h"
#include "app/stores/player/pop_up_queue.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/tutorials/tutorial_main_manager.h"
#include "net/messages/account.h"
#include "net/messages/items.h"
#include "net/messages/mgve.h"
#include "net/messages/profile_records.h"

namespace game {

namespace {

void UpdateUserInfo(const S2C_UserInfo& user) {
    if (user.is_init_finish) EVENT_DEFINE::CLOSE_SET_USER_INFO.Raise();
    Store<UserCurrentDBVO>().UpdateData(user);
}

void Rec_PUSH_USER_UP_LEVEL(const S2C_UserLevelInfo& data) {
    if (TutorialMainManager::Instance().current_step_id != -1) return;
    Store<PopUpQueue>().AddAnyPop({.pop_type = AnyUpPop_Type::LEVELUP, .levelupData = data});
    EVENT_DEFINE::LEVELUP_REFRESH.Queue();
}

void Rec_UPDATE_ACCOUNT_INFO(const S2C_LoginFinish& data) {
    Store<HeldRecords>().loginfinishInfo = data;
    Store<UserCurrentDBVO>().trueage = Store<HeldRecords>().loginfinishInfo.age;
}

void GetedFunctionOpenConfig(const S2C_FunctionOpenMap& data) {
    Store<FunctionOpening>().UpdateFunctionOpenData(data);
    ChatDataManager::Instance().RefreshChannelAllCallUp();
    if (CurrentState::Is("GAME_STATE_LOGO")) EVENT_DEFINE::CHECK_GAME_LOGIN_FINISH.Raise();
}

void UpdateRedDot(const S2C_GetRedDotInfo& data) {
    RedDotManager::Instance().Update(data);
}

void UpdateCaishenInfo(const S2C_WealthWarehouseInfo& info) {
    Store<UserCurrentDBVO>().god_level = info.level;
    Store<UserCurrentDBVO>().god_exp = info.house_all_exp;
}

// Elsewhere they wait for the hall, even if that is another day.
void ReceivedTeamOrnaments(const S2C_MGVEAllServerRewards& rewards) {
    UserDBManager::Instance().SaveMGveRankReward(rewards);
    if (CurrentState::Is("GAME_STATE_MAIN")) EVENT_DEFINE::MGVE_RANK_REWARD.Raise();
}

constexpr MessageHandler handlers[] = {
    On<S2C_MESSAGE_TYPE::UPDATE_USER_DATA, UpdateUserInfo>(EVENT_DEFINE::REFRESH_USER_INFO),
    On<S2C_MESSAGE_TYPE::PUSH_USER_UP_LEVEL, Rec_PUSH_USER_UP_LEVEL>(),
    On<S2C_MESSAGE_TYPE::UPDATE_ACCOUNT_INFO, Rec_UPDATE_ACCOUNT_INFO>(),
    On<S2C_MESSAGE_TYPE::DEDICATED_USER_PUSH, &HeldRecords::dedictedUserInfo>(),
    On<S2C_MESSAGE_TYPE::GET_FUNCTION_OPEN_CONFIG, GetedFunctionOpenConfig>(),
    On<S2C_MESSAGE_TYPE::RED_DOT_PUSH, UpdateRedDot>(),
    On<S2C_MESSAGE_TYPE::WEALTH_WARE_HOUSE_INFO, UpdateCaishenInfo>(EVENT_DEFINE::CAISHEN_INFO_UPDATE),
    On<S2C_MESSAGE_TYPE::MGVE_ALL_SERVER_REWARDS, ReceivedTeamOrnaments>(),
};

constexpr StoreRow stores[] = {
    StoreOf<UserDBManager>([] { Store<UserDBManager>().domain.clear(); }),
    StoreOf<UserCurrentDBVO>([] { Store<UserCurrentDBVO>().ForgetPlayer(); }),
    StoreOf<HeldRecords>([] { static_cast<HeldRecordsData&>(Store<HeldRecords>()) = {}; }),
    StoreOf<FunctionOpening>(),
    StoreOf<EnergyAndLimits, EnergyAndLimitsData>(),
    StoreOf<PopUpQueue, PopUpQueueData>(),
    StoreOf<DataStateManager, DataStateData>(),
    {.each_login = [] { Store<DataStateManager>().LoadAppStoreComment(); }},
    // It counts the logins, as an answer to an earlier one may still come.
    StoreOf<GameNoticeManager>([] {}),
    {.each_login = [] { Store<GameNoticeManager>().InitData(); }},
};

}  // namespace

namespace features {
extern const Feature player{.handlers = handlers, .stores = stores};
}

}  // namespace game
