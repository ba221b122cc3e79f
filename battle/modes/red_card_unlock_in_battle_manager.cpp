#include "battle/modes/red_card_unlock_in_battle_manager.h"

#include "base/string_data.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/core/text.h"

namespace game {

namespace {

template <class Count>
int32_t SumOfHeroes(const PlayerInGameVO& player, const Count& count) {
    int32_t sum = 0;
    for (const int32_t smid : player.heroInBattleSMID.GetReadOnlyArray()) {
        if (const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid)) {
            sum += count(*hero);
        }
    }
    return sum;
}

bool HasColour(const BasicHero& hero, int32_t colour) {
    return FieldOr(hero.heroSkinData, &SkinDataVO::battle_colour, -1) == colour;
}

// What a task is about, and so what its parameters mean.
using Measure = int32_t (*)(const PlayerInGameVO& player, const std::vector<int32_t>& param, int32_t wave);
constexpr Measure measures[] = {
    // Heroes of some styles and a colour.
    [](const PlayerInGameVO& player, const std::vector<int32_t>& param, int32_t) {
        return SumOfHeroes(player, [&](const BasicHero& hero) {
            return int32_t{hero.IsStyleMatchedBy(ItemAt(param, 0)) && HasColour(hero, ItemAt(param, 1))};
        });
    },
    // Enemies that the player's hits have killed.
    [](const PlayerInGameVO& player, const std::vector<int32_t>&, int32_t) {
        const auto statistics = StatisticsManager::Instance().GetPlayerStaisVO(player.session_id);
        return statistics ? statistics->kill_count.Get() : 0;
    },
    // Heroes of so many stars and a colour.
    [](const PlayerInGameVO& player, const std::vector<int32_t>& param, int32_t) {
        return SumOfHeroes(player, [&](const BasicHero& hero) {
            return int32_t{hero.star >= ItemAt(param, 0) && HasColour(hero, ItemAt(param, 1))};
        });
    },
    // The last wave announced.
    [](const PlayerInGameVO&, const std::vector<int32_t>&, int32_t wave) { return wave; },
    [](const PlayerInGameVO& player, const std::vector<int32_t>&, int32_t) {
        return player.population_level();
    },
    // Stars of certain heroes, the first one included.
    [](const PlayerInGameVO& player, const std::vector<int32_t>& param, int32_t) {
        return SumOfHeroes(player, [&](const BasicHero& hero) {
            return Has(param, hero.hero_original_id) ? hero.star + 1 : 0;
        });
    },
};

}  // namespace

void RedCardUnlockInBattleManager::InitRedCard(int32_t session_id, int32_t skin_id) {
    const UnlockTaskVO* config = HeroConfigManager::Instance().GetUnlockTaskVOBySkinId(skin_id);
    if (!config || static_cast<uint32_t>(config->task_type) >= std::size(measures)) return;
    tasks_.Change(
        [&](auto& tasks) { tasks[session_id][skin_id] = std::make_shared<RedCardUnlockTaskBase>(config); });
}

std::vector<RedCardUnlockInBattleManager::UnlockedRedCardInfo> RedCardUnlockInBattleManager::FrameUpdate(
    int32_t current_wave) {
    std::vector<UnlockedRedCardInfo> unlocked;
    const auto tasks = tasks_.Get();
    if (tasks->empty()) return unlocked;
    for (const int32_t session_id : PlayerInGameManager::Instance()->player_session_ids.GetReadOnlyArray()) {
        const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id);
        const auto of_player = tasks->find(session_id);
        if (!player || of_player == tasks->end()) continue;
        for (const auto& [skin_id, task] : of_player->second) {
            if (task->is_completed) continue;
            const UnlockTaskVO& config = *task->config;
            task->progress = measures[config.task_type](*player, config.param, current_wave);
            if (task->progress < config.target_value) continue;
            task->is_completed = true;
            unlocked.push_back({session_id, skin_id});
        }
    }
    return unlocked;
}

void RedCardUnlockInBattleManager::AddTo(StateDigest& digest) const {
    for (const auto& [session_id, of_player] : *tasks_.Get()) {
        for (const auto& [skin_id, task] : of_player) {
            digest.AddAll(session_id, skin_id, task->progress, task->is_completed);
        }
    }
}

std::shared_ptr<const RedCardUnlockInBattleManager::RedCardUnlockTaskBase> RedCardUnlockInBattleManager::Find(
    int32_t session_id, int32_t skin_id) const {
    const auto tasks = tasks_.Get();
    const auto of_player = tasks->find(session_id);
    if (of_player == tasks->end()) return nullptr;
    const auto task = of_player->second.find(skin_id);
    return task == of_player->second.end() ? nullptr : task->second;
}

bool RedCardUnlockInBattleManager::CanUnlockRedCard(int32_t session_id, int32_t skin_id) const {
    const auto task = Find(session_id, skin_id);
    return task && task->is_completed;
}

std::string RedCardUnlockInBattleManager::GetUnlockProgressDescription(int32_t session_id,
                                                                       int32_t skin_id) const {
    const auto task = Find(session_id, skin_id);
    if (!task) return "无任务";
    if (task->config->desc.empty()) return "empty";
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    const std::string what = texts.GetString(task->config->desc);
    return task->is_completed
               ? engine::Concat(what, " ", texts.GetString("SYSTEM_TIPS_1676"))
               : engine::Concat(what, " ", task->progress.Get(), "/", task->config->target_value);
}

std::vector<int32_t> RedCardUnlockInBattleManager::GetPlayerUnlockedRedCardSkinIds(int32_t session_id) const {
    std::vector<int32_t> skins;
    const auto tasks = tasks_.Get();
    const auto of_player = tasks->find(session_id);
    if (of_player == tasks->end()) return skins;
    for (const auto& [skin_id, task] : of_player->second) skins.push_back(skin_id);
    return skins;
}

}  // namespace game
