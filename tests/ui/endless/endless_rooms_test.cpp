#include <gmock/gmock.h>

#include "app/rooms/room_invites.h"
#include "app/rooms/rooms.h"
#include "app/scripts/script_events.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/user_db_manager.h"
#include "app/text/text_of.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "engine/templates/view_template.h"
#include "net/messages/endless.h"
#include "net/messages/items_records.h"
#include "net/messages/rooms_records.h"
#include "tests/app/scripts/test_scripts.h"
#include "tests/ui/endless/level_with_stones.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/base/message_dialogs.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/endless/endless_events.h"
#include "ui/endless/endless_room_list_ui.h"
#include "ui/endless/endless_room_player_ui.h"
#include "ui/rooms/room_password_ui.h"
#include "ui/team_preparation/skills/pet_use_skill_ui.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

constexpr int32_t self = 812, other = 5;
constexpr int32_t plain = 1, with_key = 3, with_stones = 4;  // levels
constexpr int32_t key = 100432;

class EndlessRoomTest : public ScreenTest {
  protected:
    EndlessRoomTest() { LoadScene("main"); }

    void Open() {
        HallScreens::Open<EndlessRoomPlayerUI>(
            [](EndlessRoomPlayerUI& screen) { screen.Open(*Rooms::RulesOf(GameMode::endless)); });
        ASSERT_TRUE(Wait([] { return HallScreens::Held<EndlessRoomPlayerUI>().Active(); }));
    }
    void Show(int32_t level, int32_t leader = self, std::vector<int32_t> pace = {}, int32_t key_id = 0) {
        S2C_EndlessGVERoomInfo room{.room_id = 7,
                                    .room_name = "another name",
                                    .level = level,
                                    .has_password = true,
                                    .room_leader_session_id = leader,
                                    .sites = {self, other, 0, 0},
                                    .select_speed_up_arr = std::move(pace)};
        room.player_state_list = {{.session_id = self, .is_ready = true},
                                  {.session_id = other, .is_ready = true}};
        room.player_state_list[1].pet.pet_id = 900001;
        if (key_id != 0) room.index_to_key_info[1] = {.goods_id = key_id};
        Store<Rooms>().records[&S2C_EndlessGVERoomInfo::Type] = room;
        Store<Rooms>().current = Rooms::RulesOf(GameMode::endless);
        Store<Rooms>().room = ViewOf(room);
        screen().UpdatePlayerUI(ViewOf(room), false);
        runtime.Frame();
        sent.clear();
    }
    static EndlessRoomPlayerUI& screen() { return *HallScreens::Held<EndlessRoomPlayerUI>(); }
    static const BasicRoomUI& room() { return *screen().roomUI; }
};

TEST_F(EndlessRoomTest, AShorterBattleHasButtonsOfItsOwn) {
    Open();
    const struct {
        std::vector<int32_t> pace;
        bool is_fast;
    } cases[] = {{{}, false}, {{0, 0}, false}, {{1}, true}, {{0, 1}, true}};
    for (const auto& [pace, is_fast] : cases) {
        Show(plain, self, pace);
        EXPECT_EQ(room().start_game_button.Active(), !is_fast);
        EXPECT_EQ(room().start_game_button_speed.Active(), is_fast);
        Show(plain, other, pace);
        EXPECT_EQ(room().cancel_ready_button.Active(), !is_fast);
        EXPECT_EQ(room().cancel_ready_button_speed.Active(), is_fast);
    }
    EXPECT_FALSE(room().seats[0]->pet_gob.Active());
    EXPECT_TRUE(room().seats[1]->pet_gob.Active());
    Show(plain, self, {1, 1});
    Press(room().start_game_button_speed);
    EXPECT_FALSE(room().start_game_button_speed->Interactable()) << "until the server has told of it";
    Press(room().quit_button);
    Press(room().quit_button);
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::ENDLESS_GVE_START_BATTLE.id,
                                  C2S_MESSAGE_TYPE::ENDLESS_GVE_QUIT_ROOM.id));
}

