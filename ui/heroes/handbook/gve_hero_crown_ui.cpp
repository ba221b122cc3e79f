#include "ui/heroes/handbook/gve_hero_crown_ui.h"

#include <algorithm>
#include <functional>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/templates/fields.h"
#include "ui/base/page_window.h"
#include "ui/heroes/team_bonus.h"

namespace game {

FIELDS(GveHeroCrownItem, colour, hero_icon, hero_name, bonus_text);
FIELDS(GveHeroCrownUI, heroCrownListAdapter, btn_close);
FIELDS(GveHeroOneKeyLevelUpTipUI, txt_desc, btn_level_up, btn_close);

void GveHeroCrownItem::SetData(int32_t skin_id) {
    const SkinDataVO* look = HeroConfigManager::Instance().GetSkinData(skin_id);
    const int32_t shade = HeroUtils::ColourOf(skin_id);
    colour->SetColor(QualityColors::GetHeroColorByIndex(shade));
    SetAddressableRawImage(hero_icon, FieldOf(look, &SkinDataVO::icon));
    hero_name->SetValue(TextOf(FieldOf(look, &SkinDataVO::name)));
    bonus_text->SetValue(TeamBonus::Text(TeamBonus::Of(skin_id)).value_or(""));
}

void GveHeroOneKeyLevelUpTipUI::OnShow() {
    BasicUIScreen::OnShow();
    for (const Widget<Button>& button : {btn_level_up, btn_close})
        Listen(button, Bind<&GveHeroOneKeyLevelUpTipUI::Close>(this));
}

void GveHeroCrownUI::OnShow() {
    BasicUIScreen::OnShow();
    PageWindow::On(this);
    Listen(btn_close, Bind<&GveHeroCrownUI::Close>(this));
}

void GveHeroCrownUI::Open() {
    Object().SetActive(true);
    std::vector<int32_t> heroes = Store<HeroCollection>().all_hero_list;
    std::erase_if(heroes, [](int32_t hero) { return TeamBonus::Of(hero) <= 0; });
    std::ranges::stable_sort(heroes, std::greater(), &TeamBonus::Of);
    FillLater(
        heroCrownListAdapter, [this, heroes] { heroCrownListAdapter->SetData(heroes); }, Then::ToStart);
}

}  // namespace game
