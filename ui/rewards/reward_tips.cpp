#include "ui/rewards/reward_tips.h"

#include <algorithm>
#include <utility>

#include "app/states/current_state.h"
#include "app/stores/belongings/new_heroes.h"
#include "app/stores/player/held_records.h"
#include "app/stores/progress/campaign_levels.h"
#include "app/stores/progress/story_db_manager.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/quality_colors.h"
#include "app/text/reward_look.h"
#include "app/text/text_of.h"
#include "base/invoke_delegate_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/core/text.h"
#include "net/messages/battle_records.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/rewards/resources_tip_ui.h"
#include "ui/rewards/reward_events.h"

namespace game {

namespace {

using AnyInfos = std::vector<ItemAnyInfo>;

// ---- after a battle

RewardPage FirstReward(const S2C_UserReward& reward, GameMode) {
    AnyInfos rewards = RewardLists::GetAnyInfoList(reward.first_wave_resource, reward.first_wave_item);
    for (ItemAnyInfo& info : rewards) info.is_first_damage = true;
    return {.title = TextOf("REWARD_FIRST"), .rewards = std::move(rewards), .has_colored_names = true};
}

bool CountsTime(GameMode mode) {
    return mode == GameMode::gve || mode == GameMode::single_prologue ||
           mode == GameMode::single_prologue_guide;
}

// The title with the time that the player was away.
std::string OfflineTitle(GameMode mode) {
    if (!CountsTime(mode)) return TextOf("REWARD_EXTRA");
    const int64_t time = Store<HeldRecords>().getGveBattleResult.offline_sum_time;
    const int64_t seconds = std::max<int64_t>(time / 1000, 1);
    return TextOf("REWARD_OFFLINE",
                  {time < 1 ? TextOf("SYSTEM_TIPS_1035") : GameUtils::GetTimeDownWithHMorMS(seconds)});
}

// How many attempts at weekly levels the player has left; empty for other levels.
std::string WeekNote(GameMode mode) {
    const S2C_GVEBattleResult& result = Store<HeldRecords>().getGveBattleResult;
    const LevelCampaignConfigManager& levels = LevelCampaignConfigManager::Instance();
    if (!CountsTime(mode) || !Is(levels.GetLevelInfo(result.level), GVELevelType::WEEKCHALLENGE)) return {};
    const int32_t total = levels.GetWeekChallengeCount();
    const int32_t left = std::max(total - result.week_challenge_times, 0);
    return TextOf("REWARD_WEEK", {std::to_string(left), std::to_string(total)});
}

RewardPage NormalReward(const S2C_UserReward& reward, GameMode mode) {
    return {.title = TextOf("REWARD_TITLE"),
            .note = WeekNote(mode),
            .rewards = RewardLists::GetAnyInfoList(reward),
            .extra_title = OfflineTitle(mode),
            .extra = RewardLists::GetAnyInfoList_Offline(reward),
            .has_colored_names = true};
}

std::string BossNote(const S2C_UserReward& reward) {
    return TextOf("REWARD_BOSS_DAMAGE", {GameUtils::GetSimpleValue(reward.final_damage)});
}

RewardPage BossReward(const S2C_UserReward& reward, GameMode) {
    int32_t first_count = 0;
    AnyInfos rewards = RewardLists::GetFinalDamageAwardAnyInfoList(reward, first_count);
    for (ItemAnyInfo& info : rewards) {
        if (info.is_first_damage) info.title_name.clear();  // their mark says the same
    }
    return {.title = TextOf("REWARD_BOSS"),
            .note = rewards.empty() ? std::string() : BossNote(reward),
            .rewards = std::move(rewards),
            .extra_title = TextOf("REWARD_ASSIST"),
            .extra = RewardLists::GetAnyInfoList(reward.assist_resource, {})};
}

constexpr RewardPage (*battle_pages[])(const S2C_UserReward& reward, GameMode mode) = {
    FirstReward, NormalReward, BossReward};

// ---- in passing

void ShowInPassing(const S2C_RewardTips& tips) {
    constexpr float pause = 0.2f;  // seconds, between two of them
    float delay = 0;
    for (const ItemAnyInfo& info : RewardLists::GetAnyInfoList(tips.resources, tips.item_rewards)) {
        std::string text = TextOf(RewardLook::GetName(info));
        if (text.empty()) continue;  // unknown to this client
        if (info.item_type != ITEM_TYPE::hero) text = QualityColors::ClearColor(text);
        if (info.item_type == ITEM_TYPE::resource) text += engine::Concat(": +", info.item_count);
        const auto show = [text] {
            if (const auto* hall = MainSceneCanvasUI::Instance()) hall->tipUI->ShowTipLabel(text);
        };
        tolvi::InvokeDelegateManager::Instance().InvokeDelegate(engine::Callback<void()>(show), delay);
        delay += pause;
    }
}

// Marks heroes whom the player has for the first time, unless the server has done so. Of several cards of
// such a hero, the first one is the hero himself.
void Introduce(AnyInfos& rewards) {
    const auto end = static_cast<ptrdiff_t>(rewards.size());
    for (ptrdiff_t i = 0; i < end; ++i) {
        ItemAnyInfo& info = rewards[static_cast<size_t>(i)];
        if (info.item_type != ITEM_TYPE::hero) continue;
        const bool is_new =
            Store<NewHeroes>().Take(HeroUtils::GetHeroConfigId(info.item_id)) || RewardTips::IsNewHero(info);
        if (!is_new) continue;
        const int64_t cards = info.item_count - 1;
        info.item_count = 1;
        info.data = {1};
        if (cards > 0) rewards.push_back(ItemAnyInfo::OfItem(info.item_id, cards));
    }
}

}  // namespace

RewardPage RewardTips::PageOf(AnyInfos rewards) {
    return {.title = TextOf("REWARD_TITLE"), .rewards = std::move(rewards)};
}

std::vector<RewardPage> RewardTips::PagesOf(const S2C_UserReward& reward, GameMode mode) {
    std::vector<RewardPage> pages;
    for (const auto& page : battle_pages) pages.push_back(page(reward, mode));
    return pages;
}

void RewardTips::Add(std::vector<RewardPage> pages, const Action& then) {
    std::erase_if(pages, [](const RewardPage& page) {
        return page.rewards.empty() && page.extra.empty() && !page.open;
    });
    const bool is_next = reward_tips_queue_.empty();
    for (RewardPage& page : pages) Introduce(page.rewards);
    for (RewardPage& page : pages) reward_tips_queue_.push_back({std::move(page), {}});
    if (!pages.empty()) {
        reward_tips_queue_.back().then = then;
        // Those before may still wait, as nobody has shown them over the result of a battle.
        if (is_next || !HallScreens::Held<ResourcesTipUI>().Active()) CheckRewardTips();
        return;
    }
    if (then) then();
    if (reward_tips_queue_.empty()) EVENT_DEFINE::RESOURCES_TIPUI_CLOSE.Raise();
}

void RewardTips::Take(const S2C_RewardTips& tips) {
    constexpr int32_t in_passing = 1, to_be_looked_at = 2;
    if (tips.type == in_passing) ShowInPassing(tips);
    if (tips.type != to_be_looked_at) return;
    // Battles of the story show their rewards themselves, but not when they are skipped.
    const bool is_sweep = std::exchange(StoryDBManager::Instance().isSweep, false);
    const bool is_in_battle = !MainSceneCanvasUI::Instance();
    if (!is_sweep && is_in_battle && BattleUserDBManager::Instance().userDB.is_story()) return;
    // If the player skips from the field of a finished battle, the rewards are shown there, together with
    // those that have waited for the hall.
    const bool shows_here = is_sweep && is_in_battle, had_more = HasMore();
    if (shows_here) HallScreens::OpenAnywhere<ResourcesTipUI>([](ResourcesTipUI&) {});
    Add(RewardLists::GetAnyInfoList(tips.resources, tips.item_rewards));
    if (shows_here && had_more) CheckRewardTips();
}

void RewardTips::CheckRewardTips() {
    if (reward_tips_queue_.empty()) return;
    if (const Action open = reward_tips_queue_.front().page.open) return open();
    const auto show = [this](ResourcesTipUI& screen) {
        if (!reward_tips_queue_.empty()) screen.Show(reward_tips_queue_.front().page);
    };
    const bool is_on_map = CurrentState::Is("GAME_STATE_GUILD_WAR");  // there they cover no battle
    is_on_map ? HallScreens::OpenAnywhere<ResourcesTipUI>(show) : HallScreens::Open<ResourcesTipUI>(show);
}

void RewardTips::CloseFirst() {
    if (reward_tips_queue_.empty()) return;
    const Action then = std::move(reward_tips_queue_.front().then);
    reward_tips_queue_.pop_front();
    const bool has_more = !reward_tips_queue_.empty();
    if (!has_more || reward_tips_queue_.front().page.open) HallScreens::Close<ResourcesTipUI>();
    if (then) then();  // may add others
    if (has_more) {
        CheckRewardTips();
    } else if (reward_tips_queue_.empty()) {
        EVENT_DEFINE::RESOURCES_TIPUI_CLOSE.Raise();
    }
}

}  // namespace game

INSTANCE(game::RewardTips)
