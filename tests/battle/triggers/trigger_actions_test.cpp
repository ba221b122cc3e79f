/*
 * Runs action nodes of the trigger graphs inside battles and checks what they change on heroes,
 * enemies, buffs, cards and items. A test loads a table in which skill action 1 leads from its
 * "cast" node to the node under test, dispatches that action with a hero and an enemy, plays some
 * frames and turns the state into text to compare. The tables belong to shared managers, so a
 * later load replaces what an earlier one set. Other tests stop running emitters by a second
 * action and hand out cards and equipment in a prologue battle.
 */
#include <algorithm>
#include <gtest/gtest.h>
#include <string>

#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/combat/soldiers/summon_solider_system.h"
#include "battle/commands/heroes/hero_field.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "tests/battle/prologue_battle.h"
#include "tests/battle/test_battle.h"
#include "tests/battle/test_tables.h"
#include "tests/battle/triggers/trigger_graphs.h"

namespace game {
namespace {

using engine::Concat;

// Hero 600100 rests on pad 0, at (3, 1), and a boss with 1000 health stands near it.
class Scene : public TestBattle {
  public:
    // The hero is made first and gets 40 frames before the enemy appears, so that it is at rest
    // when a case begins. Both ids are set only here, so the accessors below must not be used
    // before these steps.
    explicit Scene(GameMode mode) : TestBattle({.mode = mode}) {
        Play(1);
        // The 2 is the star of the hero: the cases expect "star 2" while it is untouched and "star
        // 1" after one star is taken off.
        hero = Do([] { return Shop::DoMakeHero(1, 600100, 2, 0, 0, 0); });
        Play(40);
        enemy = MakeEnemy("boss");
        // The enemy is kept from walking and put at x 4, z 1, which is 1 away from the hero. The
        // point "near" of the cases, (4, 0.5), is 0.5 from the enemy and about 1.1 from the hero,
        // so a range of 4 covers both.
        Do([&] {
            Hero().is_ready_to_kill_angel_and_demons = true;
            Soldier().is_can_move = false;
            ECSDataManager::Instance().unitTransformDataDict.TryGetRefValue(enemy)->Position =
                engine::FixedVec3{4, 0, 1};
        });
        Play(3);
    }

    // These accessors look their object up at each call and dereference it at once, so it must
    // still exist. A case that deletes the hero has to look at the pad instead.
    BasicHero& Hero() const { return *BasicHeroManager::Instance().GetHero(hero); }
    PlayerInGameVO& Player() const { return *PlayerInGameManager::GetPlayer(1); }
    SoliderData& Soldier() const {
        return *GVESoldierSystem::Instance().soldier_data_list.TryGetRefValue(enemy);
    }

