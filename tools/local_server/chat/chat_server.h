#pragma once

#include <chrono>

#include "tools/far_end/game_server.h"
#include "tools/local_server/chat/chat_service.h"
#include "tools/local_server/chat/small_talk.h"

namespace game {

// The chat on a port of its own. It never waits for the game server, which may wait for it:
//
//     chat.Wire().Do([&] { chat.Service().Say(channel, "a horn", sender); });
class ChatServer {
  public:
    ChatServer(Players& players, far_end::GameServer::Speaks speaks);

    far_end::GameServer& Wire() { return wire_; }
    // What it says. While others listen it belongs to the thread of the wire: Wire().Do(...).
    ChatService& Service() { return service_; }

  private:
    // Joins some dozens of channels at once.
    static constexpr size_t longest_request = 20'000;  // bytes

    ChatService service_;
    SmallTalk talk_{service_};
    far_end::GameServer wire_;
};

}  // namespace game
