#include "app/chat/chat_data_manager.h"
#include "app/feature.h"
#include "app/stores/people/guild.h"
#include "app/stores/people/people_events.h"
#include "app/stores/server.h"
#include "net/messages/guild.h"

namespace game {

namespace {

// The channel first: afterwards nobody knows which one it was.
void QuitGuild() {
    ChatDataManager::Instance().QuitGuildChannel();
    Store<Guild>().QuitGuild();
}
void DiscardQuitGuild() {
    QuitGuild();
    EVENT_DEFINE::GUILD_NONE.Raise();
}

void UpdateGuildInfo(const S2C_GetGuildInformation& data) {
    // The player may have lost his guild while he was away, and be in another one by now.
    const int32_t present = Store<Guild>().guild_info.guild_id;
    if (Store<Guild>().HasGuild() && (!data.joined || data.guild_info.guild_id != present)) QuitGuild();
    Store<Guild>().SetGuild(data);
    const bool has_guild = Store<Guild>().HasGuild();
    if (has_guild) Server::Send(C2S_MESSAGE_TYPE::GUILD_MEMBERS);
    (has_guild ? EVENT_DEFINE::UPDATE_GUILD_INFO : EVENT_DEFINE::GUILD_NONE).Raise();
    ChatDataManager::Instance().TryInit(ChatDataManager::GUILD);
}

// The server tells it after each change; the first time he has just got in.
void UpdateOwnGuild(const S2C_GetGuildInformation& data) {
    const bool was_in_one = Store<Guild>().HasGuild();
    UpdateGuildInfo(data);
    if (!was_in_one && Store<Guild>().HasGuild()) EVENT_DEFINE::GUILD_JOINED.Raise();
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

void GetGuildRankPopup(const S2C_GuildRankPopUp& data) {
    Store<Guild>().guildRankPopUp = data;
    Store<Guild>().hasGuildRankPopUp = true;
}

constexpr MessageHandler guild_handlers[] = {
    On<S2C_MESSAGE_TYPE::GUILD_GET_GUILD_INFORMATION, UpdateGuildInfo>(),
    On<S2C_MESSAGE_TYPE::GUILD_UPDATE_SYNC, UpdateOwnGuild>(),
    On<S2C_MESSAGE_TYPE::GUILD_QUIT_GUILD, DiscardQuitGuild>(),
    On<S2C_MESSAGE_TYPE::GUILD_BE_KICKED_OUT_OF_GUILD, DiscardQuitGuild>(EVENT_DEFINE::GUILD_EXPELLED),
    On<S2C_MESSAGE_TYPE::GUILD_MEMBERS, GuildMenbersRefresh>(EVENT_DEFINE::GUILD_REFRESH_UPDATE_MEMBER),
    On<S2C_MESSAGE_TYPE::GUILD_UPDATE_GUILD_NAME, [] { Store<Guild>().TakeName(); }>(
        EVENT_DEFINE::UPDATE_GUILD_INFO),
    On<S2C_MESSAGE_TYPE::GUILD_UPDATE_PROCLAMATION, [] { Store<Guild>().TakeProclamation(); }>(
        EVENT_DEFINE::UPDATE_GUILD_INFO),
    On<S2C_MESSAGE_TYPE::GUILD_UPDATE_DECLARE, [] { Store<Guild>().TakeProfile(); }>(
        EVENT_DEFINE::UPDATE_GUILD_INFO),
    On<S2C_MESSAGE_TYPE::GUILD_CHANGE_MEMBER_LEVEL, TakeDecision<&Guild::UpdateMemberTitle>>(
        EVENT_DEFINE::GUILD_REFRESH_UPDATE_MEMBER),
    On<S2C_MESSAGE_TYPE::GUILD_KICK_OUT_OF_GUILD, TakeDecision<&Guild::KickOutOfGuild>>(
        EVENT_DEFINE::GUILD_REFRESH_UPDATE_MEMBER),
    On<S2C_MESSAGE_TYPE::GUILD_RANK_POPUP, GetGuildRankPopup>(),
};

constexpr StoreRow guild_stores[] = {StoreOf<Guild, GuildData>()};

}  // namespace

namespace features {
extern const Feature guild_store{.handlers = guild_handlers, .stores = guild_stores};
}

}  // namespace game
