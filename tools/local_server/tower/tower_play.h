#pragma once

#include <cstdint>
#include <utility>
#include <variant>

#include "tools/local_server/game_service.h"
#include "tools/local_server/tower/climb.h"
#include "tools/local_server/tower/team_climbs.h"

// Turns requests into actions of a climb.
namespace game {

// Uses the error message of the request, or the general one if it has none.
Said Refuse(int32_t request, TowerRefusal why);

namespace detail {

template <class Record>
Said SayPlayed(Reply<Record> reply, const Record& record) {
    return Say(reply, record);
}
inline Said SayPlayed(Reply<> reply, const Done&) {
    return Say(reply);
}
template <class Part, class Method>
Part PartOf(Method Part::*);

}  // namespace detail

template <class Record>
Record RecordOf(const Asked& asked, Request<Record>) {
    return asked.message.GetData<Record>();
}

// Calls an action, which is a method of a part of the tower, with or without the request's record.
template <auto reply, auto act, class Record>
Messages PlayIn(const Asked& asked, int32_t place, const Record& wanted) {
    Messages messages;
    const bool is_there = InClimb(asked, place, [&](TowerRecord& record, Player& player) {
        decltype(detail::PartOf(act)) part(record, player, asked.service.tables);
        const auto played = [&] {
            if constexpr (requires { (part.*act)(); }) {
                return (part.*act)();
            } else {
                return (part.*act)(wanted);
            }
        }();
        if constexpr (requires { part.messages; }) messages = std::move(part.messages);
        const auto* refusal = std::get_if<TowerRefusal>(&played);
        messages.push_back(refusal ? Refuse(asked.message.type, *refusal)
                                   : detail::SayPlayed(reply, *std::get_if<0>(&played)));
    });
    if (!is_there) messages.push_back(Refuse(asked.message.type, TowerRefusal::NoClimb));
    return messages;
}

}  // namespace game
