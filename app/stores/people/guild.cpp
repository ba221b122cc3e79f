#include "app/stores/people/guild.h"

#include <algorithm>

#include "app/chat/chat_sender.h"
#include "app/stores/lookups.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "net/messages/guild.h"

namespace game {

void UserGuildMemberVO::InitGuildMember(const S2C_GuildMember& member) {
    static_cast<S2C_GuildMember&>(*this) = member;
    imageurl = member.image.imageurl;
    noble_level = member.peerage_info.peerage_level;
    score = member.fight_power;  // the server tells no other
}

void UserGuildVO::SetData(const S2C_GetGuildInformation& information) {
    static_cast<S2C_GuildInfo&>(*this) = information.guild_info;
    joined = information.joined;
    signed_ = information.signed_;
    phase = information.guild_warfare_basic_info.phase;
    guild_warfare_status = information.guild_warfare_basic_info.guild_warfare_status;
}

void UserGuildVO::SetMemberDetail(const std::vector<S2C_GuildMember>& details) {
    members = VectorOf<UserGuildMemberVO>(details);
    member_size = static_cast<int32_t>(members.size());
    member_detail_time = std::chrono::steady_clock::now();
}
bool UserGuildVO::CanUpdateMemberDetails() const {
    return !member_detail_time || std::chrono::steady_clock::now() - *member_detail_time > UPDATE_MEMBER_TIME;
}
const UserGuildMemberVO* UserGuildVO::GetGuildMeberVO(int32_t session_id) const {
    return FindWith(members, &UserGuildMemberVO::session_id, session_id);
}
UserGuildMemberVO* UserGuildVO::GetGuildMeberVO(int32_t session_id) {
    return FindWith(members, &UserGuildMemberVO::session_id, session_id);
}

void Guild::SetGuild(const S2C_GetGuildInformation& information) {
    information.joined ? guild_info.SetData(information) : QuitGuild();
}

bool Guild::IsLeader() const {
    return guild_info.leader_id == Store<UserCurrentDBVO>().session_id;
}
int32_t Guild::GetMyTitle() const {
    return FieldOr(guild_info.GetGuildMeberVO(Store<UserCurrentDBVO>().session_id), &UserGuildMemberVO::title,
                   static_cast<int32_t>(GuildTitle::Member));
}
bool Guild::IsElder() const {
    return GetMyTitle() == static_cast<int32_t>(GuildTitle::Elder);
}
const UserGuildMemberVO* Guild::GetLeader() const {
    return FindWith(guild_info.members, &UserGuildMemberVO::title, static_cast<int32_t>(GuildTitle::Leader));
}
int32_t Guild::GetOnlineNum() const {
    const std::vector<UserGuildMemberVO>& members = guild_info.members;
    return static_cast<int32_t>(std::count_if(
        members.begin(), members.end(), [](const UserGuildMemberVO& member) { return member.online != 0; }));
}
void Guild::AskForMembers() const {
    if (HasGuild() && guild_info.CanUpdateMemberDetails()) Server::Send(C2S_MESSAGE_TYPE::GUILD_MEMBERS);
}
int32_t Guild::GuildAddonDamage() const {
    return SettingOr(SYSTEMCONFIG_ID::GUILD_ADDITION, 0) / 100;
}

void Guild::RefreshRadPackInfo(const S2C_RedPacketInfo& packet) {
    const S2C_RedPacketSimpleInfo& info = packet.simple_info;
    if (S2C_RedPacketSimpleInfo* present =
            FindWith(guild_RedPackList, &S2C_RedPacketSimpleInfo::id, info.id)) {
        *present = info;
    } else {
        guild_RedPackList.push_back(info);
    }
}
void Guild::SetRedPackCondition() {
    guild_RedPack_PlayNum_Min = SettingOr(SYSTEMCONFIG_ID::REDPACK_PLAYNUM_MIN, guild_RedPack_PlayNum_Min);
    guild_RedPack_GuildMemberNum =
        SettingOr(SYSTEMCONFIG_ID::REDPACK_GUILDMEMBER, guild_RedPack_GuildMemberNum);
}
void Guild::SendToCao() const {
    ChatSender::Send(ChatChannelType::Chat_Channel_Guild, {.text = tocaoString});
}

bool Guild::CanTake(const S2C_RedPacketSimpleInfo& packet) {
    constexpr int32_t can_be_received = 1;
    return (!packet.exclusive || packet.is_exclusive_target_player) && packet.state == can_be_received &&
           Server::Now() < packet.expire_time;
}
bool Guild::isHasRedPack_CanGet() const {
    return std::ranges::any_of(guild_RedPackList, CanTake);
}

C2S_UpdateGuildName Guild::Named(const std::string& name) {
    sent_name = name;
    return {.guildName = name};
}
C2S_UpdateGuildProclamation Guild::Proclaimed(const std::string& text) {
    sent_proclamation = text;
    return {.proclamation = text};
}
C2S_UpdateGuildDeclare Guild::Changed(const S2C_GuildInfo& profile) {
    sent_profile = {.declare = profile.guild_declare,
                    .guild_icon = profile.icon,
                    .join_condition = profile.join_condition,
                    .guild_restrictions_ids = profile.guild_restrictions_ids};
    return sent_profile;
}
void Guild::TakeProfile() {
    guild_info.guild_declare = sent_profile.declare;
    guild_info.icon = sent_profile.guild_icon;
    guild_info.join_condition = sent_profile.join_condition;
    guild_info.guild_restrictions_ids = sent_profile.guild_restrictions_ids;
}

bool Guild::MayManage(const UserGuildMemberVO& member) const {
    return game::MayManage(static_cast<GuildTitle>(GetMyTitle())) && !member.Has(GuildTitle::Leader) &&
           member.session_id != Store<UserCurrentDBVO>().session_id;
}
bool Guild::MayExpel(const UserGuildMemberVO& member) const {
    return game::MayExpel(static_cast<GuildTitle>(GetMyTitle()), static_cast<GuildTitle>(member.title));
}
void Guild::GiveTitle(int32_t member, GuildTitle title) {
    sent_member = member;
    sent_title = title;
    Server::Send(
        C2S_MESSAGE_TYPE::GUILD_CHANGE_MEMBER_LEVEL,
        {.guild_id = guild_info.guild_id, .player_session_id = member, .level = static_cast<int32_t>(title)});
}
void Guild::Expel(int32_t member) {
    sent_member = member;
    Server::Send(C2S_MESSAGE_TYPE::GUILD_KICK_OUT_OF_GUILD,
                 {.guild_id = guild_info.guild_id, .player_session_id = member});
}
void Guild::UpdateMemberTitle() {
    UserGuildMemberVO* member = guild_info.GetGuildMeberVO(sent_member);
    if (!member) return;
    member->title = static_cast<int32_t>(sent_title);
    if (sent_title != GuildTitle::Leader) return;
    guild_info.leader_id = sent_member;
    if (UserGuildMemberVO* own = guild_info.GetGuildMeberVO(Store<UserCurrentDBVO>().session_id))
        own->title = static_cast<int32_t>(GuildTitle::Member);
}
void Guild::KickOutOfGuild() {
    std::erase_if(guild_info.members,
                  [this](const UserGuildMemberVO& member) { return member.session_id == sent_member; });
}

}  // namespace game
