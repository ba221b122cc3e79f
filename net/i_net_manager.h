#pragma once

#include <concepts>
#include <cstdint>
#include <type_traits>

#include "engine/core/callback.h"
#include "net/messages/envelopes.h"
#include "net/messages/message_ids.h"

namespace game {

struct C2S_EmptyVO;

// The way to whoever runs a battle: the game server, or the one on this machine.
class INetManager {
  public:
    using Handler = engine::Callback<void(const S2C_MessageVO&)>;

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

    // Handlers run on the main thread. One that was made by Hearing is removed by its copy alone.
    virtual void RegCallBack(int32_t type, const Handler& handler) = 0;
    virtual void UnRegCallBack(int32_t type, const Handler& handler) = 0;
};

// What hears the record of a message.
template <class Handle, class Record>
concept Hears = std::invocable<const Handle&, const Record&>;

// The handler of a message for something that takes the record alone.
template <class Record, Hears<Record> Handle>
INetManager::Handler Hearing(Reply<Record>, const Handle& handle) {
    return [handle](const S2C_MessageVO& message) { handle(message.GetData<Record>()); };
}

}  // namespace game
