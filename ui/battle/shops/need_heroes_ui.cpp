#include "ui/battle/shops/need_heroes_ui.h"

#include "battle/players/player_in_game_vo.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"
#include "engine/ui/area.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/shops/wish_list_ui.h"

namespace game {

FIELDS(NeedHeroesUI, In(bg_gob, need_icons, hint_text, btns_open_wish));

void NeedHeroesUI::OnShow() {
    OwnPlayerView::OnShow();
    Listen(btns_open_wish, [] {
        if (const BattleHud* hud = BattleHud::Current()) hud->wishListUI->Open();
    });
}

void NeedHeroesUI::Refresh(const PlayerInGameVO& me) {
    const auto wishes = me.need_heros.Get();
    auto wish = wishes->begin();
    for (const auto& icon : need_icons) {
        icon.SetActive(wish != wishes->end());
        if (wish == wishes->end()) continue;
        const SkinDataVO* skin =
            HeroConfigManager::Instance().GetSkinData(me.GetCurrentHeroIDBySkinID(*wish++));
        engine::ShowAsset(icon, FieldOf(skin, &SkinDataVO::icon));
    }
    bg_gob.SetActive(WishListUI::IsOffered());
    hint_text.SetActive(wishes->empty());
    // Only as wide as what is in it: pads lie behind it.
    constexpr float height = 44, heart = 40, icon = 34, hint = 332;
    const float width = wishes->empty() ? hint : heart + icon * static_cast<float>(wishes->size());
    engine::Area::Of(*bg_gob)->SetLayout(engine::AreaLayout::At(0, 0, width, height));
}

}  // namespace game
