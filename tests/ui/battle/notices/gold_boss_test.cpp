#include <gmock/gmock.h>

#include "battle/modes/wave_events.h"
#include "battle/players/player_events.h"
#include "battle/statistics/statistics_manager.h"
#include "engine/ui/area.h"
#include "tests/ui/battle/hud_test.h"
#include "ui/battle/chat/user_quick_chat_emoji_show_ui.h"
#include "ui/battle/hud/enemy_icon_ui.h"
#include "ui/battle/notices/gold_boss_damage_ui.h"

namespace game {
namespace {

using testing::ElementsAre;

struct GoldBossTest : HudTest {
    explicit GoldBossTest(std::string_view battle = "gve_won") : HudTest(Recorded(battle), 30) {}

    // Of each player what he has done, and what it has brought.
    std::vector<std::string> Board() {
        GoOn();
        std::vector<std::string> rows;
        for (const GoldBossDamageItem* item : RowsIn<GoldBossDamageItem>(BattleHud::Current()->Object()))
            rows.push_back(item->damage_text->Value() +
                           (item->gold_text.Active() ? item->gold_text->Value() : ""));
        return rows;
    }
};

TEST_F(GoldBossTest, TellsWhoHitsItAndThenWhatThatBrings) {
    const auto players = PlayerInGameManager::Instance()->player_session_ids.GetReadOnlyArray();
    const std::vector<int32_t> ids(players.begin(), players.end());
    ASSERT_FALSE(ids.empty());
    EXPECT_THAT(Board(), ElementsAre()) << "there is none";
    StatisticsManager::Instance().AddGoldBossDamage(ids.back(), 20'000);
    EVENT_DEFINE::GOLD_BOSS_COMMING.Raise();
    std::vector<std::string> rows = Board();
    ASSERT_EQ(rows.size(), ids.size());
    EXPECT_EQ(rows.front(), "2万") << "the best is first";
    for (const int32_t player : ids) {
        EVENT_DEFINE::GOLD_HURT_RANK.Raise(engine::BigInt(20'000), engine::Fixed(30), player);
        EVENT_DEFINE::GOLD_BOSS_DEAD.Raise();
    }
    EXPECT_EQ(Board(), std::vector<std::string>(ids.size(), "2万30"));
    EVENT_DEFINE::GOLD_BOSS_COMMING.Raise();
    EXPECT_EQ(Board(), rows) << "another one";

    int boards_gone = 0;
    const auto count = engine::Callback<void()>([&] { ++boards_gone; });
    EVENT_DEFINE::GOLD_BOSS_DEAD.Listen(count);
    Press(BattleHud::Current()->Object().GetBelow<GoldBossDamageUI>()->close_button);
    EVENT_DEFINE::GOLD_BOSS_DEAD.Ignore(count);
    EXPECT_EQ(boards_gone, 1) << "so that the chat comes back";
    EXPECT_THAT(Board(), ElementsAre());
}

struct GoldBossOfManyTest : GoldBossTest {
    GoldBossOfManyTest() : GoldBossTest("gve_robots") {}
};

TEST_F(GoldBossOfManyTest, GivesWayToTheChatUntilAllArePaid) {
    const auto players = PlayerInGameManager::Instance()->player_session_ids.GetReadOnlyArray();
    const std::vector<int32_t> ids(players.begin(), players.end());
    ASSERT_GT(ids.size(), 1u);
    EVENT_DEFINE::GOLD_BOSS_COMMING.Raise();
    EXPECT_EQ(Board().size(), ids.size());
    for (const int32_t player : ids) {
        EXPECT_EQ(player == ids.front(), !Board().empty()) << "the first death has closed it";
        EVENT_DEFINE::GOLD_HURT_RANK.Raise(engine::BigInt(20'000), engine::Fixed(30), player);
        EVENT_DEFINE::GOLD_BOSS_DEAD.Raise();
    }
    EXPECT_EQ(Board(), std::vector<std::string>(ids.size(), "2万30"));
}

TEST_F(GoldBossOfManyTest, WhatFriendsSayHidesNoNumbers) {
    const auto& players = BattleHud::Current()->userEmojiShowUI;
    const auto left_of_phrase = [&] {
        const auto& speaker =
            players->GetItemBySessionid(PlayerInGameManager::Instance()->player_session_ids[0]);
        return engine::Area::Of(speaker->quickChatDialogItem->Object())->ScreenRect().x;
    };
    const float usual = left_of_phrase();
    EVENT_DEFINE::GOLD_BOSS_COMMING.Raise();
    ASSERT_FALSE(Board().empty());
    const auto& list = BattleHud::Current()->Object().GetBelow<GoldBossDamageUI>()->rank_gob;
    EXPECT_GE(left_of_phrase(), engine::Area::Of(*list)->ScreenRect().Max().x);
    EVENT_DEFINE::GOLD_BOSS_DEAD.Raise();
    ASSERT_TRUE(Board().empty());
    EXPECT_EQ(left_of_phrase(), usual);
}

// He comes with the first frame of the fourth wave, which is near.
struct GoldBossOfPrologueTest : HudTest {
    GoldBossOfPrologueTest() : HudTest(Recorded(), 2340) {}
};

TEST_F(GoldBossOfPrologueTest, OnlyHisOwnWaveHasHisMark) {
    GoOn(30);
    const auto& waves = BattleHud::Current()->enemyIconUI->icon_items;
    EXPECT_TRUE(waves[3]->current_gob.Active());
    EXPECT_EQ(waves[3]->icon->CurrentSprite().name, "two-coins");
    EXPECT_EQ(waves[2]->icon->CurrentSprite().name, "stars-stack");
}

// His wave is also one for perks.
struct GoldBossOfCampaignTest : HudTest {
    GoldBossOfCampaignTest() : HudTest(Recorded("gve_won"), 5000) {}
};

TEST_F(GoldBossOfCampaignTest, PerksOfHisWaveStayTold) {
    const auto& waves = BattleHud::Current()->enemyIconUI->icon_items;
    ASSERT_TRUE(waves[2]->current_gob.Active());
    EVENT_DEFINE::GOLD_BOSS_COMMING.Raise();
    EXPECT_EQ(waves[2]->icon->CurrentSprite().name, "stars-stack");
}

}  // namespace
}  // namespace game
