#include "ui/profile/choose_hero_show_ui.h"

#include <algorithm>
#include <functional>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/templates/fields.h"
#include "net/messages/account.h"
#include "net/messages/profile.h"
#include "ui/base/tab_pages.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(ChooseHeroShowUI, heroUI, btn_back, hero_button, skin_button, In(filter_gob, type_buttons),
       gridAdapter, btn_save);

void ChooseHeroShowItem::SetData(const Shown& shown) {
    shown_ = shown;
    shows_skin_name = shown.kind == skin;
    ShowSkin(shown.id);
    Mark({.chosen = shown.is_chosen});
}

void ChooseHeroShowItem::OnClickAction() {
    EVENT_DEFINE::INDIVIDUA_SOCIAL_CHOOSE_HERO_SHOW.Raise(shown_.kind, shown_.id);
}

void ChooseHeroShowUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_back, Bind<&ChooseHeroShowUI::Back>(this));
    Listen(btn_save, Bind<&ChooseHeroShowUI::Save>(this));
    Listen(EVENT_DEFINE::INDIVIDUA_SOCIAL_CHOOSE_HERO_SHOW, Bind<&ChooseHeroShowUI::Choose>(this));
    Listen(S2C_MESSAGE_TYPE::UPDATE_USER_DATA, Bind<&ChooseHeroShowUI::Take>(this));
    Listen(S2C_MESSAGE_TYPE::UPDATE_SHOW_SKIN_ERROR, &UIUtils::ShowRefusal);

    const UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    selectHeroId = player.show_hero_id;
    selectSkinId = player.show_skin_id > 0 ? player.show_skin_id : selectHeroId;
    heroUI->Show(selectSkinId, true);
    btn_save->SetInteractable(selectHeroId > 0);
    is_sent_ = false;
    curType_ = 0;

    const auto types = TabPages::On(filter_gob);
    types->chosen = Bind<&ChooseHeroShowUI::SetType>(this);
    std::vector<Tab> buttons;
    for (const Widget<Button>& button : type_buttons) buttons.push_back({.button = button});
    types->SetTabs(std::move(buttons));
    const auto tabs = TabPages::On(engine::Ref<engine::Component>(this));
    tabs->chosen = Bind<&ChooseHeroShowUI::OpenTab>(this);
    tabs->SetTabs({{.button = hero_button, .page = filter_gob}, {.button = skin_button}});
    tabs->Select(0);
    types->Select(0);
}

void ChooseHeroShowUI::OpenTab(int tab) {
    kind_ = tab == 0 ? ChooseHeroShowItem::hero : ChooseHeroShowItem::skin;
    ShowList(Then::ToStart);
}

void ChooseHeroShowUI::SetType(int button) {
    constexpr int all_attributes = 4;  // many players have no such hero
    if (button == all_attributes && Heroes(button - 1).empty()) {
        UIUtils::ShowError(TextOf("SYSTEM_TIPS_784"));
        return TabPages::On(filter_gob)->Select(curType_);
    }
    curType_ = button;
    ShowList(Then::ToStart);
}

// The player's heroes of this type, the rarest first.
std::vector<int32_t> ChooseHeroShowUI::Heroes(int32_t attribute) const {
    const auto row = [](int32_t id) { return HeroConfigManager::Instance().GetHeroData(id); };
    std::vector<int32_t> heroes;
    for (const auto& [id, hero] : Store<HeroCollection>().gve_card_package) {
        const HeroDataVO* data = hero.IsOwned() && !HeroUtils::IsSkinHero(id) ? row(id) : nullptr;
        if (data && (attribute < 0 || data->main_attribute == attribute)) heroes.push_back(id);
    }
    std::ranges::stable_sort(heroes, std::greater(), [&](int32_t id) { return row(id)->colour; });
    return heroes;
}

void ChooseHeroShowUI::ShowList(Then then) {
    const bool is_of_heroes = kind_ == ChooseHeroShowItem::hero;
    const int32_t chosen = is_of_heroes ? selectHeroId : selectSkinId;
    std::vector<int32_t> ids = is_of_heroes        ? Heroes(curType_ - 1)
                               : selectHeroId == 0 ? std::vector<int32_t>()
                                                   : HeroConfigManager::Instance().GetShowSkins(selectHeroId);
    if (!is_of_heroes) std::erase_if(ids, [](int32_t id) { return !Store<HeroCollection>().HasSkin(id); });
    std::vector<ChooseHeroShowItem::Shown> cells;
    for (const int32_t id : ids) cells.push_back({kind_, id, id == chosen});
    FillLater(
        gridAdapter, [list = gridAdapter, cells] { list->SetData(cells); }, then);
}

// A hero is shown in his usual skin, also when he is chosen again.
void ChooseHeroShowUI::Choose(int32_t kind, int32_t id) {
    if (kind == ChooseHeroShowItem::hero) selectHeroId = id;
    selectSkinId = id;
    heroUI->Show(selectSkinId, true);
    btn_save->SetInteractable(true);
    ShowList(Then::Stay);
}

void ChooseHeroShowUI::Save() {
    if (selectHeroId == 0 || selectSkinId == 0) return;
    is_sent_ = true;
    Server::Send(C2S_MESSAGE_TYPE::UPDATE_SHOW_SKIN, {.hero_id = selectHeroId, .skin_id = selectSkinId});
    LockUntilAnswer(btn_save, {S2C_MESSAGE_TYPE::UPDATE_USER_DATA, S2C_MESSAGE_TYPE::UPDATE_SHOW_SKIN_ERROR});
}

// The message also comes for other changes: only one with this choice closes the screen.
void ChooseHeroShowUI::Take(const S2C_UserInfo& player) {
    if (is_sent_ && player.show_hero_id == selectHeroId && player.show_skin_id == selectSkinId) Back();
}

void ChooseHeroShowUI::Back() {
    Object().SetActive(false);
    EVENT_DEFINE::INDIVIDUA_SOCIAL_CHOOSE_HERO_SHOW_END.Raise();
}

}  // namespace game
