#pragma once

#include <cstdint>
#include <type_traits>
#include <vector>

#include "net/messages/battle_records.h"

namespace game {

// Its list is long, and every new command changes it: only who names a code includes it.
enum class FrameSyncActionType : int32_t;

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
