#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "battle/commands/command_code.h"
#include "battle/loop/short_name.h"
#include "battle/players/refusal.h"

namespace game {

// Runs one command of a player. `args` are the numbers behind its code.
using CommandFunction = Refusal (*)(int32_t session_id, std::span<const int32_t> args);

struct Command {
    std::string_view name;  // that of the operation
    CommandFunction run;
};
// The same with the parameters that it takes.
template <class Signature>
struct Operation {
    Command command;
};

// Kinds of battles, a bit each.
using Modes = uint32_t;

struct CommandRow {
    // An operation with other parameters than its command does not compile.
    template <class Signature>
    constexpr CommandRow(CommandCode<Signature> its_code, Modes understood_by, Operation<Signature> operation)
        : code(its_code), modes(understood_by), command(operation.command) {}

    FrameSyncActionType code;
    Modes modes;
    Command command;
};
using CommandRows = std::span<const CommandRow>;

// What a kind of battle understands: the commands of its own, and then those of the kind that it is built on.
class CommandTable {
  public:
    constexpr CommandTable(std::span<const CommandRows* const> tables, Modes mode, Modes base = 0)
        : tables_(tables), mode_(mode), base_(base) {}

    Refusal Do(int32_t session_id, std::span<const int32_t> command) const;
    // Null for an unknown code.
    const Command* Find(FrameSyncActionType code) const;

  private:
    std::span<const CommandRows* const> tables_;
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

template <class... Parameters, class Call>
Refusal CallWith(std::span<const int32_t> args, const Call& call) {
    constexpr size_t needed = (0 + ... + (takes_rest<Parameters> ? 0 : 1));
    if (args.size() < needed) return Refusal::incomplete;
    return [&]<size_t... at>(std::index_sequence<at...>) {
        return call(ReadArgument<Parameters>(args, at)...);
    }
    (std::index_sequence_for<Parameters...>());
}

template <auto operation, class Type = decltype(operation)>
struct CommandOf;

template <auto operation, class... Parameters>
struct CommandOf<operation, Refusal (*)(int32_t session_id, Parameters...)> {
    using Signature = void(std::remove_cvref_t<Parameters>...);
    static Refusal Run(int32_t session_id, std::span<const int32_t> args) {
        return CallWith<Parameters...>(
            args, [&](const auto&... parameters) { return operation(session_id, parameters...); });
    }
};

template <auto operation, class Manager, class... Parameters>
struct CommandOf<operation, Refusal (Manager::*)(int32_t session_id, Parameters...)> {
    using Signature = void(std::remove_cvref_t<Parameters>...);
    static Refusal Run(int32_t session_id, std::span<const int32_t> args) {
        return CallWith<Parameters...>(args, [&](const auto&... parameters) {
            return (Manager::Instance().*operation)(session_id, parameters...);
        });
    }
};

}  // namespace detail

// What a command calls: a function, or one of a manager. Behind the session id it has the parameters of the
// command: an int32_t is the next number, a bool whether the next number is 1, and a std::vector<int32_t> all
// that are left. A command with too few numbers is refused.
//
//     {command::buy_hero_shop, coop & ~jskp, cmd<&InGameShopManager::BuyHero>}
template <auto operation>
inline constexpr Operation<typename detail::CommandOf<operation>::Signature> cmd{
    {ShortName<operation>(), detail::CommandOf<operation>::Run}};

}  // namespace game
