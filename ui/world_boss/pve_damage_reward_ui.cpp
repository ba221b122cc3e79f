#include "ui/world_boss/pve_damage_reward_ui.h"

#include <algorithm>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/reward_lists.h"
#include "app/text/reward_look.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/levels/talent_effects.h"
#include "config/managers/levels/world_boss_config_manager.h"
#include "engine/templates/fields.h"
#include "ui/lists/card_row.h"
#include "ui/rewards/resource_icon.h"

namespace game {

using engine::BigInt;

FIELDS(PveDamageRewardItem,
       In(show_gob, jiantou_gob, txt_max_damage, icon, num, can_receive, current_progress, max_progress));
FIELDS(PveDamageRewardUI, txt_current_damage, steps_gob);
FIELDS(PveDamageRewardCanvas, Hidden(pveDamageRewardUI));

namespace {

std::vector<ItemAnyInfo> RewardsOf(const DamageAwardVo& award) {
    return RewardLists::GetAnyInfoList(award.resource_rewards, award.item_rewards);
}

}  // namespace

void PveDamageRewardItem::SetData(const Step& step) {
    step_ = step;
    show_gob.SetActive(step.award != nullptr);
    if (!step.award) return;
    txt_max_damage->SetValue(GameUtils::GetSimpleValue(step.award->damage));
    const std::vector<ItemAnyInfo> rewards = RewardsOf(*step.award);
    icon.SetActive(!rewards.empty());
    num.SetActive(!rewards.empty());
    if (!rewards.empty()) {
        const ItemAnyInfo& first = rewards.front();
        if (first.item_type == ITEM_TYPE::resource) {
            ShowResourceIcon(icon, first.item_id);
        } else {
            SetAddressableRawImage(icon, RewardLook::GetIconPath(first));
        }
        // A talent of the star map doubles the items of the first step.
        const bool is_doubled = step.from <= 0 && first.item_type != ITEM_TYPE::resource &&
                                Store<HeroCollection>().GetStarMapEffectByType(TalentEffects::more_of_boss);
        num->SetValue(GameUtils::GetSimpleValue(first.item_count * (is_doubled ? 2 : 1)));
    }
    max_progress->SetValue(ShareOf(step.best));
    UpdateProgressBar(DamageNow());
}

BigInt PveDamageRewardItem::DamageNow() {
    const auto player =
        StatisticsManager::Instance().GetPlayerStaisVO(BattleUserDBManager::Instance().current_session_id);
    return player ? player->final_boss_damage.Get() : BigInt();
}

void PveDamageRewardItem::OnStep() {
    BasicUIScreen::OnStep();
    if (!step_.award) return;
    if (const BigInt damage = DamageNow(); damage != damage_) UpdateProgressBar(damage);
}

void PveDamageRewardItem::UpdateProgressBar(const BigInt& current_damage) {
    damage_ = current_damage;
    const BigInt end = step_.award->damage;
    current_progress->SetValue(ShareOf(current_damage));
    can_receive.SetActive(std::max(current_damage, step_.best) >= end);
    jiantou_gob.SetActive(current_damage > step_.from && current_damage <= end);
}

float PveDamageRewardItem::ShareOf(const BigInt& damage) const {
    const BigInt end = step_.award->damage;
    if (damage <= 0) return 0;
    if (damage >= end) return 1;
    const double way = (end - step_.from).ToDouble();
    return way > 0 ? static_cast<float>(std::clamp((damage - step_.from).ToDouble() / way, 0.0, 1.0)) : 0;
}

// Ends with an empty place, so that the last step can come to the start.
void PveDamageRewardUI::OnStart() {
    BasicUIScreen::OnStart();
    constexpr float width = 132;
    adapter_ = MakeCardRow<DamageRewardBasicListAdapter>(*steps_gob, width);
    BattleReadyManager& ready = BattleReadyManager::Instance();
    const BigInt& best = ready.LoadBossDamage(BattleUserDBManager::Instance().current_session_id);
    steps_.clear();
    for (const DamageAwardVo* award :
         WorldBossConfigManager::Instance().GetWorldBossRankReward(ready.reward_index))
        steps_.push_back(
            {.award = award, .from = steps_.empty() ? 0 : steps_.back().award->damage, .best = best});
    steps_.push_back({});
    txt_current_damage->SetValue("0");
    FillLater(adapter_, [this] { adapter_->SetData(steps_); });
}

void PveDamageRewardUI::OnStep() {
    constexpr float seconds = 0.5f;
    const BigInt damage = PveDamageRewardItem::DamageNow();
    if (damage <= 0) return;
    txt_current_damage->SetValue(GameUtils::GetSimpleValue(damage));
    const bool is_last = next_damage_index_ + 2 >= std::ssize(steps_);
    if (is_last || damage <= steps_[static_cast<size_t>(next_damage_index_)].award->damage) return;
    adapter_->SmoothScrollTo(std::max(next_damage_index_ - 1, 0), seconds);
    ++next_damage_index_;
}

void PveDamageRewardCanvas::OnStep() {
    View::OnStep();
    const BaseGameDataInBattleManager* battle = BaseGameDataInBattleManager::Of(GameMode::pve);
    pveDamageRewardUI.SetActive(battle && battle->IsFirstWaveKnown());
}

}  // namespace game
