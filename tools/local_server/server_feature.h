#pragma once

#include <span>

#include "tools/local_server/game_service.h"

namespace game {

// What the local server answers for a family of screens. It stands in a file whose name ends with
// "_feature.cpp" and is named after that file; the build finds it.
//
//     // tools/local_server/mail/mail_feature.cpp
//     namespace server_features {
//     extern const ServerFeature mail{.answers = answers, .after_login = Greet};
//     }
struct ServerFeature {
    std::span<const GameService::Row> answers;
    // What a player is told who has just come in. Null: nothing.
    GameService::Messages (*after_login)(const GameService::Asked& asked) = nullptr;
};

// All of them, in the order of their names.
std::span<const ServerFeature* const> ServerFeatures();

}  // namespace game
