#pragma once

#include <mutex>
#include <string_view>

#include "base/async_action_manager.h"
#include "base/concurrent_ref_dictionary.h"
#include "base/event_arguments.h"
#include "base/singleton.h"
#include "engine/core/callback.h"
#include "engine/core/pool.h"

namespace tolvi {

// The event bus: whoever registers under a name hears what others raise under it. Code goes through typed
// events (base/event.h), which say what they carry. Names that come out of data have no types:
//
//     GameEventManager& events = GameEventManager::Instance();
//     events.RegisterEvent(guide.event, Bind<&Guide::Next>(this));   // void Next(int count)
//     events.DispatchEvent(guide.event, 3);                          // now, on this thread
//     events.DispatchEventASync(guide.event, 3);                     // in the next pump of the main thread
//     events.UnRegisterEvent(guide.event, Bind<&Guide::Next>(this));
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
        Add(key, Handler(handler));
    }
    // Removes the latest of the equal ones; an unknown one changes nothing.
    template <class... Parameters>
    void UnRegisterEvent(std::string_view key, engine::Callback<void(Parameters...)> handler) {
        Remove(key, Handler(handler));
    }

    template <class... Arguments>
    void DispatchEvent(std::string_view key, const Arguments&... arguments) {
        CallHandlers(key, detail::ValuesOf(detail::AsEventArgument(arguments)...));
    }
    template <class... Arguments>
    void DispatchEventASync(std::string_view key, const Arguments&... arguments) {
        Queue(key, detail::ValuesOf(detail::AsEventArgument(arguments)...));
    }

    bool IsHeard(std::string_view key) const;
    // How many events somebody listens to.
    int HeardEvents() const { return handlers_.Count(); }

    // Raises what was queued, also what handlers queue meanwhile. Main thread only.
    void MainThreadUpdate() { queue_.MainThreadUpdate(); }

  private:
    friend detail::EventBus;
    using Handler = detail::EventHandler;
    using Handlers = engine::PoolVector<Handler>;

    void Add(std::string_view key, const Handler& handler);
    void Remove(std::string_view key, const Handler& handler);
    // Throws when the name has handlers of the same kind with other argument types.
    Handlers LivingHandlers(std::string_view key, const detail::EventSignature& signature) const;
    void CallHandlers(std::string_view key, const detail::EventValues& values);
    void Queue(std::string_view key, const detail::EventValues& values);

    std::mutex registering_;
    ConcurrentRefDictionary<engine::PoolString, Handlers> handlers_;  // lists never change, they are replaced
    AsyncActionManager queue_;
};

}  // namespace tolvi
