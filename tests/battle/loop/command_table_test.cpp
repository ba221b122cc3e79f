/*
 * Checks how a list of integers becomes a method call on a singleton. The first integer picks a
 * row of a CommandTable, the session id is handed over separately, and the rest fill the
 * parameters of the row's method. Shop writes down the calls that reach it, so the first test sees
 * both arguments and refusals. The second sends the same random commands to two real battles and
 * compares their digests.
 */
#include "battle/loop/command_table.h"

#include <gmock/gmock.h>
#include <random>
#include <string>

#include "base/singleton.h"
#include "battle/loop/command_tables.h"
#include "engine/core/text.h"
#include "tests/battle/test_battle.h"

namespace game {
namespace {

using ::testing::ElementsAre;
using Code = FrameSyncActionType;

struct Shop : tolvi::Singleton<Shop> {
    std::vector<std::string> calls;

    int32_t Buy(int32_t session_id, int32_t skin, bool is_free) {
        calls.push_back(engine::Concat("buy ", session_id, ' ', skin, ' ', is_free));
        return 1;
    }
    bool Smelt(int32_t session_id, int32_t formula, const std::vector<int32_t>& items) {
        calls.push_back(engine::Concat("smelt ", session_id, ' ', formula, " of ", items.size()));
        return !items.empty();
    }
    // It returns nothing, and Do answers 1 for it.
    void Begin() { calls.push_back("begin"); }
    // Unlike Buy it wants a single integer behind the session id, so {1, 2} is long enough for it
    // and too short for Buy.
    int32_t Special(int32_t, int32_t) { return 7; }
};

constexpr CommandRow base_rows[] = {
    {Code::buy_hero_shop, cmd<&Shop::Buy>},
    {Code::equipment_smelt, cmd<&Shop::Smelt>},
    {Code::make_enemy, cmd<&Shop::Begin>},
};
constexpr CommandTable base_table{base_rows};
constexpr CommandRow own_rows[] = {{Code::buy_hero_shop, cmd<&Shop::Special>}};
constexpr CommandTable own_table{own_rows, &base_table};

TEST(CommandTable, TheOperationTellsTheLayout) {
    Shop& shop = Shop::Instance();
    const auto run = [](const CommandTable& table, std::vector<int32_t> command) {
        return table.Do(5, command);
    };
    EXPECT_EQ(run(base_table, {1, 1001, 1}), 1);
    // A flag of 2 reads as false, and the surplus 99 is ignored.
    EXPECT_EQ(run(base_table, {1, 1001, 2, 99}), 1);
    // A vector parameter takes all that is left: 4 is the formula, 10 and 11 are the items.
    EXPECT_EQ(run(base_table, {53, 4, 10, 11}), 1);
    // An empty list of items is no short command. Smelt is called and its own false becomes the 0,
    // as the recorded calls show.
    EXPECT_EQ(run(base_table, {53, 4}), 0);
    EXPECT_EQ(run(base_table, {309}), 1);
    EXPECT_THAT(shop.calls, ElementsAre("buy 5 1001 true", "buy 5 1001 false", "smelt 5 4 of 2",
                                        "smelt 5 4 of 0", "begin"));
    shop.calls.clear();
    // Cut short, empty or unknown.
    for (const std::vector<int32_t>& command :
         std::vector<std::vector<int32_t>>{{}, {1}, {1, 1001}, {53}, {11}, {-1}, {2, 1}}) {
        EXPECT_EQ(run(base_table, command), 0);
    }
    EXPECT_TRUE(shop.calls.empty());
    EXPECT_EQ(run(own_table, {1, 2}), 7);
    // The own table has no row for 309, so its base answers. For operation 1 the own row wins over
    // that of the base.
    EXPECT_EQ(run(own_table, {309}), 1);
}

TEST(CommandTable, NoCommandOfAnotherClientBreaksABattle) {
    TestBattle hurt({.players = 2}), other({.players = 2});
    // A fixed seed gives the same commands in each run, so a failure can be repeated.
    std::mt19937 random(1);
    const int32_t numbers[] = {-1, 0, 1, 2, 7, 999, INT32_MAX, INT32_MIN};
    for (int32_t frame = 1; frame <= 400; ++frame) {
        std::vector<int32_t> command;
        // One command in eight gets no operation here. It is empty or starts with one of the odd
        // numbers above, extremes included.
        if (random() % 8) command.push_back(static_cast<int32_t>(random() % 110));
        while (random() % 4) command.push_back(numbers[random() % std::size(numbers)]);
        // Four session ids for two players, so some commands come from somebody who is not in the
        // battle.
        const int32_t session_id = static_cast<int32_t>(random() % 4);
        hurt.Command(frame, session_id, command);
        other.Command(frame, session_id, command);
    }
    // One frame more than the last command needs.
    hurt.Play(401);
    other.Play(401);
    EXPECT_EQ(hurt.Digest(), other.Digest());
}

}  // namespace
}  // namespace game