    int32_t hero = 0, enemy = 0;
};

// What a case looks at.

std::string HeroOn(const Scene& scene, int32_t pad) {
    // A pad without an entry gives no pointer, which is how a deleted hero shows up as "nobody".
    // Otherwise the text reads like "600200 star 3 level 2 quality 1".
    const auto* smid = scene.Player().heroInBattleDitaiIndex.TryGetRefValue(pad);
    if (!smid) return "nobody";
    const auto hero = BasicHeroManager::Instance().GetHero(*smid);
    return Concat(hero->skin_id, " star ", hero->star.Get(), " level ", hero->level, " quality ",
                  hero->quality_level);
}
std::string FirstPad(const Scene& scene) {
    return HeroOn(scene, 0);
}
std::string SecondPad(const Scene& scene) {
    return HeroOn(scene, 1);
}
std::string Health(const Scene& scene) {
    return ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(scene.enemy)->hp.Get().ToText();
}
// Gives health, shield, total shield and distance in this order, so setting them to 77, 77, 77 and
// 0.5 reads "77 shield 77 of 77 at 0.5".
std::string Enemy(const Scene& scene) {
    const HpComponentData& health = *ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(scene.enemy);
    return Concat(health.hp.Get().ToText(), " shield ", health.shield.Get().ToText(), " of ",
                  health.total_shield.Get().ToText(), " at ", scene.Soldier().dist.Get().ToText());
}
std::string NewEnemy(const Scene&) {
    const auto all = GVESoldierSystem::Instance().GetAllSoilder();
    // Expects the enemy of the scene and one more, and takes the second in the list for the new
    // one. With another number the text tells how many there were, which makes a failed case
    // easier to read.
    if (all.Count() != 2) return Concat(all.Count(), " enemies");
    const HpComponentData& health = *ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(all[1]);
    return Concat(health.total_hp.Get().ToText(), " shield ", health.shield.Get().ToText());
}
// The five values stand in the order of the inputs in the case: damage 77, count 5, mp 4, the 10
// given as in_cd_reduction, and the flag.
std::string HeroCounters(const Scene& scene) {
    const BasicHero& hero = scene.Hero();
    return Concat(hero.basic_attack().ToText(), ' ', hero.attack_count, ' ', hero.current_mp().ToText(), ' ',
                  hero.last_skill_index_time.Get(), ' ', hero.is_supper_hero.Get());
}
std::string HeroAttributes(const Scene& scene) {
    const BasicHero& hero = scene.Hero();
    return Concat(hero.strength.Get().ToText(), ' ', hero.agility.Get().ToText(), ' ',
                  hero.intelligence.Get().ToText());
}
// Shows both kinds of trouble at once, so a case also proves that the other kind did not happen:
// type 2 changes the state and leaves the silence at 0, type 1 keeps the state and sets the
// silence to 10.
std::string HeroTrouble(const Scene& scene) {
    return Concat(scene.Hero().CurrentStateName(), " silent ", scene.Hero().silence_finish_time.Get());
}
// Shows the hero first and the enemy second, so "0 30" means that only the enemy got the buff.
// Whether a value was found is not looked at, and a unit without the buff reads as 0. A value of
// 30 with a maximum of 4 shows as 4.
std::string Strength(const Scene& scene) {
    std::string buffs;
    for (const int32_t unit : {scene.hero, scene.enemy}) {
        engine::Fixed value;
        BuffManagerV2::Instance().GetBuffValue(unit, TriggerBuffType::add_strength, value);
        buffs += Concat(buffs.empty() ? "" : " ", value.ToText());
    }
    return buffs;
}
std::string Items(const Scene& scene) {
    return Concat(scene.Player().equipment_backpack.Count());
}
// Counts one kind of card and not the size of the backpack, since its array also holds -1 for
// places without a card.
std::string Cards(const Scene& scene) {
    const auto cards = scene.Player().hero_backpack.GetReadOnlyArray();
    return Concat(std::count(cards.begin(), cards.end(), 600200));
}
std::string Summons(const Scene&) {
    return Concat(SummonSoliderSystem::Instance().GetSummonSolidList().Count());
}

// Shared inputs, mostly named after their value, which LoadActions adds to the nodes of each case.
// "cast" is where the action starts: the bare name gives the attacker and "cast.1" the target, as
// they were passed to the dispatch. It leads to "do", so the node under test must have that name.
constexpr std::string_view literals = R"(
    "0": {"IntLiteralNode": 0}, "1": {"IntLiteralNode": 1}, "2": {"IntLiteralNode": 2}, "3": {"IntLiteralNode": 3},
    "5": {"IntLiteralNode": 5}, "10": {"IntLiteralNode": 10},
    "600200": {"IntLiteralNode": 600200}, "hit": {"IntLiteralNode": 9111}, "far": {"IntLiteralNode": 655361},
    "half": {"FPLiteralNode": 0.5}, "four": {"FPLiteralNode": 4}, "thirty": {"FPLiteralNode": 30},
    "77": {"LongLiteralNode": 77}, "yes": {"BoolLiteralNode": {"value": true}}, "b1": {"TextLiteralNode": "b1"},
    "s1": {"TextLiteralNode": "s1"}, "e1": {"TextLiteralNode": "e1"}, "wolf": {"TextLiteralNode": "wolf"},
    "near": {"V2PackNodeViewModel": {"in_x": "four", "in_y": "half"}},
    "above": {"V3PackNodeViewModel": {"in_x": "four", "in_y": "half", "in_z": "half"}},
    "cast": {"SkillEditorViewModel": {"out_point": "do"}})";

class TriggerActions : public TriggerGraphs {
  protected:
    // Skill action 1 is the one to look at. 9111 hits with 50.
    static void LoadActions(std::string_view first_and_others) {
        // The text goes in right behind the name "do", so it starts with the body of the node
        // under test and may go on with further named nodes, such as "protect" or "clean". Action
        // 9111 is a graph of its own and does not see the shared literals, which is why it brings
        // its own "far".
        LoadTriggers(Concat(R"({"skill_actions": {"1": {"nodes": {"do": )", first_and_others, ", ", literals,
                            R"(}}, "9111": {"nodes": {"cast": {"SkillEditorViewModel": {"out_point": "hit"}},
                "50": {"LongLiteralNode": 50}, "far": {"IntLiteralNode": 655361},
                "hit": {"MakeDamageNode": {"in_attacker": "cast", "in_target": "cast.1", "in_damage_value": "50",
                                           "in_attack_type": "far"}}}}}})"));
    }

    // The tables are members, so they are built before the body of a test and are in place when
    // its first scene is made. Item 1 here is what the nodes for equipment hand out.
    const TestTable<ShopConfigManager, ShopConfigVO> shop_{"shop_config", R"({
        "buff_shop": [{}, {}, {}, {}, {}, {}], "shop_refresh_time": [{}, {}, {}, {}],
        "equipment_config": {"1": {"lv": 1, "index": 1, "trigger_id": -1, "hero_config_id": -1}}})"};
    // "wolf" is the entry that SummonSoilderNode asks for by its literal.
    const TestTable<EnemyConfigManager, EnemyConfigVO> enemies_{"enemy_config", R"({
        "level_diff_reduce_damage": [0], "summon_info": {"wolf": {
            "id": "wolf", "prefab": "wolf", "size": 1, "base_damage": 7, "life_time": 300,
            "damage_add_value": [0, 0, 0], "attack_range": 1, "attack_speed": 0.5, "hp": 3}}})"};
    // The story, pve and prologue modes each have a table of their own with a level 1. Without
    // them the cases could not be run in those modes.
    const TestTable<StoryBattleConfigManager, StoryBattleConfigVO> story_{
        "story_battle_config", R"({"level_info": {"1": {"map_key": "m1", "spawns_path": "t1", "hp": 10}}})"};
    const TestTable<BossBattleConfigManager, BossBattleConfigVO> pve_{
        "boss_battle_config", R"({"level_info": {"1": {"map_key": "m1", "spawns_path": "t1"}}})"};
    const TestTable<PrologueBattleConfigManager, PrologueBattleConfigVO> prologue_{"prologue_battle_config",
                                                                                   R"({"level_info": {"1": {
            "map_key": "m1", "spawns_path": "t1", "ready_time": 300, "level_glow": [{}, {}, {}, {}, {}, {}],
            "population_shop": [{"exp": 6, "population_up": 5}]}}})"};
};

