/*
 * Lets robots play and checks what they decide. Duel replays a recorded battle of two robots with
 * another seed and other levels, then reads the result or the state of the first player from the
 * managers. PvpRobotTest instead sets up shop, bench, field and money for a single robot with a
 * small table of scores, and compares the commands it sends, each with its frame. In both, time
 * passes only when a test plays frames, so a scene can be changed between two decisions.
 */
#include "battle/robots/pvp_basic_robot.h"

#include <gtest/gtest.h>
#include <memory>
#include <utility>
#include <vector>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/equipment/equipment.h"
#include "battle/commands/equipment/equipment_drops.h"
#include "battle/commands/heroes/hero_field.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/recordings/battle_replay.h"
#include "config/managers/battles/robot_config_manager.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/io/files.h"
#include "net/messages/battle_records.h"
#include "tests/battle/sample_tables.h"
#include "tests/battle/test_battle.h"
#include "tests/battle/test_tables.h"
#include "tools/pack_content/sample_content.h"

namespace game {
namespace {

// Two robots at the Two Banks, or on the field of teams.
class Duel {
  public:
    Duel(int32_t seed, int32_t first_level, int32_t second_level)
        : Duel(BetweenRobots(seed, first_level, second_level)) {}
    static Duel OnFieldOfTeams(GameMode mode, int32_t level) {
        constexpr int32_t field_of_teams = 21;
        RecordedBattle battle = BetweenRobots(1, level, level);
        battle.mode = static_cast<int32_t>(mode);
        auto room = battle.start.Get<S2C_ReadyFinishData>();
        room.battle_level = field_of_teams;
        // Two seats for each side: sessions 1 and 2 take the first ones, and 0 leaves a seat
        // empty.
        room.sites = {1, 0, 2, 0};
        battle.start = std::move(room);
        // The object is built directly in the variable of the caller, so the world scope inside is
        // never copied or moved.
        return Duel(battle);
    }

    void Play(int32_t seconds) {
        // The battle runs at 30 frames a second, so Play(60) takes 1800 steps.
        for (int32_t frame = 0; frame < seconds * 30; ++frame) run_->Step();
    }
    // What the heroes of the first player have.
    static int32_t Stars() {
        return Sum([](const BasicHero& hero) { return hero.star.Get(); });
    }
    static int32_t Items() {
        return Sum([](const BasicHero& hero) { return hero.equipment_backpack.Count(); });
    }
    // Plays to the end, which is when Step returns false, so the duel can't be continued
    // afterwards. Anything but a win counts as false.
    bool FirstWins() {
        while (run_->Step()) {
        }
        return run_->Outcome().result == static_cast<int32_t>(ExitGameType::Win);
    }

  private:
    explicit Duel(const RecordedBattle& battle)
        : run_(ReplayRun::Begin(battle,
                                [](std::string_view path) { return SampleContent().Resource(path); })) {}
    static RecordedBattle BetweenRobots(int32_t seed, int32_t first_level, int32_t second_level) {
        RecordedBattle battle = RecordedBattle::Read(
            engine::ReadTextFile(ContentFolder() + "/battles/pvp_robots.json").value_or(""));
        // The room is a copy, so the changes count only once it is put back into the start.
        auto room = battle.start.Get<S2C_ReadyFinishData>();
        room.reandom_seed = seed;
        room.players.at(0).player.robot_level = first_level;
        room.players.at(1).player.robot_level = second_level;
        battle.start = std::move(room);
        return battle;
    }
    template <class Count>
    static int32_t Sum(const Count& count) {
        // Reads the managers of the current world rather than run_, so the numbers belong to this
        // duel only as long as its world is the current one.
        int32_t sum = 0;
        for (const int32_t smid : PlayerInGameManager::GetPlayer(1)->heroInBattleSMID.GetReadOnlyArray()) {
            sum += count(*BasicHeroManager::Instance().GetHero(smid));
        }
        return sum;
    }

