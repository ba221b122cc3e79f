#include "app/feature.h"
#include "app/states/state_events.h"
#include "ui/heroes/detail/hero_sources.h"
#include "ui/heroes/hero_events.h"
#include "ui/heroes/skins/hero_show_ui.h"
#include "ui/heroes/skins/hero_video_pop_ui.h"
#include "ui/heroes/skins/skin_buy_ui.h"

namespace game {

namespace {

void GoToDraws() {
    EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_UPGACHA");
}
constexpr EventRow events[] = {When<EVENT_DEFINE::HERO_BOOK_TO_UPGACHA, GoToDraws>()};

constexpr HallScreenRow screens[] = {
    HallScreen<HeroShowUI>("mainui/hero_show", "heroShowUIRoot"),
    HallScreen<HeroVideoPopUI>("mainui/hero_video", "heroVideoPopUIRoot"),
    HallScreen<HeroGetTipsUI>("mainui/hero_get", "heroGetTipsUIRoot"),
    HallScreen<SkinBuyUI>("mainui/skin_buy", "skinBuyUIRoot"),
};

void ShowDragon(HeroShowUI& show) {
    show.Open(600500);
}
void ShowFilm(HeroVideoPopUI& film) {
    film.Open(600500, 0);
}
void ShowWays(HeroGetTipsUI& tips) {
    tips.Open({1, 2});
}
void OfferSkin(SkinBuyUI& shop) {
    shop.Open(604301);
}
constexpr TrialRow trials[] = {
    Trial<SkinBuyUI, OfferSkin>("test/skin_buy"),
    Trial<HeroShowUI, ShowDragon>("test/hero_show"),
    Trial<HeroVideoPopUI, ShowFilm>("test/hero_film"),
    Trial<HeroGetTipsUI, ShowWays>("test/hero_ways"),
};

}  // namespace

namespace features {
extern const Feature skins{.screens = screens, .trials = trials, .events = events};
}

}  // namespace game
