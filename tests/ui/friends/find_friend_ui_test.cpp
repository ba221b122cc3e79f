#include "ui/friends/find_friend_ui.h"

#include <gmock/gmock.h>

#include "app/platform/gps_manager.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/trials/hear.h"
#include "engine/io/device.h"
#include "engine/io/files.h"
#include "engine/render/qr_code.h"
#include "net/messages/friends.h"
#include "net/messages/profile.h"
#include "tests/ui/lists/fresh_rows.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/friends/friend_ui.h"

namespace game {
namespace {

using testing::Contains;
using testing::Not;

class FindFriendUITest : public ScreenTest {
  protected:
    FindFriendUITest() {
        engine::Device().position = {30, 120};
        LoadScene("main");
        HallScreens::Open<FriendUI>([](FriendUI& screen) { screen.Open(FriendUI::find, 0); });
        EXPECT_TRUE(Wait([] { return HallScreens::Held<FriendUI>().Active(); }));
        sent.clear();
    }
    ~FindFriendUITest() override {
        engine::Device() = {};
        GpsManager::Instance().isLocation = false;
    }

    static FriendUI& Window() { return *HallScreens::Held<FriendUI>(); }
    static FindFriendUI& Page() { return *Window().friendAddUI; }
    template <class Row>
    size_t Seen() {
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
        return RowsIn<Row>(Page().Object()).size();
    }
    int64_t Asked(int32_t request) {
        const auto count = std::ranges::count(sent, request);
        sent.clear();
        return count;
    }
};

TEST_F(FindFriendUITest, FindsPlayersByNamePageByPage) {
    const Widget<FindResultUI>& found = Page().findResultUI;
    const auto answer = [](int32_t id, int32_t pages) {
        game::Hear(
            S2C_MESSAGE_TYPE::SEARCH_BY_USER_NAME,
            {.friend_list = {{.pannel = {.session_id = id, .name = "晚舟", .level = 9}}}, .all_page = pages});
    };
    answer(1, 1);
    EXPECT_FALSE(found.Active()) << "nobody has asked";
    Page().inputField->SetValue("晚");
    Page().inputField->Focus();
    Press(Page().find_button);
    EXPECT_EQ(Asked(C2S_MESSAGE_TYPE::SEARCH_BY_USER_NAME.id), 1);
    answer(1, 2);
    Page().inputField->Focus();
    Strike(engine::Key::Enter);
    EXPECT_EQ(Asked(C2S_MESSAGE_TYPE::SEARCH_BY_USER_NAME.id), 1);
    answer(1, 2);
    EXPECT_EQ(Seen<FriendAddItem>(), 1u);
    EXPECT_EQ(RowIn<FriendAddItem>(found->Object())->level_text->Value(), "9 级");
    EXPECT_EQ(found->num_txt->Value(), "1/2");
    EXPECT_FALSE(Window().friendInfoUI.Active()) << "nobody was touched";
    WaitForNextTap();
    Press(RowIn<FriendAddItem>(found->Object())->add_button);
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::ADD_FRIEND.id));
    WaitForNextTap();
    Press(found->right_btn);
    game::Hear(S2C_MESSAGE_TYPE::SEARCH_BY_USER_NAME, {});
    EXPECT_EQ(found->num_txt->Value(), "1/2") << "an empty answer changes nothing";
    Page().findResultUI->Find("晚");
    answer(1, 4);
    for (int press = 0; press < 2; ++press) Press(found->right_btn);
    for (int page = 0; page < 2; ++page) answer(1, 4);
    EXPECT_EQ(found->num_txt->Value(), "3/4") << "each press turns a page";
}

