#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <span>

#include "tests/support/game_server.h"
#include "tools/local_server/players.h"
#include "tools/local_server/rooms/rooms.h"
#include "tools/local_server/say.h"
#include "tools/local_server/server_feature.h"
#include "tools/local_server/server_tables.h"

namespace game {

// Answers the requests of the game connection with the rows of all families (server_feature.h).
class GameService {
  public:
    // Says something to a client that has not asked.
    using Push = std::function<void(int connection, const Said& message)>;

    // Throws when two of the features answer the same request.
    explicit GameService(Players& players, Push push = {},
                         std::span<const ServerFeature* const> features = ServerFeatures());

    int32_t age = 30;  // of everybody: minors may not always play
    ServerTables tables;
    Rooms rooms;

    // On the thread of the server. A message that makes no sense gets no answer.
    Messages Answer(const test::GameServer::Message& message);

    // From now on the connection speaks for this player. He is in the game on one device: the others are
    // told, and end their session.
    void SignIn(int connection, int32_t player);
    // What all families tell a player who comes into the game.
    Messages Welcome(const Asked& asked) const;

  private:
    Players& players_;
    const Push push_;
    const std::span<const ServerFeature* const> features_;
    std::map<int32_t, const ServerAnswer*> answers_;  // by request
    std::map<int, int32_t> accounts_;                 // signed in, by connection
};

}  // namespace game
