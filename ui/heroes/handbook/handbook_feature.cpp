#include "app/services/red_dot_manager.h"
#include "app/states/screen_state.h"
#include "app/states/state_events.h"
#include "app/states/turning_page.h"
#include "app/states/way_back.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/player/profile_events.h"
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

constexpr HallScreenRow screens[] = {HallScreen<HeroHandbookUI>("mainui/main_hero", "handbookUIRoot")};
constexpr HallButtonRow hall_buttons[] = {{.name = "hero_button",
                                           .place = HallButtonRow::Place::Menu,
                                           .order = 1,
                                           .state = "GAME_STATE_HAND_BOOK",
                                           .has_news = RedDotManager::HasDot<RedDotType::HERO_GROWTH>}};
constexpr StateRow states[] = {GameState<GameStateHandBook>("GAME_STATE_HAND_BOOK")};

}  // namespace

namespace features {
extern const Feature handbook{
    .screens = screens, .hall_buttons = hall_buttons, .states = states, .events = events};
}

}  // namespace game
