#include "app/chat/chat_data_manager.h"
#include "app/feature.h"
#include "app/services/notice_manager.h"
#include "app/stores/people/guild.h"
#include "app/stores/people/people_events.h"
#include "app/stores/player/notice_events.h"
#include "app/stores/server.h"
#include "base/string_data.h"
#include "config/managers/lobby/guild_config_manager.h"

namespace game {

namespace {

void UpdateGuildInfo(const S2C_GetGuildInformation& data) {
    Store<Guild>().SetGuild(data);
    const bool has_guild = Store<Guild>().HasGuild();
    if (has_guild) Server::Send(C2S_MESSAGE_TYPE::GUILD_MEMBERS);
    (has_guild ? EVENT_DEFINE::UPDATE_GUILD_INFO : EVENT_DEFINE::GUILD_NONE).Raise();
    ChatDataManager::Instance().TryInit(ChatDataManager::GUILD);
}

void DiscardQuitGuild() {
    // While it's known which channel that is.
    ChatDataManager::Instance().QuitGuildChannel();
    Store<Guild>().QuitGuild();
    EVENT_DEFINE::GUILD_NONE.Raise();
}

// Whatever else has changed meanwhile, he sees how it stands.
template <void (Guild::*take)()>
void TakeDecision() {
    (Store<Guild>().*take)();
    Server::Send(C2S_MESSAGE_TYPE::GUILD_GET_GUILD_INFORMATION);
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

constexpr MessageHandler handlers[] = {
    On<S2C_MESSAGE_TYPE::GUILD_GET_GUILD_INFORMATION, UpdateGuildInfo>(),
    On<S2C_MESSAGE_TYPE::GUILD_UPDATE_SYNC, UpdateGuildInfo>(),
    On<S2C_MESSAGE_TYPE::GUILD_BE_KICKED_OUT_OF_GUILD, DiscardQuitGuild>(),
    On<S2C_MESSAGE_TYPE::GUILD_MEMBERS, GuildMenbersRefresh>(EVENT_DEFINE::GUILD_REFRESH_UPDATE_MEMBER),
    On<S2C_MESSAGE_TYPE::GUILD_UPDATE_GUILD_NAME, [] { Store<Guild>().TakeName(); }>(
        EVENT_DEFINE::UPDATE_GUILD_INFO),
    On<S2C_MESSAGE_TYPE::GUILD_UPDATE_PROCLAMATION, [] { Store<Guild>().TakeProclamation(); }>(
        EVENT_DEFINE::UPDATE_GUILD_INFO),
    On<S2C_MESSAGE_TYPE::GUILD_UPDATE_DECLARE, [] { Store<Guild>().TakeProfile(); }>(
        EVENT_DEFINE::UPDATE_GUILD_INFO),
    On<S2C_MESSAGE_TYPE::GUILD_CHANGE_MEMBER_LEVEL, TakeDecision<&Guild::TakeTitle>>(
        EVENT_DEFINE::GUILD_REFRESH_UPDATE_MEMBER),
    On<S2C_MESSAGE_TYPE::GUILD_KICK_OUT_OF_GUILD, TakeDecision<&Guild::TakeExpulsion>>(
        EVENT_DEFINE::GUILD_REFRESH_UPDATE_MEMBER),
    On<S2C_MESSAGE_TYPE::RED_PACKET_RECEIVE, &Guild::RefreshRadPackInfo>(),
    On<S2C_MESSAGE_TYPE::RED_PACKET_RECEIVE_LIST, &Guild::RefreshRadPackInfo>(),
    On<S2C_MESSAGE_TYPE::RED_PACKET_TOCAO, AnswerRedPacket>(),
    On<S2C_MESSAGE_TYPE::RED_PACKET_SYSTEM_NOTE, AnnounceRedPacket>(),
    On<S2C_MESSAGE_TYPE::GUILD_RANK_POPUP, GetGuildRankPopup>(),
};

constexpr StoreRow stores[] = {StoreOf<Guild, GuildData>()};

}  // namespace

namespace features {
extern const Feature guild_store{.handlers = handlers, .stores = stores};
}

}  // namespace game
