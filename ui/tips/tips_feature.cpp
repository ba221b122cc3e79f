#include "app/feature.h"
#include "ui/tips/hand_book_equip_ui.h"
#include "ui/tips/help_tip_ui.h"
#include "ui/tips/hero_tips_ui.h"
#include "ui/tips/hero_video_tips_ui.h"
#include "ui/tips/item_info_tips_ui.h"

namespace game {

namespace {

constexpr HallScreenRow screens[] = {
    HallScreen<ItemInfoTipsUI>("mainui/tip_all", "itemInfoTipsUI"),
    HallScreen<HeroTipsUI>("mainui/tip_hero", "heroTipsUI"),
    HallScreen<HeroVideoTipsUI>("mainui/hero_video_tips", "heroVideoTipsUI"),
    HallScreen<HelpTipUI>("mainui/help_tip", "helpTipUI"),
    HallScreen<HandBookEquipFormulaInfoUI>("mainui/tip_formula", "equipFormulaInfoUI"),
};

}  // namespace

namespace features {
extern const Feature tips{.screens = screens};
}

}  // namespace game