    // Has to be declared before run_: members are built in this order, so the battle begins in its
    // own world, and they are destroyed in reverse, so the battle is gone before its world is.
    const engine::WorldScope world_{std::make_shared<engine::World>()};
    std::unique_ptr<ReplayRun> run_;
};

TEST(PvpRobots, AreBetterWhenTheyThinkFaster) {
    LoadSampleTables();
    const engine::LogCapture log;
    // Eight duels, with the faster robot on each side for the same four seeds, so that an
    // advantage of one side evens out. It has to win six, which leaves room for chance.
    int32_t wins = 0;
    // Each duel is a temporary that ends with its statement, so its world is closed before the
    // next seed opens another.
    for (const int32_t seed : {1, 2, 3, 4}) wins += Duel(seed, 3, 1).FirstWins() ? 1 : 0;
    for (const int32_t seed : {1, 2, 3, 4}) wins += Duel(seed, 1, 3).FirstWins() ? 0 : 1;
    EXPECT_GE(wins, 6);
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
}

TEST(PvpRobots, MergeHeroesAndWearWhatIsOffered) {
    LoadSampleTables();
    Duel duel(1, 4, 1);
    duel.Play(60);
    EXPECT_GE(duel.Stars(), 3);
    // No hero may wear anything before the drop, so that the one item counted below must come from
    // it.
    EXPECT_EQ(duel.Items(), 0);
    InGameShopManager::DropEquipsByBoss(1, {1, 0}, {});
    duel.Play(20);
    EXPECT_EQ(duel.Items(), 1);
}

// There they have the first seat of each side, as the second ones stay empty.
TEST(PvpRobots, PlaceHeroesOnTheFieldOfTeams) {
    LoadSampleTables();
    for (const GameMode mode : {GameMode::pvp_1v1_rank, GameMode::pvp_fair}) {
        SCOPED_TRACE(static_cast<int32_t>(mode));
        Duel duel = Duel::OnFieldOfTeams(mode, 4);
        duel.Play(60);
        for (const int32_t session_id : {1, 2})
            EXPECT_GE(PlayerInGameManager::GetPlayer(session_id)->heroInBattleSMID.Count(), 2) << session_id;
    }
}

// A robot alone at the sample map, who decides every ten frames by these scores. It keeps what the robot
// sends.
class PvpRobotTest : public ::testing::Test {
  protected:
    static constexpr int32_t blue = 603600, purple = 602800, other_purple = 602900, orange = 601500;
    static constexpr int32_t wind = 603200, dragon = 610200;  // the same hero
    static constexpr int32_t sword = 101, bow = 201;

    PvpRobotTest() {
        // Listens before the first frame is played, so that no command of the robot is missed.
        battle_.Do([&] { EVENT_DEFINE::ROBOT_SEND_PLAYER_ACTION.Listen(heard_); });
        battle_.Play(1);
    }

    static PlayerInGameVO& Player() { return *PlayerInGameManager::GetPlayer(1); }
    static int32_t Place(int32_t hero, int32_t star, int32_t pad) {
        return InGameShopManager::DoMakeHero(1, hero, star, 0, 0, pad);
    }
    // Places beyond the list give -1, an empty slot. The cases can thus overwrite every slot, and
    // no card of an earlier case stays behind.
    static int32_t Nth(const std::vector<int32_t>& cards, int32_t place) {
        return place < static_cast<int32_t>(cards.size()) ? cards[static_cast<size_t>(place)] : -1;
    }
    // What it has sent until this frame, each behind its frame.
    std::vector<std::vector<int32_t>> SentUntil(int32_t frame) {
        // Play takes a number of frames, not a goal, so the frame asked for must not lie behind
        // the current one.
        battle_.Play(frame - battle_.Frame());
        // Hands out the list and leaves an empty one, so the next call returns only what was sent
        // since.
        return std::exchange(sent_, {});
    }

