/*
 * Checks how a list of numbers from a player becomes a typed call, and which refusal comes back.
 * The first tests build small tables around TestShop, which logs its calls, so that the choice of
 * a row and the reading of its parameters can both be seen. The later ones take the real tables:
 * which mode knows which code, what the screen and the trace are told, and whether two battles
 * stay equal under random commands.
 */
#include "battle/commands/command_table.h"

#include <gmock/gmock.h>
#include <map>
#include <random>
#include <set>
#include <sstream>
#include <string>

#include "base/singleton.h"
#include "base/trace.h"
#include "battle/commands/command_report.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/declare_command.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "tests/battle/test_battle.h"

namespace game {
namespace {

using ::testing::ElementsAre;
using Code = FrameSyncActionType;

// A singleton, so its log outlives a test; whoever reads the calls must clear them between steps.
struct TestShop : tolvi::Singleton<TestShop> {
    std::vector<std::string> calls;

    Refusal Buy(int32_t session_id, int32_t skin, bool is_free) {
        calls.push_back(engine::Concat("buy ", session_id, ' ', skin, ' ', is_free));
        return Refusal::none;
    }
    Refusal Smelt(int32_t session_id, int32_t formula, const std::vector<int32_t>& items) {
        calls.push_back(engine::Concat("smelt ", session_id, ' ', formula, " of ", items.size()));
        // Refusing an empty list here lets the test see that a handler's own answer passes through
        // the table unchanged.
        return items.empty() ? Refusal::no_such_thing : Refusal::none;
    }
};
Refusal Begin(int32_t) {
    TestShop::Instance().calls.push_back("begin");
    return Refusal::none;
}
Refusal Special(int32_t, int32_t) {
    return Refusal::too_early;
}

// Two forms share one code but differ in their parameters, so the mode has to decide which is
// meant. A vector, as in equipment_smelt, takes all numbers that are left.
COMMAND_FORM(buy, buy_hero_shop, int32_t skin, bool is_free)
COMMAND_FORM(buy_special, buy_hero_shop, int32_t skin)
COMMAND(equipment_smelt, int32_t formula, std::vector<int32_t> items)
COMMAND(make_enemy)

constexpr Modes game = 1, training = 2;
// Modes are bits, so a row may serve several at once. The two rows with the same code have no mode
// in common.
constexpr CommandRow rows[] = {
    {buy, game, cmd<&TestShop::Buy>},
    {equipment_smelt, game, cmd<&TestShop::Smelt>},
    {make_enemy, game | training, cmd<&Begin>},
    {buy_special, training, cmd<&Special>},
};
constexpr CommandRows table = rows;
constexpr const CommandRows* tables[] = {&table};
constexpr CommandTable base_table{tables, game};
// Here both rows of code 1 are within reach, and the training one answers: {1, 2} gives too_early,
// which only Special returns.
constexpr CommandTable own_table{tables, training, game};

TEST(CommandTable, TheOperationTellsTheLayout) {
    TestShop& shop = TestShop::Instance();
    // The 5 is the session id, which each handler gets as its first argument ahead of the numbers
    // of the command.
    const auto run = [](const CommandTable& table, std::vector<int32_t> command) {
        return table.Do(5, command);
    };
    EXPECT_EQ(run(base_table, buy(600100, true).args), Refusal::none);
    // Only 1 means true, so the 2 is read as false, and the surplus 99 is ignored.
    EXPECT_EQ(run(base_table, {1, 600100, 2, 99}), Refusal::none);
    EXPECT_EQ(run(base_table, equipment_smelt(4, {10, 11}).args), Refusal::none);
    EXPECT_EQ(run(base_table, equipment_smelt(4, {}).args), Refusal::no_such_thing);
    EXPECT_EQ(run(base_table, make_enemy().args), Refusal::none);
    EXPECT_THAT(shop.calls, ElementsAre("buy 5 600100 true", "buy 5 600100 false", "smelt 5 4 of 2",
                                        "smelt 5 4 of 0", "begin"));
    shop.calls.clear();
    // Each lacks something: the code, the skin, the yes or no, the formula. By contrast {53, 4} is
    // complete, since a vector may be empty. None of these may reach the shop.
    for (const std::vector<int32_t>& cut_short :
         std::vector<std::vector<int32_t>>{{}, {1}, {1, 600100}, {53}}) {
        EXPECT_EQ(run(base_table, cut_short), Refusal::incomplete);
    }
    for (const int32_t unknown : {11, -1, 2}) {
        EXPECT_EQ(run(base_table, {unknown, 1}), Refusal::not_in_this_mode);
    }
    EXPECT_TRUE(shop.calls.empty());
    EXPECT_EQ(run(own_table, {1, 2}), Refusal::too_early);
    EXPECT_EQ(run(own_table, {309}), Refusal::none);
    EXPECT_EQ(base_table.Find(buy)->name, "Buy");
    EXPECT_EQ(own_table.Find(buy_special)->name, "Special");
}

// What travels is fixed: the code, and the numbers in their order.
TEST(CommandTable, ACommandTakesJustItsParameters) {
    EXPECT_THAT(buy(600100, false).args, ElementsAre(1, 600100, 0));
    EXPECT_THAT(equipment_smelt(4, {10, 11}).args, ElementsAre(53, 4, 10, 11));

    using Buy = decltype(buy);
    static_assert(std::is_invocable_v<Buy, int32_t, bool>);
    static_assert(!std::is_invocable_v<Buy, int32_t>, "too few");
    static_assert(!std::is_invocable_v<Buy, int32_t, bool, int32_t>, "too many");
    static_assert(!std::is_invocable_v<Buy, bool, bool>, "no id");
    static_assert(!std::is_invocable_v<Buy, int32_t, int32_t>, "neither yes nor no");
    static_assert(!std::is_invocable_v<Buy, int64_t, bool>, "it may be too large");
    // Tells whether a row can be built from a command and a handler. Pairing a form with a handler
    // of other parameters thus fails when compiling and not in a battle.
    constexpr auto fits = [](auto code, auto operation) {
        return std::is_constructible_v<CommandRow, decltype(code), Modes, decltype(operation)>;
    };
    static_assert(fits(buy, cmd<&TestShop::Buy>) && !fits(buy_special, cmd<&TestShop::Buy>));
}

// Families don't know of each other.
TEST(CommandTable, NoTwoRowsClaimTheSame) {
    std::map<Code, Modes> claimed;
    for (const CommandRows* family : CommandFamilies()) {
        for (const CommandRow& row : *family) {
            // A code not seen before starts at 0. Rows may share a code as long as their mode bits
            // don't overlap, so each row is compared with those before it and then added.
            EXPECT_EQ(claimed[row.code] & row.modes, 0) << row.command.name;
            claimed[row.code] |= row.modes;
        }
    }
    // Without this the test would also pass if the families were empty.
    EXPECT_GT(claimed.size(), 100);
}

// What peers send is fixed: the code of each command, and the modes that know it.
constexpr std::string_view modes_of_commands = R"(
0 gemrpbjda
1 gemrpbjda
2 gemrpbjda
3 gemrpbdawsot
4 gemrpbjdawsot
5 gemrpbjda
6 gemrpda
7 gemrpbjdawot
8 gemrpj
9 gemrpjdaw
10 gemrw
12 gemrpjdaw
13 gemrpbjdaws
14 gemrpbjdaws
15 gemrpjda
16 da
18 gemrpbda
19 gemrpbda
20 gemrpbda
21 gemrpbda
22 gemrpjda
23 gemrpbda
24 gemrpbda
25 gemrpj
26 gemrpda
27 jw
28 gmrp
29 gmrpj
30 gmrpbjda
31 gemrw
32 gemrpbjdaw
38 gerp
39 gemrpbjda
40 gemrpbjda
41 gemrpbjdaw
42 gemrpbjdaw
47 gemrpbjdasot
48 gemrpbjdasot
50 gemrpbjda
51 gemrpbjda
52 d
53 gerpw
54 gerpw
55 gemrpbjdaw
56 da
57 gemrpbjdaw
58 gemrpj
59 gerpbj
60 gr
63 e
64 e
65 e
66 e
67 e
68 s
69 gemrpbjdasot
70 r
71 r
72 r
73 r
74 d
75 r
76 r
77 r
78 r
79 g
80 g
81 g
82 j
83 gemrda
84 r
85 r
86 r
101 gemrpdawot
102 gemrpda
309 wsot
401 da
402 gemrpbjda
405 d
406 a
500 gemrp
501 gemrp
502 g
900 GEBD
901 GEBD
902 GEB
903 GEBD
904 GEBD
905 GEBD
906 GEBD
908 D
909 GEBD
910 GEBD
912 T
913 pT
914 pT
915 pT
916 GEBD
917 GEBD
918 EB
919 p
921 p
922 p
923 p
10000 r
)";
TEST(CommandTable, EachModeKnowsItsCommands) {
    // Small letters stand for groups of modes, capitals for a single training or tutorial mode. So
    // "900 GEBD" means train, endless_train, bsyz_train and pvp_train, but not gve. The order of
    // letters in a row doesn't matter, since they end up in sets.
    const std::map<char, std::vector<GameMode>> letters = {
        {'g', {GameMode::gve, GameMode::gve_replay, GameMode::train, GameMode::tutorial}},
        {'e', {GameMode::endless, GameMode::endless_replay, GameMode::endless_train}},
        {'m', {GameMode::mgve}},
        {'r', {GameMode::raid}},
        {'p', {GameMode::single_prologue}},
        {'b', {GameMode::bsyz, GameMode::bsyz_train}},
        {'j', {GameMode::jskp}},
        {'d', {GameMode::pvp_nvn, GameMode::pvp_train}},
        {'a', {GameMode::angle_and_demon}},
        {'w', {GameMode::pve}},
        {'s', {GameMode::story}},
        {'o', {GameMode::stone}},
        {'t', {GameMode::tower}},
        {'G', {GameMode::train}},
        {'E', {GameMode::endless_train}},
        {'B', {GameMode::bsyz_train}},
        {'D', {GameMode::pvp_train}},
        {'T', {GameMode::tutorial}},
    };
    std::map<int32_t, std::set<int32_t>> wanted, known;  // of each command
    std::istringstream lines{std::string(modes_of_commands)};
    int32_t command = 0;
    for (std::string modes; lines >> command >> modes;) {
        for (const char letter : modes) {
            for (const GameMode mode : letters.at(letter)) wanted[command].insert(static_cast<int32_t>(mode));
        }
    }
    for (const auto& [letter, modes] : letters) {
        for (const GameMode mode : modes) {
            // The range goes one beyond the lowest and the highest code of the list. A code that
            // is missing there yields an empty set, so it must be unknown to all these modes.
            for (int32_t code = -1; code <= 10001; ++code) {
                if (CommandsOf(mode).Find(static_cast<Code>(code)))
                    known[code].insert(static_cast<int32_t>(mode));
            }
        }
    }
    for (int32_t code = -1; code <= 10001; ++code) EXPECT_EQ(known[code], wanted[code]) << "command " << code;
    // Code 0 is known to many modes, but this one has no letter above and must not find it.
    EXPECT_EQ(CommandsOf(GameMode::ylqy).Find(Code{}), nullptr);
}

TEST(CommandTable, ScreensHearWhyTheirOwnPlayersCommandsAreRefused) {
    using Refused = std::pair<Code, Refusal>;
    std::vector<Refused> heard;
    const engine::Callback<void(Code, Refusal)> hear = [&](Code code, Refusal reason) {
        heard.emplace_back(code, reason);
    };
    // Both rounds write into the same list, so the two entries expected below must all come from
    // speed 1. The refusal of player 2 is not among them.
    for (const int32_t speed : {1, 30}) {  // 30 shows nothing
        TestBattle battle({.players = 2, .game_speed = speed});
        battle.Do([&] { EVENT_DEFINE::COMMAND_REFUSED.Listen(hear); });
        battle.Script(
            "1 1 4 600100 0\n"   // done
            "2 1 4 600200 0\n"   // the pad is taken
            "2 2 4 600100 99\n"  // somebody else's
            "3 1 26 0");         // towers know no challenges
        battle.Play(4);
    }
    EXPECT_THAT(heard, ElementsAre(Refused(Code::shangzhen_from_backpack, Refusal::pad_taken),
                                   Refused(Code::challenge, Refusal::not_in_this_mode)));
}

TEST(CommandTable, TracesTellWhatCameOfEachCommand) {
    TestBattle battle({.players = 2});
    battle.Script("1 1 4 600100 0\n2 2 4 600100 99\n3 1 -5");
    const engine::LogCapture log;
    tolvi::Trace::Choose("commands");
    battle.Play(4);
    // The switch is static and would stay on for the tests that follow.
    tolvi::Trace::commands = false;
    std::vector<std::string> told;
    for (const engine::LogCapture::Line& line : log.Lines()) {
        if (line.level == engine::LogLevel::Trace) told.push_back(line.message);
    }
    // Numbers are shown without the code, which is replaced by the name of its row. A code without
    // a row, such as -5, stands for itself.
    EXPECT_THAT(told, ElementsAre("player 1 TowerGoBattleFromBackPack(600100, 0): done",
                                  "player 2 TowerGoBattleFromBackPack(600100, 99): no_such_thing",
                                  "player 1 -5(): not_in_this_mode"));
}

TEST(CommandTable, NoCommandOfAnotherClientBreaksABattle) {
    TestBattle hurt({.players = 2}), other({.players = 2});
    // The fixed seed makes each run send the same commands, so a failure can be repeated.
    std::mt19937 random(1);
    const int32_t numbers[] = {-1, 0, 1, 2, 7, 999, INT32_MAX, INT32_MIN};
    for (int32_t frame = 1; frame <= 400; ++frame) {
        std::vector<int32_t> command;
        // One command in eight gets no code, so its first number, if there is one, is taken for
        // it. Each further number follows with a chance of 3 in 4, which makes 3 on average.
        if (random() % 8) command.push_back(static_cast<int32_t>(random() % 110));
        while (random() % 4) command.push_back(numbers[random() % std::size(numbers)]);
        // Of the four ids from 0 to 3 at most two belong to players, so strangers send commands
        // too.
        const int32_t session_id = static_cast<int32_t>(random() % 4);
        hurt.Command(frame, session_id, {command});
        other.Command(frame, session_id, {command});
    }
    // One frame beyond the last command, so that those of frame 400 are played as well.
    hurt.Play(401);
    other.Play(401);
    EXPECT_EQ(hurt.Digest(), other.Digest());
}

}  // namespace
}  // namespace game

// TestShop is in an unnamed namespace inside game, yet it can be named as game::TestShop from here
// because this is the same source file.
INSTANCE(game::TestShop)
