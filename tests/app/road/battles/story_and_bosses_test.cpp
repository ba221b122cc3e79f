#include <algorithm>
#include <gmock/gmock.h>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/progress/story_db_manager.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/trials/auto_fighter.h"
#include "app/tutorials/story_dialogue_events.h"
#include "app/tutorials/story_dialogue_manager.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "net/messages/developer.h"
#include "tests/app/road/battles/battle_road_test.h"
#include "ui/battle/field/camera_move.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/story/story_maps.h"
#include "ui/canvases/battle_canvas_ui.h"
#include "ui/canvases/hall_screens.h"
#include "ui/main/level_up_tips.h"
#include "ui/rewards/resources_tip_ui.h"
#include "ui/rewards/reward_events.h"
#include "ui/scripts/hosted_screen_ui.h"
#include "ui/settlement/battle_clean_ui.h"
#include "ui/story/story_dialogue_ui.h"
#include "ui/story/story_next_level_ui.h"
#include "ui/world_boss/pve_new_max_damage_ui.h"

namespace game {
namespace {

// They come back to where their levels are, the story only when the player wants no other one.
TEST_F(BattleRoadTest, StoryAndBossesLeadBackToTheirLevels) {
    const struct {
        const char* mode;
        const char* state;
        int64_t silver;        // at least: bosses pay by damage
        bool tells_in_window;  // and not with its result
    } modes[] = {{"story", "GAME_STATE_STORY_PREPAER", 200, false},
                 {"pve", "GAME_STATE_WORLD_BOSS_PREPAER", 300, true}};
    Start();
    ASSERT_EQ(Play(), "");
    for (const auto& mode : modes) {
        SCOPED_TRACE(mode.mode);
        ASSERT_TRUE(Settle());
        int64_t silver = Silver();
        ASSERT_TRUE(Fight(mode.mode));
        bool is_told = false;
        const Callback<void()> tell = [&] { is_told = true; };
        EVENT_DEFINE::RESOURCES_TIPUI_CLOSE.Listen(tell);
        ASSERT_TRUE(ComeBack(mode.state));
        EXPECT_TRUE(Await([&] { return Silver() >= silver + mode.silver; })) << Silver() - silver;
        silver = Silver();

        // There the next one begins. Who leaves it comes back, too.
        const auto start = [] { return HallScreens::Held<HostedScreenUI>()->start_button; };
        ASSERT_TRUE(Await([&] { return start()->Visible(); }));
        TapOn(*start());
        ASSERT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }));
        GiveUp();
        ASSERT_TRUE(ComeBack(mode.state));
        EXPECT_EQ(Silver(), silver);
        ASSERT_TRUE(ComeBack());
        EXPECT_TRUE(Await([&] { return is_told == mode.tells_in_window; }));
        EVENT_DEFINE::RESOURCES_TIPUI_CLOSE.Ignore(tell);
    }
    EXPECT_TRUE(StoryDBManager::Instance().StoryIsPassLevel(1));
    EXPECT_TRUE(StoryDBManager::Instance().StoryIsOpenLevel(2));
}

TEST_F(BattleRoadTest, OnlyANewBestAgainstTheBossIsTold) {
    const auto is_told = [] {
        const auto* canvas = PveBattleSceneCanvasUI::Instance();
        return canvas && canvas->pveNewMaxDamageUI.Active();
    };
    Start();
    ASSERT_EQ(Play(), "");
    BattleReadyManager& ready = BattleReadyManager::Instance();
    for (const bool is_best : {true, false}) {
        SCOPED_TRACE(is_best);
        ASSERT_TRUE(Settle());
        ASSERT_TRUE(Fight("pve"));
        bool was_told = false;
        ASSERT_TRUE(ComeBack("GAME_STATE_WORLD_BOSS_PREPAER", [&] { was_told |= is_told(); }));
        EXPECT_EQ(was_told, is_best);
        EXPECT_GT(ready.pve_current_day_max_damage, 0);
        ready.SaveBossDamage(ready.pve_current_day_max_damage * 1000, Store<UserCurrentDBVO>().session_id);
        ASSERT_TRUE(ComeBack());
    }
}

TEST_F(BattleRoadTest, NoblePlayersSkipBattlesOfTheStory) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    Server::Send(C2S_MESSAGE_TYPE::ADD_VIP_LEVEL);
    ASSERT_TRUE(Await([] { return StoryDBManager::Instance().IsCanPassFight(); }));
    StartBattle({"story", 1});
    const auto skip = [] {
        const BattleCanvasUI* field = BattleCanvasUI::Instance();
        return field ? field->battleUI->btn_skip_battle : Widget<Button>();
    };
    // While somebody speaks it can't be touched.
    ASSERT_TRUE(Await([&] {
        if (CurrentState::Is("GAME_STATE_PLAYING")) MakeMove();
        return skip() && skip()->Visible() && IsReached(skip()->Object());
    }));
    EXPECT_TRUE(Await([&] {
        if (skip()->Visible()) TapOn(*skip());
        return BattleCanvasUI::Instance()->obj_loading.Active();
    }));
    EXPECT_TRUE(ComeBack("GAME_STATE_STORY_PREPAER"));
}