    // The reaction time makes the robot decide at frames 10, 20, 30, and the cases below count on
    // that. Only pads 0 and 1 are listed for placing, so two heroes fill the field. Item 101 names
    // the purple hero, and item 201 names nobody.
    const TestTable<RobotConfigManager, RobotConfigVO> scores_{"robot_config", R"({
        "robot_level": [{"rreaction_mintime": 10, "rreaction_maxtime": 11}],
        "draw_handcard_count": [{"handcard_count": 0, "handcard_score": 10}],
        "draw_card_pop": [{"residue_pop_score": 10}],
        "draw_card_cion": [{"cion": 50, "cion_score": 10}],
        "pop_levelup_wishpop": [{"residue_pop_score": 15}],
        "pop_levelup_wishcoin": [{"cion": 45, "cion_score": 15}],
        "buycard_coin": [{"cion": 20, "cion_score": 1}],
        "buycard_cardscore": [{"card_type": 0, "card_score": 7}, {"card_type": 1, "card_score": 27}],
        "buycard_handcard_count": [{"handcard_count": 0, "handcard_score": 1}, {"handcard_count": 2, "handcard_score": 1}],
        "buycard_pop": [{"residue_pop": 4, "card_type": 0, "card_score": 1}, {"residue_pop": 4, "card_type": 1, "card_score": 1}],
        "buycard_starlevel": [{"starcolour_type": 0, "starlevel_type": 2, "starlevel_score": 40}],
        "put_pop": [{"residue_pop": 4, "card_type": 0, "card_score": 5}, {"residue_pop": 4, "card_type": 1, "card_score": 50}],
        "put_position": [[0], [1], [], []],
        "equipment_config": {"101": {"id": 101, "type": 0, "args": [602800]}, "201": {"id": 201, "type": 0}}})"};
    // The order of these members matters: heard_ writes into sent_, so sent_ has to be built
    // before it and destroyed after it. The battle comes last, so the scores are in place when its
    // robot starts, and it ends before its listener does.
    std::vector<std::vector<int32_t>> sent_;
    const engine::Callback<void(const D2D_PlayerActionsVO&)> heard_{
        [this](const D2D_PlayerActionsVO& action) {
            sent_.push_back(action.cmds.args);
            // The frame goes in front of the arguments: {4, 0, 0} sent in frame 20 is kept as {20,
            // 4, 0, 0}.
            sent_.back().insert(sent_.back().begin(), TimeUtils::GetCurrentTimeIndex());
        }};
    TestBattle battle_{{.mode = GameMode::pvp_1v1,
                        .room_player = {.skill_info = {.id = -1}, .is_blue_team = true, .robot_level = 1}}};
};

TEST_F(PvpRobotTest, DoesWhatHasTheHighestScore) {
    // Shop and bench are filled from the first slot, and the field from pad 0. The command is
    // written without its frame, and an empty one means that the robot must stay silent.
    struct Case {
        const char* why;
        int32_t gold, population;
        std::vector<int32_t> shop, bench;
        std::vector<std::pair<int32_t, int32_t>> field;  // heroes and their stars
        std::vector<int32_t> command;
    };
    // In the commands that begin with 4, the place on the bench comes before the pad: {4, 1, 0}
    // puts the second card of the bench on the first pad. Those that begin with 1 name the card to
    // buy.
    const Case cases[] = {
        {"of equal scores the first counts", 50, 4, {blue, purple}, {}, {}, {0, 0, 0}},
        {"for less money there are no new offers", 45, 4, {blue, purple}, {}, {}, {401}},
        {"the better card", 40, 4, {blue, purple}, {}, {}, {1, purple}},
        {"no row has exactly this population", 40, 5, {blue, purple}, {}, {}, {}},
        {"a card that merges", 40, 4, {purple, blue}, {}, {{blue, 2}}, {1, blue}},
        {"even if nothing else speaks for it", 0, 1, {blue}, {}, {{blue, 2}}, {1, blue}},
        {"unless the hero has all stars", 40, 4, {blue}, {}, {{blue, 4}}, {}},
        {"the first hero who has a pad", 0, 4, {}, {blue, purple}, {}, {4, 0, 0}},
        {"the next one when the first is bad", 40, 4, {purple}, {blue, other_purple}, {}, {4, 1, 0}},
        {"the next pad", 0, 4, {}, {purple}, {{blue, 0}}, {4, 0, 1}},
        {"nobody again who has turned into a dragon", 40, 4, {wind}, {wind}, {{dragon, 4}}, {}},
        {"nothing without a pad", 40, 4, {blue}, {purple}, {{blue, 4}, {orange, 0}}, {}},
    };
    int32_t frame = 10;
    for (const Case& one : cases) {
        SCOPED_TRACE(one.why);
        // Stops one frame before the decision, at 19 for the one in frame 20. What the robot sent
        // in the last case has taken effect by then, as that takes three frames, so it can't spoil
        // the new scene.
        SentUntil(frame - 1);
        battle_.Do([&] {
            PlayerInGameVO& player = Player();
            for (const int32_t smid : player.heroInBattleSMID.GetReadOnlyArray())
                InGameShopManager::DeleteHero(1, smid);
            int32_t pad = 0;
            for (const auto& [hero, star] : one.field) Place(hero, star, pad++);
            for (int32_t place = 0; place < player.hero_shop.Count(); ++place)
                player.hero_shop.Set(place, {.hero_skin_id = Nth(one.shop, place)});
            for (int32_t place = 0; place < player.hero_backpack.Count(); ++place)
                player.hero_backpack.Set(place, Nth(one.bench, place));
            player.SetGold(one.gold);
            player.population = one.population;
        });
        // Setting up the scene can send commands too, as placing a hero does in the last test.
        // They would otherwise be taken for the decision.
        sent_.clear();
        std::vector<int32_t> expected = one.command;
        if (!expected.empty()) expected.insert(expected.begin(), frame);
        const std::vector<std::vector<int32_t>> sent = SentUntil(frame);
        // Only the first command of the frame is compared. Silence becomes an empty list, which
        // equals an empty expectation and keeps sent[0] from being read when there is none.
        EXPECT_EQ(sent.empty() ? std::vector<int32_t>() : sent[0], expected);
        frame += 10;
    }
}

// It asks in every frame until it has happened, which is three frames later.
TEST_F(PvpRobotTest, MergesAtOnce) {
    battle_.Do([] {
        Place(orange, 0, 0);
        Place(blue, 1, 1);
        // The third slot of the bench and the second hero on the field, so that 2 and 1 can't be
        // confused in the command {5, 2, 1}.
        Player().hero_backpack.Set(2, blue);
    });
    sent_.clear();
    using Commands = std::vector<std::vector<int32_t>>;
    // It does not wait for the decision in frame 10. The request of frame 2 takes effect around
    // frame 5, the last one to ask, and frames 6 to 8 are played to show that it then stops.
    EXPECT_EQ(SentUntil(8), (Commands{{2, 5, 2, 1}, {3, 5, 2, 1}, {4, 5, 2, 1}, {5, 5, 2, 1}}));
    // Four requests were sent for a single card, yet the hero rises by only one star, from 1 to 2.
    battle_.Do(
        [] { EXPECT_EQ(BasicHeroManager::Instance().GetHero(Player().heroInBattleSMID[1])->star, 2); });
}

// When a hero comes, all items are taken off, and those of the bag are given out a frame later. The bow suits
// nobody and the sword the purple hero, but once an item has suited somebody, everybody is to have it.
TEST_F(PvpRobotTest, GivesItemsToWhoeverComes) {
    std::vector<int32_t> items, heroes;
    battle_.Do([&] {
        for (const int32_t kind : {bow, sword, bow}) {
            const Equipment item = InGameShopManager::CreatEqipment(kind);
            Player().equipment_backpack.Add(item);
            // The battle hands out the ids, so the expected commands have to be put together from
            // what was really created.
            items.push_back(item->smid);
        }
        heroes = {Place(blue, 0, 0), Place(purple, 0, 1)};
    });
    using Commands = std::vector<std::vector<int32_t>>;
    // Placing the two heroes sends 16 twice, still in frame 1. In frame 2 the sword, items[1], is
    // offered to the blue hero as well as to the purple one, and neither bow is offered to anyone.
    EXPECT_EQ(
        SentUntil(2),
        (Commands{{1, 16}, {1, 16}, {2, 13, heroes[0], items[1], -1}, {2, 13, heroes[1], items[1], -1}}));
    // The purple hero was placed second but is first in the list by now, so an index in this list
    // does not tell the order of placing.
    battle_.Do([&] { EXPECT_EQ(Player().heroInBattleSMID.GetReadOnlyArray()[0], heroes[1]); });
}

}  // namespace
}  // namespace game
