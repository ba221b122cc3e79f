/*
 * Keeps a list of handlers under each event name and calls those whose signature is the very one
 * of the event. Add and Remove build a changed list under a lock and put it in place of the old
 * one, while CallHandlers reads without that lock. Queue stores copies and looks the handlers up
 * only when the main thread pumps. The EventBus functions at the end lead typed events to the same
 * instance.
 */
#include "base/game_event_manager.h"

#include <algorithm>

#include "base/event_trace.h"
#include "base/trace.h"
#include "engine/core/error.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

namespace tolvi {

using detail::EventSignature;
using detail::EventValues;

GameEventManager::GameEventManager() {
    queue_.Init();
}

void GameEventManager::Add(std::string_view key, const Handler& handler) {
    // Covers reading, changing and replacing as one step; otherwise two threads could start from
    // the same list, and the later one would drop the other's change.
    const std::lock_guard lock(registering_);
    Handlers changed = LivingHandlers(key, handler.type->signature);
    changed.push_back(handler);
    handlers_.TrySet(key, changed);
}

void GameEventManager::Remove(std::string_view key, const Handler& handler) {
    const std::lock_guard lock(registering_);
    Handlers changed = LivingHandlers(key, handler.type->signature);
    const auto latest = std::find_if(changed.rbegin(), changed.rend(), [&](const Handler& present) {
        return present.callback == handler.callback;
    });
    // The base of a reverse iterator lies one past its element, so it steps on once first. From A,
    // B, A, removing A leaves A, B.
    if (latest != changed.rend()) changed.erase(std::next(latest).base());
    if (changed.empty()) {
        handlers_.TryRemove(key);
    } else {
        handlers_.TrySet(key, changed);
    }
}

bool GameEventManager::IsHeard(std::string_view key) const {
    const Handlers* present = handlers_.TryGetRefValue(key);
    return present && std::any_of(present->begin(), present->end(),
                                  [](const Handler& handler) { return handler.callback.Alive(); });
}

// Add and Remove both start from this copy, so dead handlers leave the list whenever the name is
// changed. They are skipped before the types are compared and thus never block new ones. Beside a
// living handler of int32_t, one of int64_t throws, but one of two int32_t may join, as its count
// differs.
GameEventManager::Handlers GameEventManager::LivingHandlers(std::string_view key,
                                                            const EventSignature& signature) const {
    Handlers living;
    const Handlers* present = handlers_.TryGetRefValue(key);
    if (!present) return living;
    for (const Handler& handler : *present) {
        if (!handler.callback.Alive()) continue;
        const EventSignature& present_signature = handler.type->signature;
        if (&present_signature != &signature && present_signature.IsSameKind(signature)) {
            engine::Throw(engine::ErrorKind::TypeMismatch,
                          engine::Concat("the handlers of ", key, " take arguments of other types"));
        }
        living.push_back(handler);
    }
    return living;
}

void GameEventManager::CallHandlers(std::string_view key, const EventValues& values) {
    const Handlers* handlers = handlers_.TryGetRefValue(key);
    // Comes before the return below, so that events without handlers are traced as well.
    if (Trace::events) detail::TraceEvent(key, values, handlers ? *handlers : Handlers());
    if (!handlers) return;
    for (const Handler& handler : *handlers) {
        const bool fits = &handler.type->signature == &values.signature;
        // Asked right before each call, as an earlier handler may have ended this one.
        if (fits && handler.callback.Alive()) handler.type->call(handler.callback, values.values.data());
    }
}

void GameEventManager::Queue(std::string_view key, const EventValues& values) {
    // The key and the values are only borrowed for this call, so the action owns copies of both,
    // even of arguments given by reference.
    queue_.DoAsyncAction([this, name = engine::PoolString(key), arguments = detail::KeptArguments(values)] {
        CallHandlers(name, arguments.Values());
    });
}

namespace detail {

void EventBus::Listen(std::string_view event, const EventHandler& handler) {
    GameEventManager& bus = GameEventManager::Instance();
    try {
        return bus.Add(event, handler);
    } catch (const engine::Error& error) {
        engine::LogError(error.what(), ", and go");
    }
    // Different types come from a script or a table, which is wrong: an event of the code has its own.
    {
        const std::lock_guard lock(bus.registering_);
        GameEventManager::Handlers others;
        // Only handlers with another count of arguments, or of those by reference, stay; the ones
        // of the same kind make way for the new handler.
        for (const EventHandler& present : *bus.handlers_.TryGetRefValue(event)) {
            if (!present.type->signature.IsSameKind(handler.type->signature)) others.push_back(present);
        }
        bus.handlers_.TrySet(event, others);
    }
    // Add locks registering_ itself, and a std::mutex must not be locked twice by one thread, so
    // the block above has to end first.
    bus.Add(event, handler);
}
void EventBus::Ignore(std::string_view event, const EventHandler& handler) {
    GameEventManager::Instance().Remove(event, handler);
}
bool EventBus::IsHeard(std::string_view event) {
    return GameEventManager::Instance().IsHeard(event);
}
void EventBus::Raise(std::string_view event, const EventValues& values) {
    GameEventManager::Instance().CallHandlers(event, values);
}
void EventBus::Queue(std::string_view event, const EventValues& values) {
    GameEventManager::Instance().Queue(event, values);
}

}  // namespace detail

}  // namespace tolvi

INSTANCE(tolvi::GameEventManager)
