#pragma once

#include <concepts>
#include <type_traits>

#include "engine/core/callback.h"
#include "net/messages/envelopes.h"
#include "net/messages/message_ids.h"

namespace game {

// What hears messages with records of this type: it takes the record, or nothing when it's enough to know
// that there is news. Messages without a record, or with one of two, have no such type.
template <class Handler, class... Records>
concept Hears = std::convertible_to<Handler, engine::Callback<void()>> ||
    (sizeof...(Records) == 1 &&
     (std::convertible_to<Handler, engine::Callback<void(const Records&)>> && ...));

// Calls who hears a message in the way he wants it, which may be the whole of it, too. It equals another one
// when their callbacks do, so that a freshly bound one removes its twin.
class MessageCallback : public engine::AnyCallback {
  public:
    using ForWhole = engine::Callback<void(const S2C_MessageVO&)>;

    MessageCallback() = default;
    template <std::convertible_to<ForWhole> Handler>
    MessageCallback(const Handler& handler)
        : MessageCallback(static_cast<const ForWhole&>(handler), &PassWhole) {}
    template <class... Records, Hears<Records...> Handler>
    MessageCallback(Reply<Records...>, const Handler& handler)
        : MessageCallback(static_cast<const Heard<Handler, Records...>&>(handler),
                          PassTo<Heard<Handler, Records...>>::Call) {}

    void operator()(const S2C_MessageVO& message) const {
        if (Alive()) pass_(*this, message);
    }

  private:
    template <class Handler, class... Records>
    using Heard = std::conditional_t<std::convertible_to<Handler, engine::Callback<void()>>,
                                     engine::Callback<void()>, engine::Callback<void(const Records&...)>>;

    using Pass = void (*)(const AnyCallback& callback, const S2C_MessageVO& message);
    MessageCallback(const AnyCallback& callback, Pass pass) : AnyCallback(callback), pass_(pass) {}

    static void PassWhole(const AnyCallback& callback, const S2C_MessageVO& message) {
        callback.CallAs<void, const S2C_MessageVO&>(message);
    }
    template <class Callback>
    struct PassTo;
    template <class... Record>
    struct PassTo<engine::Callback<void(const Record&...)>> {
        static void Call(const AnyCallback& callback, const S2C_MessageVO& message) {
            callback.CallAs<void, const Record&...>(message.GetData<Record>()...);
        }
    };

    Pass pass_ = nullptr;
};

}  // namespace game
