#include "ui/battle/raid/level_2/token_color.h"

#include "app/text/text_of.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/raid_players.h"
#include "config/managers/battles/battle_config_managers.h"

namespace game::TokenColor {

int32_t Of(int32_t session_id) {
    const auto* player = dynamic_cast<const RaidPlayerInGameVO*>(PlayerInGameManager::GetPlayer(session_id));
    return player ? static_cast<int32_t>(player->player_color.Get()) : 0;
}

int32_t Own() {
    return Of(BattleUserDBManager::Instance().current_session_id);
}

std::string NameOf(int32_t color) {
    const RaidAuthenticatingObjectVO* token =
        RaidBattleConfigManager::Instance().TryGetAuthenticatingObjectVO(color);
    return token ? TextOf(token->name) : std::string();
}

}  // namespace game::TokenColor
