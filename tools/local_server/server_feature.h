#pragma once

#include <concepts>
#include <cstdint>
#include <span>
#include <vector>

#include "net/messages/envelopes.h"
#include "net/messages/message_ids.h"
#include "tools/local_server/players.h"
#include "tools/local_server/say.h"

namespace game {

class GameService;

// A request and its sender.
struct Asked {
    GameService& service;
    Players& players;
    int connection;
    int32_t player;  // 0: has not signed in
    const C2S_Message_VO& message;

    // The player as he is now; one who has nothing for player 0. A reference lasts as long as this.
    const Player& Self() const& {
        const FoundPlayer now = players.Find(player);
        if (!now) return nobody;
        if (seen.empty() || &*seen.back() != &*now) seen.push_back(now);
        return *now;
    }
    Player Self() const&& { return players.Find(player).value_or({}); }

    inline static const Player nobody;
    mutable std::vector<FoundPlayer> seen = {};
};

// Who may send a request: players who have signed in, only those of a server for developers, or anybody.
enum class Who : uint8_t { Players, Developers, Anybody };

// A request with the function that answers it. On makes these rows.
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

// Makes a row from a request and the function that answers it, which can also take the request's record.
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

// All that the local server does for a family of screens. It's defined in a file whose name ends with
// "_feature.cpp" and is named after that file, so that the build finds it; nothing else has to be registered.
// Data of players is saved in a Kept (players.h), and rewards are given with Players::Give.
//
//     // tools/local_server/mail/mail_feature.cpp
//     namespace server_features {
//     extern const ServerFeature mail{.answers = answers, .after_login = Greet};
//     }
//
// The server doesn't start if two families answer the same request. Requests that nobody answers are logged.
struct ServerFeature {
    std::span<const ServerAnswer> answers;
    // Returns the messages for a player who has just come into the game. Null: none.
    Messages (*after_login)(const Asked& asked) = nullptr;
    // Returns what a player hears again when his connection was cut, as it may be lost: what he has, and what
    // is marked as new. Null: nothing.
    Messages (*after_return)(const Asked& asked) = nullptr;
    // Does what is due (see GameService::Now). Called for each frame of a battle, and at least ten times a
    // second. Null: nothing.
    void (*tick)(GameService& service) = nullptr;
    // Looks after a player who is online, as other families may have changed him. Called every other second.
    // Null: nothing.
    void (*look_after)(const Asked& player) = nullptr;
    // Requests that are answered with default values until a family handles them.
    std::span<const int32_t> defaults = {};
};

// The features of all families, sorted by name.
std::span<const ServerFeature* const> ServerFeatures();

}  // namespace game
