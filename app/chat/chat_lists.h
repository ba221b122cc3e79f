#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <vector>

#include "base/serialization/row.h"
#include "config/constants/chat_channel_type.h"
#include "net/messages/chat_records.h"

namespace game {

// Lines never change once they are there, so lists and screens share them.
using ChatLine = tolvi::Row<ChatMessageVO>;
using ChatLines = std::vector<ChatLine>;  // the oldest first

// Adds a line at the end, and drops the oldest of too many. One that is there already isn't added again, nor
// one that is older than the last: false. So a channel's history may come as often as it likes.
bool AddLine(ChatLines& lines, const ChatLine& line);
bool Is(const ChatLine& line, CHAT_MESSAGE_TYPE kind);

// What pages show, each the lines of a channel or of several.
enum class ChatList : uint8_t {
    World,  // with those of the horn
    CallUp,
    Guild,
    GuildWar,
    Dispatch,
    LobbyRoom,
    BattleRoom,
    BattleSystem,
    BattleDynamic,  // what also passes over the battle
    PvpCommonRoom,
    BigTeam,
    MgveCommon,
    MgveCall,
    BsyzCommon,
    BsyzCall,
    YlqyCommon,
    RaidCommon,
    RaidCall,
    TowerCommon,
    AllFriends,  // with whomever
    AllTemps,
    Count,
};

class ChatLists {
  public:
    const ChatLines& GetCommonMessageData(ChatList list) const { return lists_[Place(list)]; }
    bool AddCommonMessageData(ChatList list, const ChatLine& line) {
        return AddLine(lists_[Place(list)], line);
    }
    void RemoveCommonMessageData(ChatList list) { lists_[Place(list)].clear(); }
    // Of a page in the lobby. Empty for one that shows none.
    const ChatLines& GetChatListOfType(ChatChannelType page) const;

  private:
    static constexpr size_t Place(ChatList list) { return static_cast<size_t>(list); }

    std::array<ChatLines, static_cast<size_t>(ChatList::Count)> lists_;
};

}  // namespace game
