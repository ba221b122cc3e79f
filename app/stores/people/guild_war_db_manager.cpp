#include "app/stores/people/guild_war_db_manager.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "app/chat/chat_data_manager.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/lookups.h"
#include "app/stores/people/guild.h"
#include "app/stores/people/guild_war_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/text/text_of.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "engine/core/log.h"
#include "net/messages/guild_war.h"

namespace game {

namespace {

const GuildConfigVO& Table() {
    return GuildConfigManager::Instance().GetGuildConfigVO();
}

// The first of a team leads it: by colour, quality, level, and then the one who came earlier into the game.
int64_t Rank(int32_t hero) {
    const HeroCollection& heroes = Store<HeroCollection>();
    constexpr int32_t first_hero = 600000, ids_of_a_hero = 100;
    const int64_t colour = HeroUtils::ColourOf(hero);
    return 200'000 * colour + int64_t{10'000} * heroes.GetHeroCardQuality(hero) +
           int64_t{100} * heroes.GetGveHeroCardLevel(hero) - (int64_t{hero} - first_hero) / ids_of_a_hero;
}
int32_t LeaderOf(const S2C_ReadySquadInfo& team) {
    const std::vector<int32_t>& heroes = team.hero_map.Keys();
    if (heroes.empty()) return 0;
    const int32_t leader = *std::ranges::max_element(heroes, {}, Rank);
    return leader < 1 ? 0 : Store<HeroCollection>().WornSkin(leader);
}

ReadySquadInfo TeamOf(const S2C_ReadySquadInfo& team) {
    return {team, LeaderOf(team)};
}

}  // namespace

void GuildWarDBManager::Clear() {
    ChatDataManager::Instance().QuitGuildWarChannel();
    *this = GuildWarDBManager();
}
void GuildWarDBManager::SetBattleModel(GameMode model) {
    BattleUserDBManager::Instance().userDB.current_game_mode = model;
}

// ---- what the server tells

void GuildWarDBManager::UpdatePhaseData(const S2C_GuildWarfarePhaseInfo& data) {
    static_cast<GuildWarMap&>(*this) = {};
    phaseData = data;
    hasQualification = data.qualification_flag;
    phase = data.phase;
    state = data.guild_warfare_status;
}

void GuildWarDBManager::UpdateMapData(const S2C_GuildWarfarePrepareInfo& data) {
    static_cast<GuildWarMap&>(*this) = {.warMapData = data, .isInWarMap = true};
    hasQualification = data.qualification_flag;
    phase = data.phase;
    state = data.guild_warfare_status;
    if (hasQualification) {
        for (const S2C_ReadySquadInfo& team : data.ready_squad_infos) myTeamList.push_back(TeamOf(team));
    }
    for (const S2C_GuildWarfareGuildInfo& guild : data.guild_warfare_guild_infos) {
        guildInfoDict[guild.guild_id] = {guild, 0};
    }
    for (const S2C_GuildWarfareGroupCityInfo& city : data.guild_warfare_group_city_infos) {
        cityInfoDict[city.city_id] = city;
        const int32_t type =
            FieldOf(GuildConfigManager::Instance().GetCityVO(city.city_id), &GuildWarCityVO::city_type);
        if (type == static_cast<int32_t>(GuildWarCityType::extre)) maxCityId = city.city_id;
        if (type == static_cast<int32_t>(GuildWarCityType::main)) {
            guildMainCityDict[city.guild_id] = city.city_id;
        }
    }
    mainCityId = GetGuildMainCity(data.guild_id);
    CalculateGuildCityCount();
    EVENT_DEFINE::GUILD_WAR_TEAM_UPDATE.Raise();

    const int32_t zone = GetGuildZoneIndex(data.guild_id);
    if (zone < 0) return;
    if (Store<Guild>().HasGuild()) ChatDataManager::Instance().JoinGuildWarChannel();
    if (!std::exchange(has_told_zone_, true)) EVENT_DEFINE::GUILD_WAR_INIT_GUILD_ZONE_INDEX.Raise(zone);
}

void GuildWarDBManager::CalculateGuildCityCount() {
    for (auto [id, guild] : guildInfoDict) guild.city_num = 0;
    for (const auto& [id, city] : cityInfoDict) {
        if (GuildWarGuildInfo* owner = guildInfoDict.Find(city.guild_id)) ++owner->city_num;
    }
    EVENT_DEFINE::GUILD_WAR_GUILD_UPDATE.Raise();
    EVENT_DEFINE::GUILD_WAR_CITY_UPDATE.Raise();
}

