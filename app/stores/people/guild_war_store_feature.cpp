#include "app/feature.h"
#include "app/stores/people/guild_war_db_manager.h"
#include "app/stores/people/guild_war_events.h"
#include "net/messages/guild_war.h"

namespace game {

namespace {

using War = GuildWarDBManager;

constexpr MessageHandler guild_war_handlers[] = {
    On<S2C_MESSAGE_TYPE::GUILD_WAR_GET_INFO, &War::UpdatePhaseData>(),
    On<S2C_MESSAGE_TYPE::GUILD_WAR_PREPARE_INFO, &War::UpdateMapData>(),
    On<S2C_MESSAGE_TYPE::GUILD_WAR_TEAM_OPERATION, &War::UpdateOperateTeamData>(),
    On<S2C_MESSAGE_TYPE::GUILD_WAR_CITY_BATTLE_FLAG_PUSH, &War::UpdateCityBattleFlagData>(),
    On<S2C_MESSAGE_TYPE::GUILD_WAR_CITY_GROUP_PUSH, &War::UpdateCityGuildData>(),
    On<S2C_MESSAGE_TYPE::GUILD_WAR_PHASE_PARAMS_INFO, &War::phaseParams>(
        EVENT_DEFINE::GUILD_WAR_PHASE_PARAMS_UPDATE),
    On<S2C_MESSAGE_TYPE::GUILD_WAR_GUILD_SCORE_UPDATE, &War::UpdateGuildScoreData>(),
    On<S2C_MESSAGE_TYPE::GUILD_WAR_TEAM_UPDATE, &War::UpdateOperateTeamData>(),
    On<S2C_MESSAGE_TYPE::GUILD_WAR_HERO_FIGHT, &War::UpdateHeroFight>(),
};

constexpr StoreRow guild_war_stores[] = {StoreOf<GuildWarDBManager>()};

}  // namespace

namespace features {
extern const Feature guild_war_store{.handlers = guild_war_handlers, .stores = guild_war_stores};
}

}  // namespace game