TEST_F(TriggerActions, UseAllTheirInputsInEveryMode) {
    struct {
        // With 0 the change must be there as soon as the dispatch returns. DeleteHeroNode is
        // listed twice for this: after 0 frames the hero is still on the pad, after 1 frame it is
        // gone. Bullets need time to fly, hence the 30 and 40.
        int32_t frames;  // until it has worked
        // Nodes can be chained by out_point and use each other's results: "protect" gives its
        // shield to "do.1", the enemy that SummonEnemyNode has just made.
        std::string_view node;
        std::string (*look)(const Scene&);
        // The enemy starts with 1000 health, so one blow of 77 leaves 923 and one hit of 50 leaves
        // 950. The emitters must come to 900, which is two hits, either because their count is 2
        // or because an interval of 5 fits twice into a duration of 10.
        std::string_view seen;
    } const cases[] = {
        {0, R"({"SetHeroPropertyNode": {"in_source": "cast", "in_attack_damage": "77", "in_attack_count": "5",
                "in_current_mp_value": "four", "in_cd_reduction": "10", "in_is_supper_hero": "yes"}})",
         HeroCounters, "77 5 4 10 true"},
        {20, R"({"SetHeroPropertyNode": {"in_source": "cast", "in_strength": "thirty", "in_agility": "four",
                 "in_ntelligence": "half"}})",
         HeroAttributes, "30 4 0.5"},
        {1, R"({"AddHeroAbnormalNode": {"in_hero_target_smid": "cast", "type": 2, "in_frame": "10"}})",
         HeroTrouble, "HERO_STATE_VERTIGO silent 0"},
        {0, R"({"AddHeroAbnormalNode": {"in_hero_target_smid": "cast", "type": 1, "in_frame": "10"}})",
         HeroTrouble, "HERO_STATE_STAND silent 10"},

        {0, R"({"SetEnemyPropertyNode": {"in_source": "cast.1", "in_hp": "77", "in_dist": "half",
                "in_shield": "77", "in_total_shield": "77"}})",
         Enemy, "77 shield 77 of 77 at 0.5"},
        {1, R"({"SummonEnemyNode": {"in_enemy_smid": "cast.1", "in_config_id": "e1", "in_door_index": "0",
                "in_dist": "four", "in_total_hp": "77", "out_point": "protect"}},
                "protect": {"SetEnemyPropertyNode": {"in_source": "do.1", "in_shield": "77"}})",
         NewEnemy, "77 shield 77"},

        {0, R"({"MakeHeroNode": {"in_hero_config_id": "600200", "in_hero_star": "3", "in_ditai_index": "1",
                "in_quality_level": "1", "in_level": "2"}})",
         SecondPad, "600200 star 3 level 2 quality 1"},
        {1,
         R"({"SwapHeroNode": {"in_smid": "cast", "in_new_hero_config_id": "600200", "in_new_hero_star": "3"}})",
         FirstPad, "600200 star 3 level 0 quality 0"},
        {0, R"({"DeleteHeroNode": {"in_hero_smid": "cast"}})", FirstPad, "600100 star 2 level 0 quality 0"},
        {1, R"({"DeleteHeroNode": {"in_hero_smid": "cast"}})", FirstPad, "nobody"},
        {0, R"({"DoHeroReduceStarNode": {"in_hero_smid": "cast", "in_reduce_star": "1"}})", FirstPad,
         "600100 star 1 level 0 quality 0"},
        {0, R"({"PutHeroCardInHandNode": {"in_hero_config_id": "600200"}})", Cards, "1"},
        {0, R"({"AddEquipItemNode": {"in_item_config_id": "1"}})", Items, "1"},
        {90, R"({"DropEquipItemNode": {"in_item_config_id": "1", "in_drop_pos": "near"}})", Items, "1"},

        {1, R"({"AddBuffNode": {"in_attacker_id": "cast", "in_target_id": "cast.1", "in_buff_type": "1",
                "in_buff_value": "thirty", "in_max": "four"}})",
         Strength, "0 4"},
        {1, R"({"AddRangeBuffNode": {"in_attacker_id": "1", "in_target_id": "near", "in_buff_type": "1",
                "in_buff_value": "thirty", "in_range": "four"}})",
         Strength, "30 0"},
        {3, R"({"AddRangeBuffNode": {"in_attacker_id": "1", "in_target_id": "near", "in_buff_type": "1",
                "in_buff_value": "thirty", "in_range": "four", "in_is_watch": "yes"}})",
         Strength, "0 30"},
        {5, R"({"AddRangeBuffNode": {"in_attacker_id": "5", "in_target_id": "near", "in_buff_type": "1",
                "in_buff_value": "thirty", "in_range": "four", "in_is_watch": "yes", "out_point": "clean"}},
                "clean": {"CleanBuffNode": {"in_source": "5"}})",
         Strength, "0 0"},

        {1, R"({"MakeDamageNode": {"in_attacker": "cast", "in_target": "cast.1", "in_damage_value": "77",
                "in_attack_type": "far"}})",
         Health, "923"},
        {30, R"({"MakeBulletNode": {"in_attacker": "cast", "in_target": "cast.1", "in_damage_value": "77",
                 "in_attack_type": "far", "in_bullet_id": "b1", "in_start_pos": "above"}})",
         Health, "923"},
        {10, R"({"SpellSkillNode": {"in_attacker": "cast", "in_target": "cast.1", "in_skill_id": "s1"}})",
         Health, "950"},
        {10,
         R"({"SpellSkillNodeToPos": {"in_attacker": "cast", "in_target_pos": "near", "in_skill_id": "s1"}})",
         Health, "950"},
        {40, R"({"MakeBulletCountEmitter": {"in_attacker": "cast", "in_skill_damage_id": "hit",
                 "in_make_bullet_interval": "5", "in_bullet_id": "b1", "in_target_count": "1", "in_bullet_count": "2",
                 "in_shot_type": 1}})",
         Health, "900"},
        {40, R"({"MakeBulletEmitter": {"in_attacker": "cast", "in_skill_damage_id": "hit",
                 "in_make_bullet_interval": "5", "in_bullet_id": "b1", "in_target_count": "1",
                 "in_duration_time": "10", "in_shot_type": 1}})",
         Health, "900"},
        {40, R"({"MakeSkillCountEmitter": {"in_attacker": "cast", "in_start_pos": "above",
                 "in_make_skill_interval": "5", "in_skill_id": "s1", "in_target_count": "1", "in_skill_count": "2",
                 "in_shot_type": 1}})",
         Health, "900"},
        {40,
         R"({"MakeSkillEmitter": {"in_attacker": "cast", "in_start_pos": "above", "in_make_skill_interval": "5",
                 "in_skill_id": "s1", "in_target_count": "1", "in_duration_time": "10", "in_shot_type": 1}})",
         Health, "900"},
        {1, R"({"SummonSoilderNode": {"in_hero_smid": "cast", "in_fellow_target_smid": "cast",
                "in_summon_config_id": "wolf", "in_summon_count": "3"}})",
         Summons, "3"},
    };
    for (const auto& one : cases) {
        // Loaded before the scenes are made and once for all modes, as the table does not depend
        // on the mode.
        LoadActions(one.node);
        // Each mode gets a new scene, so no case sees what another one left behind, and the same
        // text is expected in all of them.
        for (const GameMode mode :
             {GameMode::tower, GameMode::stone, GameMode::story, GameMode::pve, GameMode::single_prologue}) {
            // Made before the scene, so errors logged while the battle is being set up count as
            // well.
            const engine::LogCapture log;
            Scene scene(mode);
            scene.Do(
                [&] { scene.Player().trigger_dispatch.SkillEditorDoPipeline(1, scene.hero, scene.enemy); });
            scene.Play(one.frames);
            EXPECT_EQ(scene.Do([&] { return one.look(scene); }), one.seen)
                << static_cast<int32_t>(mode) << one.node;
            // A node may reach the right state and still complain on the way, so any logged error
            // fails the case too.
            EXPECT_EQ(log.Count(engine::LogLevel::Error), 0) << one.node;
        }
    }
}

