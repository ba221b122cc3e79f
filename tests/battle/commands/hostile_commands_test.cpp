#include <gmock/gmock.h>
#include <random>

#include "battle/commands/equipment/alchemy.h"
#include "battle/commands/equipment/equipment.h"
#include "battle/commands/equipment/equipment_drops.h"
#include "battle/commands/equipment/magic_formations.h"
#include "battle/commands/heroes/hero_field.h"
#include "battle/modes/pvp_random_events.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/managers/heroes/magic_formation_config_manager.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "tests/battle/prologue_battle.h"

namespace game {
namespace {

// What a player has that others might want.
std::vector<int64_t> Belongings(const TestBattle& battle) {
    return battle.Do([] {
        const PlayerInGameVO& player = *PlayerInGameManager::GetPlayer(1);
        std::vector<int64_t> all = {player.gold().Raw(), player.soul().Raw(), player.population,
                                    player.soul_shop_level, player.equipment_key.Count()};
        for (const auto* list : {&player.heroInBattleSMID, &player.hero_backpack, &player.soul_buff_shop}) {
            const auto items = list->GetReadOnlyArray();
            all.insert(all.end(), items.begin(), items.end());
        }
        for (const Equipment& item : player.equipment_backpack.GetReadOnlyArray()) all.push_back(item->smid);
        for (const Anima& anima : player.anima_backpack.GetReadOnlyArray()) all.push_back(anima->sm_id);
        if (player.alchemy) {
            for (const Equipment& item : player.alchemy->alchemy_equipment_backpack.GetReadOnlyArray())
                all.push_back(item->smid);
        }
        for (const int32_t smid : player.heroInBattleSMID.GetReadOnlyArray()) {
            const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
            all.insert(all.end(), {hero->star, hero->ditai_index, hero->equipment_backpack.Count()});
        }
        return all;
    });
}

// Any code, and a few that are none; with what it needs, too little, or far too much. Many small numbers are
// ids of the battle.
std::vector<int32_t> AnyCommand(std::mt19937& random) {
    constexpr int32_t known[] = {-1, 0, 1, 2, 3, 600100, 600200, 2147483647, -2147483647 - 1};
    constexpr int32_t first_codes[] = {0, 0, 0, 0, 300, 400, 500, 900, 10000, -5};
    if (random() % 200 == 0) return {};
    std::vector<int32_t> command = {first_codes[random() % std::size(first_codes)] +
                                    static_cast<int32_t>(random() % 110)};
    if (command[0] == static_cast<int32_t>(FrameSyncActionType::make_enemy)) command[0] = 1;
    for (auto count = random() % 100 == 0 ? 20000 : random() % 6; count > 0; --count) {
        command.push_back(random() % 2 ? known[random() % std::size(known)]
                                       : static_cast<int32_t>(random() % 60));
    }
    return command;
}

// One player sends whatever comes to mind, also in the name of nobody. All clients agree on what it means,
// and nobody else loses anything.
TEST(HostileCommandsUntrusted, TouchNobodyElseInAnyMode) {
    const PrologueTables tables{};
    const TestTable<StoryBattleConfigManager, StoryBattleConfigVO> story{"story_battle_config",
                                                                         R"({"level_info": {"1": {
            "map_key": "m1", "spawns_path": "t1", "hp": 10, "population_limit": 9, "battle_equips": [1, 2]}}})"};
    const TestTable<BossBattleConfigManager, BossBattleConfigVO> pve{
        "boss_battle_config",
        R"({"level_info": {"1": {"map_key": "m1", "spawns_path": "t1", "gold": 500}}})"};
    const auto coop_level = [](std::string_view more) {
        return engine::Concat(R"({"level_info": {"1": {
            "map_key": "m1", "spawns_path": "t1", "gold": 500, "soul": 500, "final_wave_time": 300,
            "population_shop": [{"exp": 99999999, "population_up": 9, "cost": 20, "hero_step": [0, 100, 0, 0]}])",
                              more, R"(}},
            "equipment_gacha_list": [[1, 2, 3, 4], [11], [], [], [], [51, 52]]})");
    };
    const TestTable<GveBattleConfigManager, GveBattleConfigVO> gve{
        "gve_battle_config", coop_level(R"(, "battle_condition_id": -1)")};
    const TestTable<MgveBattleConfigManager, MgveBattleConfigVO> mgve{"mgve_battle_config", coop_level("")};
    const TestTable<EndlessBattleConfigManager, EndlessBattleConfigVO> endless{"endless_battle_config",
                                                                               coop_level(R"(, "hp": 9999)")};
    const TestTable<BSYZBattleConfigManager, BSYZBattleConfigVO> bsyz{"bsyz_battle_config",
                                                                      R"({"level_info": {"1": {
            "map_key": "m1", "spawns_path": "t1", "soul": 500, "hp": 9999,
            "population_shop": [{"exp": 99999999, "population_up": 9, "type": 2, "cost": 20, "hero_step": [0, 100, 0, 0]}]}}})"};
    const TestTable<JSKPBattleConfigManager, JSKPBattleConfigVO> jskp{"jskp_battle_config",
                                                                      R"({"level_info": {"1": {
            "map_key": "m1", "spawns_path": "t1", "gold": 500, "hp": [9999], "population_limit": 9, "total_morale": 9999, "reduce_interval": 99999,
            "phase_vo": [{"max_gold": 500}], "make_enemy_door": [[0]], "make_enemy_interval": [20], "battle_heros": [[600100]], "target_ditai": [[0, 1]],
            "population_shop": [{"exp": 99999999, "hero_step": [100]}]}},
            "enemy_info": {"e1_0": {"count": 2, "interval": 9, "cost": 5}}})"};
    const TestTable<PvpBattleConfigManager, PvpBattleConfigVO> pvp{"pvp_battle_config",
                                                                   R"({"level_info": {"1": {
            "map_key": "m1", "spawns_path": "t1", "gold": 500, "soul": 500, "hp": 9999,
            "angle_and_demon_ready_time": 300, "angle_and_demon_wave_interval": 1,
            "population_shop": [{"exp": 99999999, "population_up": 9, "cost": 20, "hero_step": [0, 100, 0, 0]}]}}})"};
    const TestTable<EndlessLevelCampaignConfigManager, EndlessLevelCampaignConfigVO> alchemy{
        "endless_level_campaign", R"({"alchemy_level": [{}], "alchemy_equip_config": {
            "3": {"id": 3, "value": 3, "quality": 1, "trigger": -1, "hero_config_id": -1}}})"};
    const TestTable<MagicFormationConfigManager, MagicFormationConfigVO> stones{
        "magic_formation", R"({"anima": [{"id": 10, "lv": 0, "index": 1, "type": [0], "value": 20000}]})"};
    const engine::LogCapture log;
    for (const GameMode mode :
         {GameMode::single_prologue, GameMode::gve, GameMode::endless, GameMode::endless_train,
          GameMode::bsyz, GameMode::bsyz_train, GameMode::jskp, GameMode::mgve, GameMode::train,
          GameMode::tutorial, GameMode::story, GameMode::pve, GameMode::tower, GameMode::stone,
          GameMode::pvp_1v1_rank, GameMode::pvp_train, GameMode::angle_and_demon}) {
        TestBattle::Options options{.mode = mode,
                                    .players = 2,
                                    .random_event = static_cast<int32_t>(GameRandomEventType::god_bless),
                                    .spawns = {},
                                    .monsters = {"e1"}};
        TestBattle one(options), other(options);
        for (TestBattle* battle : {&one, &other}) {
            battle->Play(1);
            battle->Do([] {
                const Equipment item = Shop::CreatEqipment(1);
                PlayerInGameVO& player = *PlayerInGameManager::GetPlayer(1);
                player.equipment_backpack.Add(item);
                player.anima_backpack.Add(Shop::CreatAnima(10));
                if (player.alchemy)
                    player.alchemy->alchemy_equipment_backpack.Add(Shop::CreatAlchemyEquipmentVO(3));
                Shop::LoadEquipment(1, Shop::DoMakeHero(1, 600100, 2, 0, 0, 0), item->smid, -1);
                for (const int32_t player : {1, 2}) Shop::DropEquipsByEquipLevel(player, {0, 0, 0, 0}, {});
            });
            battle->Play(95);
        }
        const std::vector<int64_t> before = Belongings(one);
        std::mt19937 random(7);
        for (int32_t round = 0; round < 3000; ++round) {
            const std::vector<int32_t> command = AnyCommand(random);
            constexpr int32_t senders[] = {2, 2, 2, 2, 2, 2, 2, 3, 0, -1};
            const int32_t sender = senders[random() % std::size(senders)];
            for (TestBattle* battle : {&one, &other}) battle->Command(battle->Frame() + 1, sender, {command});
            if (round % 20 != 0) continue;
            one.Play(1);
            other.Play(1);
            ASSERT_EQ(one.Digest(), other.Digest()) << round;
        }
        EXPECT_EQ(Belongings(one), before) << static_cast<int32_t>(mode);
    }
    for (const auto& line : log.Lines()) {
        if (line.level == engine::LogLevel::Error) ADD_FAILURE() << line.message;
    }
}

}  // namespace
}  // namespace game
