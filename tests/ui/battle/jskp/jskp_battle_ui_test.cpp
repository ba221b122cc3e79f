#include "ui/battle/jskp/jskp_battle_ui.h"

#include <gtest/gtest.h>

#include "battle/modes/jskp/jskp_waves.h"
#include "tests/ui/battle/hud_test.h"
#include "ui/battle/hud/enemy_icon_ui.h"
#include "ui/canvases/hall_screens.h"
#include "ui/tips/help_tip_ui.h"

namespace game {
namespace {

// Monsters wait in the hand.
struct JskpHudTest : HudTest {
    JskpHudTest() : HudTest(Recorded("jskp_won"), 900) {}

    static const JSKPBattleUI& Hud() { return dynamic_cast<const JSKPBattleUI&>(*BattleHud::Current()); }
    static int64_t LitGates() {
        const auto doors = RowsIn<JSKPMakeEmenyDoorItem>(Hud().Object());
        return std::ranges::count_if(doors, [](const auto* door) { return door->door_effect.Active(); });
    }
};

TEST_F(JskpHudTest, WhoWaitsIsSeenAboveTheGate) {
    const auto doors = [] {
        size_t count = 0;
        for (const JSKPMakeEmenyDoorItem* door : RowsIn<JSKPMakeEmenyDoorItem>(Hud().Object()))
            count += door->icon_parent.Active() ? 1 : 0;
        return count;
    };
    const auto waiting = [] {
        const auto lanes = JSKPMakeEnemyManager::Instance().waiting_enemies.Get();
        return static_cast<size_t>(
            std::ranges::count_if(*lanes, [](const std::string& lane) { return !lane.empty(); }));
    };
    PlayerInGameManager::GetPlayer(Me().session_id)->SetGold(1000);
    for (int group = 0; group < 2; ++group) {
        const auto* card = RowIn<JSKPEnemyBackPackItem>(Hud().Object());
        ASSERT_TRUE(card);
        const engine::Vec2 gate = engine::Camera::Main()->ToScreen(*GateOfLane(0)).XY();
        Drag(PixelOf(*card->parent), gate);
        GoOn(15);  // until the next ones are in their place
    }
    EXPECT_EQ(waiting(), 1u);
    EXPECT_EQ(doors(), waiting());
}

// They would be paid for, and find no room there.
TEST_F(JskpHudTest, NobodyFollowsThoseWhoAreStillOnTheirWayToTheGate) {
    PlayerInGameManager::GetPlayer(Me().session_id)->SetGold(1000);
    const auto cards = RowsIn<JSKPEnemyBackPackItem>(Hud().Object());
    ASSERT_GE(cards.size(), 2u);
    const engine::Vec2 gate = engine::Camera::Main()->ToScreen(*GateOfLane(0)).XY();
    for (const size_t place : {0, 1}) {
        const engine::Vec2 card = PixelOf(*cards[place]->parent);
        for (const engine::Vec2 there : {card, (card + gate) / 2, gate}) Hold(there);
        Hover(gate);
    }
    GoOn();
    EXPECT_EQ(RowsIn<JSKPEnemyBackPackItem>(Hud().Object()).size(), cards.size() - 1);
}

TEST_F(JskpHudTest, NobodyGoesWhoIsDroppedBesideTheGates) {
    const size_t cards = RowsIn<JSKPEnemyBackPackItem>(Hud().Object()).size();
    PlayerInGameManager::GetPlayer(Me().session_id)->SetGold(1000);
    const auto drop = [this](engine::Vec3 place) {
        const auto* card = RowIn<JSKPEnemyBackPackItem>(Hud().Object());
        Drag(PixelOf(*card->parent), engine::Camera::Main()->ToScreen(place).XY());
        GoOn(2);
    };
    drop((*GateOfLane(0) + *GateOfLane(1)) / 2);
    drop(*GateOfLane(1) - engine::Vec3(6, 0, 0));  // on the way from it
    EXPECT_EQ(RowsIn<JSKPEnemyBackPackItem>(Hud().Object()).size(), cards);
    drop(SignOfGate(*GateOfLane(1)));
    EXPECT_EQ(RowsIn<JSKPEnemyBackPackItem>(Hud().Object()).size(), cards - 1);
}

TEST_F(JskpHudTest, WhoeverPullsMonstersSeesAllGates) {
    const engine::Vec2 card = PixelOf(*RowIn<JSKPEnemyBackPackItem>(Hud().Object())->parent);
    Hold(card);
    Hold(card + engine::Vec2{0, 200});
    EXPECT_EQ(LitGates(), 3);
    JSKPMakeEnemyManager::Instance().waiting_enemies.Set({"wolf_0", "", ""});
    Hold(card + engine::Vec2{0, 200});
    EXPECT_EQ(LitGates(), 3) << "also where a group waits";
    Hover(card);
    GoOn();
    EXPECT_EQ(LitGates(), 0);
}

TEST_F(JskpHudTest, GatesGoOutWhenTheHeldMonstersAreGone) {
    const engine::Vec2 card = PixelOf(*RowIn<JSKPEnemyBackPackItem>(Hud().Object())->parent);
    GoOnAt(card, true);
    ASSERT_EQ(LitGates(), 3);
    auto& me = dynamic_cast<JSKPPlayerInGameVO&>(*PlayerInGameManager::GetPlayer(Me().session_id));
    while (me.enemy_backpack.Count() > 0) me.enemy_backpack.RemoveAt(0);
    me.RefreshScreen();
    GoOnAt(card, true);
    GoOnAt(card, false);
    EXPECT_EQ(LitGates(), 0);
}

// The others close up.
TEST_F(JskpHudTest, MonstersSlideIntoThePlaceOfThoseBeforeThem) {
    GoOn(90);
    const auto ways = [] {
        std::vector<float> ways;
        for (const JSKPEnemyBackPackItem* card : RowsIn<JSKPEnemyBackPackItem>(Hud().Object()))
            ways.push_back(std::round(card->Way()));
        return ways;
    };
    const size_t count = ways().size();
    ASSERT_GE(count, 2u);
    auto& me = dynamic_cast<JSKPPlayerInGameVO&>(*PlayerInGameManager::GetPlayer(Me().session_id));
    me.SetGold(1000);
    me.enemy_backpack.RemoveAt(0);
    me.RefreshScreen();
    GoOn(2);
    ASSERT_EQ(ways().size(), count - 1);
    EXPECT_GT(ways().front(), 50);
    Drag(PixelOf(*RowIn<JSKPEnemyBackPackItem>(Hud().Object())->parent),
         engine::Camera::Main()->ToScreen(*GateOfLane(0)).XY());
    GoOn(15);
    EXPECT_EQ(ways().size(), count - 1) << "who isn't in his place yet can't be sent";
    EXPECT_EQ(ways().front(), 0);
}

// All heroes defend the cities already.
TEST_F(JskpHudTest, NobodyIsDrawnInVain) {
    EXPECT_FALSE(Seen("refresh_button"));
}

// They come with cities.
TEST_F(JskpHudTest, NoWavePromisesPerks) {
    for (const auto& wave : Hud().enemyIconUI->icon_items)
        EXPECT_NE(wave->icon->CurrentSprite().name, "stars-stack");
}

TEST_F(JskpHudTest, TheManualHasEachMonsterInEachColour) {
    Press(Hud().btn_open_monster_manual);
    GoOn();
    EXPECT_EQ(Hud().monsterManualUI->monsterManualGridAdapter->GetItemsCount(), 18);
    Press(Hud().monsterManualUI->btn_close);
    EXPECT_FALSE(Hud().monsterManualUI.Active());
}

TEST_F(JskpHudTest, TheRulesCanBeReadDuringTheBattle) {
    SceneObject::Make("front").Add<engine::Canvas>(1);  // as in all battles
    Press(Hud().btn_open_instructions);
    const auto rules = [] { return HallScreens::Held<HelpTipUI>(); };
    ASSERT_TRUE(Wait([&] { return rules().Active(); }));
    Press(rules()->btn_close);
    EXPECT_FALSE(rules().Active());
    Press(Hud().btn_open_instructions);
    ASSERT_TRUE(Wait([&] { return rules().Active(); }));
    BattleHud::Leave();
    runtime.Frame();
    EXPECT_FALSE(rules().Active()) << "over the result";
}

}  // namespace
}  // namespace game
