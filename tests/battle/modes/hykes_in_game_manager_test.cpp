#include "battle/modes/hykes_in_game_manager.h"

#include <gmock/gmock.h>

#include "battle/commands/heroes/bench_heroes_commands.h"
#include "battle/commands/heroes/hero_shop_commands.h"
#include "battle/commands/soul_shop_commands.h"
#include "config/managers/battles/hykes_config_manager.h"
#include "tests/battle/prologue_battle.h"
#include "tests/battle/triggers/trigger_graphs.h"

namespace game {
namespace {

using ::testing::ElementsAre;
using ::testing::SizeIs;

HykesInGameManager& Perks() {
    return HykesInGameManager::Instance();
}
std::vector<int32_t> Items(const tolvi::FixedArray<int32_t>& list) {
    return {list.begin(), list.end()};
}

class Hykes : public TriggerGraphs {
  protected:
    Hykes() { LoadPipeline(R"("start": {"HeroNormalAttackViewModel": {}})"); }

    const PrologueTables tables{};
    const TestTable<HykesConfigManager, HykesConfigVO> hykes{"hykes_config", R"({
        "hykes_config": {
            "1": {"id": 1, "trigger_id": [1]}, "2": {"id": 2, "trigger_id": [1, 8]}, "3": {"id": 3},
            "4": {"id": 4, "trigger_id": [1]}, "5": {"id": 5, "trigger_id": [1]}},
        "tutorial_hykes_gacha_list": [[1, 2, 3, 4], [5]],
        "tutorial_hykes_wave_dict": {"1_2": {"wave_id": "1_2", "percent": [100]},
                                     "1_3": {"wave_id": "1_3", "percent": [100]}}})"};
};

TEST_F(Hykes, AreOfferedAfterSomeWaves) {
    TestBattle::Options options;
    options.spawns = {};
    PrologueBattle battle(options);
    const auto offer = [&] { return battle.Do([] { return Items(Perks().GetCurrentSelectingHykes(1)); }); };
    battle.Do([] { Perks().SetWave(1); });
    EXPECT_THAT(offer(), SizeIs(0));
    battle.Do([] { Perks().SetWave(2); });
    const std::vector<int32_t> first = offer();
    EXPECT_THAT(first, SizeIs(3));
    battle.Do([&] {
        Perks().SetWave(2);
        EXPECT_EQ(offer(), first);
        EXPECT_EQ(Perks().ChooseHykes(1, 5), Refusal::not_on_offer);
        EXPECT_EQ(Perks().ChooseHykes(2, first[0]), Refusal::no_such_player);
        EXPECT_EQ(Perks().ChooseHykes(1, first[0]), Refusal::none);
        EXPECT_EQ(Perks().ChooseHykes(1, first[1]), Refusal::not_on_offer);
        EXPECT_THAT(Items(Perks().GetHykesIdList(1)), ElementsAre(first[0]));
    });
    // Whoever does not choose gets one of them half a minute later.
    battle.Do([] { Perks().SetWave(3); });
    const std::vector<int32_t> second = offer();
    EXPECT_THAT(second, ::testing::Not(::testing::Contains(first[0])));
    battle.Play(899);
    EXPECT_EQ(offer(), second);
    battle.Play(1);
    EXPECT_THAT(offer(), SizeIs(0));
    EXPECT_EQ(battle.Do([] { return Perks().HykesCount(1); }), 2);
}

TEST_F(Hykes, BuffsChangeTheOffer) {
    PrologueBattle battle({.players = 3});
    battle.GiveBuff(TriggerBuffType::ban_hykes, 1, 1);
    battle.GiveBuff(TriggerBuffType::add_hykes_select_num, 5, 2);
    battle.GiveBuff(TriggerBuffType::hykes_force_color, 1, 3);
    battle.Do([] {
        Perks().SetWave(2);
        EXPECT_THAT(Items(Perks().GetCurrentSelectingHykes(1)), SizeIs(0));
        EXPECT_THAT(Items(Perks().GetCurrentSelectingHykes(2)), SizeIs(4));
        EXPECT_THAT(Items(Perks().GetCurrentSelectingHykes(3)), ElementsAre(5));
    });
}

TEST_F(Hykes, BringTheirTriggersAndTakeThemAway) {
    S2C_TowerBattlePlayerInfo climber = TestBattle::SamplePlayer();
    climber.buffs = {2, 4711};
    TestBattle battle({.player = climber});
    battle.Do([] {
        const PlayerInGameVO& player = *PlayerInGameManager::GetPlayer(1);
        EXPECT_THAT(Items(Perks().GetHykesIdList(1)), ElementsAre(2, 4711));
        EXPECT_NE(player.GetHykesTriggerSmid(2), -1);
        EXPECT_THAT(Items(player.key_enemy_trigger_list.GetReadOnlyArray()), ElementsAre(8));
        EXPECT_EQ(Perks().TrainChooseHykes(1, 2), Refusal::already_there);
        EXPECT_EQ(Perks().TrainHykesClear(1), Refusal::none);
        EXPECT_EQ(player.GetHykesTriggerSmid(2), -1);
        EXPECT_EQ(Perks().TrainChooseHykes(1, 2), Refusal::none);
    });
}

class ShopThreads : public Hykes {};

// Two players buy what they can, while the screens read all of it.
TEST_F(ShopThreads, SellBesideTheScreens) {
    const TestBattle::Options options{.players = 2};
    TestBattle::Options beside_screens = options;
    beside_screens.has_thread = true;
    PrologueBattle battle(beside_screens), alone(options);
    int64_t seen = 0;
    const auto draw = [&] {
        const PlayerInGameManager* players = PlayerInGameManager::Instance();
        for (const int32_t session_id : {1, 2}) {
            const PlayerInGameVO* player = players->GetPlayer(session_id);
            for (const HeroShopVO& hero : player->hero_shop.GetReadOnlyArray()) seen += hero.hero_skin_id;
            for (const SoulBuffVO& buff : player->soul_buff.GetReadOnlyArray()) seen += buff.soul_buff_count;
            for (const int32_t hero : player->hero_backpack.GetReadOnlyArray()) seen += hero;
            seen +=
                Items(Perks().GetCurrentSelectingHykes(session_id)).size() + player->need_heros.Get()->size();
            seen += player->gold().ToInt() + player->soul().ToInt() + player->population + player->power();
        }
        for (const Equipment& item : players->black_store.items.GetReadOnlyArray())
            seen += item ? item->smid : 0;
    };
    for (PrologueBattle* one : {&battle, &alone}) {
        for (const int32_t player : {1, 2}) {
            for (int32_t frame = 2; frame < 400; frame += 9) {
                one->Command(frame, player, command::refresh_hero_shop(false, false));
                one->Command(frame + 1, player, command::buy_hero_shop(600200));
                one->Command(frame + 2, player, command::shangzhen_from_backpack(0, 0));
                one->Command(frame + 3, player, command::refresh_soul_shop());
                one->Command(frame + 4, player, command::buy_soul_buff(0));
                one->Command(frame + 5, player, command::population_level_up());
                one->Command(frame + 6, player, command::update_need_hero(600100 + frame % 3 * 100));
            }
        }
    }
    for (TestBattle* one : {&battle, &alone}) one->Play(1);
    for (int i = 0; i < 8; ++i) {
        battle.Play(50, draw);
        alone.Play(50);
        ASSERT_EQ(battle.Digest(), alone.Digest());
    }
    EXPECT_GT(seen, 0);
    battle.Do([] { EXPECT_GT(PlayerInGameManager::GetPlayer(1)->heroInBattleSMID.Count(), 0); });
}

}  // namespace
}  // namespace game
