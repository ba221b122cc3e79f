#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>

#include "app/scripts/script_events.h"
#include "base/event.h"
#include "config/constants/game_mode.h"
#include "net/messages/gve_records.h"
#include "ui/ranks/rank_board.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(CLICK_RANK_ITEM_PLAYER_ICON, int32_t)  // a player whose team is to be shown
}

// Texts for boards about a battle side by side; all are empty when there was none.
struct RunFacts {
    RunFacts(const S2C_GVERankPlayerInfo& run, GameMode mode);

    std::string server;  // also without a battle
    std::string level, wave, damage, date, time;
    std::string hurry;    // difficulties that the players have chosen
    std::string records;  // how far they are in the abyss itself
    bool is_won = false;

    // "Won", or how far the players came.
    const std::string& Outcome() const { return outcome_; }
    // The damage for a victory, if the battle has one, else the outcome.
    const std::string& Result() const { return is_won && !damage.empty() ? damage : outcome_; }
    // Joins the facts that aren't empty to one line.
    static std::string Join(std::initializer_list<std::string> facts);

  private:
    std::string outcome_;
};

// Opens the list of how others have come so far. False when the player can't see that yet; he is told why.
bool LookAtWay(const RecommendParams& run);

// A function that opens the list of players who fought in it; empty when there was only one.
Callback<void()> TeamOf(const S2C_GVERankPlayerInfo& run);

}  // namespace game
