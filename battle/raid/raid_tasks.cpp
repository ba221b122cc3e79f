#include "battle/raid/raid_tasks.h"

#include <algorithm>
#include <limits>

#include "base/fake_random.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/raid/raid_events.h"
#include "battle/robots/robot_players.h"
#include "battle/statistics/statistics_manager.h"
#include "config/constants/battle_define.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/lookup.h"

namespace game {

using engine::Shared;

namespace {

constexpr int32_t no_limit = std::numeric_limits<int32_t>::max();

// The kinds of tasks.

// What has grown in the player's statistics since the task was taken. Without a record nothing changes.
class CountingTask : public RaidTaskBase {
  protected:
    virtual int64_t Count(const PlayerStatisVO& statistics) const = 0;

  private:
    void OnAccept() override {
        if (const auto own = Statistics()) before_ = Count(*own);
    }
    void UpdateProgress() override {
        const auto own = Statistics();
        if (own) current_progress_ = static_cast<int32_t>(std::min<int64_t>(Count(*own) - before_, no_limit));
    }
    Shared<PlayerStatisVO> Statistics() const {
        return StatisticsManager::Instance().GetPlayerStaisVO(SessionId());
    }

    int64_t before_ = 0;
};

class RaidTask_KillMonsters : public CountingTask {
    enum Kind : int32_t { MONSTERS = 0, BOSSES = 1 };

    int64_t Count(const PlayerStatisVO& statistics) const override {
        const int32_t kind = Param(0);
        return (kind == MONSTERS ? 0 : statistics.kill_boss_num.Get()) +
               (kind == BOSSES ? 0 : statistics.kill_monster_num.Get());
    }
};
class RaidTask_SpendGold : public CountingTask {
    int64_t Count(const PlayerStatisVO& statistics) const override { return statistics.total_spend_gold; }
};
class RaidTask_EarnGold : public CountingTask {
    int64_t Count(const PlayerStatisVO& statistics) const override { return statistics.gold; }
};
class RaidTask_ShareHeroes : public CountingTask {
    int64_t Count(const PlayerStatisVO& statistics) const override {
        return int64_t{statistics.share_hero_shop} + statistics.share_hero_backpack;
    }
};

// One for each hero whose star has changed, perhaps to this one, and perhaps only of these factions.
class RaidTask_UpgradeHeroesToStar : public RaidTaskBase {
    void OnAccept() override {
        EVENT_DEFINE::REFRESH_HERO_STAR(SessionId())
            .Listen(engine::Bind<&RaidTask_UpgradeHeroesToStar::HeroChanged>(this));
    }
    void Clear() override {
        EVENT_DEFINE::REFRESH_HERO_STAR(SessionId())
            .Ignore(engine::Bind<&RaidTask_UpgradeHeroesToStar::HeroChanged>(this));
    }
    void HeroChanged(engine::Ref<BasicHero> hero) {
        constexpr int32_t any_star = -1;
        if (Status() != RaidTaskStatus::InProgress || !hero) return;
        const int32_t star = Param(1, any_star), factions = Param(0);
        if (star != any_star && hero->star != star) return;
        if (factions != 0 && (FieldOf(hero->heroConfigData, &HeroDataVO::hero_style) & factions) == 0) return;
        current_progress_ += 1;
    }
};
class RaidTask_SellHighStarHeroes : public RaidTaskBase {
    void OnAccept() override {
        EVENT_DEFINE::SELL_HERO(SessionId())
            .Listen(engine::Bind<&RaidTask_SellHighStarHeroes::HeroSold>(this));
    }
    void Clear() override {
        EVENT_DEFINE::SELL_HERO(SessionId())
            .Ignore(engine::Bind<&RaidTask_SellHighStarHeroes::HeroSold>(this));
    }
    void HeroSold(int32_t star) {
        if (Status() == RaidTaskStatus::InProgress && star >= Param(0)) current_progress_ += 1;
    }
};

// What the player has now.
class StateTask : public RaidTaskBase {
  protected:
    virtual int32_t Measure(const PlayerInGameVO& player) = 0;
    template <class Call>
    static void ForEachHero(const PlayerInGameVO& player, const Call& call) {
        for (const int32_t smid : player.heroInBattleSMID.GetReadOnlyArray()) {
            if (const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid)) call(*hero);
        }
    }

  private:
    void UpdateProgress() override {
        if (const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(SessionId()))
            current_progress_ = Measure(*player);
    }
};
class RaidTask_ActivateBonds : public StateTask {
    int32_t Measure(const PlayerInGameVO& player) override {
        return static_cast<int32_t>(player.all_ready_fetter_list.Get()->size());
    }
};
// One hero has to wear them all.
class RaidTask_EquipOrangeGear : public StateTask {
    int32_t Measure(const PlayerInGameVO& player) override {
        int32_t progress = 0;
        ForEachHero(player, [&](const BasicHero& hero) {
            int32_t worn = 0;
            for (const Equipment& item : hero.equipment_backpack.GetReadOnlyArray()) {
                worn += item && item->level >= Param(0) ? 1 : 0;
            }
            if (worn >= TargetValue()) progress = TargetValue();
        });
        return progress;
    }
};
// For so many seconds without a break.
class RaidTask_MaintainGold : public StateTask {
    void OnAccept() override {
        threshold_ = TargetValue();
        target_value_ = std::max(Param(0), 1);
    }
    int32_t Measure(const PlayerInGameVO& player) override {
        frames_ = player.gold().ToLong() < threshold_ ? 0 : frames_ + 1;
        return frames_ / BATTLE_DEFINE::FRAME_RATE;
    }

