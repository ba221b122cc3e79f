#include "ui/guild/war/own_war_team.h"

#include "app/stores/people/guild_war_db_manager.h"
#include "app/stores/people/guild_war_events.h"
#include "app/stores/server.h"
#include "app/text/text_of.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "net/messages/guild_war.h"

namespace game {

namespace {

struct Row {
    GuildWarTeamStatus status;
    std::string_view deed;  // a text, with its city
    OwnWarTeam::Step step;
    bool has_end;
};
constexpr Row rows[] = {
    {GuildWarTeamStatus::Fighting, "GUILD_WAR_TEAM_FIGHTS", OwnWarTeam::Step::None, false},
    {GuildWarTeamStatus::Guarding, "GUILD_WAR_TEAM_GUARDS", OwnWarTeam::Step::Send, false},
    {GuildWarTeamStatus::Waiting, "GUILD_WAR_TEAM_WAITS", OwnWarTeam::Step::Send, false},
    {GuildWarTeamStatus::Resting, "GUILD_WAR_TEAM_RESTS", OwnWarTeam::Step::Send, false},
    {GuildWarTeamStatus::Reviving, "GUILD_WAR_TEAM_REVIVES", OwnWarTeam::Step::Revive, true},
    {GuildWarTeamStatus::Travelling, "GUILD_WAR_TEAM_TRAVELS", OwnWarTeam::Step::SpeedUp, true},
};

// When the protection of a city ends; 0: it can be attacked.
int64_t EndOfTruce(int32_t city) {
    const int64_t end = FieldOf(GuildWarDBManager::Instance().cityInfoDict.Find(city),
                                &GuildWarfareGroupCityInfo::protection_time);
    return end > Server::Now() ? end : 0;
}

}  // namespace

std::string WarCityName(int32_t city) {
    const GuildWarCityVO* row = GuildConfigManager::Instance().GetCityVOAll().Find(city);
    return row ? TextOf(row->city_name) : "";
}

int32_t OwnWarTeam::CityOf(const ReadySquadInfo& team) {
    const bool is_away = team.Is(GuildWarTeamStatus::Travelling) && !team.route_list.empty();
    return is_away ? team.route_list.back() : team.location_city_id;
}

OwnWarTeam OwnWarTeam::Of(const ReadySquadInfo& team) {
    if (team.hero_map.Empty()) return {.deed = TextOf("GUILD_WAR_TEAM_IS_EMPTY")};
    for (const Row& row : rows) {
        if (!team.Is(row.status)) continue;
        return {.deed = TextOf(row.deed, {WarCityName(CityOf(team))}),
                .until = team.Is(GuildWarTeamStatus::Waiting) ? EndOfTruce(team.location_city_id)
                         : row.has_end                        ? team.revive_time
                                                              : 0,
                .step = row.step};
    }
    return {};
}

int32_t OwnWarTeam::RevivalPrice() {
    if (GuildWarDBManager::Instance().phaseParams.free_resurrection_times > 0) return 0;
    return FieldOf(RowAt(GuildConfigManager::Instance().GetTeamResurrectionCost(), 0),
                   &ItemRewardConfigVO::count);
}

bool OwnWarTeam::Send(int32_t city, int32_t index) {
    const GuildWarDBManager& war = GuildWarDBManager::Instance();
    tolvi::OrderedMap<int32_t, int32_t> teams = war.TeamsFor(city);
    if (index >= 0) {
        const int32_t* place = teams.Find(index);
        teams = place ? tolvi::OrderedMap<int32_t, int32_t>{{index, *place}}
                      : tolvi::OrderedMap<int32_t, int32_t>();
    }
    if (teams.Empty()) {
        EVENT_DEFINE::GUILD_WAR_NO_TEAM.Raise();
        return false;
    }
    Server::Send(C2S_MESSAGE_TYPE::GUILD_WAR_TEAM_OPERATION_MULTI,
                 {.mobile_city_id = city, .team_city_map = teams});
    return true;
}

}  // namespace game
