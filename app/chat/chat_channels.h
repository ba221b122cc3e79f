#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "config/constants/chat_channel_type.h"
#include "config/constants/record_chat_game_mode.h"

namespace game {

// What the player can hear. Rooms and battles may share a channel, whose lines belong to the first that fits.
enum class ChatChannel : uint8_t {
    Battle,
    BigTeam,  // of a raid, where its room has talked before
    LobbyRoom,
    PvpCommonRoom,
    MgveCommon,
    RaidCommon,
    BsyzCommon,
    YlqyCommon,
    TowerCommon,
    Self,  // what is said to him alone
    Lobby,
    Horn,
    CallUp,  // several: of levels that he can play
    Guild,
    GuildWar,
    Dispatch,
    Count,
};

// The channels by their names, which all clients make in the same way, and those that the player hears. What
// is joined is remembered, so that it's left by the same name, whatever has changed meanwhile.
class ChatChannels {
  public:
    static std::string GetFixedChannelAllCallUp();
    static std::string GetPrologueCallUp();
    // Where calls into rooms go.
    static std::string GetMaxAllCallUpChannel();
    static std::string GetOtherChannelId(int32_t session_id);
    static std::string GetSelfChannelId();
    // The player whose own channel it is; 0 for all others.
    static int32_t GetSessionidByChannel(std::string_view channel_id);
    static std::string GetMGVECommonChannelID();
    static std::string GetBSYZCommonChannelID();
    static std::string GetYLQYCommonChannelID();
    static std::string GetRaidCommonChannelID();
    // All of these ids are "" without a climb of two, a guild, a room or a war.
    static std::string GetTowerCommonChannelID();
    static std::string GetGuildChannelID();
    static std::string GetDispatchChannelID();
    static std::string GetGuildWarChannelID();
    static std::string GetRaidBigTeamChannelID();
    static std::string GetPvpCommonRoomChannelID();
    std::string GetLobbyRoomChannelID() const;
    // On which somebody writes who has this page open. "" for private chats, and where nobody writes.
    std::string ChannelOf(ChatChannelType page) const;

    // From now on he hears these, and no others of this kind.
    void Hear(ChatChannel channel, const std::vector<std::string>& ids);
    void Hear(ChatChannel channel, const std::string& id) { Hear(channel, std::vector{id}); }
    void Leave(ChatChannel channel) { Hear(channel, std::vector<std::string>()); }
    bool Hears(ChatChannel channel) const { return !heard_[Place(channel)].empty(); }
    // Nothing for one that he has left.
    std::optional<ChatChannel> Find(const std::string& id, bool is_in_battle) const;

    RecordChatGameMode recordChatGameMode = RecordChatGameMode::none;  // of his room

  protected:
    // The calls that he hears, by how far he is.
    static std::vector<std::string> CallUpChannels();

  private:
    static constexpr size_t Place(ChatChannel channel) { return static_cast<size_t>(channel); }

    std::array<std::vector<std::string>, static_cast<size_t>(ChatChannel::Count)> heard_;
};

}  // namespace game