    int64_t threshold_ = 0;
    int32_t frames_ = 0;
};
// Wants so many heroes of each faction on the field.
class RaidTask_MultiFactionsOnField : public StateTask {
    void OnAccept() override {
        of_each_ = TargetValue();
        if (!Config().task_params.empty())
            target_value_ = static_cast<int32_t>(Config().task_params.size()) * of_each_;
    }
    int32_t Measure(const PlayerInGameVO& player) override {
        int32_t progress = 0;
        for (const int32_t faction : Config().task_params) {
            int32_t heroes = 0;
            ForEachHero(player, [&](const BasicHero& hero) {
                heroes += (FieldOf(hero.heroConfigData, &HeroDataVO::hero_style) & faction) != 0 ? 1 : 0;
            });
            progress += std::min(heroes, of_each_);
        }
        return progress;
    }

    int32_t of_each_ = 0;
};

template <class Task>
RaidTaskInBattleManager::Task Make() {
    return std::make_shared<Task>();
}
// By RaidTaskType.
constexpr RaidTaskInBattleManager::Task (*kinds[])() = {
    Make<RaidTask_KillMonsters>,        Make<RaidTask_SpendGold>,    Make<RaidTask_EarnGold>,
    Make<RaidTask_UpgradeHeroesToStar>, Make<RaidTask_ShareHeroes>,  Make<RaidTask_ActivateBonds>,
    Make<RaidTask_EquipOrangeGear>,     Make<RaidTask_MaintainGold>, Make<RaidTask_SellHighStarHeroes>,
    Make<RaidTask_MultiFactionsOnField>};
static_assert(std::size(kinds) == static_cast<size_t>(RaidTaskType::count));

}  // namespace

// A task.

void RaidTaskBase::Accept(int32_t session_id, const RaidTaskConfigVO& config) {
    config_ = &config;
    session_id_ = session_id;
    task_id_ = config.task_id;
    target_value_ = config.target_value;
    time_limit_frames_ = config.time_limit * BATTLE_DEFINE::FRAME_RATE;
    accept_frame_ = TimeUtils::GetCurrentTimeIndex();
    status_ = RaidTaskStatus::InProgress;
    OnAccept();
}

int32_t RaidTaskBase::Param(int32_t index, int32_t otherwise) const {
    const std::vector<int32_t>& params = config_->task_params;
    return static_cast<size_t>(index) < params.size() ? params[static_cast<size_t>(index)] : otherwise;
}

int32_t RaidTaskBase::GetRemainingFrames() const {
    if (time_limit_frames_ < 1) return no_limit;
    return std::max(accept_frame_ + time_limit_frames_ - TimeUtils::GetCurrentTimeIndex(), 0);
}

void RaidTaskBase::FrameUpdate() {
    if (status_ != RaidTaskStatus::InProgress) return;
    if (GetRemainingFrames() == 0) {
        status_ = RaidTaskStatus::Failed;
        return;
    }
    UpdateProgress();
    if (current_progress_ >= target_value_) status_ = RaidTaskStatus::Success;
}

// All of them.

bool RaidTaskInBattleManager::SuitsRobots(const RaidTaskConfigVO& task) {
    constexpr RaidTaskType usual[] = {RaidTaskType::KillMonsters, RaidTaskType::SpendGold,
                                      RaidTaskType::EarnGold, RaidTaskType::UpgradeHeroesToStar,
                                      RaidTaskType::MaintainGold};
    return std::ranges::find(usual, static_cast<RaidTaskType>(task.task_type)) != std::end(usual);
}

void RaidTaskInBattleManager::Init(const std::vector<int32_t>& session_ids) {
    std::map<int32_t, OfPlayer> players;
    for (const int32_t session_id : session_ids) players[session_id];
    players_.Set(std::move(players));
}

bool RaidTaskInBattleManager::AcceptTask(int32_t session_id, const RaidTaskConfigVO& config) {
    const auto players = players_.Get();
    const auto found = players->find(session_id);
    if (found == players->end()) return false;
    const std::vector<Task>& held = found->second.tasks;
    const bool has_it =
        std::ranges::any_of(held, [&](const Task& task) { return task->TaskId() == config.task_id; });
    const auto kind = static_cast<size_t>(config.task_type);
    if (has_it || held.size() >= MAX_TASK_PER_PLAYER || kind >= std::size(kinds)) return false;
    const Task task = kinds[kind]();
    task->Accept(session_id, config);
    players_.Change([&](auto& changed) {
        changed[session_id].tasks.push_back(task);
        changed[session_id].refresh_count = 0;
    });
    return true;
}

