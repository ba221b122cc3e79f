#include "ui/heroes/quality/hero_quick_quality_up_ui.h"

#include <algorithm>

#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/text/player_texts.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "config/constants/hero_colour.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/gve.h"
#include "ui/base/page_window.h"
#include "ui/base/ui_utils.h"
#include "ui/heroes/hero_events.h"
#include "ui/heroes/hero_figure.h"

namespace game {

FIELDS(HeroQualityUpAddHeroUI, close_button, heroGridAdapter, add_button);
FIELDS(HeroQualityTipsUI, cost_item, btn_cancel, btn_confirm);
FIELDS(HeroQuickQualityUpUI, hero_preview_parent, In(add_gob, add_button),
       In(quality_up_gob, name_text, level_text, quality_item, next_quality_item, current_quality_text,
          next_quality_text, cost_item, cost_item_own, change_button),
       qualiy_up_button, close_button, addHeroUI, tipsUI);

// ---- who

void HeroQualityUpHeroItem::SetData(const Shown& shown) {
    shown_ = shown;
    Show(shown.hero);
    Mark({.chosen = shown.is_chosen});
}

void HeroQualityUpAddHeroUI::OnShow() {
    BasicUIScreen::OnShow();
    PageWindow::On(this);
    Listen(close_button, Bind<&HeroQualityUpAddHeroUI::Close>(this));
    Listen(add_button, Bind<&HeroQualityUpAddHeroUI::AddClick>(this));
}

void HeroQualityUpAddHeroUI::Open(int32_t hero_id) {
    Object().SetActive(true);
    choose_hero_id_ = hero_id;
    add_button->SetInteractable(false);
    UpdateHeroList(Then::ToStart);
}

std::vector<int32_t> HeroQualityUpAddHeroUI::Heroes() {
    const HeroCollection& heroes = Store<HeroCollection>();
    std::vector<int32_t> able;
    for (const int32_t hero : heroes.all_hero_list) {
        if (HeroQuickQualityUpUI::CostOf(hero)) able.push_back(hero);
    }
    // Colour, quality and level are added up to one number, so many levels can weigh as much as a quality.
    std::ranges::stable_sort(able, std::greater(), [&](int32_t hero) {
        constexpr int32_t first_hero = 600'000, step = 100;
        return int64_t{HeroUtils::ColourOf(hero)} * 310'000 +
               int64_t{heroes.GetHeroCardQuality(hero)} * 10'000 +
               int64_t{heroes.GetGveHeroCardLevel(hero)} * 100 - (hero - first_hero) / step;
    });
    return able;
}

void HeroQualityUpAddHeroUI::UpdateHeroList(Then then) {
    std::vector<HeroQualityUpHeroItem::Shown> shown;
    for (const int32_t hero : Heroes())
        shown.push_back({hero, hero == choose_hero_id_, Bind<&HeroQualityUpAddHeroUI::ChooseHero>(this)});
    FillLater(
        heroGridAdapter, [this, shown] { heroGridAdapter->SetItems(shown); }, then);
}

void HeroQualityUpAddHeroUI::ChooseHero(int32_t id) {
    choose_hero_id_ = id == choose_hero_id_ ? HeroQuickQualityUpUI::nobody : id;
    add_button->SetInteractable(choose_hero_id_ != HeroQuickQualityUpUI::nobody);
    UpdateHeroList(Then::Stay);
    EVENT_DEFINE::HERO_QUALITY_UP_CHOOSE.Raise();
}

void HeroQualityUpAddHeroUI::AddClick() {
    Close();
    if (chosen) chosen(choose_hero_id_);
}

// ---- the question

void HeroQualityTipsUI::OnShow() {
    BasicUIScreen::OnShow();
    PageWindow::On(this);
    Listen(btn_confirm, Bind<&HeroQualityTipsUI::OnButtonConfirm>(this));
    Listen(btn_cancel, Callback<void()>([this] { Object().SetActive(false); }));
}

void HeroQualityTipsUI::ShowTips(const ItemRewardConfigVO& cost, const Callback<void()>& on_confirm) {
    Object().SetActive(true);
    callback_confirm_ = on_confirm;
    cost_item->SetCostItemData(cost, false);
}

void HeroQualityTipsUI::OnButtonConfirm() {
    Object().SetActive(false);
    if (const Callback<void()> then = callback_confirm_) then();
}

// ---- the window

const ItemRewardConfigVO* HeroQuickQualityUpUI::CostOf(int32_t hero_id) {
    const HeroCollection& heroes = Store<HeroCollection>();
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(hero_id);
    if (!hero || hero->colour < HeroColour::orange || !heroes.HasGveHero(hero_id)) return nullptr;
    const bool is_best =
        heroes.GetHeroCardQuality(hero_id) >= CardConfigManager::Instance().GetHeroQualityLimit(hero->colour);
    return is_best ? nullptr : RowAt(hero->cost_items, 0);
}

void HeroQuickQualityUpUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&HeroQuickQualityUpUI::Close>(this));
    for (const Widget<Button>& button : {add_button, change_button})
        Listen(button, Bind<&HeroQuickQualityUpUI::AddHeroClick>(this));
    Listen(qualiy_up_button, Bind<&HeroQuickQualityUpUI::QualityUpClick>(this));
    Listen(EVENT_DEFINE::ITEM_REFRESHUI, Bind<&HeroQuickQualityUpUI::Update>(this));
    if (addHeroUI) addHeroUI->chosen = Bind<&HeroQuickQualityUpUI::ChooseHero>(this);
}

