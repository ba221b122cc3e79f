#pragma once

#include <cstdint>
#include <vector>

#include "base/ordered_map.h"
#include "battle/statistics/statistics_manager.h"
#include "config/constants/game_mode.h"
#include "net/messages/battle_records.h"
#include "net/messages/endless_records.h"
#include "net/messages/pvp_records.h"
#include "net/messages/shared_records.h"
#include "net/messages/story_records.h"

namespace game {

// What a player did, as the messages about the end of a battle have it. Only once the battle is decided
// (StatisticsManager::SetDataWhenBattleResult), and in the same frame: who stands at the end is told by it.
namespace StatisticsExports {

C2S_FightStatistics ExportFightStatistics(const PlayerStatisVO& player);
C2S_BattleRecordInfo ExportBattleRecordStatistics(const PlayerStatisVO& player);
C2S_GVEHonorStatistics ExportGVEHonorStatistics(const PlayerStatisVO& player);
C2S_PVPHonorStatistics ExportPVPHonorStatistics(const PlayerStatisVO& player);
C2S_UsedItems ExportUseItemStatistics(const PlayerStatisVO& player);
C2S_AllWaveHeroes ExportGVEWaveHeroes(const PlayerStatisVO& player);  // of every fifth wave
C2S_IntMap ExportAlchemyObtainInfosStatistic(const PlayerStatisVO& player);
C2S_EndlessGVEPlayerFinishHeroWearingAlchemyInfos ExportAlchemyFinishInfosStatistics(
    const PlayerStatisVO& player);
C2S_IntArrHolder ExportBattleHeroStatistics(const PlayerStatisVO& player);
std::vector<C2S_WorldBossHeroInfo> ExportPveHerosStatistics(const PlayerStatisVO& player);
// Where the heroes stood at the end, as every player of the room counts his own pads. Empty in other modes
// than GVE and Endless.
C2S_GVEBattleHeroInfo ExportHeroDitaiStatistics(const PlayerStatisVO& player, GameMode game_mode,
                                                int32_t battle_level);

// The same for every player:
//
//     result.used_items = OfAll(ExportUseItemStatistics);
template <class Export>
auto OfAll(const Export& export_one) {
    const StatisticsManager& statistics = StatisticsManager::Instance();
    tolvi::OrderedMap<int32_t, decltype(export_one(*statistics.GetPlayerStaisVO(0)))> all;
    for (const int32_t session_id : statistics.GetPlayerStaisSmids()) {
        all[session_id] = export_one(*statistics.GetPlayerStaisVO(session_id));
    }
    return all;
}

// All of it for modes in which players fight side by side.
void AddTo(C2S_SendGVEBattleResult& result, GameMode game_mode, int32_t battle_level);

}  // namespace StatisticsExports

}  // namespace game
