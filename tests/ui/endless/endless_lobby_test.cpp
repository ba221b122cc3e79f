#include <gmock/gmock.h>

#include "app/states/current_state.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/pop_up_queue.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/progress_events.h"
#include "app/text/reward_lists.h"
#include "app/trials/hear.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "engine/core/text.h"
#include "net/messages/endless.h"
#include "net/messages/items_records.h"
#include "tests/battle/sample_tables.h"
#include "tests/support/table_file.h"
#include "tests/ui/endless/level_with_stones.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/base/message_dialogs.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/endless/endless_difficulty_ui.h"
#include "ui/endless/endless_events.h"
#include "ui/endless/endless_main_ui.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;
using testing::Contains;
using testing::Not;

// Level 1 down to wave 15, level 2 open, level 3 with a key, and the last one closed.
class EndlessLobbyTest : public ScreenTest {
  protected:
    EndlessLobbyTest() {
        LoadScene("main");
        Come(15);
    }
    static void Come(int32_t wave) {
        Store<CampaignProgress>().SetEndlessInfo({.level_infos = {{.level = 1, .max_stage = wave}},
                                                  .unlock_level = {0b111},
                                                  .level_to_recevied_wave = {{1, wave}},
                                                  .level_unlock_info = {{4, {.is_lock = {1}}}},
                                                  .level_to_stage_info = {{1, wave}}});
    }
    EndlessMainUI& Open(int32_t level) {
        HallScreens::Open<EndlessMainUI>([level](EndlessMainUI& lobby) { lobby.Open(level); });
        EXPECT_TRUE(Wait([] { return HallScreens::Held<EndlessMainUI>().Active(); }));
        Frames();
        return *HallScreens::Held<EndlessMainUI>();
    }
    void Frames() {
        for (int frame = 0; frame < 5; ++frame) runtime.Frame();
    }
};

TEST_F(EndlessLobbyTest, TheMapLeadsIntoOpenLevels) {
    AddLevelWithStones();
    HallScreens::Open<EndlessDifficultyUI>([](EndlessDifficultyUI& map) { map.Open(); });
    ASSERT_TRUE(Wait([] { return HallScreens::Held<EndlessDifficultyUI>().Active(); }));
    Frames();
    EndlessDifficultyUI& map = *HallScreens::Held<EndlessDifficultyUI>();
    ASSERT_EQ(map.field->PadCount(), 4u);
    Press(map.field->Pad(3));
    EXPECT_TRUE(map.levelUnLockInfo.Active());
    EXPECT_NE(map.levelUnLockInfo->unlock->Value().find("#ff0000"), std::string::npos);
    Press(map.levelUnLockInfo->close_button);

    Press(map.field->Pad(1));
    ASSERT_TRUE(Wait([] { return HallScreens::Held<EndlessMainUI>().Active(); }));
    EXPECT_EQ(HallScreens::Held<EndlessMainUI>()->currentLevel, 2);
    EXPECT_FALSE(map.close_button.Active()) << "the lobby has its own";

    for (const char* strange : {"click_lv_", "click_lv_99", "somewhere"})
        EVENT_DEFINE::ENDLESS_DIFFICULTY_CLICK.Raise(strange);
    EXPECT_EQ(HallScreens::Held<EndlessMainUI>()->currentLevel, 2);
}

TEST_F(EndlessLobbyTest, BandsOfWavesTellHowFarThePlayerIs) {
    EndlessMainUI& lobby = Open(1);
    EXPECT_THAT(sent, Contains(ask::GET_ALCHEMY_INFO));
    EXPECT_THAT(sent, Contains(ask::ENDLESS_GET_USE_KEY_INFO));
    EXPECT_EQ(lobby.wave_text->Value(), "15");
    const std::vector<EndlessTodayWaveModel> bands = EndlessTodayWaveModel::Of(1, 15, -1);
    ASSERT_GE(bands.size(), 3u);
    EXPECT_FLOAT_EQ(bands[0].Share(), 1);
    EXPECT_FLOAT_EQ(bands[1].Share(), 0.5f);
    EXPECT_FLOAT_EQ(bands[2].Share(), 0);
    EXPECT_TRUE(bands[0].received);
    EXPECT_FALSE(bands[1].received);

    const auto row = [&](int wave) {
        return RowIn<EndlessTodayWaveItem>(*lobby.today_wave_reward_gob, [&](const auto& item) {
            return item.wave_text->Value() == std::to_string(wave) + " 波";
        });
    };
    ASSERT_TRUE(row(20));
    EXPECT_TRUE(row(10)->receivedImg.Active());
    EXPECT_FALSE(row(20)->receivedImg.Active());
    Tap(engine::Area::Of(row(20)->wave_text->Object())->ScreenRect().Center());
    EXPECT_TRUE(lobby.waveRewardTipUI.Active());
    Press(lobby.waveRewardTipUI->btn_close);

    Come(23);
    EVENT_DEFINE::ENDLESS_UPDATA.Raise();
    Frames();
    EXPECT_EQ(lobby.wave_text->Value(), "23");
    EXPECT_TRUE(row(20)->receivedImg.Active());
}

