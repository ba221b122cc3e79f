// What battles bring makes heroes stronger, and stronger heroes win the next ones: the first three days, half
// an hour each. The server says what is won and what it costs; battles are fought by the rules, with heroes
// who are put on the field and left alone.
#include <algorithm>
#include <functional>
#include <memory>
#include <nlohmann/json.hpp>
#include <tuple>
#include <utility>

#include "app/tutorials/story_dialogue_events.h"
#include "app/tutorials/story_dialogue_manager.h"
#include "battle/commands/heroes/hero_place_commands.h"
#include "battle/commands/waves_commands.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/mode_rows.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/battles/battle_config.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/records/events.h"
#include "config/records/maps.h"
#include "engine/core/text.h"
#include "net/messages/gve.h"
#include "net/messages/mail.h"
#include "net/messages/story.h"
#include "net/messages/tower.h"
#include "tests/battle/sample_tables.h"
#include "tests/battle/test_battle.h"
#include "tests/support/table_file.h"
#include "tests/tools/local_server/server_test.h"

namespace game {
namespace {

// Level and quality may be left out and are then 0, which is how a hero who has had nothing spent
// on him is written.
struct Fighter {
    int32_t hero = 0, level = 0, quality = 0;
};

// Reads the loaded hero table, so LoadSampleTables has to come first; the same holds for the
// colour below.
int32_t PopulationOf(int32_t hero) {
    return FieldOf(HeroConfigManager::Instance().GetHeroData(hero), &HeroDataVO::population);
}
int32_t ColourOf(int32_t hero) {
    return FieldOf(HeroConfigManager::Instance().GetHeroData(hero), &HeroDataVO::colour);
}

// ---- a battle

struct Fought {
    // Stays false when the time runs out before the battle has a result.
    bool is_won = false;
    int64_t damage = 0;  // to the boss
};

// Unpacks a table from the sample content by its path without the ending: a map_key of m1 is read
// from map/m1.bytes.
template <class Record>
Record Packed(std::string_view file) {
    return TableOf<Record>(SampleContent().Resource(engine::Concat(file, ".bytes")));
}

// Calls `look` in each second.
Fought Fight(
    GameMode game_mode, int32_t level, const std::vector<Fighter>& team, int32_t star = 4,
    const std::function<void()>& look = [] {}) {
    // One round of the loop below plays 30 frames, so a battle is given up after 400 * 30 = 12000
    // frames.
    constexpr int32_t longest = 400;  // seconds
    // Where heroes reach the most of the way.
    static constexpr int32_t story_pads[] = {3, 4, 6, 1, 2, 0, 7, 5}, other_pads[] = {0, 3, 4, 2, 6, 1, 5, 7};
    // Both pointers are followed unchecked: the mode must have a row and the level must be in that
    // mode's table.
    const ModeRow& mode = *FindModeRow(game_mode);
    const BattleConfigVO& row = *mode.tables().GetBattleConfigVO(level);
    TestBattle::Options options{
        .mode = game_mode,
        .battle_level = level,
        .player = {.session_id = 1, .tower_level = game_mode == GameMode::stone ? 1 : 6, .hp = 20},
        .map =
            std::make_shared<const BattleMap>(Packed<MapDataConfigVO>(engine::Concat("map/", row.map_key))),
        .spawns = Packed<BattleSpawnsConfigVO>(engine::Concat("battle_spawns/", row.spawns_path))};
    // The sample player's own heroes are dropped, so only the team given here can be placed.
    options.room_player.gve_hero_list = {};
    std::vector<D2D_CommondVO> placings;
    for (const Fighter& one : team) {
        // Taken before the command is added, so it counts from 0 and picks both the slot in
        // battle_array and the pad. The third of a story team has place 2 and stands on pad 6.
        // There are eight pads in each list, so a team may not be larger than eight.
        const auto place = placings.size();
        options.season_heroes.push_back(one.hero);
        options.room_player.gve_hero_list[one.hero] = {
            .id = one.hero, .level = one.level, .quality = one.quality};
        options.player.battle_array[static_cast<int32_t>(place)] = {
            .id = one.hero, .max_level = one.level, .quality = one.quality, .star = star};
        placings.push_back(command::shangzhen_by_skin(
            one.hero, (game_mode == GameMode::story ? story_pads : other_pads)[place]));
    }
    // Declared before the battle, like the listeners that write to it, so all of them outlive it.
    struct {
        bool is_over = false, is_won = false;
        void End(bool won) { is_over = true, is_won = won; }
    } result;
    // All three listeners are set whatever the mode is, which spares a choice here; they differ
    // because each event has its own arguments.
    const engine::Callback<void(ExitGameType, int32_t)> stone(
        [&](ExitGameType how, int32_t) { result.End(how == ExitGameType::Win); });
    const engine::Callback<void(ExitGameType)> story(
        [&](ExitGameType how) { result.End(how == ExitGameType::Win); });
    // Any end of the boss battle counts as won, since its caller looks only at the damage.
    const engine::Callback<void(bool)> boss([&](bool) { result.End(true); });
    TestBattle battle(options);
    battle.Do([&] {
        EVENT_DEFINE::STONE_BATTLE_RESULT.Listen(stone);
        EVENT_DEFINE::STORY_BATTLE_RESULT.Listen(story);
        EVENT_DEFINE::PVE_BATTLE_RESULT.Listen(boss);
    });
    // The heroes are placed one a frame from frame 1, so even eight of them stand by frame 8, well
    // before enemies are called at frame 30.
    int32_t frame = 1;
    for (const D2D_CommondVO& placing : placings) battle.Command(frame++, 1, placing);
    battle.Command(30, 1, command::make_enemy());
    // The result is looked at once a second, so a battle may run on for up to 29 frames after it
    // was decided.
    for (int32_t seconds = 0; !result.is_over && seconds < longest; ++seconds) {
        battle.Do(look);
        battle.Play(30);
    }
    // Without statistics for player 1 the damage is 0. The total is kept as a big number and goes
    // through a double, so very large values lose their last digits.
    const auto player = battle.Do([] { return StatisticsManager::Instance().GetPlayerStaisVO(1); });
    const double damage = player ? engine::BigInt(player->final_boss_damage).ToDouble() : 0;
    return {result.is_won, static_cast<int64_t>(damage)};
}

// The battle stands still while somebody speaks of the boss, who can be seen by then.
TEST(StoryDialogues, BossesHaveComeWhenTheyAreSpokenOf) {
    constexpr int32_t boss = 5, all_stars = 4;  // type, stars
    LoadSampleTables();
    StoryDialogueManager& dialogue = StoryDialogueManager::Instance();
    for (const int32_t level : {1, 2, 3}) {
        SCOPED_TRACE(level);
        std::vector<bool> is_there;
        // Only pauses in a step that waits for a click are noted, since those are the ones in
        // which somebody speaks. GetEnemy answers -1 while no such enemy is on the field.
        const engine::Callback<void(bool)> keep([&](bool is_paused) {
            const bool is_talk = dialogue.GetCurrentStepFinishType() == "click_any";
            if (is_paused && is_talk) is_there.push_back(dialogue.GetEnemy(boss) != -1);
        });
        bool has_begun = false;
        Fight(GameMode::story, level, {{601900, 20, 2}, {602000, 20, 2}, {601700, 20, 2}}, all_stars, [&] {
            // The battle exists only inside Fight, so the dialogue is begun in the first look.
            // exchange answers the old value, false once and true ever after. The listener is set
            // before the start is raised, or a pause of the first step would be missed.
            if (!std::exchange(has_begun, true)) {
                dialogue.Init(level, 1);
                EVENT_DEFINE::STORYDIALOGUE_PAUSE.Listen(keep);
                EVENT_DEFINE::STORYDIALOGUE_STARTRUN.Raise();
            }
            dialogue.FrameUpdate(1);
            // Finishes a step at once in the player's stead. Steps that end by delay are left to
            // FrameUpdate, so the battle gets the time they are meant to give it.
            if (dialogue.GetCurrentStepFinishType() != "delay_finish") dialogue.FinishCurretStep();
        });
        // The manager is shared, so the talk of this level has to be gone before the next one is
        // begun.
        dialogue.Clear();
        // all_of holds for an empty list, so without this line a level in which nobody ever speaks
        // would pass.
        EXPECT_FALSE(is_there.empty());
        EXPECT_TRUE(std::ranges::all_of(is_there, std::identity()));
    }
}

// ---- a player

class FirstDays : public ServerTest {
  protected:
    FirstDays() { LoadSampleTables(); }

