#include "app/feature.h"
#include "app/scripts/script_call.h"
#include "ui/canvases/hall_screens.h"
#include "ui/heroes/detail/hero_sources.h"
#include "ui/heroes/hero_events.h"
#include "ui/heroes/skins/hero_show_ui.h"
#include "ui/heroes/skins/hero_video_pop_ui.h"
#include "ui/heroes/skins/skin_buy_ui.h"
#include "ui/heroes/skins/skin_shelf.h"
#include "ui/main/hall_events.h"

namespace game {

namespace {

void GoToShop() {
    constexpr int32_t skins = 2;  // their page there
    if (Serves("GAME_STATE_MAIN_SHOP")) return EVENT_DEFINE::JUMP_TO_SHOP.Raise(skins);
    HallScreens::Open<SkinShelf>([](SkinShelf& shelf) { shelf.Open(); });
}
constexpr EventRow events[] = {When<EVENT_DEFINE::HERO_BOOK_TO_UPGACHA, GoToShop>()};

constexpr HallScreenRow screens[] = {
    HallScreen<HeroShowUI>("mainui/hero_show", "heroShowUIRoot"),
    HallScreen<HeroVideoPopUI>("mainui/hero_video", "heroVideoPopUIRoot"),
    HallScreen<HeroGetTipsUI>("mainui/hero_get", "heroGetTipsUIRoot"),
    HallScreen<SkinShelf>("mainui/skin_shelf", "skinShelfRoot"),
    HallScreen<SkinBuyUI>("mainui/skin_buy", "skinBuyUIRoot"),
};

}  // namespace

namespace features {
extern const Feature skins{.screens = screens, .events = events};
}

}  // namespace game