TEST_F(EndlessLobbyTest, KeysBringWhatTheyPromise) {
    const EndlessLevelCampaignConfigManager& table = EndlessLevelCampaignConfigManager::Instance();
    for (const EndlessKeyInfo& key : table.GetKeyInfos()) {
        const StageRewardInfo* win = table.GetStageRewardInfo(key.reward_win_id);
        ASSERT_TRUE(win) << key.id;
        const auto paid = RewardLists::GetAnyInfoList(win->resource_rewards, win->item_rewards);
        for (const ItemAnyInfo& promised :
             RewardLists::GetAnyInfoList(key.show_special_rewards_resouece, key.show_special_rewards_item)) {
            EXPECT_TRUE(std::ranges::any_of(paid,
                                            [&](const ItemAnyInfo& reward) {
                                                return reward.item_id == promised.item_id &&
                                                       reward.item_type == promised.item_type &&
                                                       reward.item_count >= promised.item_count;
                                            }))
                << key.id << ": " << promised.item_id;
        }
    }
}

TEST_F(EndlessLobbyTest, ASweepNeedsDepthATicketAndADay) {
    EndlessMainUI& lobby = Open(1);
    const auto press = [&] {
        sent.clear();
        WaitForNextTap();
        Press(lobby.sweepUI->sweep_button);
        return testing::Value(sent, Contains(ask::EGVE_REWARD_SWEEP_POWER));
    };
    EXPECT_FALSE(press()) << "not deep enough";
    Come(20);
    EXPECT_FALSE(press()) << "no ticket";
    Store<Backpack>().UpdatePackageBase({.item_package = {{.id = "1", .pid = 100426, .num = 2}}});
    EXPECT_TRUE(press());
    EXPECT_FALSE(lobby.sweepUI->sweep_button->Interactable());
    Store<CampaignProgress>().endlessInfo.level_to_sweep_info[1] = 1;
    game::Hear(answer::GET_ALCHEMY_INFO, {});
    EXPECT_FALSE(press()) << "once a day";
}

TEST_F(EndlessLobbyTest, LevelsWithAKeyCanBeSweptToo) {
    auto table =
        TableOf<EndlessLevelCampaignConfigVO>(SampleContent().Resource("endless_level_campaign.bytes"));
    tolvi::Rows<EndlessLevelInfo> levels;
    for (const EndlessLevelInfo& level : table.level_info) {
        EndlessLevelInfo& copy = levels.Add();
        copy = level;
        copy.use_sweep_item = table.level_info[0].use_sweep_item;
    }
    table.level_info = levels;
    ASSERT_TRUE(ReplaceTable<EndlessLevelCampaignConfigManager>(table));
    EndlessMainUI& lobby = Open(3);
    EXPECT_TRUE(lobby.sweepUI->sweep_button->Visible());
    lobby.level_dropdown->SetValue(1);
    EXPECT_TRUE(lobby.sweepUI->sweep_button->Visible());
}

