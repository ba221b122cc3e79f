#include "app/services/red_dot_manager.h"
#include "app/states/screen_state.h"
#include "app/states/state_events.h"
#include "app/states/turning_page.h"
#include "app/states/way_back.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "ui/base/ui_utils.h"
#include "ui/heroes/detail/hero_preview_ui.h"
#include "ui/heroes/handbook/hero_handbook_ui.h"
#include "ui/heroes/handbook/look_at_hero.h"
#include "ui/heroes/skins/skin_buy_ui.h"
#include "ui/main/main_ui.h"

namespace game {

namespace {

// The first argument is the hero who is shown first; there may be none. If it's a skin that the player can
// buy, the hero's window opens with it.
class GameStateHandBook final : public ScreenState<HeroHandbookUI>, public TurningPage {
  public:
    using ScreenState::ScreenState;
    void TurnTo(int32_t hero) override {
        HeroHandbookUI& handbook = *HallScreens::Held<HeroHandbookUI>();
        handbook.heroInfoPopUI->Close();
        Show(handbook, hero);
    }

  protected:
    void Init() override {
        if (!WayBack::IsTaken()) hero_ = 0;
    }
    void InitWith(const tolvi::StateData& data) override {
        hero_ = data.Count() > 0 ? data.Get<int32_t>(0) : 0;
    }
    void DelayEnter(HeroHandbookUI& handbook) override {
        Show(handbook, std::exchange(hero_, 0), ComesBack() ? detail_ : none);
        Listen(handbook.btn_close, Bind<&GameStateHandBook::Close>(this));
        TellGuides();
    }
    void Exit() override {
        const Widget<HeroHandbookUI> handbook = HallScreens::Held<HeroHandbookUI>();
        if (handbook) {
            const Widget<HeroInfoPopUI>& about = handbook->heroInfoPopUI;
            hero_ = about.Active() ? about->GetSelectHeroId() : handbook->Chosen();
            detail_ = about.Active() ? about->current_page : none;
            about->Close();
        }
        ScreenState::Exit();
    }

  private:
    static constexpr int32_t none = -1;

    static void Show(HeroHandbookUI& handbook, int32_t hero, int32_t detail = none) {
        handbook.Open(hero);
        if (detail == none && Has(SkinBuyUI::OnSale(), hero)) detail = HeroPages::attributes;
        if (detail == none) return;
        handbook.OnOpenHeroInfo(hero, detail);
        handbook.heroInfoPopUI->ShowInfo(hero, detail);
    }
    void Close() { BackToChoice(); }

    int32_t hero_ = 0;
    int32_t detail_ = none;  // the page about him that was open
};

}  // namespace

void LookAtHero(int32_t skin) {
    EVENT_DEFINE::SET_GAME_STATE_PARAM.Raise("GAME_STATE_HAND_BOOK", skin);
}

namespace {

void MarkHeroes() {
    RedDotManager::Instance().Mark(RedDotType::HERO_GROWTH, MainUI::IsHasHeroLevelUp());
}
constexpr EventRow events[] = {
    When<EVENT_DEFINE::REFRESH_USER_GVE_CARDBACKPACK, MarkHeroes>(),
    When<EVENT_DEFINE::REFRESH_USER_CARDBACKPACK, MarkHeroes>(),
    When<EVENT_DEFINE::REFRESH_USER_INFO, MarkHeroes>(),  // silver
};

// For --screen: a player who has played for some weeks.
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

constexpr HallScreenRow screens[] = {HallScreen<HeroHandbookUI>("mainui/main_hero", "handbookUIRoot")};
constexpr HallButtonRow hall_buttons[] = {{.name = "hero_button",
                                           .place = HallButtonRow::Place::Menu,
                                           .order = 1,
                                           .state = "GAME_STATE_HAND_BOOK",
                                           .has_news = RedDotManager::HasDot<RedDotType::HERO_GROWTH>}};
constexpr StateRow states[] = {GameState<GameStateHandBook>("GAME_STATE_HAND_BOOK")};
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
extern const Feature handbook{
    .screens = screens, .hall_buttons = hall_buttons, .states = states, .trials = trials, .events = events};
}

}  // namespace game
