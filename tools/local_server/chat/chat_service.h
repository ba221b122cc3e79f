#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>

#include "net/messages/chat.h"
#include "tools/far_end/game_server.h"
#include "tools/local_server/pace.h"
#include "tools/local_server/players.h"
#include "tools/local_server/say.h"

namespace game {

// Why a line goes nowhere: the code of the answer. Clients pass over it.
enum class ChatRefusal : int32_t { None = 0, NotHimself = 2060, NoLine = 2061, Blocked = 2105 };

// The chat: whoever joins a channel hears what has been said there, and then what is said. Everything here
// happens on the thread of its own connections.
class ChatService {
  public:
    // Says something to a client that has not asked.
    using Push = std::function<void(int connection, const Said& message)>;

    ChatService(Players& players, Push push) : players_(players), push_(std::move(push)) {}

    Messages Answer(const far_end::GameServer::Message& message);
    // Nobody is there any more.
    void Part(int connection);

    // To all who hear the channel, and to those who join it later.
    void Say(const std::string& channel, const std::string& text, ChatVO sender);
    // What had been said there already.
    void Remember(const std::string& channel, const std::string& text, ChatVO sender, int32_t seconds_ago);
    bool IsHeard(const std::string& channel) const;

    // Whether a player belongs to a room (RoomService::MayHear); 0: whether nobody does.
    std::function<bool(int32_t player, std::string_view place)> is_in_room = [](int32_t, std::string_view) {
        return true;
    };
    // Told of a channel that is new, and of each line that a client has sent.
    std::function<void(const std::string& channel)> opened = [](const std::string&) {};
    std::function<void(const S2C_SendMessageVO& line, const ChatVO& sender)> heard =
        [](const S2C_SendMessageVO&, const ChatVO&) {};

    // Blows the horn that all hear who play this version.
    void Blow(const std::string& text, const ChatVO& sender);
    // To all of a guild, whatever their version.
    void SayInGuild(int32_t guild, const std::string& text, const ChatVO& sender);

    // Whose connection it is the chat learns from the names of the world's channels: the login gives each
    // player a ticket of his own, which his client puts behind them. Nobody else gets to see it.
    static std::string TicketFor(const Players& players, int32_t player);

    // Whose own channel it is, on which he hears what is said to him alone; 0 for all others.
    static int32_t OwnerOf(std::string_view channel);
    // Whose members talk there, but for those who ask for help with a task; 0 for all others.
    static int32_t GuildOf(std::string_view channel);
    // The same for a room, by its number, and those who have fought each other, by their battle's id, with
    // the side behind it where only that talks there; empty for all others.
    static std::string_view PlaceOf(std::string_view channel);
    std::vector<int32_t> MembersOfGuild(int32_t guild) const;

  private:
    struct Channel {
        bool is_lasting = false;             // also when nobody is there
        std::map<int, std::string> members;  // connections, and what each calls it
        S2C_SendMessages lines;
    };

    void Know(int connection, std::string_view channel);
    int32_t SpeakerOf(int connection) const;
    Said Join(int connection, const C2S_JoinChannelVO& wanted);
    void Quit(int connection, std::string_view id);
    ChatRefusal Take(int connection, C2S_SendMessageVO line);
    // With his own name, and as he looks: no horn without its price.
    void Sign(const Player& self, ChatVO& sender) const;
    // What is said in a room, or on a climb, is for those who are there. What a guild says is for its
    // members, and what is said in a war for those of all its guilds.
    bool IsOpenTo(int connection, std::string_view channel) const;
    bool MaySay(int connection, const C2S_SendMessageVO& line, const ChatVO& sender) const;
    void Spread(const S2C_SendMessageVO& line);
    // On all channels with this in their names, but for those that end so.
    void SayWhere(std::string_view name, std::string_view but_with, const std::string& text,
                  const ChatVO& sender);
    void Keep(const S2C_SendMessageVO& line);

    Players& players_;
    const Push push_;
    std::map<std::string, Channel, std::less<>> channels_;
    struct Speaker {
        int32_t player = 0;
        std::string ticket;
    };
    // Clients let a player say something once a second.
    Paces<int32_t> paces_{100, std::chrono::milliseconds(500)};
    // By connection.
    std::map<int, Speaker> speakers_;
    std::map<int, std::set<std::string, std::less<>>> joined_;
};

}  // namespace game
