#include <gmock/gmock.h>

#include "base/fake_random.h"
#include "base/lazy_state_machine_guid_utils.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/heroes/bench_heroes_commands.h"
#include "battle/commands/heroes/hero_field.h"
#include "battle/commands/player_skill.h"
#include "battle/loop/battle_events.h"
#include "battle/players/player_in_game_manager.h"
#include "config/records/heroes.h"
#include "config/records/maps.h"
#include "engine/core/log.h"
#include "tests/battle/battle_ending.h"
#include "tests/battle/test_battle.h"
#include "tests/support/table_file.h"
#include "tools/pack_content/sample_content.h"

// Whole battles of the sample level, in which heroes defend the pass.
namespace game {
namespace {

using ::testing::ElementsAre;
using ::testing::Pair;

// One blow less than this, and the base falls when nobody defends it.
constexpr int32_t hp = 19;

TestBattle::Options SampleLevel(int32_t star = 1) {
    static const auto map =
        std::make_shared<const BattleMap>(TableOf<MapDataConfigVO>(SampleContent().Resource("map/m1.bytes")));
    static const auto spawns =
        TableOf<BattleSpawnsConfigVO>(SampleContent().Resource("battle_spawns/t1.bytes"));
    TestBattle::Options options{.player = TestBattle::SamplePlayer(hp), .map = map, .spawns = spawns};
    for (const int32_t hero : {600100, 600200}) options.player.battle_array[hero].star = star;
    return options;
}

int32_t HeroIdAt(const TestBattle& battle, int32_t pad) {
    return battle.Do([&] { return PlayerInGameManager::Instance()->GetHeroInBattleSMID(pad); });
}

TEST(HeroBattle, IsWonByTwoHeroesAndLostWithoutThem) {
    const engine::LogCapture log;
    for (const GameMode mode : {GameMode::tower, GameMode::stone}) {
        for (const bool has_heroes : {true, false}) {
            TestBattle::Options options = SampleLevel(3);
            options.mode = mode;
            TestBattle battle(options);
            Ending ending(battle);
            if (has_heroes) {
                battle.Script("1 1 4 600100 0\n1 1 4 600200 1");
                battle.Play(5);
                // One moves to another pad.
                battle.Command(6, 1, command::sell_hero_from_battle(HeroIdAt(battle, 1)));
                battle.Script("7 1 4 600200 3");
                battle.Play(5);
                EXPECT_EQ(HeroIdAt(battle, 1), -1);
                EXPECT_NE(HeroIdAt(battle, 3), -1);
            }
            battle.Script("30 1 309\n31 1 309");
            battle.Play(2000);
            // The boss died on its way: it would have cost five.
            const auto expected = has_heroes ? Pair(ExitGameType::Win, hp) : Pair(ExitGameType::Lose, 0);
            EXPECT_THAT(ending.results, ElementsAre(expected));
        }
    }
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
}

constexpr std::string_view record = "1 1 4 600100 0\n2 1 4 600200 1\n30 1 309";
constexpr int32_t played = 900;
// Of the whole state after these frames, in every build. It changes with the rules and the sample tables, and
// with nothing else: when it does, look whether that was meant.
constexpr uint64_t golden = 5104793189303429676u;

uint64_t DigestAfter(TestBattle::Options options) {
    TestBattle battle(options);
    if (options.missed_frames == 0) battle.Script(record);
    battle.Play(played - options.missed_frames);
    return battle.Digest();
}

TEST(HeroBattle, IsTheSameForEverybody) {
    EXPECT_EQ(DigestAfter(SampleLevel()), golden);

    TestBattle::Options skipped = SampleLevel();
    skipped.game_speed = 30;
    EXPECT_EQ(DigestAfter(skipped), golden) << "nothing shown";

    TestBattle::Options late = SampleLevel();
    late.missed_script = record;
    for (const int32_t missed : {1, 450, played}) {
        late.missed_frames = missed;
        EXPECT_EQ(DigestAfter(late), golden) << "joined after " << missed << " frames";
    }

    TestBattle::Options next = SampleLevel();
    next.world = std::make_shared<engine::World>();
    for (int battle = 1; battle <= 5; ++battle) {
        next.mode = battle % 2 ? GameMode::tower : GameMode::stone;
        const uint64_t digest = DigestAfter(next);
        if (battle % 2 == 0) continue;
        EXPECT_EQ(digest, golden) << "battle " << battle << " of a process";
    }
}

// With all stars he's a dragon.
TEST(HeroBattle, WhoHasTurnedComesBackToTheHandAsHimself) {
    constexpr int32_t himself = 603200, dragon = 610200;
    for (const GameMode mode : {GameMode::tower, GameMode::stone, GameMode::story}) {
        const engine::LogCapture log;
        TestBattle::Options options = SampleLevel();
        options.mode = mode;
        options.player.battle_array[himself] = {.id = himself, .star = 4};
        options.room_player.gve_hero_list[himself].id = himself;
        TestBattle battle(options);
        const auto skin_at = [&](int32_t pad) {
            const auto hero = BasicHeroManager::Instance().GetHero(HeroIdAt(battle, pad));
            return hero ? hero->skin_id : -1;
        };
        const auto in_hand = [&] {
            return battle.Do(
                [&] { return PlayerInGameManager::GetPlayer(1)->hero_backpack.Contains(himself); });
        };
        battle.Script("1 1 4 603200 0");
        battle.Play(10);
        EXPECT_EQ(battle.Do([&] { return skin_at(0); }), dragon);
        EXPECT_FALSE(in_hand());
        battle.Command(12, 1, command::sell_hero_from_battle(HeroIdAt(battle, 0)));
        battle.Play(5);
        EXPECT_EQ(battle.Do([&] { return skin_at(0); }), -1);
        EXPECT_TRUE(in_hand());
        EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
    }
}

TEST(HeroBattle, WhoHasTurnedIsCopiedAsHimself) {
    constexpr int32_t himself = 603200, dragon = 610200;
    TestBattle battle({.mode = GameMode::gve});
    battle.Play(5);
    battle.Do([&] {
        PlayerInGameVO& player = *PlayerInGameManager::GetPlayer(1);
        InGameShopManager::DoMakeHero(1, dragon, 4, 0, 0, 0);
        static PlayerSkillLvUpVO copies_one;
        copies_one.number = 1;
        player.player_skill.skill_id = 1;
        player.player_skill.skill_type = static_cast<int32_t>(PlayerSkillVO::SKILL_TYPE::FU_ZHI);
        player.player_skill.playerSkillLvUpVO = &copies_one;
        EXPECT_EQ(InGameShopManager::PlayerUseSkill(1, 1, -1, 0), Refusal::none);
        EXPECT_EQ(player.hero_backpack[0], himself);
    });
}

// What the texts of the collection tell.
TEST(HeroBattle, HasTheBonusesOfCollectedSuits) {
    using Buff = TriggerBuffType;
    struct {
        std::vector<int32_t> pieces;
        int32_t damage, speed;
    } const cases[] = {{{2000001, 2000003}, 0, 0},
                       {{2000001, 2000002}, 2, 0},
                       {{2000003, 2000004, 2000005}, 0, 10},
                       {{2000001, 2000002, 2000003, 2000004, 2000005, 2000006}, 2, 20}};
    for (const auto& collected : cases) {
        const engine::LogCapture log;
        TestBattle::Options options = SampleLevel();
        options.mode = GameMode::story;
        S2C_BattleHeroInfo& hero = options.room_player.gve_hero_list[600100];
        for (const int32_t piece : collected.pieces)
            hero.hero_equip_additions.push_back({.id = piece, .trigger_id = -1});
        TestBattle battle(options);
        battle.Script("1 1 4 600100 0");
        battle.Play(5);
        const int32_t smid = HeroIdAt(battle, 0);
        const auto bonus = [&](Buff type) {
            engine::Fixed value;
            battle.Do([&] { BuffManagerV2::Instance().GetBuffValue(smid, type, value); });
            return value.ToInt();
        };
        EXPECT_EQ(bonus(Buff::add_final_damage_percentage), collected.damage);
        EXPECT_EQ(bonus(Buff::add_attack_speed), collected.speed);
        EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
    }
}

// Screens read the heroes and ask where others might go, while they fight.
TEST(HeroBattleThreads, GoesOnBesideTheScreens) {
    const engine::LogCapture log;  // a card may have left the hand when they ask
    TestBattle::Options options = SampleLevel();
    options.has_thread = true;
    TestBattle battle(options);
    battle.Script(record);
    int64_t seen = 0;
    battle.Play(played, [&] {
        const PlayerInGameManager& players = *PlayerInGameManager::Instance();
        for (const int32_t skin_id : players.GetPlayer(1)->hero_backpack.GetReadOnlyArray()) {
            seen += players.IsCanGotoBattle(1, skin_id, 2, true);
        }
        for (const int32_t smid : BasicHeroManager::Instance().GetHeroes()) {
            const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
            if (!hero) continue;
            seen += hero->GetPower() + hero->current_mp().ToInt() + hero->hero_pos->x.ToInt();
            seen += hero->attack.Get() > 0 && hero->CurrentStateName() != "empty";
        }
    });
    EXPECT_GT(seen, 0);
    EXPECT_EQ(battle.Digest(), golden);
}

TEST(HeroBattleUntrusted, HostileCommandsChangeNothing) {
    const engine::LogCapture log;
    TestBattle::Options options = SampleLevel();
    options.players = 2;
    TestBattle attacked(options), quiet(options);
    for (TestBattle* battle : {&attacked, &quiet}) {
        battle->Script("1 1 4 600100 0\n2 1 4 600200 1\n3 1 309");
        battle->Play(100);
    }
    const int32_t hero = HeroIdAt(attacked, 0);
    // The other player names the first one's hero, and what does not exist.
    const std::vector<std::vector<int32_t>> arguments = {
        {},
        {hero},
        {hero, 0, 0, 0},
        {hero, 1, -1},
        {600100, 0},  // taken
        {600100, -1},
        {600100, 4},
        {600300, 2},
        {-1, 2},
        {2147483647, 2147483647, 2147483647, 2147483647},
        {-2147483647 - 1, -2147483647 - 1, -2147483647 - 1, -2147483647 - 1},
    };
    const auto counters = [](const TestBattle& battle) {
        return battle.Do([] {
            return std::pair(tolvi::FakeRandom::index(), tolvi::LazyStateMachineGuidUtils::CurrentGuid());
        });
    };
    for (int32_t code = -1; code <= 1100; ++code) {
        for (const std::vector<int32_t>& args : arguments) {
            std::vector<int32_t> command = {code};
            command.insert(command.end(), args.begin(), args.end());
            for (const int32_t session_id : {2, 3, -1}) {
                attacked.Command(attacked.Frame() + 1, session_id, {command});
            }
        }
        if (code % 50 != 0) continue;
        attacked.Play(1);
        quiet.Play(1);
        ASSERT_EQ(attacked.Digest(), quiet.Digest()) << "codes up to " << code;
        ASSERT_EQ(counters(attacked), counters(quiet));
    }
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
}

}  // namespace
}  // namespace game