TEST_F(FindFriendUITest, TheCodeLeadsToThePlayer) {
    const Widget<SearchFriendUI>& page = Page().searchFriendUI;
    const std::string own = std::to_string(Store<UserCurrentDBVO>().session_id);
    EXPECT_EQ(engine::QrCode::Read(page->qrimage->CurrentSprite().texture->Pixels()), own);
    for (const char* text : {"", "abc", "1.5", "99999999999"}) {
        page->ScanningResult(text);
        EXPECT_TRUE(page->scanning_fail_gob.Active()) << text;
    }
    EXPECT_THAT(sent, Not(Contains(C2S_MESSAGE_TYPE::USER_SIMPLE_PANNEL.id)));
    page->ScanningResult("5");
    page->ScanningResult(" 90001 ");
    EXPECT_FALSE(page->scanning_fail_gob.Active());
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::USER_SIMPLE_PANNEL.id));
    game::Hear(S2C_MESSAGE_TYPE::USER_SIMPLE_PANNEL, {.session_id = 5, .name = "somebody else"});
    EXPECT_FALSE(Window().friendInfoUI.Active());
    game::Hear(S2C_MESSAGE_TYPE::USER_SIMPLE_PANNEL, {.session_id = 90001, .name = "晚舟"});
    EXPECT_EQ(Window().friendInfoUI->player_name->Value(), "晚舟");
    EXPECT_TRUE(Window().friendInfoUI->btn_add_friend.Active());
}

// No camera is on where nobody sees it, as here: only a picture stands in for one.
TEST_F(FindFriendUITest, ACodeIsReadFromAPictureOrByTheCamera) {
    const test::TemporaryFolder folder;
    const std::string file = folder / "seen.png";
    engine::WriteFile(file, engine::EncodePng(engine::QrCode::GeneQRCode("90001", 300)));
    const Widget<ScanningUI>& scanner = Page().searchFriendUI->scanningUI;
    const int32_t ask = C2S_MESSAGE_TYPE::USER_SIMPLE_PANNEL.id;
    for (std::string* source : {&engine::Device().picture, &engine::Device().camera}) {
        *source = file;
        WaitForNextTap();
        Press(Page().searchFriendUI->scanning_button);
        EXPECT_EQ(scanner.Active(), source == &engine::Device().camera);
        EXPECT_TRUE(Await([&] { return std::ranges::count(sent, ask) == 1; }));
        EXPECT_FALSE(scanner.Active());
        sent.clear();
    }
}

TEST_F(FindFriendUITest, RecommendsAFewAtATime) {
    Press(Page().interest_button);
    EXPECT_EQ(Asked(C2S_MESSAGE_TYPE::RECOMMOND_FRIENTS.id), 1);
    game::Hear(S2C_MESSAGE_TYPE::RECOMMOND_FRIENTS,
               {.players = std::vector<S2C_RecommondFriend>(10, {.session_id = 3, .type = 3, .arg = 5})});
    const InterestFriendUI& page = *Page().interestFriendUI;
    EXPECT_EQ(page.item_list[0]->type_text->Value(), "5 位共同好友");
    for (const size_t seen : {4u, 4u, 2u}) {
        EXPECT_EQ(Seen<InterestFriendItem>(), seen);
        EXPECT_EQ(Asked(C2S_MESSAGE_TYPE::RECOMMOND_FRIENTS.id), 0);
        WaitForNextTap();
        Press(page.btn_batch);
    }
    EXPECT_EQ(Asked(C2S_MESSAGE_TYPE::RECOMMOND_FRIENTS.id), 1);
    TapCalmly(engine::Area::Of(page.item_list[0]->coverImage->Object())->ScreenRect().Center());
    EXPECT_TRUE(Wait([&] { return std::ranges::count(sent, C2S_MESSAGE_TYPE::USER_SIMPLE_PANNEL.id) == 1; }))
        << "a card can be pressed everywhere";
}

TEST_F(FindFriendUITest, PlayersNearbyComeInPages) {
    Press(Page().near_button);
    EXPECT_EQ(Asked(C2S_MESSAGE_TYPE::PEOPLE_NEARBY.id), 1);
    game::Hear(S2C_MESSAGE_TYPE::PEOPLE_NEARBY, {.players = {{.session_id = 3, .distance = 35}}});
    EXPECT_EQ(Seen<NearFriendItem>(), 1u);
    EXPECT_EQ(RowIn<NearFriendItem>(Page().Object())->distance_text->Value(), "35 米");
    EXPECT_EQ(Asked(C2S_MESSAGE_TYPE::PEOPLE_NEARBY.id), 1) << "there is room for more";
    game::Hear(S2C_MESSAGE_TYPE::PEOPLE_NEARBY, {});
    EXPECT_EQ(Seen<NearFriendItem>(), 1u);
    EXPECT_EQ(Asked(C2S_MESSAGE_TYPE::PEOPLE_NEARBY.id), 0);
}

