#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/async_action_manager.h"
#include "base/concurrent_ref_dictionary.h"
#include "base/event_arguments.h"
#include "base/singleton.h"
#include "engine/core/callback.h"

namespace tolvi {

// The event bus: whoever registers under a name hears what others raise under it.
//
//     GameEventManager& events = GameEventManager::Instance();
//     events.RegisterEvent("MAIL", Bind<&MailUI::Refresh>(this));   // void Refresh(int count)
//     events.DispatchEvent("MAIL", 3);                              // now, on this thread
//     events.DispatchEventASync("MAIL", 3);                         // in the next pump of the main thread
//     events.UnRegisterEvent("MAIL", Bind<&MailUI::Refresh>(this));
//
// Only handlers of exactly these argument types hear it: an int never reaches a handler that takes an int64_t.
// Handlers run in the order of registration. One that throws ends the dispatch, and the failure reaches whoever
// raised the event. From any thread, but for MainThreadUpdate.
class GameEventManager : public WorldSingleton<GameEventManager> {
  public:
    GameEventManager();

    // Throws when the name has handlers with as many arguments of other types.
    template <class... Parameters>
    void RegisterEvent(std::string_view key, engine::Callback<void(Parameters...)> handler) {
        Add(key, std::make_shared<TypedHandler<Parameters...>>(std::move(handler)));
    }
    // Removes the latest of the equal ones; an unknown one changes nothing.
    template <class... Parameters>
    void UnRegisterEvent(std::string_view key, engine::Callback<void(Parameters...)> handler) {
        Remove(key, TypedHandler<Parameters...>(std::move(handler)));
    }

    template <class... Arguments>
    void DispatchEvent(std::string_view key, const Arguments&... arguments) {
        Pass(&GameEventManager::CallHandlers, key, detail::AsEventArgument(arguments)...);
    }
    template <class... Arguments>
    void DispatchEventASync(std::string_view key, const Arguments&... arguments) {
        Pass(&GameEventManager::Queue, key, detail::AsEventArgument(arguments)...);
    }

    // Raises what was queued, also what handlers queue meanwhile. Main thread only.
    void MainThreadUpdate() { queue_.MainThreadUpdate(); }

  private:
    struct Handler {
        explicit Handler(const detail::EventSignature& signature) : signature(signature) {}
        virtual ~Handler() = default;
        virtual void Call(const void* const* values) const = 0;
        virtual bool Alive() const = 0;
        virtual bool operator==(const Handler& other) const = 0;

        const detail::EventSignature& signature;
    };
    using Handlers = std::vector<std::shared_ptr<const Handler>>;

    template <class... Parameters>
    struct TypedHandler final : Handler {
        explicit TypedHandler(engine::Callback<void(Parameters...)> callback)
            : Handler(detail::event_signature<typename detail::EventParameter<Parameters>::Argument...>),
              callback(std::move(callback)) {}

        void Call(const void* const* values) const override {
            CallWith(values, std::index_sequence_for<Parameters...>());
        }
        template <size_t... i>
        void CallWith(const void* const* values, std::index_sequence<i...>) const {
            callback(detail::EventParameter<Parameters>::From(values[i])...);
        }
        bool Alive() const override { return callback.Alive(); }
        bool operator==(const Handler& other) const override {
            const auto* same = dynamic_cast<const TypedHandler*>(&other);
            return same && same->callback == callback;
        }

        engine::Callback<void(Parameters...)> callback;
    };
    class QueuedEvent;

    using Receiver = void (GameEventManager::*)(std::string_view key, const detail::EventSignature& signature,
                                                const void* const* values);
    template <class... Arguments>
    void Pass(Receiver receiver, std::string_view key, const Arguments&... arguments) {
        const void* const values[] = {detail::EventValueOf(arguments)..., nullptr};
        (this->*receiver)(key, detail::event_signature<Arguments...>, values);
    }

    void Add(std::string_view key, std::shared_ptr<const Handler> handler);
    void Remove(std::string_view key, const Handler& handler);
    // Throws when the name has handlers of the same kind with other argument types.
    Handlers LivingHandlers(std::string_view key, const detail::EventSignature& signature) const;
    void CallHandlers(std::string_view key, const detail::EventSignature& signature, const void* const* values);
    void Queue(std::string_view key, const detail::EventSignature& signature, const void* const* values);

    std::mutex registering_;
    ConcurrentRefDictionary<std::string, Handlers> handlers_;  // lists never change, they are replaced
    AsyncActionManager queue_;
};

}  // namespace tolvi
