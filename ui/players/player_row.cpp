#include "ui/players/player_row.h"

#include "app/text/player_texts.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/base/player_name.h"
#include "ui/base/stands_for.h"
#include "ui/players/guild_mark.h"

namespace game {

FIELDS(PlayerRow, icon_item, name_text, level_text, guild_icon, guild_name, online_text);

void PlayerRow::SetData(const PlayerCard& card) {
    player_ = card.session_id;
    StandsFor::On(this)->Set(player_);
    icon_item->SetData(card);
    ShowPlayerName(name_text, card.name);
    level_text->SetValue(PlayerTexts::Level(card.level));
    ShowGuild(guild_icon, guild_name, card);
    online_text->SetValue(PlayerTexts::Online(card.online));
    online_text->SetColor(card.online == 0 ? engine::look::bad : engine::look::good);
}

}  // namespace game
