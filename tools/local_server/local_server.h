#pragma once

#include <string>

#include "config/constants/host_settings.h"
#include "tools/far_end/game_server.h"
#include "tools/far_end/http_server.h"
#include "tools/local_server/chat/chat_server.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/players.h"
#include "tools/local_server/user_centre.h"

namespace game {

struct PackedContent;

// All servers that the client needs, on this machine: the content host, the user centre and the game server.
// For playing, and for tests, which can talk to each of them. (What a client fights on its own has its server
// in battle/local_server.)
//
//     LocalServer server({.content = "content"});
//     HostSettings::Set(server.Hosts());
class LocalServer {
  public:
    struct Options {
        std::string content;  // folder of the sources
        std::string art;      // folder where it's packed; empty: none
        std::string films;    // the same
        std::string players;  // file; empty: they are forgotten
        int32_t age = 30;     // of all players
        int32_t speed = 1;    // of battles in rooms
        int32_t seed = 7;     // of the first battle
        far_end::GameServer::Speaks speaks = far_end::GameServer::Speaks::Tcp;
        // 0: the system chooses.
        int http_port = 0;
        int game_port = 0;
        // For tests: what it has been asked. They also have as many new players as they like.
        bool remembers = false;
        // In place of the folders: what is packed already.
        const PackedContent* packed = nullptr;
    };

    // Throws when the content is wrong or a port is taken.
    explicit LocalServer(const Options& options);

    // Where a client finds it.
    HostSettings Hosts() const;

    far_end::HttpServer& Http() { return http_; }
    far_end::GameServer& Game() { return game_; }
    GameService& Service() { return service_; }  // what it says
    Players& GetPlayers() { return players_; }
    UserCentre& GetUserCentre() { return user_centre_; }
    ChatServer& Chat() { return chat_; }

  private:
    void ServeContent(const Options& options);

    Players players_;
    GameService service_;
    far_end::HttpServer http_;
    UserCentre user_centre_;
    ChatServer chat_;
    far_end::GameServer game_;
};

}  // namespace game