TEST_F(EndlessLobbyTest, ARoomIsAskedForOnceThroughTheDoor) {
    EndlessMainUI& lobby = Open(3);
    EXPECT_FALSE(lobby.today_button.Active());
    EXPECT_TRUE(lobby.way->endlessKeyUI->add_gob.Active());
    game::Hear(answer::ENDLESS_GET_USE_KEY_INFO, {.map = {{3, 100434}}});
    Frames();
    EXPECT_FALSE(lobby.way->endlessKeyUI->add_gob.Active());
    EXPECT_TRUE(lobby.keyRewardUI.Active());

    sent.clear();
    EVENT_DEFINE::HOME_CHANGE_ANIMATION.Raise();
    EXPECT_THAT(sent, Not(Contains(ask::ENDLESS_GVE_CREATE_ROOM))) << "nobody has pressed";
    Press(lobby.creat_button);
    EXPECT_FALSE(lobby.creatRoomUI->apply_toggle->Visible()) << "without scripts nobody lets them in";
    Press(lobby.creatRoomUI->creat_room_button);
    EXPECT_FALSE(lobby.creatRoomUI.Active());
    EXPECT_THAT(sent, Not(Contains(ask::ENDLESS_GVE_CREATE_ROOM))) << "the door opens first";
    ASSERT_TRUE(Wait([&] { return testing::Value(sent, Contains(ask::ENDLESS_GVE_CREATE_ROOM)); }));
    EXPECT_TRUE(lobby.load_animator.Active());
    EVENT_DEFINE::HOME_CHANGE_ANIMATION.Raise();
    EXPECT_EQ(std::ranges::count(sent, int32_t{ask::ENDLESS_GVE_CREATE_ROOM}), 1);
    game::Hear(answer::ENDLESS_GVE_CREATE_ROOM_ERROR, {.error_code = 1906});
    EXPECT_FALSE(lobby.load_animator.Active());

    game::Hear(answer::ENDLESS_GET_USE_KEY_INFO, {});
    EXPECT_FALSE(lobby.keyRewardUI.Active()) << "it's used up";
    UIUtils::GetErrorUI()->Object().SetActive(false);
    Press(lobby.creat_button);
    Press(lobby.creatRoomUI->creat_room_button);
    EXPECT_EQ(std::ranges::count(sent, int32_t{ask::ENDLESS_GVE_CREATE_ROOM}), 2) << "without a door";
    EXPECT_FALSE(lobby.creatRoomUI->creat_room_button->Interactable());
    lobby.creatRoomUI->Close();

    lobby.level_dropdown->SetValue(0);
    EXPECT_EQ(lobby.currentLevel, 1);
    EXPECT_TRUE(lobby.today_button.Active());
    EXPECT_FALSE(lobby.keyRewardUI.Active()) << "the key is that of the other level";
    EXPECT_FALSE(lobby.way->key_gob.Active());
}

TEST_F(EndlessLobbyTest, WhereNobodyWaitsThePlayerIsLedToARoomOfHisOwn) {
    EndlessMainUI& lobby = Open(1);
    const auto is_led_to_others = [&] {
        const auto width = [](const Widget<Button>& button) {
            return engine::Area::Of(button->Object())->Size().x;
        };
        return width(lobby.quick_button) > width(lobby.creat_button);
    };
    const S2C_LobbyEGVERoomInfo room{.room_id = 12, .level = 1, .player_count = 1};
    game::Hear(answer::ENDLESS_GVE_GET_ROOM_LIST, {});
    EXPECT_FALSE(is_led_to_others());
    game::Hear(answer::ENDLESS_GVE_GET_ROOM_LIST, {.room_list = {room}});
    EXPECT_TRUE(is_led_to_others());
    game::Hear(answer::ENDLESS_GVE_GET_ROOM_LIST,
               {.list_type = static_cast<int32_t>(ROOMLIST_SELECTTYPE::GUILD)});
    EXPECT_TRUE(is_led_to_others()) << "somebody waits who isn't of the guild";
    game::Hear(answer::ENDLESS_GVE_GET_ROOM_LIST,
               {.list_type = static_cast<int32_t>(ROOMLIST_SELECTTYPE::CALL)});
    EXPECT_FALSE(is_led_to_others()) << "he has left";
}

TEST_F(EndlessLobbyTest, WhoLooksForARoomLooksForOneOfTheNextLevel) {
    EndlessMainUI& lobby = Open(1);
    Press(lobby.room_button);
    lobby.level_dropdown->SetValue(1);
    EXPECT_TRUE(lobby.roomObj.Active());
}

