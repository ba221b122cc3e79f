#pragma once

#include <chrono>

#include "tools/far_end/game_server.h"
#include "tools/local_server/chat/chat_service.h"
#include "tools/local_server/chat/small_talk.h"

namespace game {

// The chat server, on a port of its own. It never waits for the game server, as that may be waiting for it.
//
//     chat.Wire().Do([&] { chat.Service().Say(channel, "a horn", sender); });
class ChatServer {
  public:
    ChatServer(Players& players, far_end::GameServer::Speaks speaks);

    far_end::GameServer& Wire() { return wire_; }
    // Only used on the wire's thread once clients are connected: Wire().Do(...).
    ChatService& Service() { return service_; }

  private:
    // Enough for a client that joins dozens of channels in one request.
    static constexpr size_t longest_request = 20'000;  // bytes
    static constexpr size_t most_unread = 2'000'000;   // bytes

    ChatService service_;
    SmallTalk talk_{service_};
    far_end::GameServer wire_;
};

}  // namespace game
