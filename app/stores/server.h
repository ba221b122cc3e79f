#pragma once

#include <concepts>
#include <cstdint>
#include <type_traits>

#include "net/messages/message_ids.h"
#include "net/messages/payload.h"

namespace game {

struct C2S_EmptyVO;
class INetManager;

// The game server, as the stores see it. Main thread only.
class Server {
  public:
    // Sends a request with its record, or one that says nothing but its id.
    //     Server::Send(C2S_MESSAGE_TYPE::MAIL_STATE_UPDATE, {.mail_id = id, .state = 2});
    template <class Record>
    static void Send(Request<Record> request, const std::type_identity_t<Record>& record) {
        SendById(request, record);
    }
    // One that carries either of two.
    template <class A, class B, class Record>
    requires std::same_as<Record, A> || std::same_as<Record, B>
    static void Send(Request<A, B> request, const Record& record) { SendById(request, record); }
    static void Send(Request<C2S_EmptyVO> request);
    static void Send(Request<> request);
    // For ids that come out of a table.
    static void SendById(int32_t type, Payload data);
    // Whether what is sent now can reach it.
    static bool IsConnected();
    // The server's clock, in ms since 1970.
    static int64_t Now();

    // Null stands for the game connection and its clock.
    static void ReplaceForTest(INetManager* net, int64_t (*clock)());
};

}  // namespace game
