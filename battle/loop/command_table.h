#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

#include "config/constants/frame_sync_action_type.h"

namespace game {

// Runs one command of a player. `args` are the numbers behind its code. 1 when it did something, 0 when it
// was refused and has changed nothing.
using CommandFunction = int32_t (*)(int32_t session_id, std::span<const int32_t> args);

// Kinds of battles, a bit each.
using Modes = uint32_t;

struct CommandRow {
    FrameSyncActionType code;
    Modes modes;
    CommandFunction run;
};

// What a kind of battle understands: the rows of its own, and then those of the kind that it is built on.
class CommandTable {
  public:
    constexpr CommandTable(std::span<const CommandRow> rows, Modes mode, Modes base = 0)
        : rows_(rows), mode_(mode), base_(base) {}

    // 0 for a command without a code, or with one that is not understood.
    int32_t Do(int32_t session_id, std::span<const int32_t> command) const;
    // Null for an unknown code.
    CommandFunction Find(int32_t code) const;

  private:
    std::span<const CommandRow> rows_;
    Modes mode_;
    Modes base_;
};

namespace detail {

template <class Parameter>
inline constexpr bool takes_rest = std::is_same_v<std::remove_cvref_t<Parameter>, std::vector<int32_t>>;

template <class Parameter>
std::remove_cvref_t<Parameter> ReadArgument(std::span<const int32_t> args, size_t at) {
    if constexpr (takes_rest<Parameter>) {
        return {args.begin() + static_cast<std::ptrdiff_t>(at), args.end()};
    } else if constexpr (std::is_same_v<Parameter, bool>) {
        return args[at] == 1;
    } else {
        static_assert(std::is_same_v<Parameter, int32_t>,
                      "operations take int32_t, bool and, last, a std::vector<int32_t>");
        return args[at];
    }
}

template <class Call>
int32_t AnswerOf(Call&& call) {
    if constexpr (std::is_void_v<decltype(call())>) {
        call();
        return 1;
    } else {
        return static_cast<int32_t>(call());
    }
}

template <auto Operation, class Type = decltype(Operation)>
struct Command;

template <auto Operation, class Manager, class Answer, class... Parameters>
struct Command<Operation, Answer (Manager::*)(int32_t session_id, Parameters...)> {
    static constexpr size_t needed = (0 + ... + (takes_rest<Parameters> ? 0 : 1));

    static int32_t Run(int32_t session_id, std::span<const int32_t> args) {
        if (args.size() < needed) return 0;
        return [&]<size_t... at>(std::index_sequence<at...>) {
            return AnswerOf([&] {
                return (Manager::Instance().*Operation)(session_id, ReadArgument<Parameters>(args, at)...);
            });
        }
        (std::index_sequence_for<Parameters...>());
    }
};

// Such an operation does not ask who wants it.
template <auto Operation, class Manager, class Answer>
struct Command<Operation, Answer (Manager::*)()> {
    static int32_t Run(int32_t, std::span<const int32_t>) {
        return AnswerOf([] { return (Manager::Instance().*Operation)(); });
    }
};

}  // namespace detail

// The command that calls this operation. Its layout follows from the parameters behind the session id: an
// int32_t is the next number, a bool whether the next number is 1, and a std::vector<int32_t> all that are
// left. A command with too few numbers is refused.
//
//     {Code::buy_hero_shop, coop & ~jskp, cmd<&InGameShopManager::BuyHero>}
template <auto Operation>
inline constexpr CommandFunction cmd = &detail::Command<Operation>::Run;

}  // namespace game
