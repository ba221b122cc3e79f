#pragma once

#include <concepts>
#include <cstdint>
#include <span>

#include "net/messages/envelopes.h"
#include "net/messages/message_ids.h"
#include "tools/local_server/players.h"
#include "tools/local_server/say.h"

namespace game {

class GameService;

// A request, and who sends it.
struct Asked {
    GameService& service;
    Players& players;
    int connection;
    int32_t player;  // 0: has not signed in
    const C2S_Message_VO& message;

    Player Self() const { return players.Find(player).value_or(Player()); }
};

// Whose requests are answered: those of players who have signed in, or of everybody.
enum class Who : uint8_t { Players, Anybody };

// What answers a request: a row that On makes.
struct ServerAnswer {
    int32_t request;  // a C2S_MESSAGE_TYPE
    Who who;
    Messages (*answer)(const Asked& asked);
};

namespace detail {

template <auto answer, class... Records>
Messages Answer(const Asked& asked, Request<Records...>) {
    if constexpr (std::invocable<decltype(answer), const Asked&>) {
        return answer(asked);
    } else {
        return answer(asked, asked.message.GetData<Records...>());
    }
}

}  // namespace detail

// The request, and a function that answers it. That may take the record, too.
//
//     Messages Update(const Asked& asked, const C2S_UpdateMail& wanted) {
//         ...
//         return {Say(S2C_MESSAGE_TYPE::MAIL_STATE_UPDATE, mail)};
//     }
//     constexpr ServerAnswer answers[] = {On<C2S_MESSAGE_TYPE::MAIL_STATE_UPDATE, Update>()};
template <auto request, auto answer>
constexpr ServerAnswer On(Who who = Who::Players) {
    return {request.id, who, [](const Asked& asked) { return detail::Answer<answer>(asked, request); }};
}

// What the local server answers for a family of screens: rows, and no line anywhere else. It stands in a file
// whose name ends with "_feature.cpp" and is named after that file; the build finds it. What the family keeps
// of each player is a Kept (players.h), what it gives away goes through Players::Give.
//
//     // tools/local_server/mail/mail_feature.cpp
//     namespace server_features {
//     extern const ServerFeature mail{.answers = answers, .after_login = Greet};
//     }
//
// A request that two families answer is an error at the start. One that nobody answers is logged.
struct ServerFeature {
    std::span<const ServerAnswer> answers;
    // What a player is told who has just come into the game. Null: nothing.
    Messages (*after_login)(const Asked& asked) = nullptr;
    // Does what has become due (GameService::Now), about every millisecond. Null: nothing.
    void (*tick)(GameService& service) = nullptr;
    // Requests that get a reply of default values until a family answers them.
    std::span<const int32_t> defaults = {};
};

// All of them, in the order of their names.
std::span<const ServerFeature* const> ServerFeatures();

}  // namespace game
