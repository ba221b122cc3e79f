#include "app/feature.h"
#include "ui/tips/item_info_tips_ui.h"

namespace game {

namespace {

constexpr HallScreenRow screens[] = {
    HallScreen<ItemInfoTipsUI>("mainui/tip_all", "itemInfoTipsUI"),
};

void ShowHero(ItemInfoTipsUI& tip) {
    tip.Open(ItemAnyInfo::OfItem(600400, 1));
}
constexpr TrialRow trials[] = {
    Trial<ItemInfoTipsUI, ShowHero>("test/item_tip"),
};

}  // namespace

namespace features {
extern const Feature tips{.screens = screens, .trials = trials};
}

}  // namespace game
