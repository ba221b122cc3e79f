#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "battle/loop/battle_events.h"
#include "battle/statistics/statis_records.h"
#include "config/constants/game_mode.h"
#include "engine/math/big_int.h"
#include "net/messages/payload.h"

namespace game {

// How a battle has ended for the player of this client. Its settlement begins with this, and tells the server
// and the player of it when the battle itself is gone. What single players did is in the StatisticsManager,
// until the settlement is left.
struct BattleEnd {
    static constexpr std::string_view lost_race = "SETTLEMENT_LOST_THE_RACE";  // for the last boss of a duel

    using Hero = std::shared_ptr<const HeroInBattleStaisVO>;

    GameMode mode = GameMode::no_in_game;
    int32_t level = 0;
    std::string level_name;                  // known once it is settled
    std::string headline;                    // the same: what it is worth, where winning isn't the point
    std::string_view why_lost;               // the key of a text, where the battle knows it
    bool is_record = false;                  // and that he has never come as far before
    ExitGameType exit = ExitGameType::Exit;  // Exit: the player has left before the end
    bool is_skipped = false;                 // the server has fought the rest of it
    bool counts_as_won = false;              // where one only has to hold out, however far he came
    int32_t wave = 0;                        // that was reached; 0 before the first one
    std::optional<int32_t> told_waves;       // how many the server is told of, where it counts them
    int32_t frames = 0;                      // that the fight took; 0 when the server has fought it
    uint64_t digest = 0;                     // of all that has decided it: the same for all who fought
    int32_t hp = 0, hp_total = 0;            // what is left of the base, and of how much, where there is one
    engine::BigInt boss_damage;              // where that is what counts
    std::vector<Hero> heroes;                // of the player, by their damage
    Hero all_heroes;                         // together; null without any
    Payload report;                          // what the mode tells its server, as a C2S_SendGVEBattleResult

    // What the statistics of the battle have, once it is decided. On any thread.
    void TakeStatistics();

    bool IsWon() const { return exit == ExitGameType::Win; }
    // What the player is told.
    bool HasWon() const { return IsWon() || counts_as_won; }
    // Whether there is something to celebrate.
    bool IsGood() const { return HasWon() || is_record; }
    // Null when nobody has done any harm, or only to the player.
    Hero BestHero() const { return heroes.empty() || heroes.front()->damage <= 0 ? nullptr : heroes.front(); }
};

// What battles tell of their end, for GameStateRenderInstance::HearEnd. Where a base is defended:
BattleEnd DefenceEnd(const ExitGameType& exit, const int32_t& hp);
// Where only the whole result is told:
template <class Result>
BattleEnd ResultEnd(const Result& result) {
    return {.exit = result.is_win ? ExitGameType::Win : ExitGameType::Lose,
            .told_waves = result.wave_index,
            .report = result};
}
// And where players may leave before the end:
template <class Told>
BattleEnd RoomEnd(const Told& end) {
    BattleEnd result = ResultEnd(end._result);
    if (end.is_quit) result.exit = ExitGameType::Exit;
    return result;
}

}  // namespace game
