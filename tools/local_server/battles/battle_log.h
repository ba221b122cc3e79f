#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "config/constants/game_mode.h"
#include "net/messages/battle_records.h"
#include "net/messages/honours_records.h"
#include "tools/local_server/rooms/rooms.h"
#include "tools/local_server/server_feature.h"

namespace game {

// A finished battle, as the pages of its players list it.
struct LoggedBattle {
    std::string uid;
    int64_t time = 0;  // of its end, in ms since 1970
    int32_t mode = 0;  // a GameMode
    int32_t level = 0;
    bool is_won = false;
    int32_t wave = 0;
    int64_t length = 0;  // in ms
    int64_t power = 0;   // of the player's heroes, as his client counts it
    std::vector<S2C_BattleRecordDetailPlayer> fighters;

    static const tolvi::RecordType Type;
};

// The latest battles of a player, with the last one first. Those of sample players are made up.
std::vector<LoggedBattle> BattlesOf(const Asked& asked, int32_t player);

// Called when a client begins a battle that it fights alone, so that the log knows how long it takes.
void NoteStart(const Asked& asked, const std::string& uid);

// The heroes of a player by their places, as a tower's battle begins with them.
template <class Heroes>
std::vector<D2D_BattleArrayDetail> HeroesOf(const Heroes& heroes) {
    std::vector<D2D_BattleArrayDetail> details;
    for (const auto& [place, hero] : heroes) details.push_back({.hero_id = hero.id, .star = hero.star});
    return details;
}

// A battle that the player has fought on his own machine. If the client reports it twice, it counts once.
struct LoneBattle {
    GameMode mode = GameMode::no_in_game;
    int32_t level = 0;
    bool is_won = false;
    int32_t wave = 0;
    std::vector<D2D_BattleArrayDetail> heroes = {};
    // What the client tells of it, if it does: then also how long it took, as such battles begin here only
    // when they are over.
    const C2S_SendGVEBattleResult* report = nullptr;
    // Friends who have fought at his side, and their heroes. Only set if the server knows it itself.
    std::map<int32_t, std::vector<D2D_BattleArrayDetail>> mates = {};
};
void LogBattle(const Asked& asked, const std::string& uid, LoneBattle battle);
// Logs a battle of a room. The request contains the heroes of all players.
void LogBattle(const Asked& asked, const Room& room, bool is_won, int32_t wave);
// Changes the result of a duel that both sides claimed to have won, once the server has decided.
void CorrectLog(const Asked& asked, const std::string& uid, bool is_won);

}  // namespace game
