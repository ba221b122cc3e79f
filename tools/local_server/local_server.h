#pragma once

#include <string>

#include "config/constants/host_settings.h"
#include "tools/far_end/game_server.h"
#include "tools/far_end/http_server.h"
#include "tools/far_end/voice_relay.h"
#include "tools/local_server/chat/chat_server.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/players.h"
#include "tools/local_server/user_centre.h"

namespace game {

struct PackedContent;

// All servers that the client needs, on this machine: the content host, the user centre, the game server, the
// chat and the relay of voices. Used for playing and by tests, which can talk to each of them. (Battles that
// a client fights alone have their server in battle/local_server.)
//
//     LocalServer server({.content = "content"});
//     HostSettings::Set(server.Hosts());
class LocalServer {
  public:
    struct Options {
        std::string content;  // folder of the sources
        std::string art;      // folder where it's packed; empty: none
        std::string films;    // folder of the packed films; empty: none
        std::string players;  // file; empty: they are forgotten
        int32_t age = 30;     // of all players
        int32_t speed = 1;    // of battles in rooms
        int32_t seed = 7;     // of the first battle
        far_end::GameServer::Speaks speaks = far_end::GameServer::Speaks::Tcp;
        // 0 lets the system choose a port.
        int http_port = 0;
        int game_port = 0;
        // Whoever plays can have any goods.
        bool for_developers = false;
        // For tests: keeps all requests, allows any number of new accounts, and battles that end at once.
        bool remembers = false;
        // Content that is packed already, to be used instead of the folders.
        const PackedContent* packed = nullptr;
    };

    // Throws if the content is invalid or a port is taken.
    explicit LocalServer(const Options& options);

    // The addresses that a client needs.
    HostSettings Hosts() const;

    far_end::HttpServer& Http() { return http_; }
    far_end::GameServer& Game() { return game_; }
    GameService& Service() { return service_; }  // answers the requests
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
    far_end::VoiceRelay voices_;
    far_end::GameServer game_;
};

}  // namespace game
