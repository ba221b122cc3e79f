#pragma once

#include <cstdint>
#include <memory>

#include "battle/loop/battle_events.h"
#include "battle/statistics/statis_records.h"
#include "config/constants/game_mode.h"
#include "net/messages/payload.h"

namespace game {

// How a battle has ended for the player of this client. Its settlement begins with this, and tells the server
// and the player of it when the battle itself is gone. What single players did is in the StatisticsManager,
// until the settlement is left.
struct BattleEnd {
    using Hero = std::shared_ptr<const HeroInBattleStaisVO>;

    GameMode mode = GameMode::no_in_game;
    int32_t level = 0;
    ExitGameType exit = ExitGameType::Exit;  // Exit: the player has left before the end
    bool is_skipped = false;                 // the server has fought the rest of it
    int32_t wave = 0;                        // that was reached; 0 before the first one
    int32_t hp = 0;                          // what is left of the base, where there is one
    Hero best_hero, all_heroes;              // of the player: the best one, and all together; null without
    Payload report;                          // what the mode tells its server, as a C2S_SendGVEBattleResult

    bool IsWon() const { return exit == ExitGameType::Win; }
};

}  // namespace game
