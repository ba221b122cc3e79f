#include "battle/players/endless_players.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/battles/hykes_config_manager.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"

namespace game {

namespace {

constexpr PlayerRules endless_rules{.updates_soul = true,
                                    .updates_special_hero_shop = true,
                                    .has_timed_pay = true,
                                    .tests_condition = true,
                                    .has_pets = true,
                                    .fills_soul_shop = false};

// What keys and levels put upon the players.
enum Burden : int32_t { CONDITION = 0, ON_ENEMIES = 1, ON_PLAYER = 2 };

}  // namespace

void EndlessPlayerInGameVO::Construct(int32_t level, GameMode mode, const S2C_RoomPlayerState& player,
                                      const EndlessBelongings& belongings) {
    CoopPlayerInGameVO::Construct(level, mode, player);
    InitAlchemy(belongings);
    endless_key_info_dict = belongings.keys;
    const EndlessLevelCampaignConfigManager& table = EndlessLevelCampaignConfigManager::Instance();
    std::vector<int32_t> keys = belongings.keys.Keys();
    std::sort(keys.begin(), keys.end());
    for (const int32_t key : keys) {
        const S2C_EndlessGVERoomKeyInfo& info = belongings.keys.At(key);
        if (info.goods_id == -1) continue;
        for (const int32_t entry : info.burden_entry_ids) {
            const EndlessKeyDebuffPool* burden = table.TryGetEndlessKeyDeBuffVO(entry);
            if (burden && burden->trigger_id != -1) AddBurden(burden->trigger_type, burden->trigger_id);
        }
    }
    for (const EndlessMapTriggerVO& burden : EndlessBattleConfigManager::Instance().GetMapTriggers(level)) {
        for (const int32_t trigger : burden.triggers) AddBurden(burden.type, trigger);
    }
    InitPools(EndlessBattleConfigManager::Instance().GetAllGachaItemList(),
              HykesConfigManager::Instance().GetEndlessHykesGachaList(), player);
    limit_dispatch_heroes = player.limit_dispatch_hero_ids;
}

bool EndlessPlayerInGameVO::HasKey() const {
    const std::vector<int32_t>& keys = endless_key_info_dict.Keys();
    return std::ranges::any_of(keys,
                               [&](int32_t index) { return endless_key_info_dict.At(index).goods_id != -1; });
}

// Whoever has never done any begins at the first level.
void EndlessPlayerInGameVO::InitAlchemy(const EndlessBelongings& belongings) {
    const S2C_AlchemyBattleInfo* info = belongings.alchemy.Find(session_id);
    const int32_t level = info ? info->level : 1;
    const AlchemyLevelConfigVo* row =
        EndlessLevelCampaignConfigManager::Instance().GetAlchemyLevelInfo(level);
    alchemy = std::make_unique<PlayerAlchemy>();
    alchemy->alchemy_level = level;
    alchemy->max_value = FieldOf(row, &AlchemyLevelConfigVo::value);
    alchemy->enemy_extra_count = FieldOf(row, &AlchemyLevelConfigVo::enemy_extra_count);
    if (info) alchemy->has_synthesis_alchemy_equipment.AddRange(info->id_to_times.Keys());
}

// Only one condition holds for heroes: the first.
void EndlessPlayerInGameVO::AddBurden(int32_t kind, int32_t trigger_id) {
    switch (kind) {
        case CONDITION:
            if (battle_condition_id == no_condition_yet) battle_condition_id = trigger_id;
            return;
        case ON_ENEMIES:
            return key_enemy_trigger_list.Add(trigger_id);
        case ON_PLAYER:
            return player_trigger_list.push_back(trigger_id);
        default:
            return;
    }
}

EndlessPlayerInGameManager::EndlessPlayerInGameManager()
    : RoomPlayerInGameManager(endless_rules,
                              [this](int32_t level, GameMode mode, const S2C_RoomPlayerState& player) {
                                  return engine::Shared<PlayerInGameVO>(
                                      tolvi::Make<EndlessPlayerInGameVO>(level, mode, player, belongings_));
                              }) {}

void EndlessPlayerInGameManager::InitData(int32_t battle_level, GameMode game_mode,
                                          const std::vector<S2C_ReadyFinishPlayerState>& players,
                                          EndlessBelongings belongings) {
    belongings_ = std::move(belongings);
    RoomPlayerInGameManager::InitData(battle_level, game_mode, players);
    belongings_ = {};
}

}  // namespace game
