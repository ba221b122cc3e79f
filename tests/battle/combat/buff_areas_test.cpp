/*
 * Measures in which frames units gain and lose buffs, and what burns do to their health. Each test
 * has a battle of its own, gives buffs inside battle.Do and then plays on, since a buff, a hit or
 * a removal shows only after further frames. Areas belong to a source id, and removing that source
 * must end the area and take back what it has handed out. The expected frames follow from 30
 * frames a second and from the attack step coming before the buff step.
 */
#include <gmock/gmock.h>

#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/physics/mutlt_phyics_manager.h"
#include "battle/commands/heroes/hero_field.h"
#include "battle/triggers/trigger_game_manager.h"
#include "tests/battle/combat/hero_on_pad.h"

// What buffs of a whole area, burns and triggers do to units on the field.
namespace game {
namespace {

using engine::Fixed;
using ::testing::ElementsAre;
using ::testing::Pair;
using enum TriggerBuffType;

// Just an id to give and remove buffs by; no unit is made for it.
constexpr int32_t caster = 900001;

// Whether a buff was found is ignored: a missing one reads as 0, so this cannot tell it from a
// buff worth 0.
Fixed Value(const TestBattle& battle, int32_t target, TriggerBuffType type) {
    return battle.Do([&] {
        Fixed value;
        BuffManagerV2::Instance().GetBuffValue(target, type, value);
        return value;
    });
}
// The frames in which the buff comes and goes.
std::vector<std::pair<int32_t, Fixed>> ChangesIn(int32_t frames, TestBattle& battle, int32_t target,
                                                 TriggerBuffType type) {
    std::vector<std::pair<int32_t, Fixed>> changes;
    // The value at the start is only compared with, so a buff that is already there is not listed.
    Fixed last = Value(battle, target, type);
    for (int32_t i = 0; i < frames; ++i) {
        battle.Play(1);
        const Fixed value = Value(battle, target, type);
        // The frame noted is the first one after which the new value can be read.
        if (value != last) changes.emplace_back(battle.Frame(), value);
        last = value;
    }
    return changes;
}

TEST(BuffAreas, SlowWhoeverIsInside) {
    TestBattle battle;
    // It has 1.25 units to walk to the edge, about 38 frames, and then 3.5 units at half speed,
    // 210 frames. That puts the changes near frames 40 and 249, and 270 frames cover both.
    const int32_t enemy = battle.MakeEnemy("e1");
    battle.Do([] {
        // With is_watch the area goes on looking for units that enter or leave. Without it, an
        // enemy still outside would never be slowed.
        BuffManagerV2::Instance().AddRangeBuff({.player_session_id = 1,
                                                .source_id = caster,
                                                .is_watch = true,
                                                .buff_type = slow_move_speed,
                                                .buff_value = 50,
                                                .range = -1,
                                                .pos = {3, 0}});
    });
    // It walks a map unit a second, half as much inside: from 3 - 1.75 to 3 + 1.75.
    EXPECT_THAT(ChangesIn(270, battle, enemy, slow_move_speed), ElementsAre(Pair(40, 50), Pair(249, 0)));

    const int32_t next = battle.MakeEnemy("e1");
    // Long enough to cross the edge, but far too short to leave again.
    battle.Play(50);
    EXPECT_EQ(Value(battle, next, slow_move_speed), 50);
    battle.Do([] { TriggerGameManager::Instance().RemoveSourceDB(caster); });
    battle.Play(2);  // the area hears of it in the first frame, and takes its buffs back
    EXPECT_EQ(Value(battle, next, slow_move_speed), 0);
    const int32_t last = battle.MakeEnemy("e1");
    // At full speed 60 frames bring it 2 units far, well inside the old area, so a value of 0
    // means that the area itself is gone.
    battle.Play(60);
    EXPECT_EQ(Value(battle, last, slow_move_speed), 0);
}

TEST(BuffAreas, StrengthenHeroesWhoComeIntoThem) {
    HeroOnPad battle(600100);  // at (3, 1); the other pad is at (5, 1)
    // Each area gives a buff of another type, so the types found on a hero tell which areas have
    // reached it. All are centred on the other pad, 2 units from the first hero.
    const auto add = [&](bool is_watch, Fixed range, TriggerBuffType type) {
        battle.Do([&] {
            BuffManagerV2::Instance().AddRangeBuff({.player_session_id = 1,
                                                    .source_id = caster,
                                                    .is_watch = is_watch,
                                                    .buff_type = type,
                                                    .buff_value = 5,
                                                    .range = range,
                                                    .pos = {5, 1},
                                                    .skill_target_is_hero = true});
        });
    };
    // A range of 2 just reaches the first hero, so the edge counts as inside; a range of 1 does
    // not.
    add(true, 2, add_attack);
    add(true, 1, add_strength);
    // Areas that do not watch serve only those who are there at the start. The one of range 1
    // finds nobody and stays without effect, even when a hero comes to its centre later.
    add(false, 2, add_agility);
    add(false, 1, add_mp_limit);
    // For heroes a range of -1 reaches at least the 2 units to the first one.
    add(false, -1, add_mp_recovery);
    // The areas that do not watch must have made their choice before the second hero arrives.
    battle.Play(10);
    const int32_t other = battle.Do([] { return InGameShopManager::DoMakeHero(1, 600300, 0, 0, 0, 1); });
    battle.Play(5);
    const auto buffs_of = [&](int32_t smid) {
        return battle.Do([&] {
            BuffManagerV2::AllBuffs all;
            BuffManagerV2::Instance().GetAllBuff(smid, all);
            std::vector<TriggerBuffType> types;
            for (const auto& [type, value] : all) types.push_back(type);
            return types;
        });
    };
    EXPECT_THAT(buffs_of(battle.smid), ElementsAre(add_attack, add_agility, add_mp_recovery));
    EXPECT_THAT(buffs_of(other), ElementsAre(add_attack, add_strength));

    battle.Do([] { TriggerGameManager::Instance().RemoveSourceDB(caster); });
    battle.Play(2);
    // Also the buffs of areas that do not watch go with their source.
    EXPECT_THAT(buffs_of(battle.smid), ElementsAre());
    EXPECT_THAT(buffs_of(other), ElementsAre());
}

TEST(Burns, HurtEverySecond) {
    TestBattle battle;
    const int32_t enemy = battle.MakeEnemy("boss");
    const auto burn = [&](Fixed damage) {
        battle.Do([&] {
            BuffManagerV2::Instance().AddBurnBuff({.player_session_id = 1,
                                                   .damage = damage,
                                                   .duration = 90,
                                                   .target_smid = enemy,
                                                   .source_id = caster});
        });
    };
    // The frames in which it is hurt, and what is left of it.
    std::vector<std::pair<int32_t, engine::BigInt>> hits;
    // The full health of the boss. It is carried on from one play_to to the next, so no loss
    // between two calls is missed.
    engine::BigInt last = 1000;
    const auto play_to = [&](int32_t frame) {
        while (battle.Frame() < frame) {
            battle.Play(1);
            battle.Do([&] {
                const engine::BigInt hp =
                    ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(enemy)->hp;
                if (hp != last) hits.emplace_back(battle.Frame(), hp);
                last = hp;
            });
        }
    };
    play_to(29);
    // Taken up in frame 30, it hurts in every 30th frame from then on. The fraction is dropped:
    // 10.9 takes 10.
    burn(Fixed::Of("10.9"));
    play_to(44);
    // The second burn adds to the first and keeps its rhythm: 15.9 together, so 15 are taken each
    // time. The hit issued in frame 120 is the last, because the next would be due in 150.
    burn(5);  // stronger, and until frame 135
    play_to(60);
    EXPECT_EQ(Value(battle, enemy, TriggerBuffType::burn), Fixed::Of("15.9"));
    play_to(200);
    // A hit is issued in the buff step, and resolved in the next attack step.
    EXPECT_THAT(hits, ElementsAre(Pair(31, 990), Pair(61, 975), Pair(91, 960), Pair(121, 945)));

    hits.clear();
    battle.Do([] {
        // These are put on the one who burns, not on the victim. The percentage comes first: 10 *
        // 1.5 + 3 = 18, which takes 945 to 927 and then 909. The time shrinks from 90 to 59
        // frames, so a burn taken up in 210 ends in 269, just before a third hit would be issued.
        BuffManagerV2& buffs = BuffManagerV2::Instance();
        buffs.AddBuff({.source = 1, .target = caster, .type = add_burn_damage_percentage, .BuffValue = 50});
        buffs.AddBuff({.source = 1, .target = caster, .type = add_burn_damage, .BuffValue = 3});
        buffs.AddBuff({.source = 1, .target = caster, .type = add_burn_damage_time, .BuffValue = -31});
    });
    // The changes to the caster must be in force before it burns anyone.
    play_to(209);
    burn(10);
    // Late enough to show a third hit in frame 271, if there were one.
    play_to(299);
    EXPECT_THAT(hits, ElementsAre(Pair(211, 927), Pair(241, 909)));
}

TEST(Trigger501, StrengthensTheThirdAttack) {
    HeroOnPad battle(600100);
    battle.Play(40);
    const int32_t enemy = battle.MakeEnemy("boss");
    // The enemy is held still next to the hero, so that the attacks go on and can be counted.
    battle.Do([&] {
        GVESoliderData* soldier = GVESoldierSystem::Instance().soldier_data_list.TryGetRefValue(enemy);
        soldier->is_can_move = false;
        ECSDataManager::Instance().unitTransformDataDict.TryGetRefValue(enemy)->Position =
            engine::FixedVec3{3, 0, 0};
    });
    const auto attacks = [&] {
        return battle.WithHero([](const BasicHero& hero) { return hero.attack_count; });
    };
    while (attacks() < 3) {
        // Checked before each frame, so a buff after the first or second attack would be noticed.
        EXPECT_EQ(Value(battle, battle.smid, add_attack), 0);
        battle.Play(1);
    }
    const int32_t third = battle.Frame();
    EXPECT_EQ(Value(battle, battle.smid, add_attack), 50);
    // The buff holds for 90 frames after the third attack and is gone in the 91st, which is the
    // last one played here.
    EXPECT_THAT(ChangesIn(91, battle, battle.smid, add_attack), ElementsAre(Pair(third + 91, 0)));
    while (attacks() < 6) battle.Play(1);
    // The count starts again after the third attack, so the sixth one brings the buff back.
    EXPECT_EQ(Value(battle, battle.smid, add_attack), 50);
    // The hero itself is the source of this buff, and removing it as a source ends the buff before
    // its time.
    battle.Do([&] { TriggerGameManager::Instance().RemoveSourceDB(battle.smid); });
    battle.Play(1);
    EXPECT_EQ(Value(battle, battle.smid, add_attack), 0);
}

}  // namespace
}  // namespace game
