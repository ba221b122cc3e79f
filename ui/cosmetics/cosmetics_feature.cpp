#include "app/feature.h"
#include "ui/cosmetics/user_icon_ui.h"

namespace game {

namespace {

constexpr HallScreenRow screens[] = {HallScreen<UserIconUI>("mainui/user_icon", "userIconUIRoot")};

}  // namespace

namespace features {
extern const Feature cosmetics{.screens = screens};
}

}  // namespace game
