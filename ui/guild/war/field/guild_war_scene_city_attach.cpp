#include "ui/guild/war/field/guild_war_scene_city_attach.h"

#include "app/stores/people/guild.h"
#include "app/stores/server.h"
#include "app/text/asset_paths.h"
#include "app/text/player_texts.h"
#include "app/text/text_of.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "engine/templates/fields.h"
#include "ui/guild/war/field/guild_zone_color.h"

namespace game {

FIELDS(GuildWarSceneCityAttach, In(top_gob, repair, fighting, team_template),
       In(bottom_gob, own_image, zone_image, In(emblem_gob, guild_icon), cityName));

void GuildWarSceneCityAttach::SetData(const GuildWarfareGroupCityInfo& city) {
    curCityInfo = city;
    const GuildWarCityVO* about = GuildConfigManager::Instance().GetCityVO(city.city_id);
    cityName->SetValue(TextOf(about ? about->city_name : ""));
    own_image.SetActive(city.guild_id > 0 && city.guild_id == Store<Guild>().guild_info.guild_id);
    zone_image->SetTint(GetGuildZoneColor(city.guild_id));
    const GuildWarGuildInfo* guild = GuildWarDBManager::Instance().guildInfoDict.Find(city.guild_id);
    const bool has_emblem = guild && PlayerTexts::IsTold(guild->icon);
    emblem_gob.SetActive(has_emblem);
    if (has_emblem) SetAddressableRawImage(guild_icon, AssetPaths::GetGuildIcon(guild->icon));
    RefreshCityProtectState();
    SetTeamIcon();
}

void GuildWarSceneCityAttach::SetTeamIcon() {
    const auto leaders = GuildWarDBManager::Instance().GetTeamHeroInCity(curCityInfo.city_id);
    teams_.Show(team_template, leaders.Keys(), [&](GuildWarScenePathAttachIcon& icon, int32_t team) {
        icon.SetData(leaders.At(team), team);
    });
}

// Called in each step, as no event tells that the protection has ended.
void GuildWarSceneCityAttach::RefreshCityProtectState() {
    const bool is_protected = curCityInfo.protection_time >= Server::Now();
    if (repair.Active() != is_protected) repair.SetActive(is_protected);
}

void GuildWarSceneCityAttach::OnStep() {
    BasicUIScreen::OnStep();
    RefreshCityProtectState();
}

}  // namespace game
