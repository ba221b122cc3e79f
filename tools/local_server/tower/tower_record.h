#pragma once

#include <cstdint>
#include <string>
#include <variant>
#include <vector>

#include "net/messages/shared_records.h"
#include "net/messages/tower_records.h"

namespace game {

// Reasons why the tower refuses a request. Clients show the texts "KEY_ERROR_1801" and so on.
enum class TowerRefusal : int32_t {
    NoClimb = 1801,
    NotOpen = 1802,       // a way, a difficulty, a hero
    TooDear = 1803,       // gold, souls, coins
    NothingThere = 1804,  // of that kind, at the place where the player stands
    IsBest = 1805,        // equipment of which nothing better can be made
    HeroTooDear = 1806,   // nothing would be left for who can be recruited then
};

// An answer, or the reason why there is none.
template <class Record>
using Played = std::variant<Record, TowerRefusal>;
struct Done {};  // an answer that says nothing but its id

// A player's own tower, which is saved with him.
struct TowerRecord {
    static constexpr int32_t alone = -1;

    S2C_TowerChallengeInfo home;
    int32_t season = 1;                         // in which the counted goods were bought
    std::vector<S2C_TowerRankPlayerInfo> best;  // of each difficulty: how far, how well, when

    bool is_climbing = false;
    S2C_TowerInfo climb;
    int32_t node_chapter = 0;  // where the current node lies: the climb may be one further
    int32_t luck = 0;          // state of the random numbers
    int32_t rooms = 0;         // battles that were offered
    int32_t battles_won = 0, floors = 0, hard_battles = 0;
    std::vector<int32_t> events_met;
    std::string battle_uid;  // of the battle that runs, or was fought last
    bool is_fought = false;  // the result was reported
    S2C_TowerBattleRewards rewards;
    S2C_TowerChallengeResult end;  // of the last climb
    int32_t place = alone;         // where the player keeps it among his climbs of two

    static const tolvi::RecordType Type;
};

}  // namespace game
