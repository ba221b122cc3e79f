#include "ui/settings/set_mp_bar_ui.h"

#include <algorithm>
#include <iterator>
#include <string>
#include <tuple>

#include "app/services/setting_manager.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(SetMPBarPopUI, button_close, blue_button, purple_button, yellow_button, red_button, count_text,
       setMPBarGridAdapter, clean_button, choose_all_button, save_button);

// ---- a hero

void SetMPBarItem::ListFields(engine::FieldList& list) {
    HeroFace::ListFields(list);
    list.Add(NAMED_FIELDS(setMPBarPopUI));
}

void SetMPBarItem::OnShow() {
    HeroFace::OnShow();
    Listen(EVENT_DEFINE::SET_MP_BAR_CHOOSE_HERO, Bind<&SetMPBarItem::SetChoose>(this));
}

void SetMPBarItem::SetData(int32_t hero) {
    hero_id_ = hero;
    Show(hero);
    SetChoose();
}

void SetMPBarItem::SetChoose() {
    Mark({.chosen = setMPBarPopUI->IsChooseHero(hero_id_)});
}

void SetMPBarItem::OnClickAction() {
    setMPBarPopUI->ChooseHero(hero_id_);
}

// ---- all of them

void SetMPBarPopUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(button_close, Bind<&SetMPBarPopUI::Close>(this));
    int32_t colour = 0;
    for (const Widget<Button>& button : ColourButtons())
        Listen(button, [this, chosen = colour++] { ChooseColour(chosen); });
    Listen(choose_all_button, Bind<&SetMPBarPopUI::ChooseAllClick>(this));
    Listen(clean_button, Bind<&SetMPBarPopUI::CleanClick>(this));
    Listen(save_button, Bind<&SetMPBarPopUI::SaveClick>(this));
    Listen(EVENT_DEFINE::SET_MP_BAR_CHOOSE_HERO, Bind<&SetMPBarPopUI::ShowChosen>(this));
}

std::array<Widget<Button>, 4> SetMPBarPopUI::ColourButtons() const {
    return {blue_button, purple_button, yellow_button, red_button};
}

void SetMPBarPopUI::Open() {
    Object().SetActive(true);
    choose_color_ = all_colours;
    choose_hero_list_ = SettingManager::Instance().GetHeroMpBarList();
    SetPage();
}

// A second press on the same colour shows all heroes again.
void SetMPBarPopUI::ChooseColour(int32_t colour) {
    choose_color_ = choose_color_ == colour ? all_colours : colour;
    SetPage();
}

void SetMPBarPopUI::SetPage() {
    int32_t colour = 0;
    for (const Widget<Button>& button : ColourButtons())
        button->SetStyle(colour++ == choose_color_ ? Button::Style::Chosen : Button::Style::Quiet);
    UpdateHeroList();
    ShowChosen();
}

// Marked heroes come first, then those of the rarest colours.
void SetMPBarPopUI::UpdateHeroList() {
    const HeroCollection& own = Store<HeroCollection>();
    hero_list_.clear();
    for (const int32_t skin : own.all_hero_list) {
        if (!own.HasGveHero(skin) ||
            (choose_color_ != all_colours && HeroUtils::ColourOf(skin) != choose_color_))
            continue;
        hero_list_.push_back(HeroUtils::GetHeroOriginalId(skin));
    }
    std::ranges::stable_sort(hero_list_, std::greater(), [this](int32_t hero) {
        return std::tuple(IsChooseHero(hero), HeroUtils::ColourOf(hero), HeroUtils::GetHeroConfigId(hero));
    });
    FillLater(
        setMPBarGridAdapter, [this] { setMPBarGridAdapter->SetData(hero_list_); }, Then::ToStart);
}

void SetMPBarPopUI::ShowChosen() {
    count_text->SetValue(TextOf("OPTION_MANA_HEROES_HIDDEN", {std::to_string(choose_hero_list_.Count())}));
}

void SetMPBarPopUI::ChooseHero(int32_t hero) {
    IsChooseHero(hero) ? choose_hero_list_.Remove(hero) : choose_hero_list_.Add(hero);
    EVENT_DEFINE::SET_MP_BAR_CHOOSE_HERO.Raise();
}

void SetMPBarPopUI::ChooseAllClick() {
    for (const int32_t hero : hero_list_) choose_hero_list_.Add(hero);
    EVENT_DEFINE::SET_MP_BAR_CHOOSE_HERO.Raise();
}

void SetMPBarPopUI::CleanClick() {
    choose_hero_list_ = {};
    EVENT_DEFINE::SET_MP_BAR_CHOOSE_HERO.Raise();
}

void SetMPBarPopUI::SaveClick() {
    SettingManager::Instance().SetHeroMPBar(choose_hero_list_);
    EVENT_DEFINE::CHANGE_SET_HERO_MP_BAR(Store<UserCurrentDBVO>().session_id).Raise();
    UIUtils::ShowTip("SYSTEM_TIPS_310");
    UpdateHeroList();
}

}  // namespace game
