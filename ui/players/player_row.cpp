#include "ui/players/player_row.h"

#include "app/text/asset_paths.h"
#include "base/string_data.h"
#include "config/constants/define.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/base/player_name.h"

namespace game {

FIELDS(PlayerRow, icon_item, name_text, level_text, guild_icon, guild_name, online_text);

using tolvi::StringData;

void PlayerRow::SetData(const PlayerCard& card) {
    icon_item->SetData(card);
    ShowPlayerName(name_text, card.name);
    level_text->SetValue(StringData::Instance().GetString("LEVEL_SHORT", {std::to_string(card.level)}));

    const bool has_guild = !card.guild_name.empty() && card.guild_name != DEFINE::EMPTY;
    ShowPlayerName(guild_name, has_guild ? card.guild_name : "PLAYER_WITHOUT_GUILD");
    const bool has_emblem = has_guild && !card.guild_icon.empty();
    guild_icon.SetActive(has_emblem);
    if (has_emblem) SetAddressableRawImage(guild_icon, AssetPaths::GetGuildIcon(card.guild_icon));

    static constexpr const char* states[] = {"SYSTEM_TIPS_210", "SYSTEM_TIPS_212", "SYSTEM_TIPS_211"};
    const bool is_known = card.online >= 0 && card.online < static_cast<int32_t>(std::size(states));
    online_text->SetValue(is_known ? StringData::Instance().GetString(states[card.online]) : "");
    online_text->SetColor(card.online == 0 ? engine::look::note : engine::look::good);
}

}  // namespace game
