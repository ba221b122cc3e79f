#include "battle/modes/hykes_in_game_vo.h"

#include "base/lazy_state_machine_guid_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/battles/hykes_config_manager.h"

namespace game {

namespace {

constexpr int32_t additional_interest = 26;  // a kind of perk, whose gold the player is told of

// Some perks also start something on key enemies; null for the others.
const int32_t* KeyEnemyTrigger(const HykesDataVO& perk) {
    return perk.trigger_id.size() == 2 ? &perk.trigger_id[1] : nullptr;
}

const HykesDataVO* PerkOf(int32_t hykes_id) {
    return HykesConfigManager::Instance().GetHykesDataVODyId(hykes_id);
}

}  // namespace

HykesInGameVO::HykesInGameVO(int32_t session_id)
    : session_id_(session_id),
      hykes_caster_id_(tolvi::LazyStateMachineGuidUtils::GetGUID(tolvi::GUID_TYPE_DEFINE::GUID_TYPE_HYKES)) {}

void HykesInGameVO::AddHykes(int32_t hykes_id) {
    hykes_ids_.Add(hykes_id);
    PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id_);
    const HykesDataVO* perk = PerkOf(hykes_id);
    if (player && perk) {
        const int32_t trigger =
            player->trigger_dispatch.MakeHykesPipeline(ItemAt(perk->trigger_id, 0), hykes_caster_id_);
        if (trigger != -1) player->hykes_trigger_smid.TrySet(hykes_id, trigger);
        if (const int32_t* key_enemies = KeyEnemyTrigger(*perk)) {
            player->key_enemy_trigger_list.Add(*key_enemies);
        }
        if (perk->hykes_type == additional_interest)
            player->additional_interest_buff_trigger_id = ItemAt(perk->trigger_id, 0);
    }
    StatisticsManager::Instance().AddHykesSelect(session_id_, hykes_id);
    if (player) player->RefreshScreen();
}

void HykesInGameVO::RemoveHykes(int32_t hykes_id) {
    if (!hykes_ids_.Remove(hykes_id)) return;
    PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id_);
    const HykesDataVO* perk = PerkOf(hykes_id);
    const int32_t* key_enemies = perk ? KeyEnemyTrigger(*perk) : nullptr;
    if (player && key_enemies) player->key_enemy_trigger_list.Remove(*key_enemies);
    Stop(hykes_id);
}

void HykesInGameVO::Clear() {
    for (const int32_t hykes_id : GetHykesIdList()) Stop(hykes_id);
    hykes_ids_.Clear();
}

void HykesInGameVO::Stop(int32_t hykes_id) const {
    PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id_);
    const HykesDataVO* perk = PerkOf(hykes_id);
    if (!player || !perk || perk->trigger_id.empty()) return;
    if (perk->hykes_type == additional_interest) player->additional_interest_buff_trigger_id = -1;
    const int32_t trigger = player->GetHykesTriggerSmid(hykes_id);
    if (trigger == -1) return;
    player->trigger_dispatch.RemoveTriggerRunTime(trigger, perk->trigger_id[0]);
    player->hykes_trigger_smid.TryRemove(hykes_id);
}

}  // namespace game
