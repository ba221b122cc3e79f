#pragma once

#include <chrono>
#include <cstdint>
#include <random>
#include <string>
#include <string_view>
#include <vector>

#include "net/messages/chat_records.h"
#include "tools/local_server/people.h"

namespace game {

class ChatService;

// What sample players say in the chat, so that nobody feels alone: a line now and then to everybody and in
// guilds, and answers to greetings and private messages.
class SmallTalk {
  public:
    using Clock = std::chrono::steady_clock;

    // The end of the names of the world's channels, which the login tells clients. The horn's channels have
    // no such end.
    static constexpr std::string_view world = "_1";

    explicit SmallTalk(ChatService& chat);

    // Sends the messages that are due. Called often.
    void Tick(Clock::time_point now);

  private:
    struct Answer {
        Clock::time_point due;
        std::string channel, text;
        ChatVO sender;
    };

    void Remember(const std::string& channel);
    void Hear(const S2C_SendMessageVO& line, const ChatVO& sender);
    void SayNext(const std::string& channel, int32_t seconds_ago);
    // Says nothing if no sample player is in the guild.
    void SayInGuild(const std::string& channel, int32_t seconds_ago);
    const Person& Anybody();
    const Person* AnybodyOf(const std::string& guild_channel);
    Clock::duration Pause(int least, int most);  // seconds

    ChatService& chat_;
    std::vector<std::string> worlds_;  // of each version of the client
    std::vector<std::string> guilds_;
    std::vector<Answer> answers_;
    std::minstd_rand random_;
    size_t next_line_ = 0, next_of_guild_ = 0;
    const Person* last_ = nullptr;  // has spoken last, so that nobody answers himself
    Clock::time_point now_, next_, next_in_guilds_;
};

}  // namespace game
