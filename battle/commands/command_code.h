#pragma once

#include <cstdint>
#include <type_traits>
#include <vector>

#include "config/constants/frame_sync_action_type.h"
#include "net/messages/battle_records.h"

namespace game {

namespace detail {

// Takes a value of just this type: a bool is no id, and an id no bool.
template <class Wanted>
struct Exactly {
    constexpr Exactly(Wanted argument) : value(argument) {}
    template <class Other>
    Exactly(Other) = delete;

    Wanted value;
};

inline void AppendTo(std::vector<int32_t>& numbers, Exactly<int32_t> number) {
    numbers.push_back(number.value);
}
inline void AppendTo(std::vector<int32_t>& numbers, Exactly<bool> is_so) {
    numbers.push_back(is_so.value ? 1 : 0);
}
inline void AppendTo(std::vector<int32_t>& numbers, const std::vector<int32_t>& all) {
    numbers.insert(numbers.end(), all.begin(), all.end());
}

}  // namespace detail

// What stands for a parameter of a command where somebody gives it.
template <class Parameter>
using CommandArgument = std::conditional_t<std::is_same_v<Parameter, std::vector<int32_t>>,
                                           std::vector<int32_t>, detail::Exactly<Parameter>>;

// The code of a command with its parameters, as its family declares it (COMMAND): with others it does not
// compile. Called with them, it answers the command as it travels.
template <class Signature>
struct CommandCode;
template <class... Parameters>
struct CommandCode<void(Parameters...)> {
    FrameSyncActionType code;

    constexpr operator FrameSyncActionType() const { return code; }
    D2D_CommondVO operator()(const CommandArgument<Parameters>&... arguments) const {
        D2D_CommondVO command{.args = {static_cast<int32_t>(code)}};
        (detail::AppendTo(command.args, arguments), ...);
        return command;
    }
};

}  // namespace game

// Declares a command under the name of its code (FrameSyncActionType), in the namespace `command`. Parameters
// are int32_t, bool and, last, a std::vector<int32_t>.
//
//     COMMAND(buy_hero_shop, int32_t skin_id)
#define COMMAND(code, ...) COMMAND_FORM(code, code, __VA_ARGS__)
// The same for modes that understand a code with other parameters.
#define COMMAND_FORM(name, code, ...) \
    inline constexpr CommandCode<void(__VA_ARGS__)> name{FrameSyncActionType::code};