// An emitter that never ends by itself, until another node names it.
TEST_F(TriggerActions, RemoveEmittersOfTheirKind) {
    // Each pair is an emitter and the node that removes it. The in_smid of 5 is the name by which
    // the removal finds the emitter, and the duration of -1 keeps it going.
    constexpr std::string_view emitters[][2] = {
        {R"({"MakeBulletEmitter": {"in_smid": "5", "in_attacker": "cast", "in_skill_damage_id": "hit",
             "in_make_bullet_interval": "5", "in_bullet_id": "b1", "in_target_count": "1", "in_duration_time": "for ever",
             "in_shot_type": 1}}, "for ever": {"IntLiteralNode": -1})",
         "RemoveBulletEmitter"},
        {R"({"MakeSkillEmitter": {"in_smid": "5", "in_attacker": "cast", "in_start_pos": "above",
             "in_make_skill_interval": "5", "in_skill_id": "s1", "in_target_count": "1", "in_duration_time": "for ever",
             "in_shot_type": 1}}, "for ever": {"IntLiteralNode": -1})",
         "RemoveSkillEmitter"},
    };
    // Crosses each emitter with each removing node, which gives four scenes. In two of them the
    // kinds do not match, and the emitter must go on although the name 5 is the same.
    for (const auto& [make, remove] : emitters) {
        for (const auto& [other_make, node] : emitters) {
            Scene scene(GameMode::tower);
            // Replaces the table under a running battle, so the same action 1 first makes the
            // emitter and then removes it. The scene stays, and with it the emitter of the first
            // call.
            const auto run = [&](std::string_view nodes) {
                LoadActions(nodes);
                scene.Do([&] {
                    scene.Player().trigger_dispatch.SkillEditorDoPipeline(1, scene.hero, scene.enemy);
                });
                // The emitter fires every 5 frames, so this is time for several hits. After a
                // removal it also lets shots that are already on their way land before the health
                // is read.
                scene.Play(30);
                return scene.Do([&] { return Health(scene); });
            };
            // The enemy must have been hurt, or an emitter that never fired would later pass for a
            // removed one.
            EXPECT_NE(run(make), "1000");
            const std::string after = run(Concat(R"({")", node, R"(": {"in_smid": "5"}})"));
            // Health may stay as it is only if the removal was of the right kind. Over the 90
            // frames an emitter that is still running makes about 18 hits of 50, or 900 of the
            // 1000 health, so the enemy lives long enough to show the difference.
            scene.Play(30);
            EXPECT_EQ(scene.Do([&] { return Health(scene); }) == after, node == remove) << make << node;
        }
    }
}

