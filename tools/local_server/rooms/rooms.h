#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <utility>

#include "config/constants/game_mode.h"
#include "net/messages/pvp.h"
#include "tools/local_server/rooms/battle_relay.h"

namespace game {

// Where a player fights side by side with others, or against them. So far the others are robots.
struct Room {
    int32_t id = 0;
    GameMode mode = GameMode::no_in_game;
    int32_t level = 1;
    int32_t random_seed = 0;
    int32_t seed_with_cards = 0;  // of the last battle that has had the cards that count in all

    // The latest battle there, and how it went.
    std::string battle_uid;
    bool is_won = false;
    int32_t wave_index = 0;
    S2C_PVPBattleResult duel;  // what came of it for the player's rank
};

// All of them. On the thread of the server, but for the relay.
class Rooms {
  public:
    explicit Rooms(BattleRelay::Push push) : relay(std::move(push)) {}

    // In place of the one that the player was in.
    Room& Open(GameMode mode, int32_t level, int32_t player) {
        relay.Leave(player);
        return rooms_[player] = {.id = ++opened_, .mode = mode, .level = level};
    }
    // Null for who is in none.
    Room* Of(int32_t player) {
        const auto room = rooms_.find(player);
        return room == rooms_.end() ? nullptr : &room->second;
    }
    void Close(int32_t player) {
        relay.Leave(player);
        rooms_.erase(player);
    }

    // Each battle has another one. A ranked duel draws its event from it: the first has none.
    int32_t NextSeed() { return 7 + begun_++; }

    // Where clients find the battles.
    std::string ip_address;
    int32_t port = 0;

    BattleRelay relay;

  private:
    int32_t opened_ = 0, begun_ = 0;
    std::map<int32_t, Room> rooms_;  // by player
};

}  // namespace game
