#include "ui/guild/war/field/sample_war.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <string_view>

#include "app/stores/people/guild.h"
#include "app/stores/people/guild_war_db_manager.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "engine/math/random.h"
#include "engine/ui/canvas.h"
#include "ui/guild/war/field/guild_war_scene_canvas_ui.h"

namespace game {

namespace {

constexpr int32_t first_guild = 101, first_main_city = 17, guilds = 5, own_teams = 4;
constexpr std::array<std::string_view, guilds> names = {"长夜灯", "名字也很长的公会", "听雨楼", "不周山",
                                                        "百川盟"};
// The owners of the cities: places in the list of guilds, or -1.
constexpr std::array<int, 21> owners = {1, 0, 1, 2, 3, 4, 0, 0, 1, -1, 2, 2, 3, 3, -1, 4, 0, 1, 2, 3, 4};

engine::SeededRandom& Dice() {
    static engine::SeededRandom dice(11);
    return dice;
}

// A random route that never turns back.
std::vector<int32_t> RouteFrom(int32_t city) {
    std::vector<int32_t> route = {city};
    const int32_t legs = Dice().Range(1, 5);
    while (static_cast<int32_t>(route.size()) <= legs) {
        std::vector<int32_t> next = GuildConfigManager::Instance().GetCityVO(route.back())->connected_city;
        std::erase_if(next, [&](int32_t id) { return std::ranges::count(route, id) > 0; });
        if (next.empty()) break;
        route.push_back(next[static_cast<size_t>(Dice().Range(0, static_cast<int32_t>(next.size())))]);
    }
    return route;
}

S2C_ReadySquadInfo Travelling(int32_t from_id, int32_t hero) {
    S2C_ReadySquadInfo team{.hero_map = {{hero, 1}},
                            .team_hp = 100,
                            .current_team_hp = 80,
                            .fight_power = 1'000 + hero % 900,
                            .team_stamina = GuildConfigManager::Instance().GetPhysicalStrengthMax(),
                            .location_city_id = from_id,
                            .route_list = RouteFrom(from_id),
                            .team_status = static_cast<int32_t>(GuildWarTeamStatus::Travelling)};
    const int64_t whole =
        GuildWarRoutes::GetRouteTotalTime(GuildConfigManager::Instance().GetGuildConfigVO(), team.route_list);
    team.revive_time = Server::Now() + whole;
    return team;
}

int32_t HeroOf(int number) {
    return 600100 + 100 * (number * 7 % 48);
}

}  // namespace

void BeginSampleWar(int teams) {
    const int32_t player = Store<UserCurrentDBVO>().session_id;
    Store<Guild>().guild_info.guild_id = first_guild;
    S2C_GuildWarfarePrepareInfo map{
        .guild_id = first_guild,
        .session_id = player,
        .phase = static_cast<int32_t>(GuildWarPhaseType::group),
        .qualification_flag = true,
        .guild_warfare_status = static_cast<int32_t>(GuildWarfarePhaseStatus::fight)};
    const auto& icons = GuildConfigManager::Instance().GetGuildIconConfigVO();
    for (int32_t guild = 0; guild < guilds; ++guild) {
        map.guild_warfare_guild_infos.push_back({.guild_id = first_guild + guild,
                                                 .guild_name = std::string(names[static_cast<size_t>(guild)]),
                                                 .icon = FieldOf(RowAt(icons, guild), &GuildIcon::icon),
                                                 .score = 400 - 60 * guild});
    }
    for (size_t city = 0; city < owners.size(); ++city) {
        const bool is_fallen = city == 2 || city == 8 || city == 12;
        map.guild_warfare_group_city_infos.push_back(
            {.city_id = static_cast<int32_t>(city) + 1,
             .guild_id = owners[city] < 0 ? 0 : first_guild + owners[city],
             .protection_time = is_fallen ? Server::Now() + 90'000 : 0,
             .battle_flag = city == 1 || city == 5 || city == 10});
    }
    for (int32_t team = 0; team < own_teams; ++team) {
        map.ready_squad_infos.push_back(Travelling(team < 2 ? first_main_city : 2, HeroOf(team)));
    }
    for (const int32_t resting : {1, 3}) {
        S2C_ReadySquadInfo& team = map.ready_squad_infos[static_cast<size_t>(resting)];
        team.team_status = static_cast<int32_t>(GuildWarTeamStatus::Resting);
        team.location_city_id = resting == 1 ? 2 : 7;
    }
    GuildWarDBManager& war = GuildWarDBManager::Instance();
    war.UpdateMapData(map);
    for (int32_t team = own_teams; team < teams; ++team) {
        S2C_ReadySquadInfo travelling = Travelling(Dice().Range(1, 22), HeroOf(team));
        // Teams have left at different times.
        travelling.revive_time -= Dice().Range(0, 20'000);
        war.UpdateOperateTeamData({.guild_id = first_guild + team % guilds,
                                   .session_id = player + team,
                                   .ready_squad_info = travelling});
    }
}

void SendSampleTeams() {
    GuildWarDBManager& war = GuildWarDBManager::Instance();
    const auto send_on = [&](GuildWarfarePlayerTeamInfo team) {
        const S2C_ReadySquadInfo& before = team.ready_squad_info;
        if (before.route_list.empty() || before.revive_time > Server::Now()) return;
        team.ready_squad_info = Travelling(before.route_list.back(), before.hero_map.Keys().front());
        war.UpdateOperateTeamData(team);
    };
    for (const auto& team :
         std::vector(war.teamRouteAllDict.Values().begin(), war.teamRouteAllDict.Values().end()))
        send_on(team);
}

void ShowSampleWar(GuildWarSceneCanvasUI& canvas) {
    constexpr int teams = 60;
    for (const engine::Canvas* other : std::vector(engine::Canvas::All())) {
        if (SceneObject* sky = other->Object().Find("sky")) sky->SetActive(false);
    }
    BeginSampleWar(teams);
    canvas.CallEvery(1, 1, &SendSampleTeams);
}

}  // namespace game
