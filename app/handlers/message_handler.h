#pragma once

#include <cstdint>
#include <span>
#include <type_traits>

#include "app/stores/store.h"
#include "base/event.h"
#include "engine/core/ref.h"
#include "net/messages/envelopes.h"
#include "net/messages/message_ids.h"

namespace game {

class INetManager;

// What the client does with a message of the game server for the whole run, whatever screen is shown: a row
// that On makes. Screens that want to hear more of it listen while they are shown.
struct MessageHandler {
    int32_t type;                                  // an S2C_MESSAGE_TYPE
    void (*handle)(const S2C_MessageVO& message);  // on the main thread
    tolvi::Event<> event = {};                     // raised afterwards, where there is one
};

void Handle(const MessageHandler& row, const S2C_MessageVO& message);

// For as long as the owner lives. The rows must live as long as the connection.
void RegisterHandlers(INetManager& connection, std::span<const MessageHandler> handlers,
                      const engine::Referable& owner);

namespace detail {

template <class Family>
Family& HolderOf() {
    if constexpr (requires { Family::Instance(); }) {
        return Family::Instance();
    } else {
        return Store<Family>();
    }
}

template <class Record>
struct Taken {
    static void Call(void (*function)(const Record&), const Record& record) { function(record); }
    static void Call(void (*function)(), const Record&) { function(); }
    template <class Result, class Family>
    static void Call(Result (Family::*method)(const Record&), const Record& record) {
        (HolderOf<Family>().*method)(record);
    }
    template <class Family>
    static void Call(Record Family::*field, const Record& record) {
        HolderOf<Family>().*field = record;
    }
};

template <auto reply, auto taker, class Record>
void Take(const S2C_MessageVO& message, Reply<Record>) {
    Taken<Record>::Call(taker, message.GetData<Record>());
}
template <auto reply, auto taker>
void Take(const S2C_MessageVO&, Reply<>) {
    taker();
}

}  // namespace detail

// A row: the message, and what takes its record. That is a function, a method of a store or of a manager, or
// a field that keeps it:
//
//     constexpr MessageHandler handlers[] = {
//         On<S2C_MESSAGE_TYPE::MAIL_STATE_UPDATE, &MailBox::Update>(EVENT_DEFINE::GET_LIST_MAIL),
//     };
template <auto reply, auto taker>
constexpr MessageHandler On(tolvi::Event<> event = {}) {
    return {reply.id, [](const S2C_MessageVO& message) { detail::Take<reply, taker>(message, reply); },
            event};
}

}  // namespace game
