#include "ui/settlement/settlement_hero_level_up_ui.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "ui/canvases/hall_screens.h"
#include "ui/rewards/reward_tips.h"

namespace game {

void SettlementHeroLevelUpItem::ListFields(engine::FieldList& list) {
    HeroFace::ListFields(list);
    list.Add(NAMED_FIELDS(settlementHeroLevelUpUI, In(add_gob, add_exp_text), full_gob, lvup_bar));
}
FIELDS(SettlementHeroLevelUpUI, heroLevelUpGridAdapter, confirm_button, close_button);

namespace {

int32_t ColourOf(const S2C_HeroLevelUpInfo& info) {
    return HeroUtils::ColourOf(info.hero_id);
}

}  // namespace

void SettlementHeroLevelUpItem::SetData(const S2C_HeroLevelUpInfo& info) {
    const HeroCollection& heroes = Store<HeroCollection>();
    const CardConfigManager& config = CardConfigManager::Instance();
    const int32_t colour = ColourOf(info);
    quality_ = heroes.GetHeroCardQuality(info.hero_id);
    ShowSkin(info.hero_id);
    add_exp_text->SetValue(engine::Concat('+', info.use_exp));

    const bool is_full = info.hero_level >= config.GetHeroLvLimit(colour, config.GetHeroQualityLimit(colour));
    add_gob.SetActive(!is_full);
    full_gob.SetActive(is_full);
    bar_.Start({});
    if (!is_full) {
        const bool was_seen = settlementHeroLevelUpUI->IsShowEffect(info.hero_id);
        bar_.Start(LevelUpSteps(info.hero_level, info.hero_exp, was_seen ? 0 : info.use_exp, 0,
                                [&](int32_t level) { return heroes.LevelNeed(colour, level); }));
        if (was_seen) bar_.Finish();
    }
    ShowLevel(is_full ? info.hero_level : bar_.Level());
    lvup_bar->SetValue(bar_.Share());
}

void SettlementHeroLevelUpItem::ShowLevel(int32_t level) {
    SetGrowth({.level = level, .quality = quality_});
}

void SettlementHeroLevelUpItem::OnStep() {
    if (!bar_.Advance(static_cast<float>(engine::Runtime::Current().Clock().delta))) return;
    ShowLevel(bar_.Level());
    lvup_bar->SetValue(bar_.Share());
    if (bar_.IsOver()) settlementHeroLevelUpUI->ShowEffect(Skin());
}

void SettlementHeroLevelUpUI::OpenAsReward(const std::vector<S2C_HeroLevelUpInfo>& heroes) {
    if (HallScreens::Held<SettlementHeroLevelUpUI>().Active()) return;  // he is looking
    HallScreens::Open<SettlementHeroLevelUpUI>(
        [heroes](SettlementHeroLevelUpUI& screen) {
            screen.SetHeroData(heroes);
            screen.Open();
        },
        {}, Bind<&RewardTips::CloseFirst>(&RewardTips::Instance()));
}

void SettlementHeroLevelUpUI::Close() {
    Object().SetActive(false);
    RewardTips::Instance().CloseFirst();
}

void SettlementHeroLevelUpUI::OnShow() {
    BasicUIScreen::OnShow();
    for (const Widget<Button>& button : {close_button, confirm_button})
        Listen(button, Bind<&SettlementHeroLevelUpUI::Close>(this));
    PlayAnimation();
}

void SettlementHeroLevelUpUI::SetHeroData(std::vector<S2C_HeroLevelUpInfo> heroes) {
    heroes_ = std::move(heroes);
    // Sorts by level, where a rarer colour counts as much as ten levels.
    std::ranges::stable_sort(heroes_, std::greater(), [](const S2C_HeroLevelUpInfo& hero) {
        return (int64_t{ColourOf(hero)} * 10 + hero.hero_level) * 1'000'000 +
               static_cast<int32_t>(hero.hero_exp);
    });
    shown_.clear();
}

void SettlementHeroLevelUpUI::Open() {
    Object().SetActive(true);
    FillLater(
        heroLevelUpGridAdapter, [this] { heroLevelUpGridAdapter->SetData(heroes_); }, Then::ToStart);
}

}  // namespace game
