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
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "tests/battle/test_battle.h"

namespace game {
namespace {

using ::testing::ElementsAre;
using Code = FrameSyncActionType;

struct TestShop : tolvi::Singleton<TestShop> {
    std::vector<std::string> calls;

    Refusal Buy(int32_t session_id, int32_t skin, bool is_free) {
        calls.push_back(engine::Concat("buy ", session_id, ' ', skin, ' ', is_free));
        return Refusal::none;
    }
    Refusal Smelt(int32_t session_id, int32_t formula, const std::vector<int32_t>& items) {
        calls.push_back(engine::Concat("smelt ", session_id, ' ', formula, " of ", items.size()));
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

COMMAND_FORM(buy, buy_hero_shop, int32_t skin, bool is_free)
COMMAND_FORM(buy_special, buy_hero_shop, int32_t skin)
COMMAND(equipment_smelt, int32_t formula, std::vector<int32_t> items)
COMMAND(make_enemy)

constexpr Modes game = 1, training = 2;
constexpr CommandRow rows[] = {
    {buy, game, cmd<&TestShop::Buy>},
    {equipment_smelt, game, cmd<&TestShop::Smelt>},
    {make_enemy, game | training, cmd<&Begin>},
    {buy_special, training, cmd<&Special>},
};
constexpr CommandRows table = rows;
constexpr const CommandRows* tables[] = {&table};
constexpr CommandTable base_table{tables, game};
constexpr CommandTable own_table{tables, training, game};

TEST(CommandTable, TheOperationTellsTheLayout) {
    TestShop& shop = TestShop::Instance();
    const auto run = [](const CommandTable& table, std::vector<int32_t> command) {
        return table.Do(5, command);
    };
    EXPECT_EQ(run(base_table, buy(600100, true).args), Refusal::none);
    EXPECT_EQ(run(base_table, {1, 600100, 2, 99}), Refusal::none);
    EXPECT_EQ(run(base_table, equipment_smelt(4, {10, 11}).args), Refusal::none);
    EXPECT_EQ(run(base_table, equipment_smelt(4, {}).args), Refusal::no_such_thing);
    EXPECT_EQ(run(base_table, make_enemy().args), Refusal::none);
    EXPECT_THAT(shop.calls, ElementsAre("buy 5 600100 true", "buy 5 600100 false", "smelt 5 4 of 2",
                                        "smelt 5 4 of 0", "begin"));
    shop.calls.clear();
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
            EXPECT_EQ(claimed[row.code] & row.modes, 0) << row.command.name;
            claimed[row.code] |= row.modes;
        }
    }
    EXPECT_GT(claimed.size(), 100);
}

// What peers send is fixed: these are the codes of each mode.
TEST(CommandTable, EachModeKnowsItsCommands) {
    const std::pair<GameMode, std::string> modes[] = {
        {GameMode::gve,
         "0-10 12-15 18-26 28-32 38-42 47-48 50-51 53-55 57-60 69 79-81 83 101-102 402 500-502"},
        {GameMode::gve_replay,
         "0-10 12-15 18-26 28-32 38-42 47-48 50-51 53-55 57-60 69 79-81 83 101-102 402 500-502"},
        {GameMode::endless,
         "0-10 12-15 18-26 31-32 38-42 47-48 50-51 53-55 57-59 63-67 69 83 101-102 402 500-501"},
        {GameMode::mgve, "0-10 12-15 18-26 28-32 39-42 47-48 50-51 55 57-58 69 83 101-102 402 500-501"},
        {GameMode::raid,
         "0-10 12-15 18-26 28-32 38-42 47-48 50-51 53-55 57-60 69-73 75-78 83-86 101-102 402 500-501 10000"},
        {GameMode::single_prologue,
         "0-9 12-15 18-26 28-30 32 38-42 47-48 50-51 53-55 57-59 69 101-102 402 500-501 913-915 919 921-923"},
        {GameMode::bsyz, "0-5 7 13-14 18-21 23-24 30 32 39-42 47-48 50-51 55 57 59 69 402"},
        {GameMode::jskp, "0-2 4-5 7-9 12-15 22 25 27 29-30 32 39-42 47-48 50-51 55 57-59 69 82 402"},
        {GameMode::pvp_nvn,
         "0-7 9 12-16 18-24 26 30 32 39-42 47-48 50-52 55-57 69 74 83 101-102 401-402 405"},
        {GameMode::angle_and_demon,
         "0-7 9 12-16 18-24 26 30 32 39-42 47-48 50-51 55-57 69 83 101-102 401-402 406"},
        {GameMode::pve, "3-4 7 9-10 12-14 27 31-32 41-42 53-55 57 101 309"},
        {GameMode::story, "3-4 13-14 47-48 68-69 309"},
        {GameMode::stone, "3-4 7 47-48 69 101 309"},
        {GameMode::tower, "3-4 7 47-48 69 101 309"},
        {GameMode::train,
         "900-906 909-910 916-917 0-10 12-15 18-26 28-32 38-42 47-48 50-51 53-55 57-60 69 79-81 83 101-102 "
         "402 500-502"},
        {GameMode::endless_train,
         "900-906 909-910 916-918 0-10 12-15 18-26 31-32 38-42 47-48 50-51 53-55 57-59 63-67 69 83 101-102 "
         "402 500-501"},
        {GameMode::bsyz_train,
         "900-906 909-910 916-918 0-5 7 13-14 18-21 23-24 30 32 39-42 47-48 50-51 55 57 59 69 402"},
        {GameMode::pvp_train,
         "900-901 903-906 908-910 916-917 0-7 9 12-16 18-24 26 30 32 39-42 47-48 50-52 55-57 69 74 83 "
         "101-102 401-402 405"},
        {GameMode::tutorial,
         "912-915 0-10 12-15 18-26 28-32 38-42 47-48 50-51 53-55 57-60 69 79-81 83 101-102 402 500-502"},
        {GameMode::endless_replay,
         "0-10 12-15 18-26 31-32 38-42 47-48 50-51 53-55 57-59 63-67 69 83 101-102 402 500-501"},
        {GameMode::ylqy, ""},
    };
    for (const auto& [mode, text] : modes) {
        std::set<int32_t> wanted;
        std::istringstream pieces(text);
        for (std::string piece; pieces >> piece;) {
            const size_t dash = piece.find('-');
            const int32_t last = std::stoi(piece.substr(dash == std::string::npos ? 0 : dash + 1));
            for (int32_t code = std::stoi(piece); code <= last; ++code) wanted.insert(code);
        }
        std::set<int32_t> known;
        for (int32_t code = -1; code <= 10001; ++code) {
            if (CommandsOf(mode).Find(static_cast<Code>(code))) known.insert(code);
        }
        EXPECT_EQ(known, wanted) << static_cast<int32_t>(mode);
    }
}

TEST(CommandTable, ScreensHearWhyTheirOwnPlayersCommandsAreRefused) {
    using Refused = std::pair<Code, Refusal>;
    std::vector<Refused> heard;
    const engine::Callback<void(Code, Refusal)> hear = [&](Code code, Refusal reason) {
        heard.emplace_back(code, reason);
    };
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
    tolvi::Trace::commands = false;
    std::vector<std::string> told;
    for (const engine::LogCapture::Line& line : log.Lines()) {
        if (line.level == engine::LogLevel::Trace) told.push_back(line.message);
    }
    EXPECT_THAT(told, ElementsAre("player 1 TowerGoBattleFromBackPack(600100, 0): done",
                                  "player 2 TowerGoBattleFromBackPack(600100, 99): no_such_thing",
                                  "player 1 -5(): not_in_this_mode"));
}

TEST(CommandTable, NoCommandOfAnotherClientBreaksABattle) {
    TestBattle hurt({.players = 2}), other({.players = 2});
    std::mt19937 random(1);
    const int32_t numbers[] = {-1, 0, 1, 2, 7, 999, INT32_MAX, INT32_MIN};
    for (int32_t frame = 1; frame <= 400; ++frame) {
        std::vector<int32_t> command;
        if (random() % 8) command.push_back(static_cast<int32_t>(random() % 110));
        while (random() % 4) command.push_back(numbers[random() % std::size(numbers)]);
        const int32_t session_id = static_cast<int32_t>(random() % 4);
        hurt.Command(frame, session_id, {command});
        other.Command(frame, session_id, {command});
    }
    hurt.Play(401);
    other.Play(401);
    EXPECT_EQ(hurt.Digest(), other.Digest());
}

}  // namespace
}  // namespace game

INSTANCE(game::TestShop)
