#pragma once

#include <array>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <new>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "engine/core/callback.h"
#include "engine/core/pool.h"

namespace tolvi {

// An event argument that travels by read-only reference: DispatchEvent("BATTLE_RESULT", In(result)). Its
// handlers take an In<BattleResult>; those that take a BattleResult listen on another channel.
template <class T>
class In {
  public:
    explicit In(const T& value) : value_(&value) {}

    const T& operator*() const { return *value_; }
    const T* operator->() const { return value_; }
    operator const T&() const { return *value_; }

  private:
    const T* value_;
};

// How the event bus tells argument types apart, hands arguments to handlers and keeps them for later.
namespace detail {

template <class T>
struct EventArgument {
    using Value = T;
    static constexpr bool by_reference = false;
};
template <class T>
struct EventArgument<In<T>> {
    using Value = T;
    static constexpr bool by_reference = true;
};

struct EventType {
    size_t room;  // a multiple of every alignment
    void (*copy)(void* place, const void* value);
    void (*end)(void* value);
    std::string (*text)(const void* value);  // for traces; null for what is neither a number nor a text
};

template <class T>
void CopyEventValue(void* place, const void* value) {
    new (place) T(*static_cast<const T*>(value));
}
template <class T>
void EndEventValue(void* value) {
    static_cast<T*>(value)->~T();
}
// Made once for each of these, in event_trace.cpp.
template <class T>
std::string EventValueText(const void* value);
template <class T>
constexpr auto FindEventText() -> std::string (*)(const void*) {
    if constexpr (std::is_enum_v<T>) {
        return FindEventText<std::underlying_type_t<T>>();
    } else if constexpr (std::is_arithmetic_v<T> || std::same_as<T, engine::PoolString>) {
        return &EventValueText<T>;
    } else {
        return nullptr;
    }
}
template <class T>
inline constexpr EventType event_type{
    (sizeof(T) + alignof(std::max_align_t) - 1) / alignof(std::max_align_t) * alignof(std::max_align_t),
    &CopyEventValue<T>, &EndEventValue<T>, FindEventText<T>()};

// The exact argument types of a handler or a dispatch. They match when they share this object.
struct EventSignature {
    static constexpr int most = 6;

    int count;
    int by_reference;  // the last ones of them
    const EventType* types[most];

    bool IsSameKind(const EventSignature& other) const {
        return count == other.count && by_reference == other.by_reference;
    }
};

template <class T>
constexpr bool CheckEventArgument() {
    using Value = typename EventArgument<T>::Value;
    static_assert(!std::is_integral_v<Value> || std::same_as<Value, bool> || std::same_as<Value, int32_t> ||
                      std::same_as<Value, int64_t>,
                  "event arguments are int or int64_t: cast this one");
    static_assert(!std::is_floating_point_v<Value> || std::same_as<Value, float>,
                  "event arguments are float: cast this one");
    static_assert(!std::is_pointer_v<Value>,
                  "a queued event may outlive what this points at: pass a Ref or a copy");
    static_assert(alignof(Value) <= alignof(std::max_align_t));
    return true;
}

template <class... T>
constexpr EventSignature MakeEventSignature() {
    static_assert(sizeof...(T) <= EventSignature::most, "an event has up to six arguments");
    static_assert((CheckEventArgument<T>() && ...));
    EventSignature signature{sizeof...(T), 0, {&event_type<typename EventArgument<T>::Value>...}};
    for (const bool by_reference : {false, EventArgument<T>::by_reference...}) {
        if (signature.by_reference > 0 && !by_reference) throw "arguments by reference come last";
        signature.by_reference += by_reference;
    }
    return signature;
}
template <class... T>
inline constexpr EventSignature event_signature = MakeEventSignature<T...>();

// Arguments on their way, which live as long as the call.
struct EventValues {
    const EventSignature& signature;
    std::array<const void*, EventSignature::most> values;
};

// Copies of arguments, for later.
class KeptArguments {
  public:
    explicit KeptArguments(const EventValues& given) : KeptArguments(given.signature) {
        for (; kept_ < signature_.count; ++kept_) {
            signature_.types[kept_]->copy(Place(kept_), given.values[kept_]);
        }
    }
    KeptArguments(const KeptArguments& other) : KeptArguments(other.Values()) {}
    KeptArguments(KeptArguments&& other) noexcept
        : signature_(other.signature_), room_(std::move(other.room_)), kept_(std::exchange(other.kept_, 0)) {}
    KeptArguments& operator=(const KeptArguments&) = delete;
    ~KeptArguments() {
        for (int i = 0; i < kept_; ++i) signature_.types[i]->end(Place(i));
    }

    EventValues Values() const {
        EventValues kept{signature_, {}};
        for (int i = 0; i < kept_; ++i) kept.values[i] = room_.data() + OffsetOf(i);
        return kept;
    }