    // His heroes, the best first.
    std::vector<Fighter> Heroes() const {
        std::vector<Fighter> heroes;
        for (const auto& [id, hero] : Anna().heroes.gve_card_package)
            heroes.push_back({id, hero.level, hero.quality});
        // Colour weighs most, then quality, then level: of two heroes of one colour, quality 1 at
        // level 5 comes before quality 0 at level 30. Equal ones keep the order of the package, so
        // the teams are the same in each run.
        std::ranges::stable_sort(heroes, [](const Fighter& a, const Fighter& b) {
            return std::tuple(ColourOf(a.hero), a.quality, a.level) >
                   std::tuple(ColourOf(b.hero), b.quality, b.level);
        });
        return heroes;
    }
    // Takes the best who still fits and goes on past those who don't. With 10 to fill and heroes
    // who cost 4, 4, 3 and 2, it takes 4 and 4, passes over 3 and ends with 2. The team never
    // costs more than the limit nor has more heroes than there are pads.
    std::vector<Fighter> Team(int32_t population) const {
        constexpr size_t pads = 8;
        std::vector<Fighter> team;
        for (const Fighter& one : Heroes()) {
            if (PopulationOf(one.hero) > population || team.size() == pads) continue;
            population -= PopulationOf(one.hero);
            team.push_back(one);
        }
        return team;
    }