std::vector<RaidTaskInBattleManager::Finished> RaidTaskInBattleManager::FrameUpdate() {
    std::vector<Finished> done, failed;
    const PlayerInGameManager* present = PlayerInGameManager::Instance();
    if (!present) return done;
    const auto players = players_.Get();
    for (const int32_t session_id : present->player_session_ids.GetReadOnlyArray()) {
        const auto found = players->find(session_id);
        if (found == players->end()) continue;
        const std::vector<Task>& held = found->second.tasks;
        for (auto task = held.rbegin(); task != held.rend(); ++task) {
            (*task)->FrameUpdate();
            const RaidTaskStatus status = (*task)->Status();
            if (status == RaidTaskStatus::InProgress) continue;
            const bool is_done = status == RaidTaskStatus::Success;
            (is_done ? done : failed).push_back({session_id, (*task)->TaskId(), is_done});
            (*task)->Clear();
        }
    }
    done.insert(done.end(), failed.begin(), failed.end());
    if (done.empty()) return done;
    players_.Change([&](auto& changed) {
        for (auto& [session_id, player] : changed) {
            std::erase_if(player.tasks,
                          [](const Task& task) { return task->Status() != RaidTaskStatus::InProgress; });
        }
    });
    return done;
}

void RaidTaskInBattleManager::RollAvailableTask(int32_t session_id, int32_t exclude_task_id) {
    const RaidBattleConfigManager& table = RaidBattleConfigManager::Instance();
    std::vector<const RaidTaskConfigVO*> offers =
        table.GetRaidInGameTaskCandidates(task_pool_ids_, exclude_task_id);
    if (offers.empty()) offers = table.GetRaidInGameTaskCandidates(task_pool_ids_, no_task);
    if (offers.empty()) return;
    const auto held = GetPlayerTasks(session_id);
    std::vector<const RaidTaskConfigVO*> others = offers;
    std::erase_if(others, [&](const RaidTaskConfigVO* offer) {
        return std::ranges::any_of(held, [&](const auto& task) { return task->TaskId() == offer->task_id; });
    });
    if (!others.empty()) offers = std::move(others);
    if (RaidRobotLevel(session_id) > 0) {
        std::vector<const RaidTaskConfigVO*> usual;
        std::ranges::copy_if(offers, std::back_inserter(usual),
                             [](const RaidTaskConfigVO* offer) { return SuitsRobots(*offer); });
        if (!usual.empty()) offers = std::move(usual);
    }
    const auto place = static_cast<size_t>(tolvi::FakeRandom::Range(0, static_cast<int32_t>(offers.size())));
    players_.Change([&](auto& changed) { changed[session_id].available = offers[place]; });
}

bool RaidTaskInBattleManager::RefreshAvailableTask(int32_t session_id) {
    PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id);
    const int32_t cost = GetCurrentRefreshCost(session_id);
    if (!player || player->soul() < cost) return false;
    const int32_t offered = FieldOr(GetAvailableTask(session_id), &RaidTaskConfigVO::task_id, no_task);
    player->SetSoul(player->soul() - cost);
    players_.Change([&](auto& changed) { ++changed[session_id].refresh_count; });
    RollAvailableTask(session_id, offered);
    player->RefreshScreen();
    Show(EVENT_DEFINE::RAID_L4_P3_TASK_REFRESH);
    return true;
}

std::vector<std::shared_ptr<const RaidTaskBase>> RaidTaskInBattleManager::GetPlayerTasks(
    int32_t session_id) const {
    const auto players = players_.Get();
    const auto found = players->find(session_id);
    if (found == players->end()) return {};
    return {found->second.tasks.begin(), found->second.tasks.end()};
}

const RaidTaskConfigVO* RaidTaskInBattleManager::GetAvailableTask(int32_t session_id) const {
    const auto players = players_.Get();
    const auto found = players->find(session_id);
    return found == players->end() ? nullptr : found->second.available;
}

int32_t RaidTaskInBattleManager::GetCurrentRefreshCost(int32_t session_id) const {
    const auto players = players_.Get();
    const auto found = players->find(session_id);
    const int32_t times = found == players->end() ? 0 : found->second.refresh_count;
    return NearestItem(RaidBattleConfigManager::Instance().GetRefreshTaskGold(), times);
}

void RaidTaskInBattleManager::Clear() {
    const auto players = players_.Get();
    for (const auto& [session_id, player] : *players) {
        for (const Task& task : player.tasks) task->Clear();
    }
    players_.Set({});
    task_pool_ids_.clear();
}

void RaidTaskInBattleManager::AddTo(StateDigest& digest) const {
    const auto players = players_.Get();
    for (const auto& [session_id, player] : *players) {
        digest.AddAll(session_id, player.refresh_count,
                      FieldOr(player.available, &RaidTaskConfigVO::task_id, no_task));
        for (const Task& task : player.tasks) digest.AddAll(task->TaskId(), task->CurrentProgress());
    }
}

}  // namespace game
