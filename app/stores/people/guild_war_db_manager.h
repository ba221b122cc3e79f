#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "app/stores/store.h"
#include "base/ordered_map.h"
#include "config/constants/game_mode.h"
#include "config/constants/guild_war.h"
#include "config/managers/lobby/guild_war_routes.h"
#include "net/messages/guild_war_records.h"

namespace game {

// One of the player's teams. While it travels, revive_time is when it arrives.
struct ReadySquadInfo : S2C_ReadySquadInfo {
    bool Is(GuildWarTeamStatus status) const { return team_status == static_cast<int32_t>(status); }

    int32_t skin_id = 0;  // of its leader; 0 for a team without heroes
};

struct GuildWarGuildInfo : S2C_GuildWarfareGuildInfo {
    int32_t city_num = 0;
};

using GuildWarfareGroupCityInfo = S2C_GuildWarfareGroupCityInfo;
using GuildWarfarePlayerTeamInfo = S2C_GuildWarfarePlayerTeamInfo;

// The group that the player looks at. It ends with each new phase.
struct GuildWarMap {
    S2C_GuildWarfarePrepareInfo warMapData;  // as it came
    bool isInWarMap = false;
    tolvi::OrderedMap<int32_t, GuildWarfareGroupCityInfo> cityInfoDict;
    tolvi::OrderedMap<int32_t, GuildWarGuildInfo> guildInfoDict;  // in the order of their zones
    tolvi::OrderedMap<int32_t, int32_t> guildMainCityDict;
    int32_t mainCityId = 0;  // of the player's guild
    int32_t maxCityId = 0;   // the one that all want
    std::vector<ReadySquadInfo> myTeamList;
    tolvi::OrderedMap<std::string, GuildWarfarePlayerTeamInfo>
        teamRouteAllDict;  // of everybody, by GetTeamKey; told after the map
};

// What the client knows of the guild war, and the orders to the player's teams.
class GuildWarDBManager : public GuildWarMap {
  public:
    static GuildWarDBManager& Instance() { return Store<GuildWarDBManager>(); }
    // The player leaves the war.
    void Clear();
    // What he takes part in.
    static void SetBattleModel(GameMode model);

    // ---- what the server tells
    void UpdatePhaseData(const S2C_GuildWarfarePhaseInfo& data);
    void UpdateMapData(const S2C_GuildWarfarePrepareInfo& data);
    void UpdateGuildScoreData(const S2C_GuildWarfarePushGuildScore& data);
    void UpdateCityBattleFlagData(const S2C_GuildWarfareCityBattleFlag& data);
    void UpdateCityGuildData(const S2C_GuildWarfareGroupCityInfo& data);
    void UpdateOperateTeamData(const S2C_GuildWarfarePlayerTeamInfo& data);
    void UpdateHeroFight(const S2C_GetGuildWarfareAllHeroFightPower& data);

    S2C_GuildWarfarePhaseInfo phaseData;
    S2C_PlayerSmallPhaseInfo phaseParams;
    int32_t phase = 0;  // a GuildWarPhaseType
    int32_t state = 0;  // a GuildWarfarePhaseStatus
    bool hasQualification = false;
    tolvi::OrderedMap<int32_t, int32_t> heroFight;  // by base hero id

    // ---- guilds and cities
    // A guild's place in the order, which decides its colour; -1 for one of another group.
    int32_t GetGuildZoneIndex(int32_t guild_id) const;
    int32_t GetGuildMainCity(int32_t guild_id) const;
    std::vector<GuildWarGuildInfo> GetGuildRanking() const;  // the most points first
    bool IsGuildCanMove() const;
    bool IsWatcher() const;  // of a group without the player's guild
    bool IsCanWatch() const;
    static std::string GetPhaseTitle(int32_t phase);  // empty for what is none

    // ---- teams
    static std::string GetTeamKey(const GuildWarfarePlayerTeamInfo& team);
    const ReadySquadInfo* GetTeamInfo(int32_t index) const;
    // The leaders of the player's teams that rest there, by team index.
    tolvi::OrderedMap<int32_t, int32_t> GetTeamHeroInCity(int32_t city_id) const;
    static RouteProgressInfo GetRouteProgress(const S2C_ReadySquadInfo& team);
    int32_t GetTeamTravelSpeedUpCost(int32_t index) const;  // -1 when there is nothing to be bought
    void TeamAutoRevive(int32_t index);
    static int32_t GetPercentage(int32_t hp, int32_t max);  // at least 1 for who lives

    // ---- heroes, by any of their skins
    int32_t GetHeroFight(int32_t skin_id) const;
    // The team that has the hero, but for this one.
    const ReadySquadInfo* GetHeroTeamInfo(int32_t skin_id, int32_t without_index = -1) const;
    bool IsHeroInTeam(int32_t skin_id, int32_t index = -1) const;  // -1: in any
    bool IsHeroBlock(int32_t skin_id) const;                       // he can't change his team now

    // ---- orders
    void SendOperateTeam(GuildWarTeamOperationType type, int32_t index, int32_t price) const;
    // The teams by their index, with the cities where they are. Nobody goes when one of them is still in the
    // main city.
    void SendOperateTeamMove(int32_t target_city_id, const tolvi::OrderedMap<int32_t, int32_t>& teams) const;
    void SendOperateTeamMoveAll(int32_t target_city_id) const;
    // All that can go there, by their index, with the cities where they are.
    tolvi::OrderedMap<int32_t, int32_t> TeamsFor(int32_t target_city_id) const;
    void SendUpdateTeam(const std::vector<int32_t>& indices) const;
    void SendHeroFight() const;
    void CheckHeroFight() const;  // asks once

  private:
    void CalculateGuildCityCount();
    void UpdateMyTeamRouteData(const S2C_GuildWarfarePlayerTeamInfo& data);

    bool has_told_zone_ = false;
};

}  // namespace game