// Its people speak before the battle, and when it's won. The next level begins on the same field, and whoever
// is tired of it there leaves without a result.
TEST_F(BattleRoadTest, TheStoryGoesOnOnTheSameField) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    StartBattle({"story", 1});
    ASSERT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }));
    LocalServerManager::Instance().SetFrameDelay(30);
    // Before the end he looks at what the level brings, and at the map. Neither covers what is said then.
    enum { Fights, Looks, HasWon } now = Fights;
    bool is_covered = false;
    const auto window = [] { return StoryBattleSceneCanvasUI::Instance()->storyNextRewardUI; };
    constexpr int32_t boss = 5;  // a type
    std::vector<std::string> steps;
    const engine::Callback<void(std::string)> listen = [&](const std::string& step) {
        steps.push_back(step);
        if (step == "1_won") is_covered = window().Active();
        if (step != "1_troll") return;
        now = std::max(now, Looks);  // on a busy machine the battle may be over before they speak
        EXPECT_NE(StoryDialogueManager::Instance().GetEnemy(boss), -1) << "they see whom they speak of";
    };
    const engine::Callback<void(int32_t)> win = [&](int32_t) { now = HasWon; };
    EVENT_DEFINE::STORYDIALOGUE_STEP_START.Listen(listen);
    EVENT_DEFINE::STORYDIALOGUE_BATTLE_FINISH.Listen(win);
    const auto look = [&] {
        if (now == Fights || !CurrentState::Is("GAME_STATE_PLAYING")) return;
        EVENT_DEFINE::STORYBATTLE_OPEN_MAP.Raise();
        if (now == Looks && !BattleCanvasUI::Instance()->storyDialogueUI->guider_gob.Active())
            window()->Open();
    };
    const auto next = [] {
        const auto* canvas = StoryBattleSceneCanvasUI::Instance();
        return canvas ? canvas->storyNextLevelUI->button_next : Widget<Button>();
    };
    ASSERT_TRUE(ComeBack("GAME_STATE_STORY_SETTLEMENT", look));
    EVENT_DEFINE::STORYDIALOGUE_STEP_START.Ignore(listen);
    EVENT_DEFINE::STORYDIALOGUE_BATTLE_FINISH.Ignore(win);
    EXPECT_EQ(now, HasWon);
    EXPECT_FALSE(is_covered);
    EXPECT_FALSE(BattleCanvasUI::Instance()->battleUI.Active()) << "there's no battle to leave";
    for (const char* step : {"1_fog", "1_won", "1_dawn"}) EXPECT_THAT(steps, testing::Contains(step));
    EXPECT_FALSE(BattleCanvasUI::Instance()->storyDialogueUI.Active());
    ASSERT_TRUE(Await([&] { return next() && next()->Visible(); }));
    ASSERT_TRUE(Await([] { return StoryDBManager::Instance().StoryIsOpenLevel(2); }));
    const SceneObject* field = &BattleCanvasUI::Instance()->Object();
    const int64_t silver = Silver();
    TapOn(*StoryBattleSceneCanvasUI::Instance()->storyNextLevelUI->button_sweep);
    const auto gained = [] { return HallScreens::Held<ResourcesTipUI>(); };
    ASSERT_TRUE(Await([&] { return gained().Active(); })) << "what the sweep has brought";
    EXPECT_GT(Silver(), silver);
    const auto growth = [] { return HallScreens::Held<LevelUpTipUI>(); };
    EXPECT_FALSE(growth().Active());
    TapOn(*gained()->confirm_button);
    ASSERT_TRUE(Await([&] { return growth().Active(); }))
        << "a level, too, and the next sweep may bring another";
    TapOn(*growth()->close_button);
    ASSERT_TRUE(Await([&] { return !growth().Active(); }));
    TapOn(*next());
    ASSERT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }));
    EXPECT_EQ(field, &BattleCanvasUI::Instance()->Object());
    EXPECT_EQ(BattleUserDBManager::Instance().userDB.battle_level, 2);
    EXPECT_TRUE(Await([] { return OwnPlayer::Vo() && OwnPlayer::Vo()->heroInBattleSMID.Count() > 0; }));
    EXPECT_TRUE(CameraMove::Current() && BattleHud::Current()) << "the land of the first level is gone";
    GiveUp();
    EXPECT_TRUE(ComeBack("GAME_STATE_STORY_PREPAER"));
}

}  // namespace
}  // namespace game