TEST_F(EndlessLobbyTest, WhoIsAheadStandsAheadOnTheWay) {
    Come(28);
    EndlessMainUI& lobby = Open(1);
    const auto pad_of = [&](int32_t wave) {
        lobby.way->ShowPlayers({{.session_id = 5, .name = "云归处", .gve_level = 1, .wave_index = wave}});
        const std::vector<EndlessWayStop*> stops = RowsIn<EndlessWayStop>(lobby.way->Object());
        const auto found =
            std::ranges::find_if(stops, [](const EndlessWayStop* stop) { return stop->player_gob.Active(); });
        int32_t pad = 0;
        EXPECT_TRUE(found != stops.end() && engine::ParseNumber((*found)->done_text->Value(), pad)) << wave;
        return pad;
    };
    EXPECT_EQ(pad_of(12), 10);
    EXPECT_EQ(pad_of(27), 10) << "nobody's name fits below the pad where both are";
    EXPECT_EQ(pad_of(29), 30);
    EXPECT_EQ(pad_of(49), 30);
    EXPECT_EQ(pad_of(55), 50);
}

TEST_F(EndlessLobbyTest, WhoIsThereIsNotToldThatItHasOpened) {
    Open(1);
    Store<PopUpQueue>().anyUp_PopList.clear();
    TutorialDBManager::Instance().SetTutorialResetValue(TutorialType::ENDLESS, 1);
    const auto queued = [](std::string_view state) {
        CurrentState::Set(state);
        game::Hear(answer::GET_ALCHEMY_INFO, Store<CampaignProgress>().endlessInfo);
        return Store<PopUpQueue>().anyUp_PopList.size();
    };
    EXPECT_EQ(queued("GAME_STATE_ENDLESS_MAIN"), 0u);
    EXPECT_EQ(queued("GAME_STATE_MAIN"), 0u) << "nor later";
}

TEST_F(EndlessLobbyTest, TheBoardsTakeEachOthersPlace) {
    EndlessMainUI& lobby = Open(1);
    ASSERT_TRUE(lobby.ranksmallUI.Active());
    const S2C_GVERankPlayerInfo best{.session_id = 5, .name = "云归处", .gve_level = 1, .wave_index = 68};
    EXPECT_THAT(sent, Contains(ask::ENDLESS_SPAN_RANK_LIST));
    game::Hear(answer::ENDLESS_SPAN_RANK_LIST, {.info_list = {best}});
    Frames();
    EXPECT_EQ(RowsIn<EndlessRankSmallItem>(lobby.ranksmallUI->Object()).size(), 2u) << "and the player";
    EXPECT_EQ(lobby.place_text->Value(), "单人还没有名次");
    const auto on_the_way = [&] {
        return RowIn<EndlessWayStop>(lobby.way->Object(), [](const EndlessWayStop& stop) {
            return stop.player_gob.Active() && stop.player_text->Value().ends_with("云归处");
        });
    };
    EXPECT_TRUE(on_the_way());
    EVENT_DEFINE::ENDLESS_UPDATA.Raise();  // as after a sweep
    EXPECT_TRUE(on_the_way()) << "nobody has left";
    sent.clear();
    Press(lobby.ranksmallUI->btn_change_server);
    EXPECT_THAT(sent, Contains(ask::ENDLESS_SPAN_RANK_LIST));
    Press(lobby.ranksmallUI->btn_close);
    EXPECT_FALSE(lobby.ranksmallUI.Active());
    ASSERT_TRUE(lobby.rankUI.Active());
    EXPECT_EQ(lobby.rankUI->current_page, runs_together);
    game::Hear(answer::ENDLESS_SPAN_RANK_LIST, {});  // which the small one has asked for
    EXPECT_TRUE(lobby.rankUI->loading_gob.Active());
    game::Hear(answer::ENDLESS_SPAN_RANK_LIST_ERROR, {.error_code = 1906});
    EXPECT_FALSE(lobby.rankUI->loading_gob.Active());
    UIUtils::GetErrorUI()->Object().SetActive(false);
    lobby.rankUI->btn_close->clicked.Raise();
    EXPECT_TRUE(lobby.ranksmallUI.Active());
    EXPECT_EQ(lobby.ranksmallUI->current_page, runs_together);
}

}  // namespace
}  // namespace game
