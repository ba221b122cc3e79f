#include "app/feature.h"
#include "ui/tips/item_info_tips_ui.h"

namespace game {

namespace {

constexpr HallScreenRow screens[] = {
    HallScreen<ItemInfoTipsUI>("mainui/tip_all", "itemInfoTipsUI"),
};

}  // namespace

namespace features {
extern const Feature tips{.screens = screens};
}

}  // namespace game