TEST_F(FindFriendUITest, TheRadarShowsWhoLooksToo) {
    const Widget<RadarUI>& radar = Page().searchFriendUI->radarUI;
    Press(Page().searchFriendUI->radar_button);
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::RADAR_FIND_FRIEND.id));
    const auto seen = [&] { return RowsIn<RadarPlayerItem>(radar->Object()).size(); };
    S2C_Radars players;
    for (int32_t id = 1; id <= 12; ++id) players.radars.push_back({.session_id = id});
    game::Hear(S2C_MESSAGE_TYPE::RADAR_FIND_FRIEND, players);
    EXPECT_EQ(seen(), radar->item_list.size());
    players.radars.resize(3);
    game::Hear(S2C_MESSAGE_TYPE::RADAR_FIND_FRIEND, players);
    for (const int32_t gone : {2, 77}) {
        game::Hear(S2C_MESSAGE_TYPE::RADAR_CANCEL, {.session_id = gone});
        EXPECT_EQ(seen(), 2u);
    }
    Window().Close();
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::RADAR_CANCEL.id)) << "others don't see him any more";
}

TEST_F(FindFriendUITest, AShakeFindsSomebody) {
    const CellPhoneUI& phone = *Page().searchFriendUI->phoneUI;
    const int32_t shake = C2S_MESSAGE_TYPE::SHAKE_FIND_FRIEND.id;
    Press(Page().searchFriendUI->cell_phone_button);
    EXPECT_EQ(Asked(shake), 1) << "at once";
    EXPECT_TRUE(phone.dafult_gob.Active()) << "he hasn't shaken it yet";
    game::Hear(S2C_MESSAGE_TYPE::SHAKE_FIND_FRIEND_ERROR, {});
    EXPECT_TRUE(phone.no_hava_gob.Active());
    const auto move = [&](float acceleration) {
        engine::Device().acceleration = acceleration;
        runtime.Frame();
        return Asked(shake);
    };
    EXPECT_EQ(move(0.25f), 0);
    EXPECT_EQ(move(1.25f), 0) << "not enough";
    EXPECT_EQ(move(0.25f), 0);
    EXPECT_EQ(move(1.5f), 1);
    move(0);
    EXPECT_EQ(move(3), 0) << "one at a time";
    game::Hear(S2C_MESSAGE_TYPE::SHAKE_FIND_FRIEND, {.session_id = 3, .name = "晚舟", .followed = true});
    EXPECT_TRUE(phone.friend_gob.Active() && !phone.cell_phone_gob.Active());
    EXPECT_EQ(phone.follow_button->Label(), "已关注");

    engine::Device().position.reset();
    GpsManager::Instance().isLocation = false;
    WaitForNextTap();
    Press(phone.shake_button);
    EXPECT_EQ(Asked(shake), 0);
    EXPECT_TRUE(RowIn<engine::Text>(MainSceneCanvasUI::Instance()->tipUI->Object())) << "tells why not";
}

class FoundRowsTest : public RowTest {
  protected:
    const S2C_RecommondFriend known = {.session_id = 12,
                                       .name = "霜语",
                                       .level = 4,
                                       .type = 3,
                                       .arg = 5,
                                       .online = 1,
                                       .guild_name = "长夜灯"};
    const std::vector<S2C_RecommondFriend> players = {known, {.session_id = 13, .type = 7}};
};

TEST_F(FoundRowsTest, OfThoseFoundKeepNothing) {
    ExpectNothingLeft<FriendAddItem>(players);
}
TEST_F(FoundRowsTest, OfThoseRecommendedKeepNothing) {
    ExpectNothingLeft<InterestFriendItem>(players);
}

}  // namespace
}  // namespace game
