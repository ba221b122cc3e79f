#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <vector>

#include "net/messages/envelopes.h"
#include "net/messages/message_ids.h"
#include "tests/support/game_server.h"
#include "tools/local_server/players.h"

namespace game {

// Answers the requests of the game connection. What has no row in the table of game_service.cpp gets a record
// of default values, which is a valid answer to most requests: the table grows with the features.
class GameService {
  public:
    using Messages = std::vector<test::GameServer::Bytes>;

    // Says something to a client that has not asked.
    using Push = std::function<void(int connection, const test::GameServer::Bytes& message)>;

    explicit GameService(Players& players, Push push = {}) : players_(players), push_(std::move(push)) {}

    int32_t age = 30;  // of everybody: minors may not always play

    // On the thread of the server. A message that makes no sense gets no answer.
    Messages Answer(const test::GameServer::Message& message);

    // A request, and who sends it.
    struct Asked {
        GameService& service;
        int connection;
        int32_t player;  // 0: has not signed in
        const C2S_Message_VO& message;

        Player Self() const { return service.players_.Find(player).value_or(Player()); }
    };
    struct Row {
        int32_t request;
        Messages (*answer)(const Asked& asked);
    };

    // What the server says: a record, or an id alone.
    //     Say(S2C_MESSAGE_TYPE::GVE_INFO, {.energy = 180})
    template <class Record>
    static test::GameServer::Bytes Say(Reply<Record> reply, const std::type_identity_t<Record>& data) {
        return SayById(reply, data);
    }
    static test::GameServer::Bytes Say(Reply<> reply);
    static test::GameServer::Bytes SayById(int32_t type, const Payload& data);
    // A record of default values.
    static test::GameServer::Bytes SayDefault(int32_t type);

  private:
    static const std::vector<Row>& Rows();
    static const Row* FindRow(int32_t request);

    // A player is in the game on one device: the others are told, and end their session.
    void LeadOutOthers(int32_t player, int connection);

    Players& players_;
    const Push push_;
    std::map<int, int32_t> accounts_;  // signed in, by connection
};

}  // namespace game
