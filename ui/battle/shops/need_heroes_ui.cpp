#include "ui/battle/shops/need_heroes_ui.h"

#include "battle/players/player_in_game_vo.h"
#include "engine/templates/fields.h"
#include "engine/ui/area.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/shops/wish_list_ui.h"

namespace game {

FIELDS(NeedHeroesUI, In(bg_gob, btns_open_wish, need_icons));

void NeedHeroesUI::OnShow() {
    OwnPlayerView::OnShow();
    Listen(btns_open_wish, [] {
        if (const BattleHud* hud = BattleHud::Current()) hud->wishListUI->Open();
    });
}

void NeedHeroesUI::Refresh(const PlayerInGameVO& me) {
    WishHeroItem::ShowWishes(me, need_icons);
    const size_t count = me.need_heros.Get()->size();
    for (size_t i = 0; i < need_icons.size(); ++i) need_icons[i].SetActive(i < count);
    bg_gob.SetActive(WishListUI::IsOffered());
    // Only as wide as what is in it: pads lie behind it.
    constexpr float side = 44;
    const float width = side * static_cast<float>(1 + count);
    engine::Area::Of(*bg_gob)->SetLayout(engine::AreaLayout::At(0, 0, width, side));
}

}  // namespace game
