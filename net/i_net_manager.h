#pragma once

#include <concepts>
#include <cstdint>
#include <type_traits>

#include "net/message_callback.h"
#include "net/messages/message_ids.h"
#include "net/messages/payload.h"

namespace game {

struct C2S_EmptyVO;

// The way to whoever runs a battle: the game server, or the one on this machine.
class INetManager {
  public:
    using Handler = MessageCallback;

    virtual ~INetManager() = default;

    // Sends a record in an envelope of its own. From any thread.
    //     net.Send(C2S_MESSAGE_TYPE::MAIL_STATE_UPDATE, {.mail_id = id, .state = 2});
    template <class Record>
    void Send(Request<Record> request, const std::type_identity_t<Record>& record) {
        SendById(request, record);
    }
    // One that carries either of two.
    template <class A, class B, class Record>
    requires std::same_as<Record, A> || std::same_as<Record, B>
    void Send(Request<A, B> request, const Record& record) { SendById(request, record); }
    // One that says nothing but its id.
    void Send(Request<C2S_EmptyVO> request);
    void Send(Request<> request);
    // For ids that come out of a table.
    virtual void SendById(int32_t type, Payload data) = 0;

    // Handlers run on the main thread. They take the record of the message, nothing, or its whole.
    //     net.RegCallBack(S2C_MESSAGE_TYPE::GVE_INFO, Bind<&Energy::Take>(this));
    //     void Take(const S2C_GVEInfo& info);
    template <class... Records, Hears<Records...> Handle>
    void RegCallBack(Reply<Records...> reply, const Handle& handler) {
        RegCallBack(reply.id, Handler(reply, handler));
    }
    template <class... Records, Hears<Records...> Handle>
    void UnRegCallBack(Reply<Records...> reply, const Handle& handler) {
        UnRegCallBack(reply.id, Handler(reply, handler));
    }
    virtual void RegCallBack(int32_t type, const Handler& handler) = 0;
    virtual void UnRegCallBack(int32_t type, const Handler& handler) = 0;
};

}  // namespace game
