#include "ui/battle/hud/guild_append_ui.h"

#include <algorithm>
#include <string>

#include "app/stores/people/guild.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "battle/players/player_in_game_vo.h"
#include "engine/templates/fields.h"
#include "ui/battle/hud/own_player.h"

namespace game {

FIELDS(GuildAppendUI, guild_append,
       Hidden(In(guild_append_tip, guild_append_tip_desc, guild_append_top_close)));

void GuildAppendUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(guild_append, [this] { guild_append_tip.SetActive(!guild_append_tip.Active()); });
    Listen(guild_append_top_close, [this] { guild_append_tip.SetActive(false); });
    InitGuildAppend();
}

// The battle knows who brings the player the guild's help: in some modes, nobody.
void GuildAppendUI::InitGuildAppend() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const auto is_mate = [](int32_t caster) { return caster != -1; };
    const auto mates = me ? std::ranges::count_if(me->guild_caster_ids, is_mate) : 0;
    const int64_t bonus = mates * Store<Guild>().GuildAddonDamage();
    guild_append.SetActive(bonus > 0);
    guild_append_tip_desc->SetValue(TextOf("SYSTEM_TIPS_35", {std::to_string(bonus)}));
}

}  // namespace game
