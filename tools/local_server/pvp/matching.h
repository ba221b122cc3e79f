#pragma once

#include <cstddef>
#include <cstdint>
#include <set>
#include <vector>

#include "config/constants/game_mode.h"
#include "tools/local_server/game_service.h"

namespace game {

// Finds opponents for rooms of duels, asks everybody whether he is there, and sends them into the battle. Who
// finds nobody for a while fights robots.
class Matching {
  public:
    // Of this server.
    static Matching& Of(GameService& service) { return service.Remember<Matching>(); }
    // How many fight on a side.
    static int32_t SizeOfSide(GameMode mode) { return mode == GameMode::pvp_nvn ? 2 : 1; }

    // False when not everybody in the room is ready.
    bool Search(GameService& service, const Room& room);
    // The player's room gives up, also when opponents are found already.
    void Cancel(GameService& service, int32_t player);
    // Also while all are asked.
    bool IsSearching(int32_t room) const;
    void Confirm(GameService& service, int32_t player);
    // Whoever has gone, or has changed his room, looks for nobody any more.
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
    // Who may meet, as far as it's known.
    struct Sides;

    bool FindMatch(GameService& service);
    void Offer(GameService& service, const Sides& sides, GameMode mode);
    int32_t RobotFor(GameService& service, const Sides& sides, const std::vector<int32_t>& taken) const;
    // Those who aren't to blame go on looking.
    void Break(GameService& service, size_t place, int32_t refusing_room = 0);
    size_t MatchOf(int32_t player) const;

    std::vector<Seeker> seekers_;  // those who wait longest first
    std::vector<Match> matches_;   // that wait for somebody's word
    Clock::time_point looks_at_;
};

}  // namespace game
