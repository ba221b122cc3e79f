#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>

#include "net/messages/chat_records.h"
#include "tools/far_end/game_server.h"
#include "tools/local_server/pace.h"
#include "tools/local_server/players.h"
#include "tools/local_server/say.h"

namespace game {

// Reasons to refuse a message. Clients ignore them.
enum class ChatRefusal : int32_t { None = 0, NotHimself = 2060, NoLine = 2061, Blocked = 2105 };

// The chat. Who joins a channel gets the old messages first, and then the new ones. All functions are called
// on the thread of the chat's connections.
class ChatService {
  public:
    // Sends a message that answers no request.
    using Push = std::function<void(int connection, const Said& message)>;

    ChatService(Players& players, Push push) : players_(players), push_(std::move(push)) {}

    Messages Answer(const far_end::GameServer::Message& message);
    // Called when a connection has ended.
    void Part(int connection);
    // The player whose ticket it has shown; 0: nobody's.
    int32_t SpeakerOf(int connection) const;

    // Sends a message to all members of a channel, and keeps it for those who join later. All that the sender
    // looks like is added: whoever calls this and the next ones only names him.
    void Say(const std::string& channel, const std::string& text, ChatVO sender);
    // Adds an older message to a channel that nobody has joined yet.
    void Remember(const std::string& channel, const std::string& text, ChatVO sender, int32_t seconds_ago);
    bool IsHeard(const std::string& channel) const;

    // Whether a player belongs to a room (RoomService::MayHear); 0: whether nobody does.
    std::function<bool(int32_t player, std::string_view place)> is_in_room =
        [](int32_t player, std::string_view) { return player != 0; };
    // Called for each new channel, and for each message that a client has sent.
    std::function<void(const std::string& channel)> opened = [](const std::string&) {};
    std::function<void(const S2C_SendMessageVO& line, const ChatVO& sender)> heard =
        [](const S2C_SendMessageVO&, const ChatVO&) {};

    // Sends a horn's text to all players of this version.
    void Blow(const std::string& text, const ChatVO& sender);
    // Sends a message to all members of a guild, whatever version they play.
    void SayInGuild(int32_t guild, const std::string& text, const ChatVO& sender);

    // Clients of the chat don't sign in. Instead the login gives each player a secret ticket, which his
    // client appends to the names of the world's channels; that tells the chat whose connection it is.
    static std::string TicketFor(const Players& players, int32_t player);

    // The player whose private channel this is; 0 for all other channels.
    static int32_t OwnerOf(std::string_view channel);
    // The guild whose members talk there; 0 for all other channels, and for the one where they ask for help
    // with tasks.
    static int32_t GuildOf(std::string_view channel);
    // The room that the channel belongs to, by its number, or for players who have fought each other the id
    // of their battle. "_blue" or "_red" follows if only that side talks there. Empty for all other channels.
    static std::string_view PlaceOf(std::string_view channel);
    std::vector<int32_t> MembersOfGuild(int32_t guild) const;

  private:
    struct Channel {
        bool is_lasting = false;             // also when nobody is there
        std::map<int, std::string> members;  // connections, and what each calls it
        S2C_SendMessages lines;
    };

    void Know(int connection, std::string_view channel);
    Said Join(int connection, const C2S_JoinChannelVO& wanted);
    void Quit(int connection, std::string_view id);
    ChatRefusal Take(int connection, C2S_SendMessageVO line);
    // Fills in who the sender is and what he looks like, whatever a client claims. Returns false for nobody.
    bool Sign(ChatVO& sender) const;
    // Whether the player may read and write there. Rooms and climbs are for those who are in them, a guild's
    // channel for its members, and that of a war for the members of all its guilds.
    bool IsOpenTo(int connection, std::string_view channel) const;
    bool MaySay(int connection, const C2S_SendMessageVO& line, const ChatVO& sender) const;
    void Spread(const S2C_SendMessageVO& line);
    // Sends a message to all channels whose names contain `name` and don't end with `but_with`.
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
    // Both by connection.
    std::map<int, Speaker> speakers_;
    std::map<int, std::set<std::string, std::less<>>> joined_;
};

}  // namespace game
