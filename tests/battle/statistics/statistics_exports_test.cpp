#include "battle/statistics/statistics_exports.h"

#include <gmock/gmock.h>

#include "battle/commands/equipment/equipment.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lobby/system_config_manager.h"
#include "tests/battle/prologue_battle.h"

namespace game {
namespace {

using ::testing::ElementsAre;

TEST(StatisticsExports, TellWhoDidWhatAndWhoStoodAtTheEnd) {
    const PrologueTables tables;
    const TestTable<SystemConfigManager, SystemConfigVO> settings{"system_config", R"({"system": [
        {"index": 10088, "intvalue": 5}, {"index": 10164}, {"index": 10165}, {"index": 10219}]})"};
    const TestTable<LevelCampaignConfigManager, LevelCampaignConfigVO> levels{
        "level_campaign", R"({"level_info": [{"level": 1, "room_player_num": 1}]})"};
    PrologueBattle battle({.players = 2});
    battle.Do([&] {
        StatisticsManager& statistics = StatisticsManager::Instance();
        statistics.AddEquipShow(1, 3);
        statistics.AddEquipShow(1, 3);
        statistics.AddEquipSell(1, 3);
        statistics.AddEquipSelect(1, 4);
        statistics.AddHykesSelect(1, 9);
        Shop::DoMakeHero(1, 600200, 1, 0, 0, 0);
        for (const int32_t wave : {5, 11}) statistics.UpdateWaveData(wave, wave);
        Shop::DoMakeHero(1, 600300, 0, 0, 0, 1);
        statistics.UpdateWaveData(12, 12);
    });
    battle.Play(10);
    battle.Do([&] { Shop::DeleteHero(1, battle.Player(1).heroInBattleSMID[1]); });
    battle.Play(10);
    battle.Do([&] {
        battle.Player(1).equipment_backpack.Add(Shop::CreatEqipment(11));
        const int32_t hero = battle.Player(1).heroInBattleSMID[0];
        Shop::LoadEquipment(1, hero, battle.Player(1).equipment_backpack[0]->smid, -1);
        StatisticsManager::Instance().SetDataWhenBattleResult();
        C2S_SendGVEBattleResult result;
        StatisticsExports::AddTo(result, GameMode::gve, 1);  // in a room for one
        EXPECT_THAT(result.statistics.Keys(), ElementsAre(1, 2));

        const C2S_FightStatistics& fight = result.statistics[1];
        EXPECT_THAT(fight.equips, ElementsAre(C2S_EquipSelectStats{.id = 3, .show = 2, .sell = 1},
                                              C2S_EquipSelectStats{.id = 4, .select = 1}));
        EXPECT_THAT(fight.hykeses, ElementsAre(C2S_HykesSelectStats{.id = 9, .select = 1}));
        EXPECT_THAT(fight.used_hero_ids, ElementsAre(600200, 600300));
        EXPECT_EQ(fight.wave, 12);
        EXPECT_THAT(result.all_wave_heroes[1].hero_ids.Keys(), ElementsAre(5));  // 10 has no heroes
        EXPECT_EQ(result.battle_records[1].battle_record.details.size(), 2u);
        const C2S_GVEHonorStatistics& honor = result.honor_statistics[1];
        EXPECT_EQ(honor.all_hero_list.size(), 2u);
        ASSERT_EQ(honor.final_hero_list.size(), 1u);
        EXPECT_THAT(honor.final_hero_list[0].equip_list, ElementsAre(11));
        EXPECT_THAT(result.player_battle_hero_map[1].hero_use_map.Keys(), ElementsAre(600200));

        C2S_SendGVEBattleResult elsewhere;
        StatisticsExports::AddTo(elsewhere, GameMode::mgve, 1);
        EXPECT_TRUE(elsewhere.player_battle_hero_map[1].hero_use_map.Empty());
    });
}

}  // namespace
}  // namespace game
