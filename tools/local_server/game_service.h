#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <typeindex>
#include <vector>

#include "tools/far_end/game_server.h"
#include "tools/local_server/players.h"
#include "tools/local_server/rooms/rooms.h"
#include "tools/local_server/say.h"
#include "tools/local_server/server_feature.h"
#include "tools/local_server/server_tables.h"
#include "tools/local_server/uploads.h"

namespace game {

struct ChatVO;

// Answers the requests of the game connection with the rows of all families (server_feature.h). Everything
// here happens on the thread of the server, so that families need no locks.
class GameService {
  public:
    using Clock = std::chrono::steady_clock;
    // Says something to a client that has not asked.
    using Push = std::function<void(int connection, const Said& message)>;

    // Throws when two of the features answer the same request.
    explicit GameService(Players& players, Push push = {},
                         std::span<const ServerFeature* const> features = ServerFeatures());

    int32_t age = 30;  // of everybody: minors may not always play
    int32_t seed = 7;  // of the next battle
    // Each battle has another one, and so its own cards. A ranked duel draws its event from it, too: that of
    // 7 has none.
    int32_t NextSeed();
    ServerTables tables;
    // The files that battles are made of, for those that the server fights itself: by path, as
    // "map/m1.bytes", from any thread.
    std::function<engine::Bytes(std::string_view path)> content;
    RoomService rooms;
    std::string chat_url;  // "host:port" of the chat server; empty: there is none
    // Says something in the chat that all hear.
    std::function<void(const std::string& text, const ChatVO& sender)> blow_horn = [](const std::string&,
                                                                                      const ChatVO&) {};
    // The same for one guild.
    std::function<void(int32_t guild, const std::string& text, const ChatVO& sender)> say_in_guild =
        [](int32_t, const std::string&, const ChatVO&) {};
    Uploads uploads;

    // A message that makes no sense gets no answer.
    Messages Answer(const far_end::GameServer::Message& message);
    // Does what has become due by now. Often: battles take their time from it.
    void Tick(Clock::time_point now);
    Clock::time_point Now() const { return now_; }
    // A connection of somebody in this process, who hears there what he is told without having asked. He is
    // there until it ends.
    int Connect(std::function<void(const Said& message)> hear);
    // Nobody is there any more.
    void Part(int connection);

    // Tells a player something, whoever has asked. It reaches all his connections; he may have none. Who asks
    // right now hears it behind his answer.
    void Tell(int32_t player, const Said& message);
    // Since he has last said something. Clients do so every other second.
    Clock::duration SilenceOf(int32_t player) const;
    // Who has been heard in the last five seconds: a client that changes its connection stays.
    std::vector<int32_t> Online() const;
    bool IsOnline(int32_t player) const;
    // As if he had asked for something: for what is done for one player while another one asks.
    Asked For(int32_t player);

    // What a family remembers until the server ends: who looks for opponents, whom somebody has invited. One
    // of each type; new at first.
    template <class Memory>
    Memory& Remember() {
        std::shared_ptr<void>& memory = memories_[typeid(Memory)];
        if (!memory) memory = std::make_shared<Memory>();
        return *static_cast<Memory*>(memory.get());
    }

    // From now on the connection speaks for this player. He is in the game on one device: the others are
    // told, and end their session.
    void SignIn(int connection, int32_t player);
    // What all families tell a player who comes into the game.
    Messages Welcome(const Asked& asked) const;

  private:
    static constexpr int32_t sent_away = -1;  // in place of a player: he plays on another device

    Messages AnswerOne(const far_end::GameServer::Message& message);

    Players& players_;
    const Push push_;
    const std::span<const ServerFeature* const> features_;
    std::map<int32_t, const ServerAnswer*> answers_;  // by request
    std::map<int, int32_t> accounts_;                 // signed in, by connection
    // By connection, which are counted down from -1: none comes twice.
    std::map<int, std::function<void(const Said&)>> inner_;
    int last_inner_ = 0;
    std::map<int32_t, Clock::time_point> heard_;  // when players have last said something
    std::map<std::type_index, std::shared_ptr<void>> memories_;
    Clock::time_point now_ = Clock::now();
    int asking_ = 0;       // the connection that is being answered
    Messages told_asker_;  // meanwhile
};

}  // namespace game
