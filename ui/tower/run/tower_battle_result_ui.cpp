#include "ui/tower/run/tower_battle_result_ui.h"

#include <algorithm>
#include <cmath>

#include "app/text/text_of.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/items/item_config_manager.h"
#include "config/managers/levels/fair_tower_config_manager.h"
#include "config/managers/levels/tower_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/ui/look.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/equipment/equipment_look.h"
#include "ui/tips/item_info_tips_ui.h"
#include "ui/tower/heroes/tower_hero_item.h"
#include "ui/tower/run/tower_tips.h"
#include "ui/tower/tower_ui_events.h"

namespace game {

FIELDS(TowerRewardItem, icon, rewardHeroItem, hero_tips_button, name_text, desc_text, geted_gob, get_button);
FIELDS(TowerBattleResultUI, topUI, buttomUI, hp_text, full_hp_text, blood_text, exp_text, full_exp_text,
       add_exp_text, In(lvup_gob, lvup_what_text, lvup_text), gain_text, reward_template, back_button);
FIELDS(TowerScoreItem, name_text, num_text, score_text);
FIELDS(TowerBattleFinishUI, In(score_parent, score_template), In(difficult_gob, difficult_text, add_text),
       score_text, In(reward_gob, coin_icon, coin_text), no_reward_gob, close_button);

using engine::Concat;

// ---- an option

void TowerRewardItem::OnShow() {
    TowerScreen::OnShow();
    Listen(get_button, Bind<&TowerRewardItem::Get>(this));
    Listen(hero_tips_button, engine::Callback<void()>([this] { OpenItemTip({hero_, ITEM_TYPE::hero, 0}); }));
}

void TowerRewardItem::Get() {
    if (chosen_) chosen_();
}

void TowerRewardItem::SetData(const S2C_TowerRewards& option, const engine::Callback<void()>& chosen) {
    static constexpr const char* resource_icons[] = {"two-coins", "spectre", "hearts", "upgrade"};
    static constexpr std::string_view resource_names[] = {"TOWER_GOLD", "TOWER_SOUL", "TOWER_HP",
                                                          "TOWER_EXP"};
    chosen_ = chosen;
    get_button.SetActive(true);
    geted_gob.SetActive(false);
    rewardHeroItem.SetActive(false);
    hero_tips_button.SetActive(false);
    icon.SetActive(true);
    icon->SetSprite({});
    icon->SetTint({});
    name_text->SetColor(engine::look::text);
    std::string name, desc;

    const auto hero =
        std::find_if(option.rewards.begin(), option.rewards.end(), [](const S2C_TowerReward& reward) {
            const auto type = static_cast<TowerItemType>(reward.resource_type);
            return (type == TowerItemType::hero || type == TowerItemType::recruit) &&
                   HeroConfigManager::Instance().GetHeroData(reward.resource_id);
        });
    if (hero != option.rewards.end()) return ShowHero(hero->resource_id);

    const S2C_TowerReward first = option.rewards.empty() ? S2C_TowerReward() : option.rewards.front();
    switch (static_cast<TowerItemType>(first.resource_type)) {
        case TowerItemType::equip:
            if (const EquipmentLook look = EquipmentLook::OfConfig(first.resource_id); look.IsKnown()) {
                ShowSign(icon, look.icon);
                name = look.name;
                desc = look.Description();
                name_text->SetColor(look.Color());
            }
            break;
        case TowerItemType::collect:
            if (const auto* relic = TowerConfigManager::Instance().GetCollectConfig(first.resource_id)) {
                ShowSign(icon, relic->collection_icon);
                name = TextOf(relic->collection_name);
                desc = TextOf(relic->collection_desc);
            }
            break;
        case TowerItemType::resource:
            for (const S2C_TowerReward& reward : option.rewards) {
                const auto place = static_cast<size_t>(reward.resource_id - 1);
                if (place >= std::size(resource_icons)) continue;
                if (name.empty()) icon->SetSprite({.name = resource_icons[place]});
                name += Concat(name.empty() ? "" : "  ", TextOf(resource_names[place]), " +", reward.num);
                if (reward.resource_id == static_cast<int32_t>(TowerResourceType::hp))
                    desc = TextOf("TOWER_HP_NOTE");
            }
            icon->SetTint(engine::look::gold);
            break;
        default:
            break;
    }
    name_text->SetValue(name);
    desc_text->SetValue(desc);
}

void TowerRewardItem::ShowHero(int32_t hero) {
    const TowerInfo& climb = Climb();
    const TowerOwnedHeroInfo owned = climb.GetOwnedHeroInfo(hero);
    icon.SetActive(false);
    rewardHeroItem.SetActive(true);
    hero_tips_button.SetActive(true);
    hero_ = hero;
    rewardHeroItem->ShowSkin(TowerSkinOf(hero));
    rewardHeroItem->SetGrowth({.level = owned.level, .quality = owned.quality});
    const bool joins = !climb.GetHeroInfo(hero);
    name_text->SetValue(joins ? TextOf("TOWER_HERO_JOINS") : "");
    if (joins) return desc_text->SetValue(TowerHeroFacts(hero));
    const HeroDataVO* data = HeroConfigManager::Instance().GetHeroData(hero);
    const auto* convert = TowerConfigManager::Instance().GetHeroConvertVO(FieldOf(data, &HeroDataVO::colour));
    const auto amount = [&](size_t row) {
        const bool is_there = convert && row < convert->rewards.size() && convert->rewards[row].size() > 2;
        return std::to_string(is_there ? convert->rewards[row][2] : 0);
    };
    desc_text->SetValue(TextOf("TOWER_TIPS_03", {amount(0), amount(1)}));
}

void TowerRewardItem::SetReceive(bool is_taken) {
    geted_gob.SetActive(is_taken);
    get_button.SetActive(false);
}

// ---- the result of a battle

void TowerBattleResultUI::OnShow() {
    TowerScreen::OnShow();
    Listen(back_button, Bind<&TowerBattleResultUI::Back>(this));
    Listen(tower::choose_reward, Bind<&TowerBattleResultUI::TakeReward>(this));
    Listen(EVENT_DEFINE::TOWER_CONTINUE_ARCHIVE_FINISH,
           engine::Callback<void()>([this] { Object().SetActive(false); }));
}

void TowerBattleResultUI::BattleResult(const S2C_TowerBattleRewards& rewards) {
    battleRewards_ = rewards;
    ShowGain(rewards);
    Store().TakeBattleRewards(rewards);
    reward_index_ = -1;
    is_taken_ = rewards.rewards.empty();  // then there is nothing to wait for
    topUI->UpdateInfo();
    buttomUI->UpdateInfo();
    const bool is_unhurt = rewards.deduct_hp < 1;
    blood_text->SetValue(is_unhurt ? "0" : Concat('-', rewards.deduct_hp));
    blood_text->SetColor(is_unhurt ? engine::look::note : engine::look::bad);

    const TowerConfigManager& table = TowerConfigManager::Instance();
    const bool has_exp = rewards.exp_reward.resource_id == static_cast<int32_t>(TowerResourceType::exp);
    const int32_t gained = has_exp ? rewards.exp_reward.num : 0;
    const int32_t level_before = table.GetBattleLevel(Climb().exp - gained);
    add_exp_text->SetValue(has_exp ? Concat('+', gained) : "");
    lvup_gob.SetActive(has_exp && level_before < Climb().level);
    const TowerLevelUp gained_level(level_before);
    lvup_what_text->SetValue(gained_level.what);
    lvup_text->SetValue(gained_level.population);
    ShowGrowth();

    items_.Show(reward_template, rewards.rewards,
                [this](TowerRewardItem& item, const S2C_TowerRewards& option, int index) {
                    item.SetData(option, engine::Callback<void()>([this, index] { ChooseReward(index); }));
                });
    back_button->SetStyle(is_taken_ ? Button::Style::Main : Button::Style::Plain);
}

// The gold and souls that the battle has brought at once, with those of the week.
void TowerBattleResultUI::ShowGain(const S2C_TowerBattleRewards& rewards) {
    const bool is_this_climb = Store().team_archive_index == rewards.archive_index;
    const std::pair<std::string_view, int32_t> rows[] = {{"TOWER_GOLD", rewards.gold - Climb().gold},
                                                         {"TOWER_SOUL", rewards.soul - Climb().soul}};
    std::string gained;
    for (const auto& [name, count] : rows) {
        if (is_this_climb && count > 0)
            gained += Concat(gained.empty() ? "" : "  ", TextOf(name), " +", count);
    }
    gain_text->SetValue(gained);
}

void TowerBattleResultUI::ShowGrowth() {
    const TowerInfo& climb = Climb();
    hp_text->SetValue(Concat(climb.hp));
    full_hp_text->SetValue(Concat('/', climb.hp + battleRewards_.deduct_hp));
    const TowerBattleExp* next = TowerConfigManager::Instance().GetBattleExpVO(climb.level + 1);
    exp_text->SetValue(next ? Concat(climb.exp) : TextOf("SYSTEM_TIPS_24"));
    full_exp_text->SetValue(next ? Concat('/', next->battle_exp) : "");
}

void TowerBattleResultUI::ChooseReward(int32_t index) {
    reward_index_ = index;
    Ask(back_button, tower::choose_reward, index);
    for (int i = 0; i < items_.Count(); ++i) Lock(items_[i]->get_button, tower::choose_reward);
}

void TowerBattleResultUI::WaitForClimb() {
    for (int i = 0; i < items_.Count(); ++i) LockUntilClimb(items_[i]->get_button);
}

void TowerBattleResultUI::TakeReward() {
    ShowGrowth();
    topUI->UpdateInfo();
    for (int i = 0; i < items_.Count(); ++i) items_[i]->SetReceive(i == reward_index_);
    is_taken_ = true;
    back_button->SetStyle(Button::Style::Main);
}

void TowerBattleResultUI::Back() {
    if (Store().HasEnd()) {
        Object().SetActive(false);
        EVENT_DEFINE::TOWER_BATTLE_FINISH.Raise();
    } else if (is_taken_) {
        EVENT_DEFINE::TOWER_BATTLE_CONTINUE_ARCHIVE.Raise();
    } else {
        UIUtils::ShowError(TextOf("TOWER_TIPS_02"));
    }
}

// ---- the end of a climb

void TowerScoreItem::SetData(int32_t project, int32_t count) {
    const TowerScoreInfoVO* row = Store().is_activity
                                      ? FairTowerConfigManager::Instance().GetScoreInfoVO(project)
                                      : TowerConfigManager::Instance().GetScoreInfoVO(project);
    name_text->SetValue(TextOf(Concat("TOWER_SCORE_PROJECT_0", project)));
    num_text->SetValue(Concat(count));
    score_text->SetValue(Concat(FieldOf(row, &TowerScoreInfoVO::point) * count));
}

void TowerBattleFinishUI::OnShow() {
    TowerScreen::OnShow();
    Listen(close_button, Bind<&TowerBattleFinishUI::Leave>(this));
}

void TowerBattleFinishUI::ShowScores(const tolvi::OrderedMap<int32_t, int32_t>& achievements) {
    items_.Show(score_template, achievements.Keys(), [&](TowerScoreItem& item, int32_t project) {
        item.SetData(project, achievements.At(project));
    });
}

void TowerBattleFinishUI::BattleResult(const S2C_TowerChallengeResult& shown) {
    const S2C_TowerChallengeResult result = shown;  // of the store, perhaps
    Store().challengeResultInfo.is_result = false;
    ShowScores(result.achivements);
    difficult_text->SetValue(TextOf(Concat("TOWER_LEVEL_0", result.difficulty)));
    const TowerDifficultyInfoVO* row = TowerConfigManager::Instance().GetTowerDifficultyVO(result.difficulty);
    const float factor = static_cast<float>(FieldOf(row, &TowerDifficultyInfoVO::score_coefficient)) / 100;
    // Rounded to one decimal, ties to even. A 0 behind the point is left out.
    const auto tenths = static_cast<int32_t>(std::nearbyint(factor * 10));
    add_text->SetValue(tenths % 10 == 0 ? Concat(tenths / 10) : Concat(tenths / 10, '.', tenths % 10));
    score_text->SetValue(Concat(result.score_addition));
    coin_text->SetValue(Concat(result.coin_addition));
    coin_icon->SetSprite({.name = "token"});
    difficult_gob.SetActive(true);
    reward_gob.SetActive(result.coin_addition > 0);
    no_reward_gob.SetActive(result.coin_addition == 0);
}

void TowerBattleFinishUI::ActivityBattleResult(const S2C_ActivityTowerChallengeResult& shown) {
    const S2C_ActivityTowerChallengeResult result = shown;
    Store().activity_challengeResultInfo.is_result = false;
    ShowScores(result.achivements);
    difficult_gob.SetActive(false);
    score_text->SetValue(Concat(result.score_addition));
    const bool has_reward = !result.reward_addition.empty();
    if (has_reward) {
        coin_text->SetValue(Concat(result.reward_addition.front().count));
        const auto* item = ItemConfigManager::Instance().GetItemInfoByID(result.reward_addition.front().id);
        if (item) SetAddressableRawImage(coin_icon, item->icon);
    }
    reward_gob.SetActive(has_reward);
    no_reward_gob.SetActive(!has_reward);
}

void TowerBattleFinishUI::Leave() {
    Object().SetActive(false);
    EVENT_DEFINE::TOWER_BATTLE_FINISH_CLOSE.Raise();
}

}  // namespace game
