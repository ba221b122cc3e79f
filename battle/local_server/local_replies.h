#pragma once

#include <cstdint>
#include <memory>

#include "battle/local_server/battle_company.h"
#include "battle/local_server/prepared_battle.h"
#include "net/messages/payload.h"

namespace game {

// What the battle server on this machine does with a request.
struct LocalReply {
    enum class Then { Nothing, StartFrames };

    int32_t request = 0;
    int32_t type = 0;  // of the message that answers; 0 none does
    // Null for a message without a record.
    Payload (*make)(const Payload& request, const PreparedBattle& battle) = nullptr;
    Then then = Then::Nothing;
    // Other fighters of the battle; null where there are none.
    std::unique_ptr<BattleCompany> (*company)(const PreparedBattle& battle) = nullptr;
};

// Null for a request that has no answer.
const LocalReply* FindLocalReply(int32_t request);

}  // namespace game
