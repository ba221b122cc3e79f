#include "ui/profile/individual_main_page_ui.h"

#include <utility>

#include "app/scripts/script_events.h"
#include "app/services/red_dot_manager.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "engine/templates/fields.h"
#include "engine/templates/view_template.h"
#include "ui/profile/profile_events.h"

namespace game {

FIELDS(IndividualMainPageUI, pages_gob, Hidden(suspendedMask), btn_back, home_button, game_button,
       photo_button, btn_close);

void IndividualMainPageUI::OnShow() {
    BasicUIScreen::OnShow();
    if (!mainUIPageViewAdapter) MakePages();
    const auto tabs = Tabs();
    for (size_t page = 0; page < tabs.size(); ++page)
        Listen(tabs[page], [this, page] { SetPage(static_cast<IndividuaMainPage>(page)); });
    Listen(EVENT_DEFINE::INDIVIDUA_SUSPENDED, Bind<&IndividualMainPageUI::SetSuspended>(this));
    Listen(EVENT_DEFINE::UPDATE_REDDOT, Bind<&IndividualMainPageUI::RefreshHonorRedInfo>(this));
}

void IndividualMainPageUI::OnHide() {
    constexpr int32_t profile = 3;  // among the screens of scripts
    BasicUIScreen::OnHide();
    suspendedMask.SetActive(false);
    EVENT_DEFINE::YVK_CLOSE_UI.Raise(profile);
}

// The pages lie side by side, so that the player can pull from one to the next. A page whose tab the layout
// hides isn't made.
void IndividualMainPageUI::MakePages() {
    auto& book = engine::AddWidget<engine::ListView>(*pages_gob, "pages", engine::AreaLayout::Fill(),
                                                     engine::ScrollView::Axes::Horizontal);
    book.snaps = true;
    book.spacing = 0;
    const auto make = [&]<class Page>(const Widget<Button>& tab, Widget<Page>& page, const char* name) {
        if (!tab.Active()) return;
        SceneObject& object = SceneObject::Make(name, book.Object());
        object.SetActive(false);
        object.Add<engine::Area>(engine::AreaLayout::Fill());
        page = engine::Ref(engine::MakeView<Page>(object));
        book.UsePage(object);
    };
    make(home_button, homeUI, "homeUI");
    make(game_button, gameUserUI, "gameUserUI");
    make(photo_button, photoUserUI, "photoUserUI");
    photoUserUI->owner_name = [home = homeUI] { return home->Panel().name; };
    book.snapped.Add(Bind<&IndividualMainPageUI::PageChange>(this));
    mainUIPageViewAdapter = engine::Ref(book.Object().Add<IndividualMainPageAdapter>());
}

void IndividualMainPageUI::Open(int32_t player, IndividuaMainPage page, bool open_visitor,
                                bool comes_from_home) {
    // Forgets the last player first, so that the pages don't ask about him again.
    if (!Visible()) OpenPages(PlayerCard::nobody);
    session_id = player;
    current_page = IndividuaMainPage::None;
    Object().SetActive(true);
    SetPage(page);
    homeUI->open_visitor = open_visitor;
    homeUI->comes_from_home = comes_from_home;
    homeUI->open_games = [this] { SetPage(IndividuaMainPage::Game); };
    OpenPages(player);
    RefreshHonorRedInfo();
}

void IndividualMainPageUI::OpenPages(int32_t player) {
    homeUI->Open(player);
    gameUserUI->Open(player);
    photoUserUI->Open(player);
}

void IndividualMainPageUI::Close() {
    Object().SetActive(false);
    session_id = PlayerCard::nobody;
}

void IndividualMainPageUI::SetPage(IndividuaMainPage page) {
    if (std::exchange(current_page, page) == page) return;
    const auto tabs = Tabs();
    for (size_t i = 0; i < tabs.size(); ++i) {
        const bool is_chosen = static_cast<IndividuaMainPage>(i) == page;
        tabs[i]->SetStyle(is_chosen ? Button::Style::Chosen : Button::Style::Quiet);
    }
    mainUIPageViewAdapter->ScrollToPage(static_cast<int>(page), false);
}

void IndividualMainPageUI::RefreshHonorRedInfo() {
    const bool is_own = session_id == Store<UserCurrentDBVO>().session_id;
    const bool is_red =
        RedDotManager::Instance().CheckRedDotByType(static_cast<int32_t>(RedDotType::MESSAGE));
    RedDotManager::ShowRedDot(home_button->Object(), is_own && is_red, {-8, -6});
}

}  // namespace game
