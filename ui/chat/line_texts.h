#pragma once

#include <string>

#include "config/constants/chat_channel_type.h"
#include "net/messages/chat.h"

namespace game {

// A line of the chat in words, for places that have room for one. What others have written is text, and never
// markup.
struct LineTexts {
    // Who says it, in his colour. Where two talk alone, also to whom.
    static std::string Sender(const ChatMessageVO& line, ChatChannelType page);
    static std::string Message(const ChatMessageVO& line);
    // Help that somebody wants.
    static std::string Task(const DispatchInfoVO& task);
    static std::string Whole(const ChatMessageVO& line, ChatChannelType page);
};

}  // namespace game
