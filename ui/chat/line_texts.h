#pragma once

#include <string>
#include <string_view>

#include "config/constants/chat_channel_type.h"
#include "net/messages/chat_records.h"

namespace game {

// Lines of the chat in words, for places with room for one line. What others have written has lost its marks
// of colours when it came.
struct LineTexts {
    // The speaker in his colour; in a private chat also to whom he speaks.
    static std::string Sender(const ChatMessageVO& line, ChatChannelType page);
    static std::string Message(const ChatMessageVO& line);
    // A request for help with a task.
    static std::string Task(const DispatchInfoVO& task);
    static std::string Whole(const ChatMessageVO& line, ChatChannelType page);
    // What a page without lines says, as a key.
    static std::string_view Nothing(ChatChannelType page);
};

}  // namespace game
