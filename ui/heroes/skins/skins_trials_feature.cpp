// For --screen: heroes and their skins, and ways to get them.
#include "app/feature.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "ui/heroes/detail/hero_sources.h"
#include "ui/heroes/skins/hero_show_ui.h"
#include "ui/heroes/skins/hero_video_pop_ui.h"
#include "ui/heroes/skins/skin_buy_ui.h"
#include "ui/heroes/skins/skin_shelf.h"

namespace game {

namespace {

void ShowDragon(HeroShowUI& show) {
    show.Open(600500);
}
void ShowFilm(HeroVideoPopUI& film) {
    film.Open(600500, 0);
}
void ShowWays(HeroGetTipsUI& tips) {
    tips.Open({1, 4, 5});
    tips.iumpInfoUI.SetActive(true);  // they begin in the hall, and hide without one
}
void FillShelf(SkinShelf& shelf) {
    Store<HeroCollection>().gve_card_package[604300].have_skin_map[604301] = 1;
    shelf.Open();
}
void OfferSkin(SkinBuyUI& shop) {
    shop.Open(604301);
}

constexpr TrialRow trials[] = {
    Trial<SkinBuyUI, OfferSkin>("test/skin_buy"),     Trial<SkinShelf, FillShelf>("test/skin_shelf"),
    Trial<HeroShowUI, ShowDragon>("test/hero_show"),  Trial<HeroVideoPopUI, ShowFilm>("test/hero_film"),
    Trial<HeroGetTipsUI, ShowWays>("test/hero_ways"),
};

}  // namespace

namespace features {
extern const Feature skins_trials{.trials = trials};
}

}  // namespace game
