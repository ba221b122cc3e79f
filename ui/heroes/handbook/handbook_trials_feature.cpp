// For --screen: the handbook of heroes, and what it tells about one.
#include "app/feature.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "ui/base/ui_utils.h"
#include "ui/heroes/detail/hero_preview_ui.h"
#include "ui/heroes/handbook/hero_handbook_ui.h"

namespace game {

namespace {

// A player who has played for some weeks.
void GrowUp() {
    HeroCollection& heroes = Store<HeroCollection>();
    for (int32_t id = 600100; id <= 604800; id += 100) {
        heroes.all_hero_list.push_back(id);
        heroes.heroStateInfo.ordinary_hero_list.push_back(id);
        if (id / 100 % 5 == 0) continue;
        GveHeroInfo& hero = heroes.gve_card_package[id];
        hero.count = -1;
        hero.wear_skin_id = id;
        hero.have_skin_map[id] = 1;
        hero.level = 4 + (id / 100 * 7) % 37;
        hero.quality = 4 + id / 100 % 2;
        heroes.gve_card_num_map[id] = id / 100 % 20;
    }
    heroes.hero_exp_pool = 52'400;
    Store<CampaignProgress>().gveLevelInfo.unlock_gve_level = {0b1100};
    Store<Backpack>().items.push_back({.pid = 100003, .num = 12});
}
void ShowHandbook(HeroHandbookUI& handbook) {
    GrowUp();
    handbook.Open(601200);
}
void ShowDetail(HeroHandbookUI& handbook) {
    ShowHandbook(handbook);
    handbook.OnOpenHeroInfo(602100, HeroPages::attributes);  // with a bond of five
}
void ShowQuality(HeroHandbookUI& handbook) {
    ShowHandbook(handbook);
    handbook.OnOpenHeroInfo(600800, HeroPages::quality);
}

void ShowSkins(HeroHandbookUI& handbook) {
    ShowHandbook(handbook);
    HeroCollection& heroes = Store<HeroCollection>();
    heroes.gve_card_package[602900].have_skin_map[602901] = 1;
    handbook.OnOpenHeroInfo(602900, HeroPages::attributes);
    handbook.heroInfoPopUI->heroSkinUI->SkinChange(1);
}

void ShowSkinOnSale(HeroHandbookUI& handbook) {
    ShowHandbook(handbook);
    handbook.OnOpenHeroInfo(604300, HeroPages::attributes);
    handbook.heroInfoPopUI->heroSkinUI->SkinChange(1);
}

void ShowTrial(HeroHandbookUI& handbook) {
    ShowHandbook(handbook);
    Store<HeroCollection>().gve_card_package[601500].count = 3;
    handbook.OnOpenHeroInfo(601500, HeroPages::attributes);
}

void ShowPreview(HeroPreviewUI& preview) {
    UIUtils::SetHeroSpine(601200, *preview.preview_parent,
                          [&preview](engine::SceneObject& model) { preview.hero_model = model; });
}

constexpr TrialRow trials[] = {
    Trial<HeroHandbookUI, ShowHandbook>("test/handbook"),
    Trial<GveHeroOneKeyLevelUpTipUI>("test/hero_one_key"),
    Trial<HeroPreviewUI, ShowPreview>("test/hero_preview"),
    Trial<HeroHandbookUI, ShowDetail>("test/hero"),
    Trial<HeroHandbookUI, ShowQuality>("test/hero_quality"),
    Trial<HeroHandbookUI, ShowSkins>("test/hero_skins"),
    Trial<HeroHandbookUI, ShowSkinOnSale>("test/skin_on_sale"),
    Trial<HeroHandbookUI, ShowTrial>("test/hero_on_trial"),
};

}  // namespace

namespace features {
extern const Feature handbook_trials{.trials = trials};
}

}  // namespace game
