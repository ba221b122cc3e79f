#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/serialization/row.h"
#include "config/constants/chat_channel_type.h"
#include "net/messages/chat_records.h"

namespace game {

struct PlayerCard;
struct RoomCalls;

// The page on which something is said; on those where the player talks with one other alone, also with whom.
struct ChatAddress {
    ChatChannelType page = ChatChannelType::Chat_Channel_Null;
    int32_t session_id = -1;

    bool IsPrivate() const {
        return page == ChatChannelType::Chat_Channel_Friend || page == ChatChannelType::Chat_Channel_Temp;
    }
    bool operator==(const ChatAddress&) const = default;
};

// What the player says. Kinds other than plain text have something with them.
struct ChatSaying {
    std::string text;
    CHAT_MESSAGE_TYPE kind = CHAT_MESSAGE_TYPE::NORMAL;
    std::string parameter = "empty";  // a voice file, or an emoji's animation
    tolvi::Row<RoomInfoVO> room_info = {};
    tolvi::Row<DispatchInfoVO> dispatch_info = {};
};

// Says something as the player. Those that say something answer why they haven't, as the key of a text for
// SceneDialogs::ShowTip; empty when it's on its way. He may say one thing a second, however many channels it
// goes to.
//
//     const std::string_view why_not = ChatSender::Say({.page = page}, {.text = typed});
//     if (!why_not.empty()) SceneDialogs::ShowTip(why_not);
class ChatSender {
  public:
    static std::string_view Say(const ChatAddress& to, const ChatSaying& saying) {
        return to.IsPrivate() ? SendMessageFriendOrTempChat(to.session_id, saying) : Send(to.page, saying);
    }
    // Why he couldn't say anything there now, before he begins.
    static std::string WhyNot(const ChatAddress& to);
    // Whether he has said something in the last second.
    static bool IsTooEarly();

    // On the channel of this page. Private ones have SendMessageFriendOrTempChat.
    static std::string_view Send(ChatChannelType page, const ChatSaying& saying);
    // To him alone. The player's own channel gets a copy, so that his other devices have it, too.
    static std::string_view SendMessageFriendOrTempChat(int32_t session_id, const ChatSaying& saying);
    // As the system, where those of his last battle still are: that he leaves.
    static std::string_view SendSystemMessage(ChatChannelType page, const std::string& text);
    // Calls others into a room: his guild, or everybody, also on the page that its mode has for that.
    static std::string_view SendCallUp(bool is_for_guild, const RoomInfoVO& room, const RoomCalls& calls);
    // Asks his guild for help with a task.
    static std::string_view SendHelpmeToChat(const DispatchInfoVO& task);

    // Texts with these can't be sent: other clients would have no signs for them.
    static bool IsEmojiUnicode(std::string_view text);
};

// Who hides the chats with strangers can't begin one.
bool WantsChatsWith(int32_t session_id);
// Opens the chat with somebody, once the server has told that he hasn't blocked the player. The present state
// takes the answer: BaseGameState::TakeTempChats.
void AskToChat(const PlayerCard& player);

}  // namespace game
