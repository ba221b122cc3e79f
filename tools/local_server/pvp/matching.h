#pragma once

#include <cstddef>
#include <cstdint>
#include <set>
#include <vector>

#include "config/constants/game_mode.h"
#include "tools/local_server/game_service.h"

namespace game {

// Finds opponents for rooms of duels, asks all players to confirm, and starts the battle. A room that finds
// nobody for a while fights robots.
class Matching {
  public:
    // The object of this server.
    static Matching& Of(GameService& service) { return service.Remember<Matching>(); }
    // Players on each side.
    static int32_t SizeOfSide(GameMode mode) { return mode == GameMode::pvp_nvn ? 2 : 1; }

    // Returns false if somebody in the room isn't ready.
    bool Search(GameService& service, const Room& room);
    // Stops the search of the player's room, even if opponents are found already.
    void Cancel(GameService& service, int32_t player);
    // True until the battle begins, so also while players confirm.
    bool IsSearching(int32_t room) const;
    void Confirm(GameService& service, int32_t player);
    // Continues all searches. Rooms whose players have left or changed are dropped.
    void Tick(GameService& service);

  private:
    using Clock = GameService::Clock;

    struct Seeker {
        int32_t room;
        GameMode mode;
        std::vector<int32_t> members;
        int32_t rank;
        Clock::time_point since;
    };
    struct Match {
        std::vector<Seeker> seekers;
        std::vector<int32_t> sites;  // the first half of them is blue; sample players where robots fight
        Clock::time_point until;
        std::set<int32_t> confirmed = {};

        bool Has(int32_t player) const;
    };
    // Players who could meet, on both sides.
    struct Sides;

    bool FindMatch(GameService& service);
    void Offer(GameService& service, const Sides& sides, GameMode mode);
    int32_t RobotFor(GameService& service, const Sides& sides, const std::vector<int32_t>& taken) const;
    // Cancels a match. All rooms except the one that refused go on searching.
    void Break(GameService& service, size_t place, int32_t refusing_room = 0);
    size_t MatchOf(int32_t player) const;

    std::vector<Seeker> seekers_;  // longest waiting first
    std::vector<Match> matches_;   // until all players have confirmed
    Clock::time_point looks_at_;
};

}  // namespace game
