/*
 * Checks the lobby tables: battle pass, annals, activity shop, gacha, guild and events. The tests
 * fill tables, read them through FileOf and look at the lists and indexes derived from them, such
 * as ranges, groups by type and smallest or largest values. Several tables are read twice into one
 * manager to show that derived data is built anew and does not pile up.
 */
#include <gtest/gtest.h>

#include "config/managers/items/gacha_config_managers.h"
#include "config/managers/items/gve_shop_config_manager.h"
#include "config/managers/lobby/annal_config_manager.h"
#include "config/managers/lobby/battle_pass_config_manager.h"
#include "config/managers/lobby/event_config_managers.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "engine/core/log.h"
#include "tests/support/table_file.h"

namespace game {
namespace {

TEST(BattlePassConfigManager, SplitsTheProgressBar) {
    struct Case {
        std::vector<int32_t> reached_at;
        std::vector<TwoInt> start_end;
    };
    // A level's part of the bar reaches halfway to its neighbours: 200 lies between 100 and 400
    // and covers 150 to 300. The first part starts at 0, and the last goes as far beyond its value
    // as half the gap before it, 400 + 100 = 500. In the second case half of 5 is cut to 2, giving
    // 10 + 2 = 12 and 15 - 2 = 13, so the parts do not touch. A single level has no gap and ends
    // at its own value.
    const Case cases[] = {
        {{100, 200, 400}, {{0, 150}, {150, 300}, {300, 500}}},
        {{10, 15}, {{0, 12}, {13, 17}}},  // each half is cut on its own
        {{70}, {{0, 70}}},
        {{}, {}},
    };
    for (const Case& c : cases) {
        BattlePassConfigVO table;
        for (const int32_t exp : c.reached_at) table.battlepass.Add().exp_level_up = exp;
        BattlePassConfigManager pass;
        ASSERT_TRUE(pass.Read(FileOf(table)));
        for (size_t level = 0; level < c.start_end.size(); ++level) {
            EXPECT_EQ(pass.GetStartEndExp(static_cast<int32_t>(level)), c.start_end[level]) << level;
        }
        // One past the last level and -1 give an empty range; for the table without levels the
        // first of these is level 0.
        EXPECT_EQ(pass.GetStartEndExp(static_cast<int32_t>(c.start_end.size())), TwoInt());
        EXPECT_EQ(pass.GetStartEndExp(-1), TwoInt());
        // No level here is reached at exactly 150, and a value between 100 and 200 does not fall
        // back to the lower level.
        EXPECT_EQ(pass.GetBattlePassInfoByExp(150), nullptr);
    }
}

TEST(AnnalConfigManager, KnowsStagesAndTheLastPrice) {
    AnnalConfigVO table;
    table.annal_hero.Add(1201).skin_id = 1205;
    // The stages of hero 1201 are split by another hero and stand in descending order. Both must
    // be gathered, and in table order, so stage 2 comes first.
    for (const auto& [hero, stage] : {std::pair{1201, 2}, {1300, 1}, {1201, 1}}) {
        AnnalState& row = table.annal_state.Add();
        row.hero_config_id = hero;
        row.state_id = stage;
    }
    for (const int32_t price : {5, 10}) table.refresh_cost_resource.Add().count = price;
    AnnalConfigManager annals;
    // Asked before any table has been read: null is expected, although later on the lookup falls
    // back to the last price.
    EXPECT_EQ(annals.GetTaskRefreshCostData(0), nullptr);
    ASSERT_TRUE(annals.Read(FileOf(table)));
    ASSERT_EQ(annals.TryGetHeroAnnalList(1201).size(), 2u);
    EXPECT_EQ(annals.TryGetHeroAnnalList(1201)[0]->state_id, 2);
    EXPECT_TRUE(annals.IsAnnalSkin(1205));
    // 1201 is the hero's key in the table and not a skin, so it must not count as one.
    EXPECT_FALSE(annals.IsAnnalSkin(1201));
    // The number of refreshes so far is the position of the price, and from the second on the last
    // price of 10 stays.
    for (const auto& [times, price] : {std::pair{0, 5}, {1, 10}, {2, 10}, {90, 10}}) {
        EXPECT_EQ(annals.GetTaskRefreshCostData(times)->count, price);
    }
}

TEST(GveShopConfigManager, FindsConversionsThroughTheirActivities) {
    GveShopConfigVO table;
    for (const auto& [id, sub_type] : {std::pair{1, 1}, {2, 2}}) {
        GveActivityShopVO& activity = table.activity_shop.Add(id);
        activity.type = 7;
        activity.sub_type = sub_type;
    }
    // A conversion has no type of its own and gets it through its activity. Conversion 20 points
    // to activity 9, which does not exist, and drops out; 30 and 10 remain in table order.
    for (const auto& [id, activity] : {std::pair{30, 2}, {20, 9}, {10, 1}}) {
        ChipConvertShopVO& conversion = table.convert_shop.Add(id);
        conversion.id = id;
        conversion.activity_id = activity;
    }
    table.expression.Add().id = 5;
    GveShopConfigManager shop;
    ASSERT_TRUE(shop.Read(FileOf(table)));
    const std::vector<const ChipConvertShopVO*> all = shop.GetConvertListByType(7);
    ASSERT_EQ(all.size(), 2u);  // not the one whose activity is gone
    EXPECT_EQ(all[0]->id, 30);
    EXPECT_EQ(shop.GetConvertListBySubType(7, 1), std::vector{all[1]});
    EXPECT_TRUE(shop.GetConvertListBySubType(8, 1).empty());

    const engine::LogCapture log;
    // One lookup goes by position and the other by id, and both have to meet at the single row
    // with id 5.
    EXPECT_EQ(shop.GetEmojiVO(0), shop.GetEmojiShopById(5));
    EXPECT_EQ(shop.GetWeekCardById(1), nullptr);
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "WeekCardVO"), 1);
}

