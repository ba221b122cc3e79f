#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <utility>

#include "base/async_action_manager.h"
#include "base/concurrent_ref_dictionary.h"
#include "base/event_arguments.h"
#include "base/singleton.h"
#include "engine/core/callback.h"
#include "engine/core/pool.h"

namespace tolvi {

// The event bus: whoever registers under a name hears what others raise under it.
//
//     GameEventManager& events = GameEventManager::Instance();
//     events.RegisterEvent("MAIL", Bind<&MailUI::Refresh>(this));   // void Refresh(int count)
//     events.DispatchEvent("MAIL", 3);                              // now, on this thread
//     events.DispatchEventASync("MAIL", 3);                         // in the next pump of the main thread
//     events.UnRegisterEvent("MAIL", Bind<&MailUI::Refresh>(this));
//
// Only handlers of exactly these argument types hear it: an int never reaches a handler that takes an
// int64_t. Handlers run in the order of registration. One that throws ends the dispatch, and the failure
// reaches whoever raised the event. From any thread, but for MainThreadUpdate.
class GameEventManager : public WorldSingleton<GameEventManager> {
  public:
    GameEventManager();

    // Throws when the name has handlers with as many arguments of other types.
    template <class... Parameters>
    void RegisterEvent(std::string_view key, engine::Callback<void(Parameters...)> handler) {
        Add(key, {&handler_type<Parameters...>, handler});
    }
    // Removes the latest of the equal ones; an unknown one changes nothing.
    template <class... Parameters>
    void UnRegisterEvent(std::string_view key, engine::Callback<void(Parameters...)> handler) {
        Remove(key, {&handler_type<Parameters...>, handler});
    }

    template <class... Arguments>
    void DispatchEvent(std::string_view key, const Arguments&... arguments) {
        Pass(&GameEventManager::CallHandlers, key, detail::AsEventArgument(arguments)...);
    }
    template <class... Arguments>
    void DispatchEventASync(std::string_view key, const Arguments&... arguments) {
        Pass(&GameEventManager::Queue, key, detail::AsEventArgument(arguments)...);
    }

    bool IsHeard(std::string_view key) const;
    // How many events somebody listens to.
    int HeardEvents() const { return handlers_.Count(); }

    // Raises what was queued, also what handlers queue meanwhile. Main thread only.
    void MainThreadUpdate() { queue_.MainThreadUpdate(); }

  private:
    // How to call handlers that take exactly these parameters.
    struct HandlerType {
        const detail::EventSignature& signature;
        void (*call)(const engine::AnyCallback& callback, const void* const* values);
    };
    struct Handler {
        const HandlerType* type;
        engine::AnyCallback callback;
    };
    using Handlers = engine::PoolVector<Handler>;

    template <class... Parameters>
    static void Call(const engine::AnyCallback& callback, const void* const* values) {
        [&]<size_t... i>(std::index_sequence<i...>) {
            callback.CallAs<void, Parameters...>(detail::EventParameter<Parameters>::From(values[i])...);
        }
        (std::index_sequence_for<Parameters...>());
    }
    template <class... Parameters>
    static constexpr HandlerType handler_type{
        detail::event_signature<typename detail::EventParameter<Parameters>::Argument...>,
        &Call<Parameters...>};

    using Receiver = void (GameEventManager::*)(std::string_view key, const detail::EventSignature& signature,
                                                const void* const* values);
    template <class... Arguments>
    void Pass(Receiver receiver, std::string_view key, const Arguments&... arguments) {
        const void* const values[] = {detail::EventValueOf(arguments)..., nullptr};
        (this->*receiver)(key, detail::event_signature<Arguments...>, values);
    }

    void Add(std::string_view key, const Handler& handler);
    void Remove(std::string_view key, const Handler& handler);
    // Throws when the name has handlers of the same kind with other argument types.
    Handlers LivingHandlers(std::string_view key, const detail::EventSignature& signature) const;
    void CallHandlers(std::string_view key, const detail::EventSignature& signature,
                      const void* const* values);
    void Queue(std::string_view key, const detail::EventSignature& signature, const void* const* values);

    std::mutex registering_;
    ConcurrentRefDictionary<engine::PoolString, Handlers> handlers_;  // lists never change, they are replaced
    AsyncActionManager queue_;
};

}  // namespace tolvi
