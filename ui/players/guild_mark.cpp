#include "ui/players/guild_mark.h"

#include "app/text/asset_paths.h"
#include "app/text/player_texts.h"
#include "engine/assets/placeholder.h"
#include "ui/base/player_name.h"

namespace game {

void ShowEmblem(const Widget<Picture>& emblem, const std::string& icon) {
    const std::string picture = AssetPaths::GetGuildIcon(icon);
    const engine::PlaceholderLook look = engine::PlaceholderFor(picture);
    DownloadSyncKeeper::SetAddressableRawImage(emblem, picture, {look.icon, look.color});
}

void ShowGuild(const Widget<Picture>& emblem, const Widget<Text>& name, const PlayerCard& card) {
    const bool has_guild = PlayerTexts::IsTold(card.guild_name);
    ShowPlayerName(name, has_guild ? card.guild_name : "PLAYER_WITHOUT_GUILD");
    const bool has_emblem = has_guild && PlayerTexts::IsTold(card.guild_icon);
    emblem.SetActive(has_emblem);
    if (has_emblem) ShowEmblem(emblem, card.guild_icon);
}

}  // namespace game
