#include "ui/heroes/detail/hero_info_pop_ui.h"

#include <algorithm>

#include "app/services/red_dot_manager.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/user_db_manager.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/templates/view_template.h"
#include "ui/base/ui_utils.h"
#include "ui/heroes/detail/script_pages.h"
#include "ui/heroes/handbook/hero_handbook_ui.h"
#include "ui/heroes/hero_events.h"

namespace game {

FIELDS(HeroPageTab, tab_button, lock_icon);
FIELDS(HeroInfoPopUI, skin_background, heroChangeUI, heroSkinUI, left_button, right_button, read_story_button,
       count_template, tab_template, pages_gob, close_button, heroIllustratedReadStory, heroHandbookUI);

namespace {

bool IsThere(const HeroPageRow& page, int32_t skin) {
    return !page.is_there || page.is_there(skin);
}
bool IsOurs(const HeroPageRow& page) {
    return page.view && !ScriptPages::Draw(page.page);
}
std::string_view WhyClosed(const HeroPageRow& page) {
    return page.why_closed ? page.why_closed() : std::string_view();
}

}  // namespace

void HeroPageTab::OnShow() {
    BasicUIScreen::OnShow();
    Listen(tab_button, [this] {
        if (const Callback<void()> then = pressed) then();
    });
}

void HeroInfoPopUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&HeroInfoPopUI::CloseUI>(this));
    Listen(read_story_button, [this] { heroIllustratedReadStory->Open(select_hero_id); });
    if (heroSkinUI) heroSkinUI->chosen = Bind<&HeroInfoPopUI::ChooseSkin>(this);
    Listen(left_button, Callback<void()>([this] { ShowNeighbour(-1); }));
    Listen(right_button, Callback<void()>([this] { ShowNeighbour(1); }));
    for (const auto& changed : {EVENT_DEFINE::REFRESH_USER_GVE_CARDBACKPACK,
                                EVENT_DEFINE::REFRESH_USER_CARDBACKPACK, EVENT_DEFINE::REFRESH_USER_INFO})
        Listen(changed, Bind<&HeroInfoPopUI::SetInfo>(this));
    for (const auto& changed : {EVENT_DEFINE::UPDATE_REDDOT, EVENT_DEFINE::REFRESH_USER_GVE_HERO_ACCESSORY})
        Listen(changed, Bind<&HeroInfoPopUI::UpdateRedDot>(this));
}

void HeroInfoPopUI::OnHide() {
    ScriptPages::Close();
    BasicUIScreen::OnHide();
}

void HeroInfoPopUI::ShowInfo(int32_t skinId, int32_t page) {
    Object().SetActive(true);
    select_hero_id = skinId;
    current_page = page;
    rows_.clear();  // so that ShowSkin doesn't draw the page, which SetPage opens below
    ShowSkin();
    heroSkinUI->Show(skinId);
    // Another hero may lack the page that was open.
    const bool is_there = std::ranges::any_of(
        HeroPages::All(), [&](const HeroPageRow* row) { return row->page == page && IsThere(*row, skinId); });
    SetPage(is_there ? page : HeroPages::attributes);
}

void HeroInfoPopUI::ChooseSkin(int32_t skin) {
    select_hero_id = skin;
    ShowSkin();
}

void HeroInfoPopUI::ShowSkin() {
    const SkinDataVO* look = HeroConfigManager::Instance().GetSkinData(select_hero_id);
    const bool has_background = look && !look->skin_background.empty() && look->skin_background != "empty";
    skin_background.SetActive(has_background);
    if (has_background) SetAddressableRawImage(skin_background, look->skin_background);
    heroChangeUI->SetHero(select_hero_id, Bind<&HeroInfoPopUI::HeroChangeInfo>(this));
}

// The page and the skins follow the form that is shown.
void HeroInfoPopUI::HeroChangeInfo(int32_t form) {
    for (const HeroPageRow* row : rows_) {
        if (row->page == current_page && IsOurs(*row)) PageAt(*row)->UpdateInfo(form);
    }
    if (heroChangeUI->IsHasChange()) EVENT_DEFINE::CHANGE_HERO_UPDATE_SKIN.Raise(form);
}

