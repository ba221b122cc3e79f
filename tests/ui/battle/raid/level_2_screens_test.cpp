#include <algorithm>

#include "battle/loop/time_utils.h"
#include "battle/raid/level_2/symbol_puzzle.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_sync.h"
#include "config/managers/lookup.h"
#include "tests/ui/battle/hud_test.h"
#include "tests/ui/battle/raid/raid_screen_test.h"
#include "ui/battle/field/camera_events.h"
#include "ui/battle/raid/level_2/raid_level_2_phase_2_ui.h"
#include "ui/battle/raid/level_2/raid_level_2_phase_3_ui.h"
#include "ui/battle/raid/raid_rooms.h"
#include "ui/battle/raid/room_enemies.h"

namespace game {
namespace {

struct RaidLevel2ScreensTest : RaidScreenTest {
    RaidLevel2ScreensTest() : RaidScreenTest(2, 2) {}
};

// Whoever has just come may see it before the battle has told of one.
TEST_F(RaidLevel2ScreensTest, RiddleMayNotBeThereYet) {
    auto& box = Make<RaidPhaseTwoBallotBoxUI>();
    box.Open();
    EXPECT_FALSE(box.questions[0].Active());
    EXPECT_FALSE(box.options[0].Active());
    box.OpenResult(false);
    EXPECT_FALSE(box.choose_button.Active());
    Press(box.hide_button);
    EXPECT_FALSE(box.Object().Active());
}

TEST_F(RaidLevel2ScreensTest, PiecesOfTheMapAreCounted) {
    auto& map = Make<RaidGetMapPopUI>();
    map.Open(2);
    EXPECT_EQ(map.name_text->Value(), "找到第二块残图");
    EXPECT_NE(map.map_active_gobs[1]->Tint(), map.map_active_gobs[2]->Tint());
    map.Open(9);
    EXPECT_EQ(map.name_text->Value(), "残图拼齐了，宝藏就在前方");
}

// A room's health is that of whichever dragon is there now.
TEST_F(RaidLevel2ScreensTest, DragonsTakeTheirHealthAlong) {
    using namespace EVENT_DEFINE;
    constexpr int32_t own_room = 0, other_room = 1;
    constexpr int32_t black = 1, white = 2;
    auto& screen = Make<RaidLevel2Phase3UI>();
    RAID_UPDATE_PHASE_3_INDEX.Raise(1);
    RAID_PHASE_THREE_STEP_CHANGE.Raise();
    EXPECT_TRUE(screen.state_gob.Active());
    RAID_L2_P3_SET_DRAGON_ICON_STATE.Raise(black);
    for (const int32_t room : {own_room, other_room}) L2_P3_CREATE_BOSS.Raise(room, 900);
    L2_P3_UPDATE_DRAGON_BOSS_HP.Raise(own_room, 500, 900);
    EXPECT_TRUE(screen.bossHpUI[0]->hp_text->Value().starts_with("500/"));
    RAID_L2_P3_SET_DRAGON_ICON_STATE.Raise(white);
    L2_P3_UPDATE_DRAGON_BOSS_HP.Raise(own_room, 700, 900);
    L2_P3_UPDATE_DRAGON_BOSS_HP.Raise(other_room, 0, 900);
    EXPECT_TRUE(screen.bossHpUI[0]->hp_text->Value().starts_with("0/"));
    EXPECT_TRUE(screen.bossHpUI[1]->hp_text->Value().starts_with("700/"));
    EXPECT_EQ(screen.bossHpUI[0]->state_text->Value(), "已倒下");

    RAID_PHASE_THREE_DRAGON_LEAVE.Raise();
    RAID_UPDATE_NEXT_CHANGE_BOSS_ROOM_INDEX_TIME_INDEX.Raise(TimeUtils::GetCurrentTimeIndex() + 90);
    EXPECT_EQ(screen.countdown_text->Value(), "3s");
    EXPECT_FALSE(screen.bossHpUI[1].Active());
    L2_P3_UPDATE_DRAGON_BOSS_HP.Raise(own_room, 300, 900);  // late
    EXPECT_TRUE(screen.bossHpUI[1]->hp_text->Value().starts_with("700/"));
}

TEST_F(RaidLevel2ScreensTest, NobodyOffersAScaleThatHeHasNot) {
    auto& panel = Make<RaidAuthenticatingObjectSwapUI>();
    panel.Open();
    EXPECT_EQ(panel.items[0]->player_name_text->Value(), "等人来换");
    EXPECT_FALSE(panel.put_button->Interactable());
    EXPECT_FALSE(panel.take_button.Active());
    EVENT_DEFINE::RAID_CHANGE_PLAYER_COLOR_EFFECT.Raise(own, RaidTrial::PlayerOf(1, 2));
    EXPECT_TRUE(panel.change_effect_gob.Active());
    for (int frame = 0; frame < 70; ++frame) runtime.Frame(1.0 / 60);
    EXPECT_FALSE(panel.change_effect_gob.Active());
}

struct RaidHudTest : HudTest {
    RaidHudTest() : HudTest(Recorded("raid_2_1_won"), 600) {}
};

TEST_F(RaidHudTest, TheListLiesBesideTheField) {
    const auto is_at_the_right = [&] {
        BattleHud::Leave();
        BattleHud::Enter(GameMode::raid);
        GoOn();
        const auto* list = BattleHud::Current()->Object().Root().GetBelow<RoomEnemies>(true);
        return list && PixelOf(list->enemy_hp_items[0]->Object()).x > PixelOf(*BattleHud::Current()).x;
    };
    const auto place = [](const BattleField::Pad& pad) { return pad.place.x; };
    EXPECT_FALSE(is_at_the_right()) << "the player has the first seat";
    EVENT_DEFINE::CLICK_HERO_MOVE_CAMERA.Raise(
        std::ranges::max_element(BattleField::Instance().Pads(), {}, place)->place);
    GoOn(90);
    EXPECT_TRUE(is_at_the_right());
}

// Who comes back hears late of what he has missed.
TEST_F(RaidHudTest, TheResultOfARiddleGivesWayToTheNextOne) {
    const auto* phase = BattleHud::Current()->Object().Root().GetBelow<RaidLevel2Phase2UI>(true);
    ASSERT_TRUE(phase);
    const auto has_riddle = [] { return RaidRooms::Decisions()->GetRemainedTimeIndex() != -1; };
    for (int frame = 0; frame < 3000 && !has_riddle(); ++frame) run->PlayOn();
    ASSERT_TRUE(has_riddle());
    EVENT_DEFINE::RAID_BALLOT_SYMBOL_RESULT.Raise(false);
    EXPECT_FALSE(phase->ballotBoxUI.Active());
    phase->ballotBoxUI->OpenResult(false);
    GoOn();
    EXPECT_FALSE(phase->ballotBoxUI.Active());
}

TEST_F(RaidHudTest, ARightAnswerThatComesWithTheEndIsCalledLate) {
    const auto* phase = BattleHud::Current()->Object().Root().GetBelow<RaidLevel2Phase2UI>(true);
    ASSERT_TRUE(phase);
    const auto decisions = RaidRooms::Decisions();
    for (int frame = 0; frame < 3000 && decisions->GetRemainedTimeIndex() == -1; ++frame) run->PlayOn();
    SymbolPuzzle puzzle{.symbols = decisions->GetCurrentSymbolTarget(),
                        .choices = decisions->GetCurrentSymbolChoose()};
    for (int32_t place = 0; place < 5; ++place) {
        if (ItemAt(puzzle.symbols, place) == 0) puzzle.gaps.push_back(place);
    }
    ASSERT_EQ(puzzle.gaps.size(), 3u);
    const auto answer = [](int32_t room, int32_t value) {
        EVENT_DEFINE::RAID_LEVEL_2_PHASE_2_CHOOSE_SYMBOL.Raise(room, value);
    };
    int32_t room = 0;
    for (const int32_t right : puzzle.Solve(puzzle.symbols)) answer(room++, right);
    const RaidPhaseTwoBallotBoxUI& box = *phase->ballotBoxUI;
    phase->ballotBoxUI->OpenResult(false);
    EXPECT_EQ(box.titleText->Value(), "时间到了");
    EXPECT_FALSE(box.options[0]->clickButton->Interactable());
    constexpr int32_t undecided = -999;
    answer(0, undecided);
    phase->ballotBoxUI->OpenResult(false);
    EXPECT_EQ(box.titleText->Value(), "没有算对");
}

struct RaidScalesTest : HudTest {
    RaidScalesTest() : HudTest(Recorded("raid_2_2_won"), 1200) {}
};

// Behind a change with somebody, a second offer would be one of the new scale.
TEST_F(RaidScalesTest, AScaleThatIsOfferedStaysOnItsWayWhenThePanelIsOpenedAgain) {
    const auto* phase = BattleHud::Current()->Object().Root().GetBelow<RaidLevel2Phase3UI>(true);
    ASSERT_TRUE(phase);
    for (int frame = 0; frame < 3000 && !phase->swap_button.Active(); ++frame) GoOn(1);
    const RaidAuthenticatingObjectSwapUI& panel = *phase->authenticatingObjectSwapUI;
    ASSERT_TRUE(phase->swap_button.Active());
    int offers = 0;
    const auto count = engine::Callback<void(FrameSyncActionType)>([&](FrameSyncActionType) { ++offers; });
    OwnPlayer::Current().acted.Add(count);
    for (int time = 0; time < 2; ++time) {
        Press(phase->swap_button);
        Press(panel.put_button);
        Press(panel.close_button);
    }
    OwnPlayer::Current().acted.Remove(count);
    EXPECT_EQ(offers, 1);
}

}  // namespace
}  // namespace game