    // A request has succeeded when the last answer bears its own type. There must be at least one
    // answer, as back() is not defined for an empty list.
    bool IsDone(int32_t request, const Payload& data) { return AskAll(request, data).back().type == request; }
    // Tries the quality first, then a level, then a level paid with the item; the first that
    // succeeds ends the attempt, so one call makes one step at most.
    bool Raise(int32_t hero) {
        using namespace C2S_MESSAGE_TYPE;
        return IsDone(GVE_HERO_QUALITY_UP, C2S_GVEHeroLevelup{.hero_id = hero}) ||
               IsDone(GVE_HERO_LEVEL_UP, C2S_HeroLevelUp{.hero_id = hero}) ||
               IsDone(GVE_HERO_LEVEL_UP, C2S_HeroLevelUp{.hero_id = hero, .use_which_item = 1});
    }
    // Step by step, for whoever of his five best has come least far. Answers how many steps there were.
    int Spend() {
        constexpr size_t favourites = 5;
        int steps = 0;
        // any_of stops at the first hero who could be raised, so each round is one step, after
        // which the heroes are read and ranked anew. With levels 5, 3 and 4 the one at 3 is tried
        // first. The loop ends when none of the five can be raised any more.
        for (bool goes_on = true; goes_on;) {
            std::vector<Fighter> heroes = Heroes();
            // Without min a shorter list would grow to five, filled up with fighters whose hero is
            // 0.
            heroes.resize(std::min(heroes.size(), favourites));
            std::ranges::stable_sort(heroes, {}, &Fighter::level);
            goes_on = std::ranges::any_of(heroes, [&](const Fighter& one) { return Raise(one.hero); });
            steps += goes_on ? 1 : 0;
        }
        return steps;
    }