// In the mode in which players draw cards and equipment.
TEST_F(TriggerGraphs, GiveCardsAndEquipment) {
    // Declared before the loop, so it is built before the battles and destroyed after them.
    const PrologueTables tables{};
    // Takes the place of the shared literals, as this test uses the plain fixture without
    // LoadActions. "draw" is reached only from the case that changes the card pool.
    constexpr std::string_view others =
        R"("0": {"IntLiteralNode": 0}, "1": {"IntLiteralNode": 1}, "600200": {"IntLiteralNode": 600200},
        "600100": {"IntLiteralNode": 600100}, "cast": {"SkillEditorViewModel": {"out_point": "do"}},
        "draw": {"PutRandomHeroCardInHandNode": {"in_color": "1"}}, "place": {"V2PackNodeViewModel": {}})";
    // The first two cases belong together: the same draw gives 600200 by itself, but leaves the
    // bench empty once 600200 has been exchanged in the pool. The third expects four offers and no
    // card.
    struct {
        std::string_view node;
        std::string_view cards;  // on the bench
        int32_t offers;          // of equipment
    } const cases[] = {
        {R"({"PutRandomHeroCardInHandNode": {"in_color": "1"}})", "600200", 0},
        {R"({"ChangeCardPoolNode": {"in_from_hero_config_id": "600200", "in_to_hero_config_id": "600100", "out_point": "draw"}})",
         "", 0},
        {R"({"ItemFourInOneNode": {"in_color": "0", "in_drop_pos": "place"}})", "", 4},
    };
    for (const auto& one : cases) {
        LoadTriggers(Concat(R"({"skill_actions": {"1": {"nodes": {"do": )", one.node, ", ", others, "}}}}"));
        PrologueBattle battle;
        battle.Play(1);
        // No node here takes an input from "cast", so the results do not hang on the two 5s.
        battle.Do([&] { battle.Player().trigger_dispatch.SkillEditorDoPipeline(1, 5, 5); });
        battle.Play(90);
        std::string cards;
        // Skips -1, the mark of an empty place. The ids are joined without a gap, so two cards
        // would read "600200600200" and fail: the comparison checks the number of cards along with
        // their kind.
        for (const int32_t card : battle.Player().hero_backpack.GetReadOnlyArray()) {
            if (card != -1) cards += Concat(card);
        }
        EXPECT_EQ(cards, one.cards) << one.node;
        // Checked in each case, so a node that gives cards must not bring offers of equipment as
        // well.
        EXPECT_EQ(battle.Player().equipment_key.Count(), one.offers) << one.node;
    }
}

}  // namespace
}  // namespace game
