#include "app/accounts/login_events.h"
#include "app/feature.h"
#include "app/later/chat.h"
#include "app/later/lobby_screens.h"
#include "app/later/tutorials.h"
#include "app/services/notice_manager.h"
#include "app/services/red_dot_manager.h"
#include "app/states/current_state.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/guild.h"
#include "app/stores/people/invitations.h"
#include "app/stores/people/people_events.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/held_records.h"
#include "app/stores/player/notice_events.h"
#include "app/stores/player/pop_up_queue.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "base/string_data.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "net/messages/mgve.h"
#include "net/messages/profile.h"
#include "ui/rewards/mgve_rank_result_ui.h"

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
    if (CurrentState::Is("GAME_STATE_LOGO")) EVENT_DEFINE::CHECK_GAME_LOGIN_FINISH.Raise();
}

void UpdateRedDot(const S2C_GetRedDotInfo& data) {
    RedDotManager::Instance().Update(data);
}

void UpdateCaishenInfo(const S2C_WealthWarehouseInfo& info) {
    Store<UserCurrentDBVO>().god_level = info.level;
    Store<UserCurrentDBVO>().god_exp = info.house_all_exp;
}

void GetFriendList(const S2C_FriendList& data) {
    Store<Friends>().SetFriends(data);
    Store<Friends>().ClearFriendApplyByFriendList();
    EVENT_DEFINE::REFRESH_FRIEND_APPLY_TIPS.Raise();
    EVENT_DEFINE::UPDATE_RRIEND.Raise();
    ChatDataManager::Instance().TryInit();
}

void UpdateGuildInfo(const S2C_GetGuildInformation& data) {
    Store<Guild>().SetGuild(data);
    const bool has_guild = Store<Guild>().HasGuild();
    if (has_guild) Server::Send(C2S_MESSAGE_TYPE::GUILD_MEMBERS);
    if (GuildUI_V3::IsOpen()) {
        if (has_guild) {
            EVENT_DEFINE::UPDATE_GUILD_INFO.Raise();
        } else {
            GuildUI_V3::Open(false, -1);
        }
    }
    ChatDataManager::Instance().TryInit();
}

void DiscardQuitGuild() {
    Store<Guild>().QuitGuild();
    ChatDataManager::Instance().QuitGuildChannel();
    if (GuildUI_V3::IsOpen()) GuildUI_V3::Open(false, -1);
}

void GuildMenbersRefresh(const S2C_GuildMembers& data) {
    Store<Guild>().guild_info.SetMemberDetail(data.members);
}

// Everybody hears of a guild that gives something away.
void AnnounceRedPacket(const S2C_RedPacketSystemNote& note) {
    const GuildRedPackVO* packet =
        GuildConfigManager::Instance().GetRedPackByID(note.red_packet_config_id - 1);
    EVENT_DEFINE::SEND_NOTE_MESSAGE_ANY.Raise(
        tolvi::StringData::Instance().GetString(
            "SYSTEM_TIPS_750",
            {note.guild_name, note.player_name, packet ? std::to_string(packet->diamonds_num) : ""}),
        NoteType::RED_PACKET);
}

void AnswerRedPacket(const S2C_RedPacketInfo& packet) {
    Store<Guild>().RefreshRadPackInfo(packet);
    Store<Guild>().SendToCao();
}

void GetGuildRankPopup(const S2C_GuildRankPopUp& data) {
    Store<Guild>().guildRankPopUp = data;
    Store<Guild>().hasGuildRankPopUp = true;
}

// Elsewhere they wait for the hall, even if that is another day.
void ReceivedTeamOrnaments(const S2C_MGVEAllServerRewards& rewards) {
    if (CurrentState::Is("GAME_STATE_MAIN")) return MGVERankResultUI::Open(rewards);
    UserDBManager::Instance().SaveMGveRankReward(rewards);
}

