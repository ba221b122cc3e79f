#include "ui/tower/tower_screen.h"

#include "app/text/game_utils.h"
#include "config/managers/levels/pvp_level_campaign_config_manager.h"
#include "engine/assets/assets.h"
#include "engine/assets/placeholder.h"
#include "engine/core/text.h"
#include "net/messages/tower.h"

namespace game {

void TowerScreen::LockUntilClimb(const Widget<Button>& button) {
    using namespace S2C_MESSAGE_TYPE;
    LockUntilAnswer(button,
                    {TOWER_CONTINUE_ARCHIVE, TOWER_TEAM_CONTINUE_ARCHIVE, ACTIVITY_TOWER_CONTINUE_ARCHIVE});
}

void TowerScreen::ShowSign(const Widget<Picture>& picture, const std::string& address,
                           const engine::Color& color) {
    if (engine::Assets::Current().HasFile<engine::Texture>(address)) {
        picture->SetTint({});
        SetAddressableRawImage(picture, address);
    } else {
        picture->SetTint(color);
        picture->SetSprite({.name = engine::IconNamedIn(address)});
    }
}

std::string TowerScreen::SeasonDates() {
    const PVPLevelCampaignConfigManager& table = PVPLevelCampaignConfigManager::Instance();
    const bool has_seasons = table.GetPvpSeason().Count() > 0;
    const PvpSeason* season = has_seasons ? table.GetPvpSeasonVO(GameUtils::GetSeason()) : nullptr;
    return season ? engine::Concat(GameUtils::GetSeasonTime(season->start_time), '-',
                                   GameUtils::GetSeasonTime(season->end_time))
                  : "";
}

}  // namespace game
