#include "ui/collection/collection_main_ui.h"

#include <algorithm>
#include <string>

#include "app/scripts/script_call.h"
#include "app/scripts/script_events.h"
#include "app/services/red_dot_manager.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "config/constants/game_function.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/tab_pages.h"
#include "ui/canvases/hall_screens.h"
#include "ui/collection/collection_page_ui.h"
#include "ui/collection/illustrated/illustrated_page_ui.h"
#include "ui/profile/game_user_achieve_ui.h"

namespace game {

FIELDS(CollectionMainUI, book_paper, close_button, illustrated_button, collection_button, enemy_button,
       achieve_button, In(fetter_button, Hidden(lock_fetter_gob)), Hidden(lock_illustrated_gob),
       Hidden(lock_achieve_gob), illustratedPageUI, collectionPageUI, enemyPageUI);

namespace {

// Screens of scripts.
constexpr int32_t achievement_screen = 7, bond_screen = 14;

constexpr Shelf enemies = Shelf::Of<HomeEnemyPageUI>("SHELF_ENEMIES", "SHELF_ENEMIES_ABOUT", "ENEMY_TIPS_01");

template <int32_t function>
std::string WhyClosed() {
    std::string tip;
    return Store<FunctionOpening>().IsFunctionTipsOpen(function, tip) ? "" : tip;
}
bool IsOpen(int32_t function) {
    return Store<FunctionOpening>().IsFunctionOpen(function);
}
bool IsAnyRed(std::initializer_list<RedDotType> dots) {
    return std::ranges::any_of(dots, [](RedDotType dot) {
        return RedDotManager::Instance().CheckRedDot(static_cast<int32_t>(dot));
    });
}
bool HasNewEntries() {
    return IsOpen(GameFunction::illustrated_book) &&
           IsAnyRed({RedDotType::ILLUSTRATE_HERO, RedDotType::ILLUSTRATE_PET_ACCESSORY,
                     RedDotType::ILLUSTRATE_BOX});
}
bool HasNewBonds() {
    return Serves(engine::Concat(bond_screen)) && IsOpen(GameFunction::bonds) &&
           IsAnyRed({RedDotType::ILLUSTRATE_FETTER});
}
bool HasNewAchievements() {
    const RedDotManager& dots = RedDotManager::Instance();
    return IsOpen(GameFunction::achievements) && (dots.CheckRedDotByType(4) || dots.CheckRedDotByType(5));
}

void CloseScripts() {
    for (const int32_t screen : {achievement_screen, bond_screen}) EVENT_DEFINE::YVK_CLOSE_UI.Raise(screen);
}

// Without scripts achievements are a window of ours, in front of the page that is open.
bool OpensWindow(CollectionMainPage page, int32_t player) {
    if (page != CollectionMainPage::Achieve || Serves(engine::Concat(achievement_screen))) return false;
    HallScreens::Open<GameUserAchieveUI>([player](GameUserAchieveUI& trophies) { trophies.Open(player); });
    return true;
}

}  // namespace

bool CollectionMainUI::IsBookOpen() {
    return IsOpen(GameFunction::illustrated_book);
}

bool CollectionMainUI::HasNews() {
    return HasNewEntries() || HasNewBonds() || HasNewAchievements();
}

void CollectionMainUI::Mark(const Widget<Button>& way_in, engine::Vec2 offset) {
    if (way_in) RedDotManager::ShowRedDot(way_in->Object(), HasNews(), offset);
}

void CollectionMainUI::OpenOwn() {
    HallScreens::Open<CollectionMainUI>([](CollectionMainUI& window) {
        window.Open(Store<UserCurrentDBVO>().session_id, IsBookOpen() ? to_book : to_collection);
    });
}

void CollectionMainUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&CollectionMainUI::Close>(this));
    Listen(EVENT_DEFINE::UPDATE_REDDOT, Bind<&CollectionMainUI::UpdateRedDot>(this));
    const auto tabs = TabPages::On(this);
    tabs->chosen = [this](int page) { SetPage(static_cast<CollectionMainPage>(page)); };
    // The tabs stand in the order of CollectionMainPage.
    tabs->SetTabs({{.button = achieve_button,
                    .lock = Bind<WhyClosed<GameFunction::achievements>>(),
                    .lock_mark = lock_achieve_gob},
                   {.button = illustrated_button,
                    .lock = Bind<WhyClosed<GameFunction::illustrated_book>>(),
                    .lock_mark = lock_illustrated_gob},
                   {.button = collection_button},
                   {.button = fetter_button,
                    .lock = Bind<WhyClosed<GameFunction::bonds>>(),
                    .lock_mark = lock_fetter_gob},
                   {.button = enemy_button}});
    fetter_button.SetActive(true);
    UpdateRedDot();
}

void CollectionMainUI::Open(int32_t session_id, int32_t jump_id) {
    engine::LogInfo("CollectionMainUI --- Opensession_id = ", session_id);
    session_id_ = session_id;
    Object().SetActive(true);
    CollectionMainPage page = CollectionMainPage::Collection;
    if (jump_id == to_book) page = CollectionMainPage::Illustrated;
    if (jump_id == to_achievements) page = CollectionMainPage::Achieve;
    current_page_ = CollectionMainPage::None;
    TabPages::On(this)->Select(TabPages::none);
    TabPages::On(this)->Select(static_cast<int>(page));
}

void CollectionMainUI::OnHide() {
    BasicUIScreen::OnHide();
    CloseScripts();
}

void CollectionMainUI::SetPage(CollectionMainPage page) {
    if (page == current_page_) return;  // a window of ours lay in front of it
    if (OpensWindow(page, session_id_)) {
        const bool is_open = current_page_ != CollectionMainPage::None;
        page = is_open ? current_page_ : CollectionMainPage::Collection;
        return TabPages::On(this)->Select(static_cast<int>(page));
    }
    current_page_ = page;
    illustratedPageUI.SetActive(false);
    collectionPageUI.SetActive(false);
    enemyPageUI.SetActive(false);
    CloseScripts();
    switch (page) {
        case CollectionMainPage::Achieve:
            engine::LogInfo("open achieve");
            return EVENT_DEFINE::YVK_OPEN_UI.Raise(achievement_screen, 0);
        case CollectionMainPage::Illustrated:
            return illustratedPageUI->Open(session_id_);
        case CollectionMainPage::Collection:
            return collectionPageUI->Open(session_id_);
        case CollectionMainPage::Fetter:
            engine::LogInfo("open Fetter");
            return EVENT_DEFINE::YVK_OPEN_UI.Raise(bond_screen, 0);
        case CollectionMainPage::Enemy:
            return enemyPageUI->Open(enemies, session_id_);
        case CollectionMainPage::None:
            return;
    }
}

void CollectionMainUI::UpdateRedDot() {
    const struct {
        const Widget<Button>& button;
        bool is_red;
    } marks[] = {{illustrated_button, HasNewEntries()},
                 {fetter_button, HasNewBonds()},
                 {achieve_button, HasNewAchievements()}};
    for (const auto& [button, is_red] : marks) {
        if (button) RedDotManager::ShowRedDot(button->Object(), is_red, {-4, -4});
    }
}

}  // namespace game
