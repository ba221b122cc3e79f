#include "ui/battle/hud/guild_append_ui.h"

#include <algorithm>
#include <string>

#include "app/stores/people/guild.h"
#include "app/stores/store.h"
#include "base/string_data.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/players/player_in_game_manager.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(GuildAppendUI, guild_append,
       Hidden(In(guild_append_tip, guild_append_tip_desc, guild_append_top_close)));

void GuildAppendUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(guild_append, [this] { guild_append_tip.SetActive(!guild_append_tip.Active()); });
    Listen(guild_append_top_close, [this] { guild_append_tip.SetActive(false); });
    InitGuildAppend();
}

void GuildAppendUI::InitGuildAppend() {
    const Guild& guild = Store<Guild>();
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    int32_t members = 0;
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    if (players && guild.HasGuild() && !IsMode(mode, ModeFamily::versus)) {  // no guild helps in duels
        const auto infos = players->player_info_list.GetReadOnlyArray();
        members = static_cast<int32_t>(std::count_if(infos.begin(), infos.end(), [&](const auto& player) {
            return player->guild_id == guild.guild_info.guild_id;
        }));
    }
    guild_append.SetActive(members > 1);
    guild_append_tip_desc->SetValue(tolvi::StringData::Instance().GetString(
        "SYSTEM_TIPS_35", {std::to_string(members * guild.GuildAddonDamage())}));
}

}  // namespace game