    void ReadLetters() { AskAll(C2S_MESSAGE_TYPE::MAIL_ONE_KEY_RECEIVE, C2S_EmptyVO()); }
    // The battle itself is not fought: the id from the start is handed back at once with a
    // victory, which brings the reward.
    void WinPrologue(int32_t level) {
        using namespace C2S_MESSAGE_TYPE;
        const C2S_PrologueStartChallenge start{.chapter = 1, .level = level};
        const auto battle = Ask<S2C_StrHolder>(SINGLE_PROLOGUE_START_CHALLENGE, start);
        AskAll(SINGLE_PROLOGUE_CHALLENGE_RESULT,
               C2S_PrologueChallengeResult{.battle_uid = battle.value, .result = {.is_win = true}});
    }

    // The next level, if his team wins it.
    bool GoOnWithStory() {
        using namespace C2S_MESSAGE_TYPE;
        const int32_t level = story_ + 1;
        const C2S_StoryStartChallenge start{.chapter = 1, .level = level};
        const S2C_MessageVO begun = AskAll(STORY_START_CHALLENGE, start).back();
        if (begun.type != STORY_START_CHALLENGE) return false;  // no stamina
        const BattleConfigVO& row = *FindModeRow(GameMode::story)->tables().GetBattleConfigVO(level);
        // A defeat is not reported and leaves story_ as it was, so the same level is tried again
        // the next day.
        if (!Fight(GameMode::story, level, Team(row.population_limit)).is_won) return false;
        AskAll(STORY_CHALLENGE_RESULT,
               C2S_StoryChallengeResult{.battle_uid = begun.GetData<S2C_StrHolder>().value, .is_win = true});
        story_ = level;
        return true;
    }
    // What is left of the stamina.
    void Sweep() {
        // The request is the whole work of the loop: it repeats the last level won until the
        // server refuses.
        while (
            IsDone(C2S_MESSAGE_TYPE::STORY_PASS_LEVEL, C2S_StoryPassLevel{.chapter = 1, .level = story_})) {
        }
    }
    // Three steps in the server's order: the node tells which battle stands before this hero, the
    // start gives the id, and the result is sent with that id whether the battle was won or lost.
    void FightForStone(int32_t hero) {
        using namespace C2S_MESSAGE_TYPE;
        constexpr int32_t population = 10, stars = 3;
        const auto node =
            Ask<S2C_TowerEnterBattleNode>(STONE_STORY_BATTLE_INFO, C2S_IntHolder{.int_value = hero});
        const auto begun = Ask<S2C_TowerStartBattle>(STONE_STORY_BATTLE_START, C2S_StoneTowerStartBattle());
        const bool is_won = Fight(GameMode::stone, node.battle_id, Team(population), stars).is_won;
        AskAll(STONE_STORY_BATTLE_RESULT,
               C2S_StoneTowerBattleResult{
                   .hero_id = hero, .battle_result = {.battle_uid = begun.battle_uid, .is_win = is_won}});
    }
    // Answers the place of his prize.
    int FightBoss() {
        using namespace C2S_MESSAGE_TYPE;
        constexpr int32_t population = 21;
        const auto begun = Ask<S2C_StrHolder>(WORLD_BOSS_START_CHALLENGE, C2S_WorldBossStartInfo());
        const int64_t damage = Fight(GameMode::pve, 1, Team(population)).damage;
        AskAll(WORLD_BOSS_CHALLENGE_HOT,
               C2S_WorldBossChallenge{.boss_id = 1, .damage_num = damage, .battle_uid = begun.value});
        int prize = 0;
        // Counts the steps that were reached: with steps at 100, 500 and 2000, damage of 700 gives
        // 2. Below the first step the answer is 0.
        for (const DamageAwardVo& step : service.tables.Get<WorldBossVO>().damage_award[0])
            prize += step.damage <= damage ? 1 : 0;
        return prize;
    }