  private:
    explicit KeptArguments(const EventSignature& signature)
        : signature_(signature), room_(OffsetOf(signature.count)) {}

    size_t OffsetOf(int index) const {
        size_t offset = 0;
        for (int i = 0; i < index; ++i) offset += signature_.types[i]->room;
        return offset;
    }
    void* Place(int index) { return room_.data() + OffsetOf(index); }

    const EventSignature& signature_;
    engine::PoolVector<std::byte> room_;
    int kept_ = 0;
};

// Parameters of handlers: T and const T& are the same to the bus, and so are all kinds of text.
template <class Parameter>
struct EventParameter {
    using Argument = std::remove_cvref_t<Parameter>;
    static_assert(std::same_as<Parameter, Argument> || std::same_as<Parameter, const Argument&>,
                  "handlers cannot change event arguments");

    static const Argument& From(const void* value) { return *static_cast<const Argument*>(value); }
};
template <>
struct EventParameter<std::string_view> {
    using Argument = engine::PoolString;
    static std::string_view From(const void* value) { return *static_cast<const Argument*>(value); }
};
template <>
struct EventParameter<std::string> {
    using Argument = engine::PoolString;
    static std::string From(const void* value) { return std::string(*static_cast<const Argument*>(value)); }
};
template <>
struct EventParameter<const std::string&> : EventParameter<std::string> {};
template <class T>
struct EventParameter<In<T>> {
    using Argument = In<T>;
    static In<T> From(const void* value) { return In<T>(*static_cast<const T*>(value)); }
};

// What tells two lists of parameters apart.
template <class... Parameters>
using HeardArguments = void(typename EventParameter<Parameters>::Argument...);

// A handler, and how to call it.
struct EventHandler {
    struct Type {
        const EventSignature& signature;
        void (*call)(const engine::AnyCallback& callback, const void* const* values);
    };

    template <class... Parameters>
    explicit EventHandler(const engine::Callback<void(Parameters...)>& handler)
        : type(&type_of<Parameters...>), callback(handler) {}

    const Type* type;
    engine::AnyCallback callback;

  private:
    template <class... Parameters>
    static void Call(const engine::AnyCallback& callback, const void* const* values) {
        [&]<size_t... i>(std::index_sequence<i...>) {
            callback.CallAs<void, Parameters...>(EventParameter<Parameters>::From(values[i])...);
        }
        (std::index_sequence_for<Parameters...>());
    }
    template <class... Parameters>
    static constexpr Type type_of{event_signature<typename EventParameter<Parameters>::Argument...>,
                                  &Call<Parameters...>};
};

// One that fits an event with these arguments.
template <class... Arguments>
struct HandlerOf : EventHandler {
    template <class... Parameters>
    requires std::same_as<HeardArguments<Parameters...>, HeardArguments<Arguments...>> HandlerOf(
        const engine::Callback<void(Parameters...)>& handler)
        : EventHandler(handler) {}
};

// How a typed event takes an argument. A number may get wider on the way, never narrower.
template <class Number>
class GivenNumber {
  public:
    template <class Given>
    requires requires(Given given) { Number{given}; }
    GivenNumber(Given given) : value_(given) {}

    const Number& Value() const { return value_; }

  private:
    Number value_;
};
template <class T>
struct HowGiven {
    using Type = const T&;
};
template <class T>
requires std::is_arithmetic_v<T>
struct HowGiven<T> {
    using Type = GivenNumber<T>;
};
template <>
struct HowGiven<std::string> {
    using Type = std::string_view;
};
template <class T>
using GivenArgument = typename HowGiven<T>::Type;

// How the bus takes them.
template <class T>
const T& AsEventArgument(const T& argument) {
    return argument;
}
template <class Number>
const Number& AsEventArgument(const GivenNumber<Number>& argument) {
    return argument.Value();
}
template <std::convertible_to<std::string_view> Text>
engine::PoolString AsEventArgument(const Text& text) {
    return engine::PoolString(std::string_view(text));
}

template <class T>
const void* EventValueOf(const T& argument) {
    return &argument;
}
template <class T>
const void* EventValueOf(const In<T>& argument) {
    return &*argument;
}

template <class... Arguments>
EventValues ValuesOf(const Arguments&... arguments) {
    return {event_signature<Arguments...>, {EventValueOf(arguments)...}};
}

// The bus of the calling world, for headers that everybody includes.
struct EventBus {
    static void Listen(std::string_view event, const EventHandler& handler);
    static void Ignore(std::string_view event, const EventHandler& handler);
    static bool IsHeard(std::string_view event);
    static void Raise(std::string_view event, const EventValues& values);
    static void Queue(std::string_view event, const EventValues& values);
};

}  // namespace detail

}  // namespace tolvi
