#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "battle/loop/battle_events.h"
#include "tests/battle/test_battle.h"

namespace game {

// What a battle says of its end, and when.
class Ending {
  public:
    explicit Ending(TestBattle& battle) {
        battle.Do([this] {
            const engine::Callback<void(ExitGameType, int32_t)> handler(
                [this](ExitGameType type, int32_t hp) { results.emplace_back(type, hp); });
            EVENT_DEFINE::TOWER_BATTLE_RESULT.Listen(handler);
            EVENT_DEFINE::STONE_BATTLE_RESULT.Listen(handler);
        });
    }
    std::vector<std::pair<ExitGameType, int32_t>> results;
};

}  // namespace game
