#include "ui/guild/war/field/guild_war_scene_city_attach.h"

#include "app/stores/server.h"
#include "app/text/asset_paths.h"
#include "base/string_data.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "engine/templates/fields.h"
#include "ui/guild/war/field/guild_zone_color.h"

namespace game {

FIELDS(GuildWarSceneCityAttach, In(top_gob, repair, fighting, team_template),
       In(bottom_gob, zone_image, In(emblem_gob, guild_icon), cityName));

void GuildWarSceneCityAttach::SetData(const GuildWarfareGroupCityInfo& city) {
    curCityInfo = city;
    const GuildWarCityVO* about = GuildConfigManager::Instance().GetCityVO(city.city_id);
    cityName->SetValue(tolvi::StringData::Instance().GetString(about ? about->city_name : ""));
    zone_image->SetTint(GetGuildZoneColor(city.guild_id));
    const GuildWarGuildInfo* guild = GuildWarDBManager::Instance().guildInfoDict.Find(city.guild_id);
    emblem_gob.SetActive(guild != nullptr);
    if (guild) SetAddressableRawImage(guild_icon, AssetPaths::GetGuildIcon(guild->icon));
    fighting.SetActive(city.battle_flag);
    ShowProtection();
    SetTeamIcon();
}

void GuildWarSceneCityAttach::SetTeamIcon() {
    const auto leaders = GuildWarDBManager::Instance().GetTeamHeroInCity(curCityInfo.city_id);
    teams_.Show(team_template, leaders.Keys(), [&](GuildWarScenePathAttachIcon& icon, int32_t team) {
        icon.SetData(leaders.At(team), team);
    });
}

// It ends without any news.
void GuildWarSceneCityAttach::ShowProtection() {
    const bool is_protected = curCityInfo.protection_time >= Server::Now();
    if (repair.Active() != is_protected) repair.SetActive(is_protected);
}

void GuildWarSceneCityAttach::OnStep() {
    BasicUIScreen::OnStep();
    ShowProtection();
}

}  // namespace game
