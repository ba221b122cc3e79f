#include "battle/raid/raid_hykes.h"

#include "base/lazy_state_machine_guid_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "config/managers/battles/battle_config_managers.h"

namespace game {

namespace {

enum TriggerKind : int32_t { ON_ENEMIES = 1, ON_PLAYER = 2 };

}  // namespace

void RaidHykesInBattleManager::Init(const std::vector<int32_t>& session_ids) {
    players_.clear();
    for (const int32_t session_id : session_ids) {
        players_.push_back({.session_id = session_id,
                            .hykes_caster_id = tolvi::LazyStateMachineGuidUtils::GetGUID(
                                tolvi::GUID_TYPE_DEFINE::GUID_TYPE_HYKES)});
    }
}

void RaidHykesInBattleManager::AddHykesToAllPlayers(const std::vector<int32_t>& hykes_ids) {
    for (RaidHykesInGameVO& player : players_) player.Clear();
    for (RaidHykesInGameVO& player : players_) {
        for (const int32_t id : hykes_ids) player.AddHykes(id);
    }
}

void RaidHykesInBattleManager::RaidHykesInGameVO::AddHykes(int32_t hykes_id) {
    if (hykes_id < 0) return;
    hykes_ids.push_back(hykes_id);
    const RaidHykesConfigVO* perk = RaidBattleConfigManager::Instance().GetRaidHykesConfigVO(hykes_id);
    PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id);
    if (!perk || !player) return;
    if (perk->trigger_type == ON_PLAYER) {
        const int32_t pipeline =
            player->trigger_dispatch.MakeHykesPipeline(perk->trigger_id, hykes_caster_id);
        if (pipeline != -1) {
            player->hykes_trigger_smid.TrySet(hykes_id, pipeline);
            player->player_trigger_list.push_back(perk->trigger_id);
        }
    } else if (perk->trigger_type == ON_ENEMIES) {
        player->key_enemy_trigger_list.Add(perk->trigger_id);
    }
    player->RefreshScreen();
}

void RaidHykesInBattleManager::RaidHykesInGameVO::Clear() {
    PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id);
    for (const int32_t id : hykes_ids) {
        const RaidHykesConfigVO* perk = RaidBattleConfigManager::Instance().GetRaidHykesConfigVO(id);
        if (!perk || !player) continue;
        if (perk->trigger_type == ON_PLAYER) {
            const tolvi::Cell<int32_t>* pipeline = player->hykes_trigger_smid.TryGetRefValue(id);
            if (!pipeline) continue;
            player->trigger_dispatch.RemoveTriggerRunTime(*pipeline, perk->trigger_id);
            player->hykes_trigger_smid.TryRemove(id);
            std::vector<int32_t>& own = player->player_trigger_list;
            const auto trigger = std::find(own.begin(), own.end(), perk->trigger_id);
            if (trigger != own.end()) own.erase(trigger);
        } else if (perk->trigger_type == ON_ENEMIES) {
            player->key_enemy_trigger_list.Remove(perk->trigger_id);
        }
    }
    hykes_ids.clear();
}

void RaidHykesInBattleManager::Clear() {
    for (RaidHykesInGameVO& player : players_) player.Clear();
    players_.clear();
}

void RaidHykesInBattleManager::AddTo(StateDigest& digest) const {
    for (const RaidHykesInGameVO& player : players_) digest.AddList(player.hykes_ids);
}

}  // namespace game
