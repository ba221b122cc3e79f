#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/bytes.h"
#include "engine/core/callback.h"
#include "engine/core/main_thread.h"
#include "engine/math/quaternion.h"
#include "engine/math/vector.h"
#include "engine/script/sandbox.h"
#include "engine/script/script_reference.h"

// How functions of the host are offered to scripts:
//
//     void Show(const std::string& text, std::optional<int32_t> seconds);
//     constexpr ScriptOffer offers[] = {{"Tips", "Show", Bound<&Show>}};
//
// and methods of an object, which is the first argument there. Numbers that don't fit, and values of another
// type, are errors of the script.
namespace engine {

// How a type travels: Push(state, value) onto the stack, Read(state, place) from there. More of these stand
// beside the types that they are for.
template <class T>
struct Passed;

namespace script {

void Push(lua_State* state, std::nullptr_t);
void Push(lua_State* state, bool value);
void Push(lua_State* state, int64_t value);
void Push(lua_State* state, double value);
void Push(lua_State* state, std::string_view value);
inline void Push(lua_State* state, const char* value) {
    Push(state, std::string_view(value));  // not as a bool
}
void PushNumbers(lua_State* state, const float* numbers, std::string_view names);

bool IsNil(lua_State* state, int place);
bool ReadBool(lua_State* state, int place);
int64_t ReadWhole(lua_State* state, int place, int64_t least, int64_t most);
double ReadNumber(lua_State* state, int place);
// As long as it stays on the stack.
std::string_view ReadText(lua_State* state, int place);
void ReadNumbers(lua_State* state, int place, float* numbers, std::string_view names);
std::shared_ptr<ScriptReference> ReadFunction(lua_State* state, int place);

// Lists: items lie on the top of the stack while they are read or set.
void PushList(lua_State* state, size_t count);
void SetItem(lua_State* state, size_t index);
size_t CountItems(lua_State* state, int place);
void PushItem(lua_State* state, int place, size_t index);
void Pop(lua_State* state, int count);
// Of a table, whose key and value lie above it.
void SetEntry(lua_State* state);

// Calls the function below its arguments.
void Call(lua_State* state, int arguments, int answers);

}  // namespace script

template <>
struct Passed<bool> {
    static void Push(lua_State* state, bool value) { script::Push(state, value); }
    static bool Read(lua_State* state, int place) { return script::ReadBool(state, place); }
};

template <std::integral T>
struct Passed<T> {
    static void Push(lua_State* state, T value) { script::Push(state, static_cast<int64_t>(value)); }
    static T Read(lua_State* state, int place) {
        constexpr int64_t most = sizeof(T) < sizeof(int64_t)
                                     ? static_cast<int64_t>(std::numeric_limits<T>::max())
                                     : std::numeric_limits<int64_t>::max();
        return static_cast<T>(
            script::ReadWhole(state, place, static_cast<int64_t>(std::numeric_limits<T>::min()), most));
    }
};

template <std::floating_point T>
struct Passed<T> {
    static void Push(lua_State* state, T value) { script::Push(state, static_cast<double>(value)); }
    static T Read(lua_State* state, int place) { return static_cast<T>(script::ReadNumber(state, place)); }
};

template <class T>
requires std::is_enum_v<T>
struct Passed<T> {
    using Number = std::underlying_type_t<T>;
    static void Push(lua_State* state, T value) { Passed<Number>::Push(state, static_cast<Number>(value)); }
    static T Read(lua_State* state, int place) { return static_cast<T>(Passed<Number>::Read(state, place)); }
};

template <>
struct Passed<std::string_view> {
    static void Push(lua_State* state, std::string_view value) { script::Push(state, value); }
    static std::string_view Read(lua_State* state, int place) { return script::ReadText(state, place); }
};
template <>
struct Passed<std::string> {
    static void Push(lua_State* state, std::string_view value) { script::Push(state, value); }
    static std::string Read(lua_State* state, int place) {
        return std::string(script::ReadText(state, place));
    }
};

template <>
struct Passed<Vec2> {
    static void Push(lua_State* state, const Vec2& value) { script::PushNumbers(state, &value.x, "xy"); }
    static Vec2 Read(lua_State* state, int place) {
        Vec2 value;
        script::ReadNumbers(state, place, &value.x, "xy");
        return value;
    }
};
template <>
struct Passed<Vec3> {
    static void Push(lua_State* state, const Vec3& value) { script::PushNumbers(state, &value.x, "xyz"); }
    static Vec3 Read(lua_State* state, int place) {
        Vec3 value;
        script::ReadNumbers(state, place, &value.x, "xyz");
        return value;
    }
};
template <>
struct Passed<Quaternion> {
    static void Push(lua_State* state, const Quaternion& value) {
        script::PushNumbers(state, &value.x, "xyzw");
    }
    static Quaternion Read(lua_State* state, int place) {
        Quaternion value;
        script::ReadNumbers(state, place, &value.x, "xyzw");
        return value;
    }
};

// nil, or left out.
template <class T>
struct Passed<std::optional<T>> {
    static void Push(lua_State* state, const std::optional<T>& value) {
        value ? Passed<T>::Push(state, *value) : script::Push(state, nullptr);
    }
    static std::optional<T> Read(lua_State* state, int place) {
        if (script::IsNil(state, place)) return {};
        return Passed<T>::Read(state, place);
    }
};

template <class T>
struct Passed<std::vector<T>> {
    static void Push(lua_State* state, const std::vector<T>& values) {
        script::PushList(state, values.size());
        size_t index = 0;
        for (const T& value : values) {
            Passed<T>::Push(state, value);
            script::SetItem(state, index++);
        }
    }
    static std::vector<T> Read(lua_State* state, int place) {
        std::vector<T> values;
        const size_t count = script::CountItems(state, place);
        for (size_t index = 0; index < count; ++index) {
            script::PushItem(state, place, index);
            values.push_back(Passed<T>::Read(state, -1));
            script::Pop(state, 1);
        }
        return values;
    }
};

// Any value, kept.
template <>
struct Passed<std::shared_ptr<ScriptReference>> {
    static void Push(lua_State* state, const std::shared_ptr<ScriptReference>& value) {
        value ? value->Push(state) : script::Push(state, nullptr);
    }
    static std::shared_ptr<ScriptReference> Read(lua_State* state, int place) {
        return Sandbox::Of(state).Keep(state, place);
    }
};

// ---- functions of scripts

template <class... Arguments>
bool ScriptReference::Call(const Arguments&... arguments) const {
    Sandbox* const home = Home();
    const bool is_fine = home && home->Enter("a function of the scripts", [&](lua_State* state) {
        Push(state);
        (Passed<Arguments>::Push(state, arguments), ...);
        script::Call(state, sizeof...(Arguments), 0);
    });
    if (!is_fine) TellFailure();
    return is_fine;
}

template <class Answer, class... Arguments>
bool ScriptReference::Ask(Answer& answer, const Arguments&... arguments) const {
    Sandbox* const home = Home();
    const bool is_fine = home && home->Enter("a function of the scripts", [&](lua_State* state) {
        Push(state);
        (Passed<Arguments>::Push(state, arguments), ...);
        script::Call(state, sizeof...(Arguments), 1);
        answer = Passed<Answer>::Read(state, -1);
    });
    if (!is_fine) TellFailure();
    return is_fine;
}

// What fails in there is in the log, and the caller goes on: he gets a default answer. Those who call on
// another thread don't wait. Equal functions make equal callbacks, so that what was registered can be
// removed.
template <class R, class... Arguments>
struct Passed<Callback<R(Arguments...)>> {
    static Callback<R(Arguments...)> Read(lua_State* state, int place) {
        const std::shared_ptr<ScriptReference> function = script::ReadFunction(state, place);
        if (!function) return {};
        Callback<R(Arguments...)> callback(&CallScript, &method_tag<&Passed::CallScript>, function.get());
        callback.Track(function->Life());
        callback.Own(function);
        return callback;
    }