constexpr MessageHandler handlers[] = {
    On<S2C_MESSAGE_TYPE::UPDATE_USER_DATA, UpdateUserInfo>(EVENT_DEFINE::REFRESH_USER_INFO),
    On<S2C_MESSAGE_TYPE::PUSH_USER_UP_LEVEL, Rec_PUSH_USER_UP_LEVEL>(),
    On<S2C_MESSAGE_TYPE::UPDATE_ACCOUNT_INFO, Rec_UPDATE_ACCOUNT_INFO>(),
    On<S2C_MESSAGE_TYPE::DEDICATED_USER_PUSH, &HeldRecords::dedictedUserInfo>(),
    On<S2C_MESSAGE_TYPE::GET_FUNCTION_OPEN_CONFIG, GetedFunctionOpenConfig>(),
    On<S2C_MESSAGE_TYPE::RED_DOT_PUSH, UpdateRedDot>(),
    On<S2C_MESSAGE_TYPE::WEALTH_WARE_HOUSE_INFO, UpdateCaishenInfo>(EVENT_DEFINE::CAISHEN_INFO_UPDATE),

    On<S2C_MESSAGE_TYPE::GET_FRIEND_LIST, GetFriendList>(),
    On<S2C_MESSAGE_TYPE::BE_APPLYED_FRIEND, &Friends::UpdateFriendApplyList>(
        EVENT_DEFINE::REFRESH_FRIEND_APPLY_TIPS),
    On<S2C_MESSAGE_TYPE::GET_BAN_LIST_FRIEND, &Friends::SetFriendBlackList>(),
    On<S2C_MESSAGE_TYPE::BAN_USER_FRIEND, &Friends::SetFriendBlackList>(),
    On<S2C_MESSAGE_TYPE::CANCEL_BAN_USER_FRIEND, &Friends::SetFriendBlackList>(),
    On<S2C_MESSAGE_TYPE::PUSH_NEW_MESSAGE_LEAVE, &Friends::AddMessages>(),
    On<S2C_MESSAGE_TYPE::PUSH_NEW_VISITOR, &Friends::AddVisitors>(),
    On<S2C_MESSAGE_TYPE::PUSH_NEW_FANS, &Friends::AddFans>(),

    On<S2C_MESSAGE_TYPE::GUILD_GET_GUILD_INFORMATION, UpdateGuildInfo>(),
    On<S2C_MESSAGE_TYPE::GUILD_UPDATE_SYNC, UpdateGuildInfo>(),
    On<S2C_MESSAGE_TYPE::GUILD_BE_KICKED_OUT_OF_GUILD, DiscardQuitGuild>(),
    On<S2C_MESSAGE_TYPE::GUILD_MEMBERS, GuildMenbersRefresh>(EVENT_DEFINE::GUILD_REFRESH_UPDATE_MEMBER),
    On<S2C_MESSAGE_TYPE::RED_PACKET_RECEIVE, &Guild::RefreshRadPackInfo>(),
    On<S2C_MESSAGE_TYPE::RED_PACKET_RECEIVE_LIST, &Guild::RefreshRadPackInfo>(),
    On<S2C_MESSAGE_TYPE::RED_PACKET_TOCAO, AnswerRedPacket>(),
    On<S2C_MESSAGE_TYPE::RED_PACKET_SYSTEM_NOTE, AnnounceRedPacket>(),
    On<S2C_MESSAGE_TYPE::GUILD_RANK_POPUP, GetGuildRankPopup>(),
    On<S2C_MESSAGE_TYPE::MGVE_ALL_SERVER_REWARDS, ReceivedTeamOrnaments>(),

    On<S2C_MESSAGE_TYPE::INVITE_FRIEND_JOINROOM, &Invitations::UpdateInviteGveList>(),
    On<S2C_MESSAGE_TYPE::MGVE_INVITE_FRIEND_JOIN_ROOM, &Invitations::UpdateInviteMGveList>(),
    On<S2C_MESSAGE_TYPE::PVP_INVITE_FRIEND_JOINROOM, &Invitations::UpdateInvitePvpList>(),
    On<S2C_MESSAGE_TYPE::TOWER_INVITE_FRIEND_JOIN_ROOM, &Invitations::UpdateInviteTowerTeamList>(),
    On<S2C_MESSAGE_TYPE::TOWER_INVITE_2P_ROOM, &Invitations::UpdateInviteTowerBattleList>(),
    On<S2C_MESSAGE_TYPE::ENDLESS_GVE_INVITE_FRIEND_JOIN_ROOM, &Invitations::UpdateInviteEndlessList>(),
    On<S2C_MESSAGE_TYPE::ENDLESS_GVE_AGREE_APPLY_JOIN_ROOM, &Invitations::UpdateInviteEndlessList>(),
    On<S2C_MESSAGE_TYPE::BSYZ_INVITE, &Invitations::UpdateInviteBSYZList>(),
    On<S2C_MESSAGE_TYPE::YING_LING_INVITE, &Invitations::UpdateInviteYLQYList>(),
};

}  // namespace

namespace features {
extern const Feature player{.handlers = handlers};
}

}  // namespace game
