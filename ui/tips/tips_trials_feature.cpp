// For --screen: tips about heroes, items and rules.
#include "app/feature.h"
#include "app/text/text_of.h"
#include "config/managers/items/shop_config_manager.h"
#include "ui/tips/hand_book_equip_ui.h"
#include "ui/tips/help_tip_ui.h"
#include "ui/tips/hero_tips_ui.h"
#include "ui/tips/hero_video_tips_ui.h"
#include "ui/tips/item_info_tips_ui.h"

namespace game {

namespace {

void ShowHero(HeroTipsUI& tip) {
    tip.OpenMax(600400);
}
void ShowNewHero(HeroVideoTipsUI& tip) {
    tip.ShowUI(600500);
}
template <int32_t id>
void ShowItem(ItemInfoTipsUI& tip) {
    tip.Open(ItemAnyInfo::OfItem(id, 1));
}
void ShowPropOfBag(ItemInfoTipsUI& tip) {
    for (const int32_t id : {100101, 100001}) tip.Open(ItemAnyInfo::OfItem(id, 1));
}
void ShowFormula(HandBookEquipFormulaInfoUI& tip) {
    const std::vector<int32_t>& formulas = ShopConfigManager::Instance().GetEquipmentFormulaList();
    if (!formulas.empty()) tip.Open(formulas.front(), 0);
}
void ShowDescription(HandBookRewardDescUI& tip) {
    tip.Open("通关十次后，装备的属性提升一成。");
}
void ShowRules(HelpTipUI& tip) {
    tip.Show(TextOf("SYSTEM_TIPS_587"));
}

constexpr TrialRow trials[] = {
    Trial<HelpTipUI, ShowRules>("test/help_tip"),
    Trial<HandBookEquipFormulaInfoUI, ShowFormula>("test/formula_tip"),
    Trial<HandBookRewardDescUI, ShowDescription>("test/reward_desc"),
    Trial<HeroTipsUI, ShowHero>("test/hero_tip"),
    Trial<HeroVideoTipsUI, ShowNewHero>("test/new_hero"),
    Trial<ItemInfoTipsUI, ShowItem<100001>>("test/item_tip"),
    Trial<ItemInfoTipsUI, ShowItem<100101>>("test/item_tip_bag"),
    Trial<ItemInfoTipsUI, ShowPropOfBag>("test/item_tip_in_bag"),
    Trial<ItemInfoTipsUI, ShowItem<2000001>>("test/item_tip_suit"),
    Trial<ItemInfoTipsUI, ShowItem<2400001>>("test/item_tip_wing"),
    Trial<ItemInfoTipsUI, ShowItem<1400002>>("test/item_tip_emoji"),
    Trial<ItemInfoTipsUI, ShowItem<401302>>("test/item_tip_landscape"),
    Trial<ItemInfoTipsUI, ShowItem<401101>>("test/item_tip_title"),
};

}  // namespace

namespace features {
extern const Feature tips_trials{.trials = trials};
}

}  // namespace game