    // What is counted by the day begins anew.
    void Sleep() {
        // Moves the records a day back instead of the clock a day forward: a record of day 100
        // becomes one of day 99. Each family is kept as JSON text, so it is parsed, changed and
        // written back.
        players.Change(anna, [](Player& player) {
            for (const char* family : {"story", "stones", "boss"}) {
                // A family the player hasn't touched yet has no record, and not each record has
                // both keys; neither may be made up here.
                if (!player.kept.Has(family)) continue;
                nlohmann::json record = nlohmann::json::parse(player.kept[family]);
                for (const char* day : {"day", "refilled"}) {
                    if (record.contains(day)) record[day] = record[day].get<int64_t>() - 1;
                }
                player.kept[family] = record.dump();
            }
        });
    }

    // The last level won, 0 before the first. The next one to try is always one higher.
    int32_t story_ = 0;
};

TEST_F(FirstDays, EachBringFurtherThanTheOneBefore) {
    ReadLetters();
    EXPECT_GT(Spend(), 0);
    for (const int32_t level : {1, 2}) {
        WinPrologue(level);
        EXPECT_GT(Spend(), 0) << "after the prologue's battle " << level;
    }
    int prize = 0;
    for (int day = 1; day <= 3; ++day) {
        SCOPED_TRACE(engine::Concat("day ", day));
        const int32_t story_before = story_;
        const int prize_before = prize;
        // Goes on until the stamina is spent or a battle is lost. Spending after each victory is
        // what makes the next level winnable.
        while (GoOnWithStory()) {
            const int steps = Spend();
            if (day == 1) {
                // Asked only of the first day, when each victory has to pay for at least one step.
                EXPECT_GT(steps, 0) << "after level " << story_;
            }
        }
        Sweep();
        Spend();
        for (int time = 0; time < 3; ++time) {
            // The best hero is looked up each time, since what was spent in between may have
            // changed the ranking.
            FightForStone(Heroes().front().hero);
            Spend();
        }
        prize = std::max(prize, FightBoss());
        Spend();
        // Either kind of progress will do: a day stuck in the story passes if the boss gives a
        // better prize than on all days before. The prize is a maximum, so a weaker boss battle
        // takes nothing back.
        EXPECT_TRUE(story_ > story_before || prize > prize_before) << story_ << ' ' << prize;
        Sleep();
    }
}

// ---- whoever is new

class FifthHero : public testing::TestWithParam<int32_t> {
  protected:
    // The parameter is a colour, and heroes are sorted out by the table, which therefore has to be
    // loaded first.
    FifthHero() { LoadSampleTables(); }
};

// The third day begins with this level, and with these four.
TEST_P(FifthHero, HelpsTheOthersToAVictoryThatHeHasntAlone) {
    constexpr int32_t level = 10;
    const std::vector<Fighter> team = {{601900, 11, 1}, {602000, 11}, {601700, 11}, {602300, 10, 1}};
    // Walks the ids in steps of 100, which leaves out other looks such as 602801, and passes over
    // all who aren't of this colour.
    for (int32_t hero = 600100; hero <= 604800; hero += 100) {
        if (ColourOf(hero) != GetParam()) continue;
        SCOPED_TRACE(hero);
        // Alone, and with nothing spent on him: level and quality are 0.
        EXPECT_FALSE(Fight(GameMode::story, level, {{hero}}).is_won);
        // One of the four can't be added a second time, so he has only the battle alone.
        if (std::ranges::find(team, hero, &Fighter::hero) != team.end()) continue;
        std::vector<Fighter> five = team;
        five.push_back({hero});
        EXPECT_TRUE(Fight(GameMode::story, level, five).is_won);
    }
}
// Range leaves out its end, so the colours are 0, 1, 2 and 3, each a test of its own that can be
// run apart from the rest.
INSTANTIATE_TEST_SUITE_P(Colours, FifthHero, testing::Range(0, 4));

}  // namespace
}  // namespace game