  private:
    template <class T>
    using Kept =
        std::conditional_t<std::is_convertible_v<T, std::string_view>, std::string, std::remove_cvref_t<T>>;

    static R CallScript(void* target, Arguments... arguments) {
        const auto& function = *static_cast<const ScriptReference*>(target);
        if constexpr (!std::is_void_v<R>) {
            R answer{};
            function.Ask(answer, Kept<Arguments>(arguments)...);
            return answer;
        } else if (MainThread::IsCurrent()) {
            function.Call(Kept<Arguments>(arguments)...);
        } else {
            MainThread::Post(
                [kept = function.shared_from_this(), values = std::tuple<Kept<Arguments>...>(arguments...)] {
                    std::apply([&](const auto&... value) { kept->Call(value...); }, values);
                });
        }
    }
};

// ---- functions of the host

namespace script {

template <auto function, class R, class... Arguments>
int RunNative(lua_State* state) {
    return [&]<size_t... i>(std::index_sequence<i...>) {
        // Read in their order, whatever the compiler makes of a call.
        std::tuple<decltype(Passed<std::remove_cvref_t<Arguments>>::Read(state, 1))...> given{
            Passed<std::remove_cvref_t<Arguments>>::Read(state, static_cast<int>(i) + 1)...};
        if constexpr (std::is_void_v<R>) {
            std::invoke(function, std::get<i>(given)...);
            return 0;
        } else {
            Passed<std::remove_cvref_t<R>>::Push(state, std::invoke(function, std::get<i>(given)...));
            return 1;
        }
    }
    (std::index_sequence_for<Arguments...>());
}

template <auto function, class Type>
struct Native;
template <auto function, class R, class... Arguments>
struct Native<function, R (*)(Arguments...)> {
    static int Run(lua_State* state) {
        return Sandbox::CallNative(state, &RunNative<function, R, Arguments...>);
    }
};
template <auto function, class Object, class R, class... Arguments>
struct Native<function, R (Object::*)(Arguments...)> {
    static int Run(lua_State* state) {
        return Sandbox::CallNative(state, &RunNative<function, R, Object&, Arguments...>);
    }
};
template <auto function, class Object, class R, class... Arguments>
struct Native<function, R (Object::*)(Arguments...) const> {
    static int Run(lua_State* state) {
        return Sandbox::CallNative(state, &RunNative<function, R, Object&, Arguments...>);
    }
};

}  // namespace script

template <auto function>
int Bound(lua_State* state) {
    return script::Native<function, decltype(function)>::Run(state);
}

}  // namespace engine