TEST_F(EndlessRoomTest, ItsLeaderChangesThePassword) {
    Open();
    Show(plain, other);
    EXPECT_FALSE(screen().btn_open_room_setting.Active());
    Show(plain);
    const std::string name = screen().level_name->Value();
    EXPECT_NE(name, "another name");
    EXPECT_EQ(room().room_name->Value(), name);
    Press(screen().btn_open_room_setting);
    EXPECT_EQ(screen().endlessRoomSettingUI->room_chapter_name->Value(), name);
    Press(screen().endlessRoomSettingUI->btn_update);
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::ENDLESS_GVE_MODIFY_ROOM_INFO.id));
}

TEST_F(EndlessRoomTest, AKeyForOneLetsNobodyElseIn) {
    auto table =
        TableOf<EndlessLevelCampaignConfigVO>(SampleContent().Resource("endless_level_campaign.bytes"));
    EndlessKeyInfo alone = *table.key_info.Find(0);
    alone.id = key;
    alone.room_player_num = 1;
    table.key_info.Add() = alone;  // the last one counts
    ASSERT_TRUE(ReplaceTable<EndlessLevelCampaignConfigManager>(table));
    Open();
    Show(with_key, self, {}, key);
    EXPECT_TRUE(RoomInvites::CanInviteNow()) << "he can press the button";
    EXPECT_FALSE(RoomInvites::Instance().Invite(9));
    EXPECT_EQ(UIUtils::GetErrorUI()->desc_text->Value(), TextOf("SYSTEM_TIPS_1227"));
    EXPECT_THAT(sent, IsEmpty());
}

TEST_F(EndlessRoomTest, AKeyTellsWhatItBrings) {
    Open();
    Show(with_key, self, {}, -1);
    EXPECT_FALSE(screen().endlessRoomUseKeyItem.Active());
    Show(plain, self, {}, key);
    EXPECT_FALSE(screen().endlessRoomUseKeyItem.Active()) << "it fits another door";
    Show(with_key, self, {}, key);
    ASSERT_TRUE(screen().endlessRoomUseKeyItem.Active());
    Press(screen().endlessRoomUseKeyItem->choose_button);
    EXPECT_TRUE(screen().endlessKeyRoomBuffUI.Active());
    Show(plain);
    EXPECT_FALSE(screen().endlessRoomUseKeyItem.Active());
    EXPECT_FALSE(screen().endlessKeyRoomBuffUI.Active());
}

// The door is open when he has seen it; another record doesn't close it again.
TEST_F(EndlessRoomTest, ADoorOpensOnce) {
    Open();
    Show(with_key, self, {}, key);
    EXPECT_TRUE(screen().load_animator.Active());
    EXPECT_TRUE(Wait([] { return !screen().load_animator.Active(); }));
    Show(with_key, self, {}, key);
    EXPECT_FALSE(screen().load_animator.Active());
}

TEST_F(EndlessRoomTest, WhoHasNoCardsLeftIsAskedOnce) {
    constexpr int32_t skill = 1, card = 100601;
    const auto own = [](int32_t cards) {
        S2C_BasePackage package;
        if (cards > 0) package.item_package.push_back({.id = "card", .pid = card, .num = cards});
        Store<Backpack>().UpdatePackageBase(package);
    };
    Store<PetCollection>().UpdateActivePetSkill(skill);
    const Widget<MainConfirmUI>& question = MainSceneCanvasUI::Instance()->confirmUI;
    const auto is_asked = [&] {
        PetUseSkillUI::CheckSkillItemNum(GameMode::endless);
        const bool is_open = question.Active();
        question.SetActive(false);
        return is_open;
    };
    own(0);
    EXPECT_FALSE(is_asked()) << "he never had any";
    own(1);
    UserDBManager::Instance().SaveLastSkillCardNum();
    own(0);
    EXPECT_TRUE(is_asked());
    EXPECT_FALSE(is_asked());
}

