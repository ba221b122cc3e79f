#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "net/messages/tower.h"
#include "tools/local_server/players.h"
#include "tools/local_server/server_feature.h"
#include "tools/local_server/tower/tower_record.h"

namespace game {

// A climb that a player shares with another one. Each goes his own way up and sees how far the other has
// come; what guards the end of a chapter they have to fight together.
struct TeamClimb {
    std::string id;          // the same for both
    int32_t mate = 0;        // may be a sample player, who only comes along to battles
    int64_t start_time = 0;  // ms
    TowerRecord record;      // with what stays of all climbs in that of his own tower

    static const tolvi::RecordType Type;
};

// All that a player has: each has a place of its own.
struct TeamClimbs {
    static constexpr int32_t places = 3;

    std::vector<TeamClimb> all;
    int32_t played = TowerRecord::alone;  // where he goes on now, for requests that don't name it
    int32_t begun = 0;                    // ever
    int32_t begun_today = 0;
    int64_t day = 0;

    static const tolvi::RecordType Type;

    // Null when he has none there, or it has ended.
    const TeamClimb* At(int32_t place) const;
    const TeamClimb* With(const std::string& id) const;
    // -1: all are taken.
    int32_t FreePlace() const;
};

constexpr Kept<TowerRecord> own_climb{"tower"};
constexpr Kept<TeamClimbs> team_climbs{"tower_teams"};

// Changes the climb at one of these places, or the one that he goes alone. False when there is none.
bool InClimb(const Asked& asked, int32_t place,
             const std::function<void(TowerRecord& record, Player& player)>& change);
// The one in which this battle was fought; his own for a battle of none.
int32_t PlaceOf(const Asked& asked, const std::string& battle_uid);
int32_t PlayedPlace(const Asked& asked);
void Play(const Asked& asked, int32_t place);

// Why he can't begin one now, there and as hard; No when he can.
enum class TeamRefusal : int32_t { No = 0, NoPlace = 2020, EnoughToday = 2021, NotOpen = 2022, Alone = 2023 };
TeamRefusal WhyNotClimb(const Asked& asked, int32_t difficulty);
// Both begin, each at the first place that he has free; the first one at this place.
void BeginTogether(const Asked& asked, int32_t mate, int32_t place, int32_t difficulty);

// As the client is told of it; nothing when there is none.
std::optional<S2C_TeamTowerInfo> TeamInfo(const Asked& asked, int32_t place);
std::vector<S2C_TeamChallengeInfo> ListTeams(const Asked& asked);
int32_t BegunToday(const Asked& asked);
// His mate sees him go on.
void TellMate(const Asked& asked, int32_t place);

}  // namespace game