void HeroQuickQualityUpUI::Open(int32_t hero_id) {
    Object().SetActive(true);
    ChooseHero(hero_id);
}

void HeroQuickQualityUpUI::ChooseHero(int32_t hero_id) {
    choose_hero_id_ = hero_id;
    const bool is_there = hero_id != nobody;
    add_gob.SetActive(!is_there);
    quality_up_gob.SetActive(is_there);
    hero_preview_parent.SetActive(is_there);
    if (!is_there) return;
    const HeroCollection& heroes = Store<HeroCollection>();
    const int32_t skin = heroes.WornSkin(hero_id), colour = HeroUtils::ColourOf(hero_id);
    const int32_t quality = heroes.GetHeroCardQuality(hero_id);
    if (hero_preview_parent) HeroFigure::On(*hero_preview_parent).Show(skin);
    name_text->SetValue(TextOf(FieldOf(HeroConfigManager::Instance().GetSkinData(skin), &SkinDataVO::name)));
    name_text->SetColor(QualityColors::GetHeroColorByIndex(colour));
    level_text->SetValue(PlayerTexts::Level(heroes.GetGveHeroCardLevel(hero_id) + 1));
    quality_item->SetQuality(quality, colour);
    next_quality_item->SetQuality(quality + 1, colour);
    current_quality_text->SetValue(engine::Concat(quality, TextOf("SYSTEM_TIPS_1102")));
    next_quality_text->SetValue(engine::Concat(quality + 1, TextOf("SYSTEM_TIPS_1102")));
    const ItemRewardConfigVO* cost = CostOf(hero_id);
    if (!cost) return;
    cost_item->SetCostItemData(*cost, false);
    cost_item_own->SetHasItemData(cost->id);
}

void HeroQuickQualityUpUI::QualityUpClick() {
    const ItemRewardConfigVO* cost = choose_hero_id_ == nobody ? nullptr : CostOf(choose_hero_id_);
    if (!cost) return UIUtils::ShowTip("SYSTEM_TIPS_1009");
    if (!Store<Backpack>().ItemIsEnough(cost->id, cost->count)) return UIUtils::ShowTip("SYSTEM_TIPS_558");
    tipsUI->ShowTips(*cost, Bind<&HeroQuickQualityUpUI::Raise>(this));
}

void HeroQuickQualityUpUI::Raise() {
    LockUntilAnswer(qualiy_up_button,
                    {S2C_MESSAGE_TYPE::HERO_QUICK_QUALITY_UP, S2C_MESSAGE_TYPE::HERO_QUICK_QUALITY_UP_ERROR});
    raised_.Ask(*this, C2S_MESSAGE_TYPE::HERO_QUALITY_UP,
                {.hero_id = HeroUtils::GetHeroOriginalId(choose_hero_id_)},
                S2C_MESSAGE_TYPE::HERO_QUICK_QUALITY_UP, [this, hero = choose_hero_id_] { LvUpFinish(hero); },
                {S2C_MESSAGE_TYPE::HERO_QUICK_QUALITY_UP_ERROR, &UIUtils::ShowRefusal});
}

// By now the store knows the new quality, and the player may have chosen another hero.
void HeroQuickQualityUpUI::LvUpFinish(int32_t hero_id) {
    EVENT_DEFINE::HERO_QUALITY_UP_RESULT.Raise(hero_id);
    if (choose_hero_id_ == hero_id) ChooseHero(CostOf(hero_id) ? hero_id : nobody);
}

}  // namespace game
