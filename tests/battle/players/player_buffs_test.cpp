/*
 * Checks what players gain from pads, titles and guild mates. Buffs that start a trigger are
 * counted as pipelines registered for a unit, while plain values are read from the buff manager or
 * from the player's gold, souls and buff list. The fixture loads the tables and the trigger graph
 * before a test builds its battle, and calls on the managers run inside Do.
 */
#include <gmock/gmock.h>

#include "battle/triggers/trigger_game_manager.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "config/managers/lobby/player_config_manager.h"
#include "tests/battle/prologue_battle.h"
#include "tests/battle/triggers/trigger_graphs.h"

namespace game {
namespace {

using engine::Fixed;
using ::testing::Each;
using ::testing::ElementsAre;
using ::testing::IsEmpty;
using ::testing::Ne;
using ::testing::SizeIs;
using Buff = TriggerBuffType;

// What makes heroes stronger besides themselves.
class PlayerBuffs : public TriggerGraphs {
  protected:
    PlayerBuffs() { LoadPipeline(R"("start": {"HeroNormalAttackViewModel": {}})"); }

    // Counts the pipelines that the manager hands over for one unit. A unit with none leaves the
    // list empty and gives 0, as the item does before a hero comes.
    static size_t TriggersAt(int32_t unit) {
        TriggerGameManager::Pipelines pipelines;
        TriggerGameManager::Instance().GetPipelines(unit, pipelines);
        return pipelines.size();
    }

    const PrologueTables tables{};
};

TEST_F(PlayerBuffs, LieOnPadsForWhoeverComes) {
    PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
    constexpr int32_t hero = 500, item = 7, anima = 9, formation = 11;
    // Plays a frame before it reads, so that changes made in the Do before have had a frame to
    // work.
    const auto strength = [&] {
        battle.Play(1);
        Fixed value;
        battle.Do([&] { BuffManagerV2::Instance().GetBuffValue(hero, Buff::add_strength, value); });
        return value;
    };
    battle.Do([&] {
        player.AddDiTaiBuff(0, 1, item);
        player.AddDiTaiBuff(0, -1, item + 1);
        player.AddAnimaDiTaiBuff(0, {.trigger_type = {1, 2}, .trigger_value = 5}, anima);
        player.AddMagicFormationDiTaiBuff(0, 1, 30, formation);
        EXPECT_EQ(TriggersAt(item), 0u);
        // The first item and the formation have trigger 1 and the second item has -1, so the hero
        // who steps on pad 0 gets two triggers. The anima starts none and shows as the strength of
        // 5 instead.
        player.AddHeroInBattleDitaiIndex(0, hero);
        EXPECT_EQ(TriggersAt(hero), 2u);
        EXPECT_THAT(player.GetDiTaiFormationList(0), ElementsAre(30));
        EXPECT_THAT(player.GetDiTaiAnimaList(0), ElementsAre(anima));
    });
    EXPECT_EQ(strength(), 5);
    battle.Do([&] {
        player.RemoveDiTaiBuff(0, anima, false);
        player.RemoveDiTaiBuff(0, formation, true);
        EXPECT_EQ(TriggersAt(hero), 1u);
        EXPECT_TRUE(player.ditai_has_buff_dict.ContainsKey(0));  // the item's
        // For the hero who is there alone.
        player.AddMagicFormationDiTaiBuff(0, 1, -1, formation);
        // A third argument of -1 keeps the formation out of the pad's list, where 30 stood before,
        // yet its trigger starts: the item's and this one make 2.
        EXPECT_THAT(player.GetDiTaiFormationList(0), IsEmpty());
        EXPECT_EQ(TriggersAt(hero), 2u);
        player.AddHeroInBattleDitaiIndex(1, hero + 1);
        player.AddMagicFormationDiTaiBuff(1, 1, -1, formation + 1);
        player.RemoveDiTaiBuff(1, formation + 1, true);
        EXPECT_EQ(TriggersAt(hero + 1), 0u);
        // Pad 1 held nothing but the formation, so its entry goes with it, whereas pad 0 kept its
        // entry for the item.
        EXPECT_FALSE(player.ditai_has_buff_dict.ContainsKey(1));
    });
    EXPECT_EQ(strength(), 0);
}

TEST_F(PlayerBuffs, ComeWithATitle) {
    const TestTable<PlayerConfigManager, PlayerConfigVO> titles("player_config", R"({"achievement_title": {
        "1": {"effect_type": 0, "buff_id": 8}, "2": {"effect_type": 3, "addition": 2.5, "buff_id": -1},
        "3": {"effect_type": 4, "addition": 2.5, "buff_id": -1}, "4": {"effect_type": 5, "buff_id": 8},
        "5": {"effect_type": 1, "addition": 0.5}}})");
    // An addition of 2.5 makes 102.5 gold but 502 souls, since souls drop the fraction. Title 9 is
    // not in the table and changes nothing; title 3 brings no gold in story mode.
    struct {
        int32_t title;
        GameMode mode;
        std::string_view gold;
        int32_t soul;
        size_t buffs;
    } const cases[] = {
        {1, GameMode::single_prologue, "100", 500, 1},
        {2, GameMode::single_prologue, "100", 502, 0},
        {3, GameMode::single_prologue, "102.5", 500, 0},
        {4, GameMode::single_prologue, "100", 500, 2},
        {5, GameMode::single_prologue, "100", 500, 0},
        {9, GameMode::single_prologue, "100", 500, 0},
        {3, GameMode::story, "0", 0, 0},
    };
    for (const auto& one : cases) {
        TestBattle::Options options = PrologueBattle::Prologue({.players = 3});
        options.mode = one.mode;
        options.room_player.ornament_map[11].id = one.title;
        const TestBattle battle(options);
        const PlayerInGameVO& player = *battle.Do([] { return PlayerInGameManager::GetPlayer(2); });
        EXPECT_EQ(player.gold().ToText(), one.gold) << one.title;
        EXPECT_EQ(player.soul(), one.soul) << one.title;
        EXPECT_THAT(player.basic_buff_list, SizeIs(one.buffs)) << one.title;
        EXPECT_EQ(player.GetTitleEffectValue(TitleEffectType::enemy_dead_gold_addition),
                  one.title == 5 ? Fixed::Of("0.5") : Fixed());
    }
}

// Each guild mate brings the guild's buff to all of them.
TEST_F(PlayerBuffs, ComeWithGuildMates) {
    const TestTable<GuildConfigManager, GuildConfigVO> guild("guild_config",
                                                             R"({"guild_team_buff_trigger_id": 1})");
    struct {
        int32_t guild, players;
        bool has_buffs;
    } const cases[] = {{5, 3, true}, {0, 3, false}, {5, 1, false}};
    for (const auto& one : cases) {
        TestBattle::Options options{.players = one.players};
        options.room_player.guild_id = one.guild;
        const PrologueBattle battle(options);
        // The list has an entry for each player, oneself included, even when no buff comes; -1
        // marks an entry without a caster. That is so with guild 0 and for a player who is alone.
        const std::vector<int32_t>& casters = battle.Player(1).guild_caster_ids;
        ASSERT_THAT(casters, SizeIs(one.players));
        if (!one.has_buffs) {
            EXPECT_THAT(casters, Each(-1));
            continue;
        }
        EXPECT_THAT(casters, Each(Ne(-1)));
        for (const int32_t caster : casters) EXPECT_EQ(battle.Do([&] { return TriggersAt(caster); }), 1u);
    }
}

}  // namespace
}  // namespace game