void GuildWarDBManager::UpdateGuildScoreData(const S2C_GuildWarfarePushGuildScore& data) {
    if (GuildWarGuildInfo* guild = guildInfoDict.Find(data.guild_id)) guild->score = data.score;
    EVENT_DEFINE::GUILD_WAR_GUILD_UPDATE.Raise();
}
void GuildWarDBManager::UpdateCityBattleFlagData(const S2C_GuildWarfareCityBattleFlag& data) {
    GuildWarfareGroupCityInfo* city = cityInfoDict.Find(data.city_id);
    if (!city) return;
    city->battle_flag = data.battle_flag;
    CalculateGuildCityCount();
}
void GuildWarDBManager::UpdateCityGuildData(const S2C_GuildWarfareGroupCityInfo& data) {
    GuildWarfareGroupCityInfo* city = cityInfoDict.Find(data.city_id);
    if (!city) return;
    *city = data;
    CalculateGuildCityCount();
}

void GuildWarDBManager::UpdateOperateTeamData(const S2C_GuildWarfarePlayerTeamInfo& data) {
    teamRouteAllDict[GetTeamKey(data)] = data;
    if (data.session_id == Store<UserCurrentDBVO>().session_id) UpdateMyTeamRouteData(data);
}
void GuildWarDBManager::UpdateMyTeamRouteData(const S2C_GuildWarfarePlayerTeamInfo& data) {
    if (!GetTeamInfo(data.team_index)) return;
    myTeamList[static_cast<size_t>(data.team_index)] = TeamOf(data.ready_squad_info);
    engine::LogInfo("my team:", data.team_index, " state:", data.ready_squad_info.team_status,
                    " time:", data.ready_squad_info.revive_time);
    EVENT_DEFINE::GUILD_WAR_TEAM_UPDATE.Raise();
}
void GuildWarDBManager::UpdateHeroFight(const S2C_GetGuildWarfareAllHeroFightPower& data) {
    heroFight = data.hero_fight_power;
}

// ---- guilds and cities

int32_t GuildWarDBManager::GetGuildZoneIndex(int32_t guild_id) const {
    const std::vector<int32_t>& order = guildInfoDict.Keys();
    const auto found = std::ranges::find(order, guild_id);
    return found == order.end() ? -1 : static_cast<int32_t>(found - order.begin());
}
int32_t GuildWarDBManager::GetGuildMainCity(int32_t guild_id) const {
    return ValueOf(guildMainCityDict, guild_id);
}
std::vector<GuildWarGuildInfo> GuildWarDBManager::GetGuildRanking() const {
    std::vector<GuildWarGuildInfo> guilds = guildInfoDict.Values();
    std::ranges::stable_sort(guilds, std::greater(), &GuildWarGuildInfo::score);
    return guilds;
}
bool GuildWarDBManager::IsGuildCanMove() const {
    return warMapData.guild_warfare_status == static_cast<int32_t>(GuildWarfarePhaseStatus::fight);
}
bool GuildWarDBManager::IsWatcher() const {
    return Store<Guild>().guild_info.guild_id != warMapData.guild_id;
}
bool GuildWarDBManager::IsCanWatch() const {
    return !hasQualification && phase >= static_cast<int32_t>(GuildWarPhaseType::group) &&
           phase <= static_cast<int32_t>(GuildWarPhaseType::final);
}
std::string GuildWarDBManager::GetPhaseTitle(int32_t phase) {
    constexpr int32_t first_text = 853;
    const bool has_name = phase >= static_cast<int32_t>(GuildWarPhaseType::qualifying) &&
                          phase <= static_cast<int32_t>(GuildWarPhaseType::final);
    if (!has_name) return {};
    return TextOf(engine::Concat("SYSTEM_TIPS_", first_text + phase - 1));
}

// ---- teams

std::string GuildWarDBManager::GetTeamKey(const GuildWarfarePlayerTeamInfo& team) {
    return engine::Concat(team.guild_id, '_', team.session_id, '_', team.team_index);
}
const ReadySquadInfo* GuildWarDBManager::GetTeamInfo(int32_t index) const {
    return index >= 0 && static_cast<size_t>(index) < myTeamList.size()
               ? &myTeamList[static_cast<size_t>(index)]
               : nullptr;
}
tolvi::OrderedMap<int32_t, int32_t> GuildWarDBManager::GetTeamHeroInCity(int32_t city_id) const {
    tolvi::OrderedMap<int32_t, int32_t> leaders;
    for (size_t index = 0; index < myTeamList.size(); ++index) {
        const ReadySquadInfo& team = myTeamList[index];
        if (team.location_city_id == city_id && !team.Is(GuildWarTeamStatus::Travelling))
            leaders.Add(static_cast<int32_t>(index), team.skin_id);
    }
    return leaders;
}