TEST(GachaConfigManagers, KnowQualitiesAndPrices) {
    GachaConfigVO table;
    GachaShopConfigManager boxes;
    ASSERT_TRUE(boxes.Read(FileOf(table)));
    // Without boxes the smallest quality is 999 and the largest 0, which a caller has to expect
    // from an empty table.
    EXPECT_EQ(boxes.GetMinBoxQuality(), 999);
    EXPECT_EQ(boxes.GetMaxBoxQuality(), 0);
    for (const int32_t quality : {3, 1, 4}) table.gve_box.Add().quality = quality;
    // The second round shows that reading the same table again leaves the results as they are.
    for (int times = 0; times < 2; ++times) ASSERT_TRUE(boxes.Read(FileOf(table)));
    EXPECT_EQ(boxes.GetMinBoxQuality(), 1);
    EXPECT_EQ(boxes.GetMaxBoxQuality(), 4);
    // Quality 4 was added last, so it must be the row at position 2.
    EXPECT_EQ(boxes.GetGveBoxByQuality(4), boxes.GetGveBox(2));

    UpGachaConfigVO draws;
    for (const int32_t color : {2, 3}) {
        ConvertShopVO& price = draws.convert_shop.Add();
        price.type = 1;
        price.color = color;
        // The price for colour 2 exists but has nothing in call_convert. The lookup has to return
        // null for it, just as it does for a type without rows, instead of taking the first
        // element of an empty list.
        if (color == 3) price.call_convert.Add().count = 40;
    }
    UpGachaConfigManager up;
    ASSERT_TRUE(up.Read(FileOf(draws)));
    const engine::LogCapture log;
    EXPECT_EQ(up.GetExchangePriceByType(1, 3)->count, 40);
    EXPECT_EQ(up.GetExchangePriceByType(1, 2), nullptr);
    EXPECT_EQ(up.GetExchangePriceByType(2, 3), nullptr);
    // Two commas in a row keep an empty part between them, so the parts after it do not move up.
    EXPECT_EQ(UpGachaConfigManager::GetUpGachaConfig("1,,2"), (std::vector<std::string>{"1", "", "2"}));
    EXPECT_EQ(UpGachaConfigManager::GetUpGachaConfig(""), std::vector<std::string>{""});
}

TEST(GuildConfigManager, SortsTheLinesOfRedPackets) {
    GuildConfigVO table;
    int32_t id = 0;
    for (const int32_t type : {1, 3, 1, 2, 9}) {
        GuildRedPackDialogueVO& line = table.dialogue.Add();
        line.id = id++;
        line.type = type;
    }
    for (const int32_t members : {5, 3}) table.guild_add.Add().add_pop = members;
    GuildConfigManager guild;
    ASSERT_TRUE(guild.Read(FileOf(table)));
    // Only the types 1 to 3 are counted here. 9 has a line in the table and still gives -1, the
    // same as 0, so an unsupported type can be told from a count of zero.
    for (const auto& [type, count] : {std::pair{1, 2}, {2, 1}, {3, 1}, {9, -1}, {0, -1}}) {
        EXPECT_EQ(guild.GetRedPackDialogueNum(type), count) << type;
    }
    EXPECT_EQ(guild.GetRedPackDialogueByIndex(1, 1), guild.GetRedPackDialogueByID(2));
    EXPECT_EQ(guild.GetRedPackDialogueByIndex(1, 2), nullptr);
    EXPECT_EQ(guild.GetRedPackDialogueByIndex(9, 0), nullptr);
    // The first two times use the rows in order, and a third one stays with the last row.
    for (const auto& [time, members] : {std::pair{0, 5}, {1, 3}, {2, 3}}) {
        EXPECT_EQ(guild.GetGuildAddByTime(time)->add_pop, members);
    }
}

TEST(EventConfigManager, ListsAwardsByPosition) {
    EventConfigVO table;
    for (const int32_t id : {8, 3}) table.pvp_2v2_award.Add(id).id = id;
    EventConfigManager events;
    // Were the list only added to, it would hold four awards after the second Read instead of two.
    // Position 0 is the award with id 8, as the table order is kept.
    for (int times = 0; times < 2; ++times) ASSERT_TRUE(events.Read(FileOf(table)));
    ASSERT_EQ(events.GetPVP2v2Reward().size(), 2u);
    EXPECT_EQ(events.GetPVP2v2RewardInfoVo(0)->id, 8);
    EXPECT_EQ(events.GetPVP2v2RewardInfoVo(2), nullptr);
}

}  // namespace
}  // namespace game
