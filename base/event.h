#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>
#include <type_traits>

#include "base/event_arguments.h"
#include "engine/core/callback.h"

namespace tolvi {

// An event of the bus (base/game_event_manager.h) with the types of its arguments: whoever raises or hears it
// with others does not compile. It stands in a header beside whoever raises it:
//
//     EVENT(WAVE_CHANGED, int32_t)  // the new wave
//
//     WAVE_CHANGED.Listen(Bind<&Doors::OnWave>(this));  // void OnWave(int32_t wave)
//     WAVE_CHANGED.Raise(3);
//
// A text is a std::string here; handlers may take it as a std::string_view, too.
template <class Name, class... Parameters>
struct NamedEvent {
    Name name;

    using Handler = detail::HandlerOf<Parameters...>;
    void Listen(const Handler& handler) const { detail::EventBus::Listen(name, handler); }
    // Removes the latest of the equal ones.
    void Ignore(const Handler& handler) const { detail::EventBus::Ignore(name, handler); }
    bool IsHeard() const { return detail::EventBus::IsHeard(name); }

    // At once, on this thread: the caller goes on when all have heard it.
    void Raise(detail::GivenArgument<Parameters>... arguments) const {
        detail::EventBus::Raise(name, detail::ValuesOf(detail::AsEventArgument(arguments)...));
    }
    // In the next frame of the main thread.
    void Queue(detail::GivenArgument<Parameters>... arguments) const {
        detail::EventBus::Queue(name, detail::ValuesOf(detail::AsEventArgument(arguments)...));
    }
};

template <class... Parameters>
using Event = NamedEvent<std::string_view, Parameters...>;

// The text of an event that has an owner: "ON_COLLISION_SKILL17". Making it asks for no memory, as it happens
// many times in a tick.
class EventName {
  public:
    template <class... Owners>
    explicit EventName(std::string_view family, const Owners&... owners) {
        Add(family);
        (Add(owners), ...);
    }
    operator std::string_view() const { return {text_, size_}; }

  private:
    // Throw when the text gets too long.
    void Add(std::string_view text);
    void Add(int64_t id);

    char text_[96];
    size_t size_ = 0;
};

// Events that every unit, player or state has for itself, named by an id or a text.
//
//     EVENT_FAMILY(SELL_HERO, int32_t)  // of a player; the stars of the hero
//
//     SELL_HERO(session_id).Raise(2);
template <class... Parameters>
struct EventFamily {
    std::string_view name;

    template <class... Owners>
    NamedEvent<EventName, Parameters...> operator()(const Owners&... owners) const {
        return {EventName(name, owners...)};
    }
};

}  // namespace tolvi

#define EVENT(name, ...) inline constexpr tolvi::Event<__VA_ARGS__> name{#name};
#define EVENT_FAMILY(name, ...) inline constexpr tolvi::EventFamily<__VA_ARGS__> name{#name};
