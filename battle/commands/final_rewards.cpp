#include "battle/commands/final_rewards.h"

#include "battle/combat/soldiers/pvp_soldier_system.h"
#include "battle/commands/equipment/equipment_drops.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/modes/wave_maker.h"
#include "battle/players/player_events.h"
#include "battle/players/pvp_players.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/records/maps.h"

namespace game {

namespace {

constexpr int32_t no_reward = 0;
enum RewardType : int32_t { MONEY = 0, EQUIPMENT = 1, PERK = 2 };

// Each time the same levels for all players who take it.
void DropOnTheWay(const PvpPlayerInGameVO& player, const FinalShopVO& reward) {
    constexpr int32_t first = 15, apart = 10;  // map units
    const WaveMaker* waves = WaveMaker::Of(player.game_mode);
    const MakeEnemyDoorData* door = waves ? waves->GetDoorData(player.session_id, 0) : nullptr;
    if (!door) return;
    const MapPaths& paths = PVPSoldierSystem::Instance().Paths();
    const int32_t way = paths.GetCustomPathKey(door->oncePath_name);
    for (int32_t k = 0; k < ItemAt(reward.args, 0); ++k) {
        InGameShopManager::DropEquipsByBoss(player.session_id, {ItemAt(reward.number, 0), k},
                                            paths.GetPathPoints(way, first + apart * k));
    }
}

}  // namespace

Refusal InGameShopManager::FinalRewardChoose(int32_t session_id, int32_t final_reward_index) {
    auto* player = dynamic_cast<PvpPlayerInGameVO*>(PlayerInGameManager::GetPlayer(session_id));
    if (!player) return Refusal::no_such_player;
    const auto offers = player->final_reward_id_list.GetReadOnlyArray();
    const bool is_place = final_reward_index >= 0 && final_reward_index < offers.Count();
    const int32_t id = is_place ? offers[final_reward_index] : no_reward;
    const FinalShopVO* reward = id == no_reward ? nullptr : ShopConfigManager::Instance().GetFinalShopVO(id);
    if (!reward) return Refusal::not_on_offer;
    player->final_reward_id_list.Clear();
    switch (reward->type) {
        case MONEY:
            for (size_t i = 0; i < reward->number.size(); ++i) {
                player->AddRes(static_cast<BattleCurrencyType>(reward->number[i]),
                               ItemAt(reward->args, static_cast<int32_t>(i)));
            }
            break;
        case EQUIPMENT:
            DropOnTheWay(*player, *reward);
            break;
        case PERK:
            HykesInGameManager::Instance().PvpFinalRewardCreatHykes(session_id, ItemAt(reward->number, 0));
            break;
        default:
            break;
    }
    EVENT_DEFINE::REFRESH_PLAYER_IN_DATA_VO(session_id).Queue();
    return Refusal::none;
}

}  // namespace game
