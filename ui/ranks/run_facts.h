#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>

#include "app/scripts/script_events.h"
#include "base/event.h"
#include "config/constants/game_mode.h"
#include "net/messages/gve.h"
#include "ui/ranks/rank_board.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(CLICK_RANK_ITEM_PLAYER_ICON, int32_t)  // whose team is looked at
}

// What boards tell of a battle that players have fought side by side: all empty when there was none.
struct RunFacts {
    RunFacts(const S2C_GVERankPlayerInfo& run, GameMode mode);

    std::string server;  // also without a battle
    std::string level, wave, damage, date, time;
    std::string hurry;    // what the players have made harder
    std::string records;  // how far they are in the abyss itself
    bool is_won = false;

    // Whether they have won, or how far they came.
    const std::string& Outcome() const { return outcome_; }
    // The damage of a victory, if there was any.
    const std::string& Result() const { return is_won && !damage.empty() ? damage : outcome_; }
    // Those that are told, on one line.
    static std::string Join(std::initializer_list<std::string> facts);

  private:
    std::string outcome_;
};

// How others have come so far. False, and the player reads why, when he can't look at that yet.
bool LookAtWay(const RecommendParams& run);

// Leads to those who fought in it, if they were several.
Callback<void()> TeamOf(const S2C_GVERankPlayerInfo& run);

}  // namespace game
