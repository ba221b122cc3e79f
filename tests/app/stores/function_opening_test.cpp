/*
 * Checks how FunctionOpening decides whether a numbered function is open to the player. The tests
 * hand it server data through UpdateFunctionOpenData, either as lists of conditions or as JSON
 * parameters, then change the level, rank, guild or campaign data the conditions are measured
 * against and ask again. Nothing tells the store of such a change, so the answer has to follow the
 * present state of the other stores. The last test puts the same kind of question to the
 * configured tables.
 */
#include "app/stores/player/function_opening.h"

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/people/guild.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/pvp_ranks.h"
#include "app/stores/store.h"
#include "config/managers/lobby/player_config_manager.h"
#include "engine/core/log.h"
#include "tests/app/stores/store_test.h"

namespace game {
namespace {

class FunctionOpeningTest : public StoreTest {
  protected:
    // The map holds just function 1, so the tests that use this ask about id 1.
    void Open(S2C_FunctionOpenList function) { store.UpdateFunctionOpenData({.open_map = {{1, function}}}); }
    void Params(std::string json) { store.UpdateFunctionOpenData({.client_param = std::move(json)}); }

    FunctionOpening& store = Store<FunctionOpening>();
};

TEST_F(FunctionOpeningTest, NeedsAllConditionsOfOneList) {
    // The text starts non-empty to show that a function without an entry is open and also clears
    // the caller's old hint.
    std::string tips = "before";
    EXPECT_TRUE(store.IsFunctionTipsOpen(1, tips));
    EXPECT_EQ(tips, "");

    // Both conditions must hold: level 30 without the rank stays shut, and so does rank 5 with
    // level 29.
    Open({.list = {{1, "30"}, {6, "5"}}, .show_key_str = "LEVEL"});
    Store<UserCurrentDBVO>().level = 30;
    EXPECT_FALSE(store.IsFunctionTipsOpen(1, tips));
    EXPECT_EQ(tips, "LEVEL");
    Store<PvpRanks>().pvp_rank_info.fair_rank_level_info.season_top_rank_level = 5;
    EXPECT_TRUE(store.IsFunctionOpen(1));
    Store<UserCurrentDBVO>().level = 29;
    EXPECT_FALSE(store.IsFunctionOpen(1));

    // An entry without conditions is shut, unlike a function that has no entry at all.
    Open({});
    EXPECT_FALSE(store.IsFunctionOpen(1));
    // A met condition in other_list is enough when list is empty. While it fails the hint is
    // NOBLE; once noble level 2 meets it the hint is LEVEL, although the function is open.
    Open({.other_list = {{8, "2"}}, .show_key_str = "LEVEL", .other_show_key_str = "NOBLE"});
    EXPECT_FALSE(store.IsFunctionTipsOpen(1, tips));
    EXPECT_EQ(tips, "NOBLE");
    Store<UserCurrentDBVO>().noble_level = 2;
    EXPECT_TRUE(store.IsFunctionTipsOpen(1, tips));
    EXPECT_EQ(tips, "LEVEL");
    // A value that isn't a number counts as a condition that isn't met.
    Open({.list = {{1, "?"}}});
    EXPECT_FALSE(store.IsFunctionOpen(1));
}

TEST_F(FunctionOpeningTest, EachConditionLooksAtItsOwnNumber) {
    // Each function changes the one field its type is measured against. Earlier rows stay reached,
    // so the check before reach() also shows that a type ignores the others' numbers. Where a list
    // of levels is set, {4} meets the 3 that is asked for.
    struct {
        int32_t type;
        void (*reach)();  // 3
    } const cases[] = {
        {1, []() { Store<UserCurrentDBVO>().level = 3; }},
        {5, []() { Store<CampaignProgress>().gveLevelInfo.unlock_gve_level = {4}; }},
        {6, []() { Store<PvpRanks>().history_pvpSeasonInfo.normal_rank_level = 3; }},
        {8, []() { Store<UserCurrentDBVO>().noble_level = 3; }},
        {9, []() { Store<UserCurrentDBVO>().passed_gve_level = {4}; }},
        {12,
         []() {
             Store<HeroCollection>().all_hero_list = {1, 2, 3};
         }},
        {13, []() { Store<Guild>().guild_info.level = 3; }},
        {17, []() { Store<CampaignProgress>().gveLevelInfo.single_passed_gve_level = {4}; }},
    };
    for (const auto& [type, reach] : cases) {
        Open({.list = {{type, "3"}}});
        EXPECT_FALSE(store.IsFunctionOpen(1)) << type;
        reach();
        EXPECT_TRUE(store.IsFunctionOpen(1)) << type;
    }
}

TEST_F(FunctionOpeningTest, IsSwitchedOffUntilTheServerTells) {
    // Until parameters arrive the two questions differ in their answer, and together they send a
    // single message.
    EXPECT_TRUE(store.IsFunctionOff(3));
    EXPECT_FALSE(store.IsFunctionOffByPlaySkill(3));
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0].type, 1443);

