#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "net/messages/tower_records.h"
#include "tools/local_server/players.h"
#include "tools/local_server/server_feature.h"
#include "tools/local_server/tower/tower_record.h"

namespace game {

// A climb of two players. Each goes his own way and sees how far the other one has come, but the last battle
// of a chapter needs both.
struct TeamClimb {
    std::string id;          // the same for both players
    int32_t mate = 0;        // may be a sample player, who only comes along to battles
    int64_t start_time = 0;  // ms
    TowerRecord record;      // without `home` and `best`, which the player's own tower has

    static const tolvi::RecordType Type;
};

// The climbs that a player shares with others. Each has a place of its own.
struct TeamClimbs {
    static constexpr int32_t places = 3;

    std::vector<TeamClimb> all;
    int32_t played = TowerRecord::alone;  // where he goes on now, for requests that don't name it
    int32_t begun = 0;                    // ever
    int32_t begun_today = 0;
    int64_t day = 0;

    static const tolvi::RecordType Type;

    // Null if the place is free or the climb has ended.
    const TeamClimb* At(int32_t place) const;
    const TeamClimb* With(const std::string& id) const;
    // -1 if all places are taken.
    int32_t FreePlace() const;
};

constexpr Kept<TowerRecord> own_climb{"tower"};
constexpr Kept<TeamClimbs> team_climbs{"tower_teams"};

// Changes the climb at one of these places, or with TowerRecord::alone the player's own. Returns false if
// there is none.
bool InClimb(const Asked& asked, int32_t place,
             const std::function<void(TowerRecord& record, Player& player)>& change);
// The place of the climb in which this battle was fought. It's the player's own for unknown battles.
int32_t PlaceOf(const Asked& asked, const std::string& battle_uid);
int32_t PlayedPlace(const Asked& asked);
void Play(const Asked& asked, int32_t place);

// Reasons why a player can't begin a climb of this difficulty with another one.
enum class TeamRefusal : int32_t { No = 0, NoPlace = 2020, EnoughToday = 2021, NotOpen = 2022, Alone = 2023 };
TeamRefusal WhyNotClimb(const Asked& asked, int32_t difficulty);
// Begins a climb for both players: at `place` for the first one, and at the first free place for the other.
void BeginTogether(const Asked& asked, int32_t mate, int32_t place, int32_t difficulty);

// The message about a climb; empty if there is none.
std::optional<S2C_TeamTowerInfo> TeamInfo(const Asked& asked, int32_t place);
std::vector<S2C_TeamChallengeInfo> ListTeams(const Asked& asked);
int32_t BegunToday(const Asked& asked);
// Tells the other player how far this one has come. A sample player goes along with this one, who is told
// that.
void TellMate(const Asked& asked, int32_t place);

}  // namespace game
