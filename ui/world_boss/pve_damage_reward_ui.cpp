#include "ui/world_boss/pve_damage_reward_ui.h"

#include <algorithm>
#include <span>
#include <utility>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/reward_lists.h"
#include "app/text/reward_look.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/levels/talent_effects.h"
#include "config/managers/levels/world_boss_config_manager.h"
#include "engine/templates/fields.h"
#include "ui/rewards/resource_icon.h"

namespace game {

using engine::BigInt;

FIELDS(PveDamageRewardItem, jiantou_gob, txt_max_damage, icon, num, can_receive, current_progress,
       max_progress);
FIELDS(PveDamageRewardUI, txt_current_damage, step_template);
FIELDS(PveDamageRewardCanvas, pveDamageRewardUI);

namespace {

std::vector<ItemAnyInfo> RewardsOf(const DamageAwardVo& award) {
    return RewardLists::GetAnyInfoList(award.resource_rewards, award.item_rewards);
}

// What a step adds to the one before. The table lists the sum of all rewards up to each step.
int64_t AddedTo(const DamageAwardVo* before, const ItemAnyInfo& reward) {
    int64_t count = reward.item_count;
    for (const ItemAnyInfo& had : before ? RewardsOf(*before) : std::vector<ItemAnyInfo>()) {
        if (had.item_type == reward.item_type && had.item_id == reward.item_id) count -= had.item_count;
    }
    return count;
}

}  // namespace

void PveDamageRewardItem::SetData(const Step& step) {
    step_ = step;
    // Short numbers with decimals, as steps are less than ten thousand apart.
    txt_max_damage->SetValue(GameUtils::Simple10K(step.award->damage));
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
        num->SetValue(GameUtils::GetSimpleValue(AddedTo(step.before, first) * (is_doubled ? 2 : 1)));
    }
    max_progress->SetValue(ShareOf(step.best));
    UpdateProgressBar(0);
}

void PveDamageRewardItem::UpdateProgressBar(const BigInt& current_damage) {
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

void PveDamageRewardUI::OnShow() {
    BasicUIScreen::OnShow();
    BattleReadyManager& ready = BattleReadyManager::Instance();
    const BigInt& best = ready.LoadBossDamage(BattleUserDBManager::Instance().current_session_id);
    steps_.clear();
    for (const DamageAwardVo* award :
         WorldBossConfigManager::Instance().GetWorldBossRankReward(ready.reward_index)) {
        const DamageAwardVo* before = steps_.empty() ? nullptr : steps_.back().award;
        steps_.push_back(
            {.award = award, .before = before, .from = before ? before->damage : 0, .best = best});
    }
    next_damage_index_ = 0;
    damage_ = 0;
    txt_current_damage->SetValue("0");
    ShowSteps();
}

// Shows the steps that fit in, beginning with the last one that the player has passed.
void PveDamageRewardUI::ShowSteps() {
    constexpr int32_t room = 4;
    const auto count = static_cast<int32_t>(steps_.size());
    const int32_t first = std::clamp(next_damage_index_ - 1, 0, std::max(0, count - room));
    rows_.Show(step_template, std::span(steps_).subspan(first, std::min(room, count - first)),
               [&](PveDamageRewardItem& row, const PveDamageRewardItem::Step& step) {
                   row.SetData(step);
                   row.UpdateProgressBar(damage_);
               });
}

void PveDamageRewardUI::OnStep() {
    const auto player =
        StatisticsManager::Instance().GetPlayerStaisVO(BattleUserDBManager::Instance().current_session_id);
    const BigInt damage = player ? player->final_boss_damage.Get() : BigInt();
    if (damage <= 0 || damage == damage_) return;
    damage_ = damage;
    txt_current_damage->SetValue(GameUtils::Simple10K(damage.ToLong()));
    const auto last = static_cast<int32_t>(steps_.size()) - 1;
    const int32_t before = next_damage_index_;
    while (next_damage_index_ < last && damage > steps_[next_damage_index_].award->damage)
        ++next_damage_index_;
    if (next_damage_index_ != before) return ShowSteps();
    for (int i = 0; i < rows_.Count(); ++i) rows_[i]->UpdateProgressBar(damage);
}

}  // namespace game