TEST_F(EndlessRoomTest, ScriptsShowRoomsWithSeveralKeys) {
    const RunningTestScripts scripts;
    AddLevelWithStones();
    constexpr int32_t their_screen = 16;
    std::vector<int32_t> opened, closed;
    Hear(EVENT_DEFINE::YVK_OPEN_UI, Callback<void(int32_t, int32_t)>([&](int32_t id, int32_t level) {
             opened = {id, level};
         }));
    Hear(EVENT_DEFINE::YVK_CLOSE_UI, Callback<void(int32_t)>([&](int32_t id) { closed.push_back(id); }));
    Open();
    Show(with_stones);
    EXPECT_THAT(opened, ElementsAre(their_screen, with_stones));
    EXPECT_THAT(closed, Not(Contains(their_screen)));
    EXPECT_EQ(Store<CampaignProgress>().secret_room_info.room_id, 7);
    EXPECT_TRUE(screen().stone_apply_button.Active());
    EXPECT_FALSE(screen().player_apply_button.Active()) << "nobody has to ask";
    Show(plain);
    EXPECT_THAT(closed, Contains(their_screen));
    EXPECT_FALSE(screen().stone_apply_button.Active());
}

class EndlessRoomListTest : public ScreenTest {
  protected:
    EndlessRoomListTest() {
        LoadScene("main");
        Store<CampaignProgress>().endlessInfo.unlock_level = {0b101};
        engine::SceneObject& object =
            engine::SceneObject::Make("rooms", MainSceneCanvasUI::Instance()->Object());
        list = engine::MakeView<EndlessRoomListUI>(object);
        list->Open(with_key, 1);
        runtime.Frame();
    }

    Widget<EndlessRoomListUI> list;
};

TEST_F(EndlessRoomListTest, RoomsTellTheirKeysAndLetIn) {
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::ENDLESS_GVE_GET_ROOM_LIST.id));
    int32_t told = 0;
    Hear(EVENT_DEFINE::ENDLESS_KEY_ROOM_INFO,
         Callback<void(const S2C_EndlessGVERoomKeyInfo&)>(
             [&](const S2C_EndlessGVERoomKeyInfo& info) { told = info.goods_id; }));
    list->GetRoomListFinish({.room_list = {{.room_id = 2, .level = with_key, .player_count = 1},
                                           {.room_id = 3,
                                            .level = with_key,
                                            .player_count = 2,
                                            .members = {{.name = "b"}, {.name = "a", .is_leader = true}},
                                            .index_to_key_info = {{1, {.goods_id = key}}}}}});
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    const std::vector<EndlessRoomListItem*> rows = RowsIn<EndlessRoomListItem>(list->Object());
    ASSERT_EQ(rows.size(), 2u);
    EXPECT_EQ(rows[0]->room_id_text->Value(), "房间 3");
    EXPECT_FALSE(rows[1]->key_info_button.Active());
    Press(rows[0]->key_info_button);
    EXPECT_EQ(told, key);
    sent.clear();
    Press(rows[0]->join_button);
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::ENDLESS_GVE_JOIN_ROOM.id));

    sent.clear();
    list->QucikJoinGame();
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::ENDLESS_GVE_QUICK_JOIN_ROOM.id));
    Store<CampaignProgress>().endlessInfo.unlock_level = {0b001};
    sent.clear();
    list->QucikJoinGame();
    UIUtils::GetErrorUI()->Object().SetActive(false);
    Press(rows[0]->join_button);
    EXPECT_THAT(sent, IsEmpty()) << "the level isn't open to him";
    UIUtils::GetErrorUI()->Object().SetActive(false);

    list->GetRoomListFinish({.room_list = {{.room_id = 4, .has_password = true, .level = with_key}}});
    WaitForNextTap();
    Press(RowIn<EndlessRoomListItem>(list->Object())->join_button);
    EXPECT_TRUE(Wait([] { return HallScreens::Held<RoomPasswordUI>().Active(); })) << "who knows it comes in";
}

}  // namespace
}  // namespace game
