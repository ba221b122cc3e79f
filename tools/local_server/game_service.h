#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "net/messages/envelopes.h"
#include "tests/support/game_server.h"
#include "tools/local_server/players.h"

namespace game {

// Answers the requests of the game connection. What has no row in the table of game_service.cpp gets a record
// of default values, which is a valid answer to most requests: the table grows with the features.
class GameService {
  public:
    using Messages = std::vector<test::GameServer::Bytes>;

    explicit GameService(Players& players) : players_(players) {}

    // On the thread of the server. A message that makes no sense gets no answer.
    Messages Answer(const test::GameServer::Message& message);

    // What the server says: a record, a record of default values, or an id alone.
    static test::GameServer::Bytes Say(int32_t type, const Payload& data);
    static test::GameServer::Bytes SayDefault(int32_t type);
    static test::GameServer::Bytes SayOnly(int32_t type);

  private:
    struct Row;
    struct Asked;

    static const std::vector<Row>& Rows();

    Players& players_;
    std::map<int, int32_t> accounts_;  // signed in, by connection
};

}  // namespace game