RouteProgressInfo GuildWarDBManager::GetRouteProgress(const S2C_ReadySquadInfo& team) {
    return GuildWarRoutes::GetRouteProgress(Table(), team.route_list, team.revive_time, Server::Now());
}
int32_t GuildWarDBManager::GetTeamTravelSpeedUpCost(int32_t index) const {
    const ReadySquadInfo* team = GetTeamInfo(index);
    if (!team || !team->Is(GuildWarTeamStatus::Travelling)) return -1;
    return GuildWarRoutes::GetSpeedUpCost(Table(), team->revive_time, Server::Now()).value_or(-1);
}
void GuildWarDBManager::TeamAutoRevive(int32_t index) {
    if (!GetTeamInfo(index)) return;
    ReadySquadInfo& team = myTeamList[static_cast<size_t>(index)];
    team.team_status = static_cast<int32_t>(GuildWarTeamStatus::Resting);
    team.revive_time = 0;
    team.current_team_hp = team.team_hp;
    team.team_stamina = GuildConfigManager::Instance().GetPhysicalStrengthMax();
    EVENT_DEFINE::GUILD_WAR_TEAM_UPDATE.Raise();
}
int32_t GuildWarDBManager::GetPercentage(int32_t hp, int32_t max) {
    if (hp < 1 || max < 1) return 0;
    const float share = static_cast<float>(hp) / static_cast<float>(max);
    return std::max(1, static_cast<int32_t>(std::lrint(share * 100)));
}

// ---- heroes

int32_t GuildWarDBManager::GetHeroFight(int32_t skin_id) const {
    return ValueOf(heroFight, HeroUtils::GetHeroOriginalId(skin_id));
}
const ReadySquadInfo* GuildWarDBManager::GetHeroTeamInfo(int32_t skin_id, int32_t without_index) const {
    const int32_t hero = HeroUtils::GetHeroOriginalId(skin_id);
    for (const ReadySquadInfo& team : myTeamList) {
        if (&team != GetTeamInfo(without_index) && team.hero_map.Has(hero)) return &team;
    }
    return nullptr;
}
bool GuildWarDBManager::IsHeroInTeam(int32_t skin_id, int32_t index) const {
    if (index == -1) return GetHeroTeamInfo(skin_id) != nullptr;
    const ReadySquadInfo* team = GetTeamInfo(index);
    return team && team->hero_map.Has(HeroUtils::GetHeroOriginalId(skin_id));
}
bool GuildWarDBManager::IsHeroBlock(int32_t skin_id) const {
    if (skin_id < 1) return true;
    const ReadySquadInfo* team = GetHeroTeamInfo(skin_id);
    return team && !team->Is(GuildWarTeamStatus::Resting);
}

// ---- orders

void GuildWarDBManager::SendOperateTeam(GuildWarTeamOperationType type, int32_t index, int32_t price) const {
    Server::Send(C2S_MESSAGE_TYPE::GUILD_WAR_OPERATION,
                 {.type = static_cast<int32_t>(type), .index = index, .expend_count = price});
}
void GuildWarDBManager::SendOperateTeamMove(int32_t target_city_id,
                                            const tolvi::OrderedMap<int32_t, int32_t>& teams) const {
    if (teams.Empty()) return EVENT_DEFINE::GUILD_WAR_NO_TEAM.Raise();
    if (std::ranges::count(teams.Values(), mainCityId)) return;
    Server::Send(C2S_MESSAGE_TYPE::GUILD_WAR_TEAM_OPERATION_MULTI,
                 {.mobile_city_id = target_city_id, .team_city_map = teams});
}
void GuildWarDBManager::SendOperateTeamMoveAll(int32_t target_city_id) const {
    SendOperateTeamMove(target_city_id, TeamsFor(target_city_id));
}
tolvi::OrderedMap<int32_t, int32_t> GuildWarDBManager::TeamsFor(int32_t target_city_id) const {
    constexpr int32_t ready[] = {static_cast<int32_t>(GuildWarTeamStatus::Guarding),
                                 static_cast<int32_t>(GuildWarTeamStatus::Waiting),
                                 static_cast<int32_t>(GuildWarTeamStatus::Resting)};
    tolvi::OrderedMap<int32_t, int32_t> teams;
    for (size_t index = 0; index < myTeamList.size(); ++index) {
        const ReadySquadInfo& team = myTeamList[index];
        if (std::ranges::count(ready, team.team_status) && team.location_city_id != target_city_id &&
            !team.hero_map.Empty())
            teams.Add(static_cast<int32_t>(index), team.location_city_id);
    }
    return teams;
}
void GuildWarDBManager::SendUpdateTeam(const std::vector<int32_t>& indices) const {
    Server::Send(C2S_MESSAGE_TYPE::GUILD_WAR_TEAM_UPDATE, {.int_arr = indices});
}
void GuildWarDBManager::SendHeroFight() const {
    Server::Send(C2S_MESSAGE_TYPE::GUILD_WAR_HERO_FIGHT);
}
void GuildWarDBManager::CheckHeroFight() const {
    if (heroFight.Empty()) SendHeroFight();
}

}  // namespace game
