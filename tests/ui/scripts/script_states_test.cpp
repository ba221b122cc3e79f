#include <gmock/gmock.h>

#include "app/scripts/script_events.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/store.h"
#include "config/constants/mode_type.h"
#include "net/messages/pvp.h"
#include "tests/app/road/client_test.h"
#include "tests/app/scripts/test_scripts.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/heroes/hero_events.h"
#include "ui/pvp/pvp_match_success_ui.h"
#include "ui/scripts/hosted_screen_ui.h"

namespace game {
namespace {

struct ScriptStatesTest : ClientTest {
    void SetUp() override {
        Start();
        ASSERT_EQ(Play(), "");
        ASSERT_TRUE(Settle());
    }
    bool Enter(std::string_view state, const tolvi::StateData& data = {}) {
        TestScripts::calls.clear();
        Game::Instance()->SetState(state, data);
        return Await([&] { return IsThere(state); });
    }
    static void Push(int32_t type, Payload data) {
        S2C_MessageVO message;
        message.type = type;
        message.data = std::move(data);
        UDPNetManager::Instance().LocalServerMessageInvoke(message);
    }

    std::optional<RunningTestScripts> scripts;
};

TEST_F(ScriptStatesTest, LeadSomewhereWithAndWithoutScripts) {
    const struct {
        const char* state;
        tolvi::StateData data;
        const char* call;  // to the scripts; null for none
        bool goes_back = true;
    } cases[] = {{"GAME_STATE_ACHIEVE", {}, "YVKGameBridge.OpenAchieve"},
                 {"GAME_STATE_ACTIVITY", {}, nullptr, false},
                 {"GAME_STATE_SEASON", {}, nullptr},
                 {"GAME_STATE_GVE_CHAT", {90001}, nullptr, false},
                 {"GAME_STATE_PET", {10}, nullptr},
                 {"GAME_STATE_ACTIVITY_MOD_PREPARE", {}, nullptr},
                 {"GAME_STATE_UPGACHA", {}, "YVKGameBridge.OpenGacha"},
                 {"GAME_STATE_WPVP_PREPAER", {S2C_PVPRoomInfo()}, nullptr},
                 {"GAME_STATE_RECOMMEND_BATTLE",
                  {7, 600100},
                  "YVKGameBridge.OpenRecommendBattle 7 600100 -1 -1 0",
                  false}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.state);
        Game::Instance()->SetState(one.state, one.data);
        for (int frame = 0; frame < 5; ++frame) runtime.Frame();
        EXPECT_TRUE(IsThere("GAME_STATE_MAIN") && MainSceneCanvasUI::Instance()->mainUI->Visible());
    }
    scripts.emplace();
    for (const auto& one : cases) {
        SCOPED_TRACE(one.state);
        ASSERT_TRUE(Enter(one.state, one.data));
        if (one.call) {
            EXPECT_TRUE(Await([&] { return std::ranges::count(TestScripts::calls, one.call) == 1; }));
        }
        EVENT_DEFINE::YVK_STATE_BACK.Raise();
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
        EXPECT_EQ(IsThere("GAME_STATE_MAIN"), one.goes_back);
        Game::Instance()->SetState("GAME_STATE_MAIN");
        ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));
    }
}

// Downloaded, checked and started on the way into the game, as the sample's are.
TEST_F(ScriptStatesTest, ThePageOfAllModesIsAScript) {
    const auto page = [] { return MainSceneCanvasUI::Instance()->MainSceneFind("scriptUIRoot/ModesPage"); };
    ASSERT_TRUE(YVKBridgeManager::Instance().is_init());
    ASSERT_TRUE(Enter("GAME_STATE_MODES"));
    ASSERT_TRUE(page() && page()->Visible());
    EXPECT_FALSE(MainSceneCanvasUI::Instance()->mainUI->Visible());
    EVENT_DEFINE::YVK_STATE_BACK.Raise();
    EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN") && !page(); }));

    YVKBridgeManager::Instance().Dispose();
    ASSERT_TRUE(Enter("GAME_STATE_MODES"));
    EXPECT_TRUE(Await([] { return HallScreens::Held<HostedScreenUI>().Active(); })) << "or it's ours";
}

TEST_F(ScriptStatesTest, ARoomOfServersKnowsItsPlayers) {
    scripts.emplace();
    ASSERT_TRUE(Enter("GAME_STATE_WPVP_PREPAER", {S2C_PVPRoomInfo()}));
    int searches = 0;
    const engine::Callback<void(bool)> listen = [&](bool is_match) { searches += is_match; };
    EVENT_DEFINE::WPVP_MATCH_STATE_UPDATE.Listen(listen);
    S2C_PVPRoomInfo room{.room_id = 31, .is_match = true};
    room.player_state_list.resize(1);
    room.player_state_list[0].session_id = Store<UserCurrentDBVO>().session_id;
    room.player_state_list[0].skill_info.id = 4;
    Push(S2C_MESSAGE_TYPE::WPVP_ROOM_INFO.id, room);
    EVENT_DEFINE::WPVP_MATCH_STATE_UPDATE.Ignore(listen);
    EXPECT_EQ(searches, 1);
    EXPECT_EQ(BattleReadyManager::Instance().room_id, 31);
    EXPECT_EQ(Store<PetCollection>().pvp_player_skill_id, 4);

    const auto match = [] { return HallScreens::Held<PvpMatchSuccessUI>(); };
    Push(S2C_MESSAGE_TYPE::WPVP_MATCH_SUCCESS.id,
         S2C_MatchSuccess{.players = {{.session_id = 7}, {.session_id = 8, .is_blue_team = true}}});
    ASSERT_TRUE(Await([&] { return match() && match()->Visible(); }));
    EXPECT_EQ(match()->playerItems[1]->SessionId(), 8);
    EXPECT_EQ(match()->playerItems[2]->SessionId(), 7);
    Push(S2C_MESSAGE_TYPE::PVP_CONFIRM_FAILED.id, {});
    EXPECT_FALSE(match()->Visible());
}

TEST_F(ScriptStatesTest, SkinsAreInTheirShop) {
    scripts.emplace();
    TestScripts::calls.clear();
    EVENT_DEFINE::HERO_BOOK_TO_UPGACHA.Raise();
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN_SHOP"); }));
    EXPECT_THAT(TestScripts::calls, testing::Contains("YVKGameBridge.OpenMainShop 2"));
}

TEST_F(ScriptStatesTest, WhatTheyAskForIsDone) {
    std::vector<int32_t> opened;
    const engine::Callback<void(int32_t, int32_t)> listen = [&](int32_t, int32_t mode) {
        opened.push_back(mode);
    };
    scripts.emplace();
    EVENT_DEFINE::YVK_OPEN_UI.Listen(listen);
    constexpr auto pairs = static_cast<int32_t>(EModType::PVP2V2);
    EVENT_DEFINE::GOTO_PVP2V2_UI.Raise();
    EXPECT_THAT(opened, testing::ElementsAre(pairs));
    ASSERT_TRUE(Enter("GAME_STATE_MAIL"));
    EVENT_DEFINE::GOTO_PVP2V2_UI.Raise();
    EXPECT_TRUE(Await([&] { return opened.size() == 2; })) << "from other pages, too";
    EVENT_DEFINE::YVK_OPEN_UI.Ignore(listen);
}

}  // namespace
}  // namespace game