void HeroInfoPopUI::SetInfo() {
    if (select_hero_id == -1) return;
    heroChangeUI->UpdatePreview();
    ShowTabs();
    ShowCounts();
    for (const HeroPageRow* row : rows_) {
        if (row->page == current_page && IsOurs(*row))
            PageAt(*row)->UpdateInfo(heroChangeUI->current_hero_id);
    }
}

void HeroInfoPopUI::SetPage(int32_t page) {
    current_page = page;
    ShowTabs();
    ShowCounts();
    if (!pages_gob) return;
    for (int i = 0; i < pages_gob->ChildCount(); ++i) pages_gob->Child(i).SetActive(false);
    bool is_covered = false;
    for (const HeroPageRow* row : rows_) {
        if (row->page != page) continue;
        is_covered = row->lies_on_hero;
        if (IsOurs(*row)) PageAt(*row)->Open(heroChangeUI->current_hero_id);
    }
    ScriptPages::Show(page, heroChangeUI->current_hero_id);
    heroChangeUI->text_gob.SetActive(!is_covered);
    heroSkinUI.SetActive(!is_covered);
    heroSkinUI->ShowSkins(page == HeroPages::attributes);
    read_story_button.SetActive(!is_covered);
}

void HeroInfoPopUI::ShowTabs() {
    rows_.clear();
    for (const HeroPageRow* row : HeroPages::All()) {
        if (IsThere(*row, select_hero_id)) rows_.push_back(row);
    }
    tabs_.Show(tab_template, rows_, [this](HeroPageTab& tab, const HeroPageRow* row) {
        tab.tab_button->Object().SetName(std::string(row->button));
        tab.tab_button->SetLabel(TextOf(row->name));
        tab.tab_button->SetStyle(row->page == current_page ? Button::Style::Chosen : Button::Style::Row);
        tab.lock_icon.SetActive(!WhyClosed(*row).empty());
        tab.pressed = [this, row] { PressTab(*row); };
    });
    UpdateRedDot();
}

void HeroInfoPopUI::PressTab(const HeroPageRow& row) {
    const std::string_view why = WhyClosed(row);
    if (!why.empty()) return UIUtils::ShowTip(why);
    if (row.page == current_page) return;
    if (row.page != HeroPages::runes) UserDBManager::Instance().is_switch_hero_flag = true;
    SetPage(row.page);
}

void HeroInfoPopUI::UpdateRedDot() {
    for (size_t i = 0; i < rows_.size(); ++i) {
        const bool is_marked = rows_[i]->is_marked && rows_[i]->is_marked(select_hero_id);
        if (const auto tab = tabs_[static_cast<int>(i)])
            RedDotManager::ShowRedDot(tab->Object(), is_marked, {-4, -4});
    }
}

// Shows how much the player has of what the open page costs.
void HeroInfoPopUI::ShowCounts() {
    std::vector<int32_t> counted;
    for (const HeroPageRow* row : rows_) {
        if (row->page == current_page && row->counts) counted = row->counts(select_hero_id);
    }
    counts_.Show(count_template, counted,
                 [](CurrencyItem& count, int32_t item) { count.SetHasItemData(item); });
}

HeroPage* HeroInfoPopUI::PageAt(const HeroPageRow& row) {
    const engine::WidgetClass& view = row.view();
    SceneObject* object = pages_gob->Find(view.name);
    if (!object) {
        object = &SceneObject::Make(view.name, *pages_gob);
        object->SetActive(false);
        engine::MakeView(*object, view);
    }
    return object->Get<HeroPage>();
}

// Goes through the heroes in the order of the handbook.
void HeroInfoPopUI::ShowNeighbour(int32_t step) {
    const std::vector<int32_t>& heroes = heroHandbookUI->choose_card_list;
    const auto place = std::ranges::find(heroes, HeroUtils::GetHeroConfigId(select_hero_id));
    const auto next = (place == heroes.end() ? -1 : place - heroes.begin()) + step;
    if (next < 0 || next >= std::ssize(heroes)) return;
    UserDBManager::Instance().is_switch_hero_flag = true;
    heroHandbookUI->OnOpenHeroInfo(heroes[static_cast<size_t>(next)], current_page);
    EVENT_DEFINE::REFRESH_USER_GVE_PET_BACKPACK.Raise();
}

void HeroInfoPopUI::CloseUI() {
    Close();
    heroHandbookUI->hero_list_gob.SetActive(true);
    heroHandbookUI->UpdateGvePackageHero();
}

}  // namespace game