    // Lists come as JSON text inside a JSON string and are parsed a second time; the numbers are
    // plain.
    Params(R"({"FUNCTION_OFF":"[3,7]","STORY_OPEN":1,"STORY_OPEN_CHAPTERS":4,"EVALUATE_CHANNEL":"[1]",)"
           R"("CALL_STRATEGY":"[[1,2],[3]]","GUILD_WARFARE_REPORT_INTERVAL":9,"GUIDE_LEVEL_OPEN":1})");
    EXPECT_TRUE(store.IsFunctionOff(3));
    EXPECT_FALSE(store.IsFunctionOff(4));
    EXPECT_TRUE(store.IsFunctionOffByPlaySkill(7));
    EXPECT_EQ(sent.size(), 1u);
    EXPECT_TRUE(store.IsOpenStoryFunction());
    EXPECT_EQ(store.story_open_max_chapter, 4);
    EXPECT_TRUE(store.IsEvaluateChannelOpen(1));
    EXPECT_EQ(store.call_strategy, (std::vector<std::vector<int32_t>>{{1, 2}, {3}}));
    EXPECT_EQ(store.guild_war_delay, 9);

    // CALL_STRATEGY and STORY_OPEN are absent here and don't keep their values: the strategy
    // becomes a list that is set but empty, and the story closes. A chapter count of 0 comes out
    // as 1.
    Params(R"({"FUNCTION_OFF":"","EVALUATE_CHANNEL":null,"STORY_OPEN_CHAPTERS":0})");
    EXPECT_TRUE(store.IsFunctionOff(3));
    EXPECT_TRUE(store.IsEvaluateChannelOpen(1));
    EXPECT_TRUE(store.call_strategy && store.call_strategy->empty());
    EXPECT_FALSE(store.IsOpenStoryFunction());
    EXPECT_EQ(store.story_open_max_chapter, 1);
}

TEST_F(FunctionOpeningTest, SurvivesBrokenParametersUntrusted) {
    Params(R"({"FUNCTION_OFF":"[3]"})");
    const engine::LogCapture log;
    Params("{");
    // The list is cut off, but the text around it is sound, so STORY_OPEN must still take effect.
    // Each of the two broken texts logs one error.
    Params(R"({"FUNCTION_OFF":"[3,","STORY_OPEN":1})");
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 2);
    EXPECT_TRUE(store.IsFunctionOff(3));
    EXPECT_TRUE(store.IsOpenStoryFunction());
}

TEST_F(FunctionOpeningTest, AsksTheTables) {
    PlayerConfigVO table;
    // Type 99 with the value 1 doesn't hold function 2 back once level 10 is reached, but with x,
    // which is no number, function 3 stays shut. Function 1 has no row and is open.
    ServerOpenFunctionConfigVO& function = table.server_open_function.Add(2);
    function.limit.Add() = {.type = 1, .value = "10"};
    function.limit.Add() = {.type = 99, .value = "1"};
    table.server_open_function.Add(3).limit.Add() = {.type = 99, .value = "x"};
    Load<PlayerConfigManager>(table);
    std::string tips;
    EXPECT_TRUE(store.GetIsOpenFunctionByServerTable(1, tips));
    EXPECT_FALSE(store.GetIsOpenFunctionByServerTable(2, tips));
    EXPECT_EQ(tips, "FUNCTION_TIPS_11");
    Store<UserCurrentDBVO>().level = 10;
    EXPECT_TRUE(store.GetIsOpenFunctionByServerTable(2, tips));
    EXPECT_EQ(tips, "");
    EXPECT_FALSE(store.GetIsOpenFunctionByServerTable(3, tips));
}

}  // namespace
}  // namespace game
