/*
 * Builds the names of the chat channels and keeps the list of those the player hears. Names are
 * put together from a common prefix and the state of the stores, such as the guild, the room or
 * the level; an empty name means that there is no such channel now. ChannelOf picks the name for a
 * page, and CallUpChannels lists those for calls to join. Hear takes such names, skips the empty
 * ones, and tells the chat server which channels to join and which to quit, while Find looks up
 * who still uses a name.
 */
#include "app/chat/chat_channels.h"

#include <algorithm>
#include <utility>

#include "app/stores/people/guild.h"
#include "app/stores/people/guild_war_db_manager.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "app/stores/tower/tower_db_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/constants/define.h"
#include "engine/core/text.h"
#include "net/chat_socket_manager.h"

namespace game {

namespace {

using engine::Concat;

// Players meet in a channel only if their clients build the same text, so a change of any part
// here or in the callers separates them.
template <class... Parts>
std::string Named(const Parts&... parts) {
    return Concat(DEFINE::CHAT_PREFIX.Get(), parts...);
}
// Of this version of the client alone.
std::string Versioned(std::string_view name) {
    return Named(name, DEFINE::CLIENT_VERSION);
}

// The three pvp modes share one prefix, and modes not listed fall under "gve_".
std::string_view RoomPrefix(RecordChatGameMode mode) {
    switch (mode) {
        case RecordChatGameMode::pvp:
        case RecordChatGameMode::pvp_2v2:
        case RecordChatGameMode::pvp_1v1_friend:
            return "pvp_";
        case RecordChatGameMode::mgve:
            return "mgve_";
        case RecordChatGameMode::endless:
            return "endless_";
        case RecordChatGameMode::bsyz:
            return "bsyz_";
        case RecordChatGameMode::raid:
            return "raid_";
        case RecordChatGameMode::tower:
            return "tower_";
        case RecordChatGameMode::ylqy:
            return "ylqy_";
        default:
            return "gve_";
    }
}

// Never below 1: who has passed nothing counts as level 7, so there is a level to look up and to
// name.
int32_t HighestLevel() {
    constexpr int32_t of_a_beginner = 7;
    const int32_t passed = Store<CampaignProgress>().GetGveMaxPassLevel();
    return passed > 0 ? passed : of_a_beginner;
}
std::string LevelCallUp(int32_t level) {
    return Concat(Versioned("all_callup_"), '_', level);
}

}  // namespace

// ---- their names

std::string ChatChannels::GetFixedChannelAllCallUp() {
    return Versioned("all_callup_") + DEFINE::CALLUP_CHAT_CHANNEL.Get();
}
std::string ChatChannels::GetPrologueCallUp() {
    return Versioned("prologue_callup_") + DEFINE::CALLUP_CHAT_CHANNEL.Get();
}
std::string ChatChannels::GetMaxAllCallUpChannel() {
    // The prologue goes before everything else. After it, a strategy that is there but empty leads
    // to the fixed channel, otherwise the name carries the highest level.
    if (Store<CampaignProgress>().IsHasPrologue()) return GetPrologueCallUp();
    const auto& strategy = Store<FunctionOpening>().call_strategy;
    return strategy && strategy->empty() ? GetFixedChannelAllCallUp() : LevelCallUp(HighestLevel());
}

// Shared by the function that builds these names and the one that reads them, so that they can't
// drift apart.
constexpr std::string_view private_channel = "private_";
std::string ChatChannels::GetOtherChannelId(int32_t session_id) {
    return Named(private_channel, session_id);
}
std::string ChatChannels::GetSelfChannelId() {
    return GetOtherChannelId(Store<UserCurrentDBVO>().session_id);
}
// Undoes GetOtherChannelId: the name built for 42 gives 42 again. Names of other kinds, text that
// isn't a number and negative numbers give 0.
int32_t ChatChannels::GetSessionidByChannel(std::string_view channel_id) {
    const std::string prefix = Named(private_channel);
    int32_t session_id = 0;
    if (!channel_id.starts_with(prefix) || !engine::ParseNumber(channel_id.substr(prefix.size()), session_id))
        return 0;
    return std::max(session_id, 0);
}

std::string ChatChannels::GetMGVECommonChannelID() {
    return Versioned("mgvecommon_channel_id_");
}
std::string ChatChannels::GetBSYZCommonChannelID() {
    return Versioned("bsyzcommon_channel_id_");
}
std::string ChatChannels::GetYLQYCommonChannelID() {
    return Versioned("ylqycommon_channel_id_");
}
std::string ChatChannels::GetRaidCommonChannelID() {
    return Versioned("raidcommon_channel_id_");
}
std::string ChatChannels::GetTowerCommonChannelID() {
    // Named by the climb instead of the client's version; without a climb there is no channel.
    const std::string& climb = TowerDBManager::Instance().archive_id;
    return climb.empty() ? climb : Named("towercommon_channel_id_", climb);
}

std::string ChatChannels::GetGuildChannelID() {
    const Guild& guild = Store<Guild>();
    return guild.HasGuild() ? Named("guild_", guild.guild_info.guild_id, '_', DEFINE::CLIENT_VERSION) : "";
}
std::string ChatChannels::GetDispatchChannelID() {
    const std::string guild = GetGuildChannelID();
    // The check keeps players without a guild from ending up together in a channel called just
    // "_dispatch_channel".
    return guild.empty() ? guild : guild + "_dispatch_channel";
}
std::string ChatChannels::GetGuildWarChannelID() {
    const GuildWarDBManager& war = GuildWarDBManager::Instance();
    if (!war.isInWarMap) return {};
    // All guilds on the map go into the name, in the order of the dictionary's keys. Phase 2 with
    // guilds 7 and 9 gives "guildwar_2_7_9_" and the version, after the common prefix. Another
    // order would make another channel.
    std::string id = Named("guildwar_", war.phase);
    for (const int32_t guild : war.guildInfoDict.Keys()) id += Concat('_', guild);
    return Concat(id, '_', DEFINE::CLIENT_VERSION);
}

std::string ChatChannels::GetRaidBigTeamChannelID() {
    const int32_t room = BattleUserDBManager::Instance().userDB.lobby_room_id;
    // Room 0 is a room like others; only negative numbers mean none.
    return room < 0 ? "" : Named("raid_", room);
}
std::string ChatChannels::GetPvpCommonRoomChannelID() {
    const std::string& room = BattleUserDBManager::Instance().userDB.room_uuid;
    return room.empty() ? room : Named("pvpcommon_", room);
}
std::string ChatChannels::GetLobbyRoomChannelID() const {
    const int32_t room = BattleReadyManager::Instance().room_id;
    // The mode keeps rooms with equal numbers apart: room 15 is "mgve_15" in one mode and
    // "tower_15" in another.
    return room < 0 ? "" : Named(RoomPrefix(recordChatGameMode), room);
}

// Several pages can lead to the same channel: the common page of a mode and its page for calls
// share one. Pages without a case get an empty name, just like those whose channel doesn't exist
// now.
std::string ChatChannels::ChannelOf(ChatChannelType page) const {
    switch (page) {
        case ChatChannelType::Chat_Channel_Guild:
            return GetGuildChannelID();
        case ChatChannelType::Chat_Channel_Team:
            // The channel of a running battle goes before that of the lobby's room. Since front()
            // needs an entry, Hears has to be asked first.
            return Hears(ChatChannel::Battle) ? heard_[Place(ChatChannel::Battle)].front()
                                              : GetLobbyRoomChannelID();
        case ChatChannelType::Chat_Channel_Pvp_Common_Room:
            return GetPvpCommonRoomChannelID();
        case ChatChannelType::Chat_Channel_Mgve_Common:
        case ChatChannelType::Chat_Channel_Mgve_Call:
            return GetMGVECommonChannelID();
        case ChatChannelType::Chat_Channel_ALL_Call_UP:
            return GetMaxAllCallUpChannel();
        case ChatChannelType::Chat_Channel_TOWER_COMMON:
            return GetTowerCommonChannelID();
        case ChatChannelType::Chat_Channel_GuildWar:
            return GetGuildWarChannelID();
        case ChatChannelType::Chat_Channel_Bsyz_Common:
        case ChatChannelType::Chat_Channel_Bsyz_Call:
            return GetBSYZCommonChannelID();
        case ChatChannelType::Chat_Channel_Raid_Common:
        case ChatChannelType::Chat_Channel_Raid_Call:
            return GetRaidCommonChannelID();
        case ChatChannelType::Chat_Channel_Raid_Big_Team:
            return GetRaidBigTeamChannelID();
        case ChatChannelType::Chat_Channel_Ylqy_Common:
        case ChatChannelType::Chat_Channel_Ylqy_Call:
            return GetYLQYCommonChannelID();
        case ChatChannelType::Chat_Channel_Dispatch:
            return GetDispatchChannelID();
        case ChatChannelType::Chat_Channel_World:
            return DEFINE::CHAT_LOBBY_CHANNLE_ID();
        default:
            return {};
    }
}

// The order of the result is fixed: the channel for all, the player's own level, earlier levels
// from near to far, then later ones. During the prologue there is just its own channel, and
// without a strategy just the one for all.
std::vector<std::string> ChatChannels::CallUpChannels() {
    const CampaignProgress& progress = Store<CampaignProgress>();
    if (progress.IsHasPrologue()) return {GetPrologueCallUp()};
    const auto& strategy = Store<FunctionOpening>().call_strategy;
    std::vector<std::string> channels = {GetFixedChannelAllCallUp()};
    if (!strategy || strategy->empty()) return channels;

    // How many levels before his own, and how many behind it.
    const int32_t own = HighestLevel();
    // The row is chosen by the player's level, and levels beyond the table use its last row: with
    // 20 rows, level 35 reads row 19. The list isn't empty here, so the subtraction can't wrap
    // around.
    const std::vector<int32_t>& around =
        (*strategy)[std::min<size_t>(static_cast<size_t>(own), strategy->size() - 1)];
    const auto add = [&](int32_t level) {
        std::string channel = LevelCallUp(level);
        // Levels of 0 and below stand for none, and a channel already listed isn't added twice.
        if (level > 0 && !std::ranges::count(channels, channel)) channels.push_back(std::move(channel));
    };
    add(own);
    // Walks from the player's level to one side, as many steps as the row says; a missing number
    // counts as 0. If levels follow one another, level 10 with {2, 1} adds 9 and 8, then 11. The
    // walk ends early when there is no further level.
    const auto add_others = [&](size_t side, int32_t (CampaignProgress::*next)(int32_t) const) {
        int32_t level = own;
        for (int32_t left = side < around.size() ? around[side] : 0; left > 0 && level > 0; --left)
            add(level = (progress.*next)(level));
    };
    add_others(0, &CampaignProgress::GetPreviousLevel);
    add_others(1, &CampaignProgress::GetNextLevel);
    return channels;
}

// ---- which of them he hears

void ChatChannels::Hear(ChatChannel channel, const std::vector<std::string>& ids) {
    constexpr int32_t whole_history = -1;
    // Some channels don't end by themselves when nobody is there.
    const bool is_lasting =
        channel == ChatChannel::Lobby || channel == ChatChannel::Horn || channel == ChatChannel::CallUp;
    // The old list is taken out before the new one is filled in, so that the search below sees
    // only what is heard from now on.
    const std::vector<std::string> before = std::exchange(heard_[Place(channel)], {});
    std::vector<C2S_JoinChannelVO> joined;
    for (const std::string& id : ids) {
        // Builders of names answer with an empty one when there is no channel, and callers can
        // pass that on as it is.
        if (id.empty()) continue;
        heard_[Place(channel)].push_back(id);
        joined.push_back({.channel_id = id,
                          .is_auto_created = 1,
                          .is_auto_release = is_lasting ? 0 : 1,
                          .history_size = whole_history});
    }
    std::vector<std::string> left;
    for (const std::string& id : before) {
        // A channel is quit only if no list holds it any more, those of the battle included, hence
        // the true. From {A, B} to {B, C} only A is quit, while B and C are both sent as joined.
        if (!Find(id, true)) left.push_back(id);
    }
    ChatSocketManager& server = ChatSocketManager::Instance();
    // An empty message is never sent. Passing no ids is thus the way to quit all that this channel
    // kind alone has heard.
    if (!left.empty()) server.QuitChannel(left);
    if (!joined.empty()) server.JoinChannel(joined);
}

// The first list with the id wins, in the order of the enum. Outside a battle the lists of Battle
// and BigTeam are passed over, even if they hold it.
std::optional<ChatChannel> ChatChannels::Find(const std::string& id, bool is_in_battle) const {
    for (size_t place = 0; place < heard_.size(); ++place) {
        const auto channel = static_cast<ChatChannel>(place);
        const bool is_of_battle = channel == ChatChannel::Battle || channel == ChatChannel::BigTeam;
        if (is_of_battle && !is_in_battle) continue;
        if (std::ranges::count(heard_[place], id)) return channel;
    }
    return std::nullopt;
}

}  // namespace game
