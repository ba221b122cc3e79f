#include "app/handlers/into_store.h"
#include "app/handlers/message_handler.h"
#include "app/later/chat.h"
#include "app/later/lobby_screens.h"
#include "app/later/tutorials.h"
#include "app/services/red_dot_manager.h"
#include "app/states/current_state.h"
#include "app/stores/server.h"
#include "base/game_event_manager.h"
#include "config/constants/event_define.h"
#include "net/messages/mgve.h"
#include "net/messages/profile.h"

namespace game {

namespace {

using Store = UserDBManager;

void Raise(std::string_view event) {
    tolvi::GameEventManager::Instance().DispatchEvent(event);
}

void UpdateUserInfo(const S2C_MessageVO& message) {
    const S2C_UserInfo& user = message.GetData<S2C_UserInfo>();
    if (user.is_init_finish) Raise(EVENT_DEFINE::CLOSE_SET_USER_INFO);
    Store::Instance().current_user_vo.UpdateData(user);
}

void Rec_PUSH_USER_UP_LEVEL(const S2C_MessageVO& message) {
    if (TutorialMainManager::Instance().current_step_id != -1) return;
    Store::Instance().AddAnyPop(
        {.pop_type = AnyUpPop_Type::LEVELUP, .levelupData = message.GetData<S2C_UserLevelInfo>()});
    tolvi::GameEventManager::Instance().DispatchEventASync(EVENT_DEFINE::LEVELUP_REFRESH);
}

void Rec_UPDATE_ACCOUNT_INFO(const S2C_MessageVO& message) {
    KeepInStore<&Store::loginfinishInfo>(message);
    Store::Instance().current_user_vo.trueage = Store::Instance().loginfinishInfo.age;
}

void GetedFunctionOpenConfig(const S2C_MessageVO& message) {
    IntoStore<&Store::UpdateFunctionOpenData>(message);
    if (CurrentState::Is("GAME_STATE_LOGO")) Raise(EVENT_DEFINE::CHECK_GAME_LOGIN_FINISH);
}

void UpdateRedDot(const S2C_MessageVO& message) {
    RedDotManager::Instance().Update(message.GetData<S2C_GetRedDotInfo>());
}

void UpdateCaishenInfo(const S2C_MessageVO& message) {
    const S2C_WealthWarehouseInfo& info = message.GetData<S2C_WealthWarehouseInfo>();
    Store::Instance().current_user_vo.god_level = info.level;
    Store::Instance().current_user_vo.god_exp = info.house_all_exp;
}

void GetFriendList(const S2C_MessageVO& message) {
    IntoStore<&Store::SetFriends>(message);
    Store::Instance().ClearFriendApplyByFriendList();
    Raise(EVENT_DEFINE::REFRESH_FRIEND_APPLY_TIPS);
    Raise(EVENT_DEFINE::UPDATE_RRIEND);
    ChatDataManager::Instance().TryInit();
}

void UpdateGuildInfo(const S2C_MessageVO& message) {
    IntoStore<&Store::SetGuild>(message);
    const bool has_guild = Store::Instance().HasGuild();
    if (has_guild) Server::Send(C2S_MESSAGE_TYPE::GUILD_MEMBERS, C2S_EmptyVO());
    if (GuildUI_V3::IsOpen()) {
        if (has_guild) {
            Raise(EVENT_DEFINE::UPDATE_GUILD_INFO);
        } else {
            GuildUI_V3::Open(false, -1);
        }
    }
    ChatDataManager::Instance().TryInit();
}

void DiscardQuitGuild(const S2C_MessageVO&) {
    Store::Instance().QuitGuild();
    ChatDataManager::Instance().QuitGuildChannel();
    if (GuildUI_V3::IsOpen()) GuildUI_V3::Open(false, -1);
}

void GuildMenbersRefresh(const S2C_MessageVO& message) {
    Store::Instance().guild_info.SetMemberDetail(message.GetData<S2C_GuildMembers>().members);
}

void GetGuildRankPopup(const S2C_MessageVO& message) {
    KeepInStore<&Store::guildRankPopUp>(message);
    Store::Instance().hasGuildRankPopUp = true;
}

// Rewards that can't be shown in the quiet hall wait there for the next visit.
void ReceivedTeamOrnaments(const S2C_MessageVO& message) {
    const S2C_MGVEAllServerRewards& rewards = message.GetData<S2C_MGVEAllServerRewards>();
    if (CurrentState::Is("GAME_STATE_MAIN") && MGVERankTipsUI::Open(rewards)) return;
    Store::Instance().SaveMGveRankReward(rewards);
}

constexpr MessageHandler handlers[] = {
    {S2C_MESSAGE_TYPE::UPDATE_USER_DATA, UpdateUserInfo, EVENT_DEFINE::REFRESH_USER_INFO},
    {S2C_MESSAGE_TYPE::PUSH_USER_UP_LEVEL, Rec_PUSH_USER_UP_LEVEL},
    {S2C_MESSAGE_TYPE::UPDATE_ACCOUNT_INFO, Rec_UPDATE_ACCOUNT_INFO},
    {S2C_MESSAGE_TYPE::DEDICATED_USER_PUSH, KeepInStore<&Store::dedictedUserInfo>},
    {S2C_MESSAGE_TYPE::GET_FUNCTION_OPEN_CONFIG, GetedFunctionOpenConfig},
    {S2C_MESSAGE_TYPE::RED_DOT_PUSH, UpdateRedDot},
    {S2C_MESSAGE_TYPE::WEALTH_WARE_HOUSE_INFO, UpdateCaishenInfo, EVENT_DEFINE::CAISHEN_INFO_UPDATE},

    {S2C_MESSAGE_TYPE::GET_FRIEND_LIST, GetFriendList},
    {S2C_MESSAGE_TYPE::BE_APPLYED_FRIEND, IntoStore<&Store::UpdateFriendApplyList>,
     EVENT_DEFINE::REFRESH_FRIEND_APPLY_TIPS},
    {S2C_MESSAGE_TYPE::GET_BAN_LIST_FRIEND, IntoStore<&Store::SetFriendBlackList>},
    {S2C_MESSAGE_TYPE::BAN_USER_FRIEND, IntoStore<&Store::SetFriendBlackList>},
    {S2C_MESSAGE_TYPE::CANCEL_BAN_USER_FRIEND, IntoStore<&Store::SetFriendBlackList>},
    {S2C_MESSAGE_TYPE::PUSH_NEW_MESSAGE_LEAVE, IntoStore<&Store::AddMessages>},
    {S2C_MESSAGE_TYPE::PUSH_NEW_VISITOR, IntoStore<&Store::AddVisitors>},
    {S2C_MESSAGE_TYPE::PUSH_NEW_FANS, IntoStore<&Store::AddFans>},

    {S2C_MESSAGE_TYPE::GUILD_GET_GUILD_INFORMATION, UpdateGuildInfo},
    {S2C_MESSAGE_TYPE::GUILD_UPDATE_SYNC, UpdateGuildInfo},
    {S2C_MESSAGE_TYPE::GUILD_BE_KICKED_OUT_OF_GUILD, DiscardQuitGuild},
    {S2C_MESSAGE_TYPE::GUILD_MEMBERS, GuildMenbersRefresh, EVENT_DEFINE::GUILD_REFRESH_UPDATE_MEMBER},
    {S2C_MESSAGE_TYPE::GUILD_RANK_POPUP, GetGuildRankPopup},
    {S2C_MESSAGE_TYPE::MGVE_ALL_SERVER_REWARDS, ReceivedTeamOrnaments},

    {S2C_MESSAGE_TYPE::INVITE_FRIEND_JOINROOM, IntoStore<&Store::UpdateInviteGveList>},
    {S2C_MESSAGE_TYPE::MGVE_INVITE_FRIEND_JOIN_ROOM, IntoStore<&Store::UpdateInviteMGveList>},
    {S2C_MESSAGE_TYPE::PVP_INVITE_FRIEND_JOINROOM, IntoStore<&Store::UpdateInvitePvpList>},
    {S2C_MESSAGE_TYPE::TOWER_INVITE_FRIEND_JOIN_ROOM, IntoStore<&Store::UpdateInviteTowerTeamList>},
    {S2C_MESSAGE_TYPE::TOWER_INVITE_2P_ROOM, IntoStore<&Store::UpdateInviteTowerBattleList>},
    {S2C_MESSAGE_TYPE::ENDLESS_GVE_INVITE_FRIEND_JOIN_ROOM, IntoStore<&Store::UpdateInviteEndlessList>},
    {S2C_MESSAGE_TYPE::ENDLESS_GVE_AGREE_APPLY_JOIN_ROOM, IntoStore<&Store::UpdateInviteEndlessList>},
    {S2C_MESSAGE_TYPE::BSYZ_INVITE, IntoStore<&Store::UpdateInviteBSYZList>},
    {S2C_MESSAGE_TYPE::YING_LING_INVITE, IntoStore<&Store::UpdateInviteYLQYList>},
};

}  // namespace

std::span<const MessageHandler> PlayerHandlers() {
    return handlers;
}

}  // namespace game
