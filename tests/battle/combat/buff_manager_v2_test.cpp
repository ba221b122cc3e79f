/*
 * Checks how buffs are added up, how long they last and who may read them. Adding or removing only
 * leaves a request, which the next buff step carries out, so each test plays a frame before it
 * reads a total. Totals are kept for a target and a type, while the source decides about bounds
 * and removal. Most ids here belong to no unit, so nothing else in the battle changes their buffs.
 * The last test compares the digests of two battles to show that reading from outside changes
 * nothing.
 */
#include "battle/combat/buffs/buff_manager_v2.h"

#include <gmock/gmock.h>
#include <tuple>

#include "base/lazy_state_machine_guid_utils.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/run_in_battle.h"
#include "battle/triggers/trigger_game_manager.h"
#include "engine/core/log.h"
#include "tests/battle/test_battle.h"

namespace game {
namespace {

using engine::Fixed;
using ::testing::ElementsAre;
using ::testing::Pair;
using enum TriggerBuffType;

// Ids that nobody else has.
constexpr int32_t giver = 900001, other_giver = 900002, taker = 900003;

// A buff that names no type is an add_attack, which is why the tests mostly ask for that one.
void AddBuff(const TestBattle& battle, AddBuffVO buff) {
    battle.Do([&] { BuffManagerV2::Instance().AddBuff(buff); });
}
// -999 without such a buff.
Fixed BuffOrNone(const TestBattle& battle, int32_t target, TriggerBuffType type) {
    // The mark is needed because 0 could also be the total of real buffs.
    return battle.Do([&] {
        Fixed value;
        return BuffManagerV2::Instance().GetBuffValue(target, type, value) ? value : Fixed(-999);
    });
}

TEST(BuffManagerV2, BuffsOfATypeCountTogether) {
    struct Case {
        const char* what;
        std::vector<AddBuffVO> buffs;
        Fixed total;
    };
    // Buffs without an override id are summed, and each override id adds its largest: 5 + 7 +
    // max(4, 9) = 21. A bound holds for the sum of one source: 40 + 30 is cut to 50, and the 30 of
    // the other source makes 80. In the last case the first buff has an override id, so the second
    // is compared with it too: 7, not 12.
    const Case cases[] = {
        {"those without an override id add up",
         {{.source = giver, .BuffValue = 5}, {.source = other_giver, .BuffValue = 7}},
         12},
        {"also of one source", {{.source = giver, .BuffValue = 5}, {.source = giver, .BuffValue = 7}}, 12},
        {"of the same override id the largest counts",
         {{.source = giver, .BuffValue = 10, .override_id = 3},
          {.source = giver, .BuffValue = 30, .override_id = 3},
          {.source = other_giver, .BuffValue = 20, .override_id = 3}},
         30},
        {"different ones add up",
         {{.source = giver, .BuffValue = 5},
          {.source = other_giver, .BuffValue = 7},
          {.source = giver, .BuffValue = 4, .override_id = 3},
          {.source = other_giver, .BuffValue = 9, .override_id = 3}},
         21},
        {"a bound is for all buffs of one source",
         {{.source = giver, .BuffValue = 40, .max = 50},
          {.source = giver, .BuffValue = 30, .max = 50},
          {.source = other_giver, .BuffValue = 30}},
         80},
        {"from below, too", {{.source = giver, .BuffValue = 3, .min = 10}}, 10},
        {"the first one decides how they count",
         {{.source = giver, .BuffValue = 5, .override_id = 0}, {.source = giver, .BuffValue = 7}},
         7},
    };
    for (const Case& one : cases) {
        // A battle for each case, as all of them use the same target.
        TestBattle battle;
        for (AddBuffVO buff : one.buffs) {
            // The loop works on copies, because the table is constant and leaves the target open.
            buff.target = taker;
            AddBuff(battle, buff);
        }
        EXPECT_EQ(BuffOrNone(battle, taker, add_attack), -999) << "not before the buff step";
        battle.Play(1);
        EXPECT_EQ(BuffOrNone(battle, taker, add_attack), one.total) << one.what;
        // Neither another type nor the giver of the buffs may be touched.
        EXPECT_EQ(BuffOrNone(battle, taker, add_strength), -999);
        EXPECT_EQ(BuffOrNone(battle, giver, add_attack), -999);
    }
}

TEST(BuffManagerV2, EachBuffEndsByItself) {
    TestBattle battle;
    battle.Play(9);
    // Both share an override id, so only the 30 shows while the 10 runs out underneath.
    AddBuff(battle, {.source = giver, .target = taker, .BuffValue = 10, .duration = 45, .override_id = 3});
    AddBuff(battle, {.source = giver, .target = taker, .BuffValue = 30, .duration = 90, .override_id = 3});
    AddBuff(battle, {.source = giver, .target = taker, .type = dizzy, .BuffValue = 1, .duration = 90});
    // If the value is already another one at the start, this returns the current frame, which the
    // check below would report.
    const auto first_frame_without = [&](TriggerBuffType type, Fixed value) {
        while (BuffOrNone(battle, taker, type) == value) battle.Play(1);
        return battle.Frame();
    };
    battle.Play(1);
    // The buffs were taken up in this frame, and their durations count from here: 10 + 45 = 55 and
    // 10 + 90 = 100.
    ASSERT_EQ(battle.Frame(), 10);
    // Now the shorter one has ended in frame 55, and must not have taken the longer one with it.
    battle.Play(60);
    // Their time is up in frame 100, and the next buff step takes them away.
    EXPECT_EQ(first_frame_without(add_attack, 30), 101);
    // Nothing is left of the shorter buff that could show again.
    EXPECT_EQ(BuffOrNone(battle, taker, add_attack), -999);
    EXPECT_EQ(BuffOrNone(battle, taker, dizzy), -999);
}

TEST(BuffManagerV2, BuffsGoWithEitherEnd) {
    TestBattle battle;
    std::vector<std::tuple<int32_t, int32_t, Fixed, bool>> heard;
    battle.Do([&] {
        BuffManagerV2::Instance().RegisterBuffEvent(
            add_attack, BuffManagerV2::BuffEvent([&](int32_t source, int32_t target, Fixed value, bool gone) {
                heard.emplace_back(source, target, value, gone);
                Fixed total;
                // Each target here has buffs of one source only, so the last event for it must
                // find no total at all.
                const bool has_any = BuffManagerV2::Instance().GetBuffValue(target, add_attack, total);
                EXPECT_EQ(has_any, !gone) << "the totals are right by then";
            }));
    });
    const auto give_all = [&] {
        // Given twice to show that a pair of source and target is announced once, with the value
        // of its first buff, though the total is 2.
        for (int i = 0; i < 2; ++i) {
            AddBuff(battle, {.source = giver, .target = taker, .BuffValue = 1});
            AddBuff(battle, {.source = taker, .target = other_giver, .BuffValue = 2});
        }
        battle.Play(1);
        EXPECT_EQ(BuffOrNone(battle, taker, add_attack), 2);
        EXPECT_THAT(heard, ElementsAre(std::tuple(giver, taker, Fixed(1), false),
                                       std::tuple(taker, other_giver, Fixed(2), false)));
        heard.clear();
    };
    give_all();
    // Taker is the target of one pair and the source of the other, so this must end both.
    battle.Do([] { TriggerGameManager::Instance().RemoveSourceDB(taker); });
    battle.Play(1);
    // One event for each pair, now with the sum of its buffs: 1 + 1 and 2 + 2.
    EXPECT_THAT(heard, ElementsAre(std::tuple(giver, taker, Fixed(2), true),
                                   std::tuple(taker, other_giver, Fixed(4), true)));
    heard.clear();

    give_all();
    // The target comes first, then the source. Only this pair ends; what taker has given to others
    // stays.
    battle.Do([] { BuffManagerV2::Instance().RemoveBuff(taker, giver); });
    battle.Play(1);
    EXPECT_EQ(BuffOrNone(battle, taker, add_attack), -999);
    EXPECT_EQ(BuffOrNone(battle, other_giver, add_attack), 4);
}

TEST(BuffManagerV2, TellsAllBuffsOfAUnitAndOfAPair) {
    TestBattle battle;
    AddBuff(battle, {.source = giver, .target = taker, .BuffValue = 1});
    AddBuff(battle, {.source = other_giver, .target = taker, .BuffValue = 2});
    AddBuff(battle,
            {.source = other_giver, .target = taker, .type = dizzy, .BuffValue = 1, .override_id = 7});
    AddBuff(battle, {.source = taker, .target = giver, .type = burn, .BuffValue = 9});
    battle.Play(1);
    battle.Do([] {
        const BuffManagerV2& buffs = BuffManagerV2::Instance();
        BuffManagerV2::AllBuffs all;
        EXPECT_TRUE(buffs.GetAllBuff(taker, all));
        // Over all sources: 1 + 2 for the attack.
        EXPECT_THAT(all, ElementsAre(Pair(add_attack, 3), Pair(dizzy, 1)));
        EXPECT_TRUE(buffs.GetAllBuff(taker, giver, all));
        // For a pair both directions count: the attack goes from giver to taker, the burn from
        // taker to giver. What other_giver gave is left out.
        EXPECT_THAT(all, ElementsAre(Pair(add_attack, 1), Pair(burn, 9)));
        // A pair without buffs empties the result, which still holds those of the call before.
        EXPECT_FALSE(buffs.GetAllBuff(giver, other_giver, all));
        EXPECT_TRUE(all.empty());
    });
}

TEST(BuffManagerV2, EveryBuffTakesAnIdInItsStep) {
    TestBattle battle;
    const auto ids = [&] {
        return battle.Do([] {
            // The counter of ids handed out to buffs so far.
            return tolvi::LazyStateMachineGuidUtils::CurrentTypeSave()
                [tolvi::GUID_TYPE_DEFINE::GUID_TYPE_BUFF_MANAGER];
        });
    };
    const int32_t before = ids();
    for (int i = 0; i < 3; ++i) AddBuff(battle, {.source = giver, .target = taker, .BuffValue = 1});
    // Waiting buffs have no id yet.
    EXPECT_EQ(ids(), before);
    battle.Play(1);
    // One id for each buff, even if source, target and type are the same.
    EXPECT_EQ(ids(), before + 3);
}

TEST(BuffManagerV2, RefusesWhatIsBannedAndWhatComesOutsideABattle) {
    TestBattle battle;
    battle.Do([] {
        BuffManagerV2& buffs = BuffManagerV2::Instance();
        // From here until Init the manager counts as outside a battle and drops what it is given,
        // so the attack buff below must not turn up later.
        buffs.Clear();
        buffs.AddBuff({.source = giver, .target = taker, .BuffValue = 1});
        // The list names the banned types. The ban must also hold for AddBurnBuff, which does not
        // go through AddBuff here.
        buffs.Init({static_cast<int32_t>(burn)});
        buffs.AddBurnBuff({.damage = 5, .duration = 30, .target_smid = taker, .source_id = giver});
        buffs.AddBuff({.source = giver, .target = taker, .type = dizzy, .BuffValue = 1});
    });
    battle.Play(1);
    EXPECT_EQ(BuffOrNone(battle, taker, add_attack), -999);
    EXPECT_EQ(BuffOrNone(battle, taker, burn), -999);
    EXPECT_EQ(BuffOrNone(battle, taker, dizzy), 1);
    // With the battle the buffs end as well, though this one has not been removed.
    battle.Stop();
    EXPECT_EQ(BuffOrNone(battle, taker, dizzy), -999);
}

TEST(BuffManagerV2, ASlowedEnemyWalksSlowerUntilTheBuffEnds) {
    TestBattle battle;
    const int32_t enemy = battle.MakeEnemy("e1");
    std::vector<int32_t> slow_frames;
    battle.Play(9);
    AddBuff(battle,
            {.source = giver, .target = enemy, .type = slow_move_speed, .BuffValue = 50, .duration = 30});
    // Runs past frame 41, so that a buff that stays too long would be noticed.
    while (battle.Frame() < 50) {
        battle.Play(1);
        const Fixed part = battle.Do([&] {
            return GVESoldierSystem::Instance().soldier_data_list.TryGetRefValue(enemy)->speed_precent.Get();
        });
        // A slowdown of 50 leaves half the speed.
        if (part == Fixed::Of("0.5")) slow_frames.push_back(battle.Frame());
    }
    // Enemies walk before the buff step: one that ends in frame 40 still slows them in 41.
    ASSERT_EQ(slow_frames.size(), 31u);
    // Taken up in the buff step of frame 10, after the enemies have walked, it first slows them in
    // 11.
    EXPECT_EQ(slow_frames.front(), 11);
    EXPECT_EQ(slow_frames.back(), 41);
}

// Each buff lasts three frames, and now and then all of one source go.
void ChangeBuffsAllTheTime(const TestBattle& battle) {
    battle.Do([] {
        RunInBattle([] {
            for (int32_t frame = 2; frame < 200; ++frame) {
                // All changes are tied to frames in advance, so two battles make them at the same
                // point however their threads run. The frame is captured by value because the loop
                // is long over when the action runs.
                DelayFrameManager::Instance().AddAction(frame, [frame] {
                    BuffManagerV2& buffs = BuffManagerV2::Instance();
                    // The remainder switches between giver and other_giver, whose ids follow each
                    // other, so the removals below hit only one of two sources.
                    buffs.AddBuff(
                        {.source = giver + frame % 2, .target = taker, .BuffValue = 10, .duration = 3});
                    if (frame % 7 == 0) buffs.RemoveBuff(giver);
                });
            }
        });
    });
}

TEST(BuffManagerV2Threads, ScreensReadTotalsWhileTheyChange) {
    // The same battle twice, but only the second runs on a thread and is read meanwhile.
    TestBattle quiet, watched({.has_thread = true});
    ChangeBuffsAllTheTime(quiet);
    ChangeBuffsAllTheTime(watched);
    ASSERT_EQ(watched.Digest(), quiet.Digest());  // it has heard of it
    quiet.Play(200);
    watched.Play(200, [] {
        Fixed value;
        BuffManagerV2::AllBuffs all;
        // Each buff is worth 10, so a total is either missing or at least 10. A smaller one would
        // have been read in the middle of a change.
        if (BuffManagerV2::Instance().GetBuffValue(taker, add_attack, value)) {
            EXPECT_GE(value, 10);
        }
        BuffManagerV2::Instance().GetAllBuff(taker, all);
        BuffManagerV2::Instance().GetAllBuff(giver, taker, all);
    });
    // Equal digests show that neither the thread nor the reading has changed the course of the
    // battle.
    EXPECT_EQ(watched.Digest(), quiet.Digest());
}

}  // namespace
}  // namespace game
