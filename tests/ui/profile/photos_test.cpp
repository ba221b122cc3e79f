#include <gmock/gmock.h>

#include "app/states/state_events.h"
#include "app/trials/hear.h"
#include "engine/io/device.h"
#include "net/messages/account.h"
#include "net/messages/chat.h"
#include "net/messages/profile.h"
#include "tests/support/temporary_folder.h"
#include "tests/ui/hearing_screen_test.h"
#include "tests/ui/lists/fresh_rows.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/hall_screens.h"
#include "ui/profile/cutting_image_ui.h"
#include "ui/profile/individual_main_page_ui.h"
#include "ui/profile/photo_pop_ups.h"
#include "ui/profile/profile_events.h"
#include "ui/profile/report_ui.h"

namespace game {
namespace {

using testing::ElementsAre;
namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr int32_t somebody = 77;

// A picture of the player's own, which he chooses whenever he is asked.
struct PhotosTest : HearingScreenTest {
    PhotosTest() {
        LoadScene("main");
        engine::WriteFile(folder.Path() + "/own.jpg",
                          engine::EncodeJpeg(engine::Image(1200, 900, {200, 90, 30})));
        engine::Device().picture = folder.Path() + "/own.jpg";
    }
    ~PhotosTest() override { engine::Device().picture.clear(); }

    PhotoUserUI& Open(int32_t player) {
        SceneObject& object = SceneObject::Make("page", root);
        object.SetActive(false);
        object.Add<engine::Area>(engine::AreaLayout::Fill());
        auto& page = engine::MakeView<PhotoUserUI>(object);
        object.SetActive(true);
        page.Open(player);
        return page;
    }
    static S2C_WallImages Wall(std::vector<int32_t> states) {
        S2C_WallImages wall;
        for (const int32_t state : states) {
            const std::string id = "p" + std::to_string(wall.images.size());
            wall.images.push_back({.id = id, .imageurl = id, .state = state, .watch_times = 5});
        }
        return wall;
    }

    // Chooses one of the small pictures.
    static void Look(const std::string& id) { EVENT_DEFINE::CHOOSE_PHOTO.Raise(id, id, id); }

    test::TemporaryFolder folder;
};

TEST_F(PhotosTest, LookingAtAnothersPhotosCounts) {
    PhotoUserUI& page = Open(somebody);
    game::Hear(answer::IMAGE_WALL, Wall({1, 1, 1}));
    EXPECT_EQ(page.pageNum->Value(), "1/3");
    EXPECT_FALSE(page.delButton.Active());
    EXPECT_TRUE(page.checkOkTag.Active());
    EXPECT_EQ(Sent(ask::IMAGE_VIEW).size(), 1u);
    Look("p1");
    EXPECT_EQ(page.pageNum->Value(), "2/3");
    ASSERT_EQ(Sent(ask::IMAGE_VIEW).size(), 2u);
    EXPECT_EQ(Sent(ask::IMAGE_VIEW)[1].image_id, "p1");
    Press(page.likeButton);
    EXPECT_EQ(Sent(ask::IMAGE_LIKE).back().image_id, "p1");
    game::Hear(answer::IMAGE_LIKE, {.like = 1, .liked = true});
    EXPECT_TRUE(page.noLikeButton.Active());
    EXPECT_EQ(page.handNum->Value(), "1");
    EXPECT_EQ(page.seeNum->Value(), "5") << "as it was";
    EXPECT_EQ(Sent(ask::IMAGE_VIEW).size(), 2u) << "he sees it already";
    game::Hear(answer::REPORT_IMAGE, {.str = "p1"});
    EXPECT_TRUE(page.btn_hasReported.Active());

    // The answer comes when he looks at another one.
    Look("p2");
    Press(page.likeButton);
    Look("p1");
    game::Hear(answer::IMAGE_LIKE, {.like = 8, .liked = true});
    EXPECT_EQ(page.handNum->Value(), "1");
    Look("p2");
    EXPECT_EQ(page.handNum->Value(), "8");
    EXPECT_TRUE(page.noLikeButton.Active());

    // Of an empty wall nobody's likers are asked for.
    const size_t before = Sent(ask::IMAGE_LIKE_LIST).size();
    page.Open(somebody + 1);
    game::Hear(answer::IMAGE_WALL, Wall({}));
    EXPECT_TRUE(page.noPhotoTag.Active());
    EXPECT_FALSE(page.add_first_button.Active());
    EXPECT_EQ(Sent(ask::IMAGE_LIKE_LIST).size(), before);
}

TEST_F(PhotosTest, LikersComeInPagesAndOnce) {
    PhotoUserUI& page = Open(somebody);
    game::Hear(answer::IMAGE_WALL, Wall({1}));
    S2C_ImageLikeList first{.page = 1, .total = 21};
    for (int32_t id = 1; id <= 20; ++id) first.list.push_back({.name = std::to_string(id), .session_id = id});
    game::Hear(answer::IMAGE_LIKE_LIST, first);
    EXPECT_EQ(page.firstListUser->name_text->Value(), "1");
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    page.photoLikeGridAdapter->ScrollTo(19);
    ASSERT_TRUE(Wait([&] { return Sent(ask::IMAGE_LIKE_LIST).size() == 2; }));
    game::Hear(answer::IMAGE_LIKE_LIST,
               {.list = {first.list[19], {.name = "21", .session_id = 21}}, .page = 2, .total = 22});
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    EXPECT_EQ(page.photoLikeGridAdapter->GetItemsCount(), 21);

    page.Open(somebody);
    game::Hear(answer::IMAGE_WALL, Wall({1}));
    game::Hear(answer::IMAGE_LIKE_LIST_ERROR, {});
    EXPECT_TRUE(page.firstLike_Text.Active()) << "its owner has just deleted it";
}

TEST_F(PhotosTest, OnlyAPhotoThatHasPassedBecomesTheCover) {
    PhotoUserUI& page = Open(Store<UserCurrentDBVO>().session_id);
    game::Hear(answer::IMAGE_WALL, Wall({0, 1}));
    EXPECT_TRUE(Sent(ask::IMAGE_VIEW).empty()) << "he looks at his own";
    EXPECT_FALSE(page.likeButton.Active());
    EXPECT_TRUE(page.checkingTag.Active());
    Press(page.setButton);
    EXPECT_TRUE(Sent(ask::SET_COVER).empty());
    Look("p1");
    Press(page.setButton);
    EXPECT_EQ(Sent(ask::SET_COVER).size(), 1u);
    game::Hear(answer::UPDATE_USER_DATA, {.cover = "p1"});
    EXPECT_TRUE(page.seted_Obj.Active());
    // The verdict about another one leads to it.
    S2C_WallImage judged = Wall({2}).images[0];
    game::Hear(answer::CC_IMAGE_REVIEW, judged);
    EXPECT_EQ(page.pageNum->Value(), "1/2");
    EXPECT_TRUE(page.checkFaileTag.Active());

    EVENT_DEFINE::DELETE_PHOTO.Raise("p0");
    EXPECT_EQ(page.pageNum->Value(), "1/1");
    EVENT_DEFINE::DELETE_PHOTO.Raise("p1");
    EXPECT_TRUE(page.noPhotoTag.Active());
    EXPECT_TRUE(page.add_first_button.Active());
}

TEST_F(PhotosTest, ADeletedPhotoGoesAlsoWhenTheQuestionIsAboutAnotherOne) {
    PhotoUserUI& page = Open(Store<UserCurrentDBVO>().session_id);
    game::Hear(answer::IMAGE_WALL, Wall({1, 1}));
    const auto ask_about_it = [&]() -> PhotoUserDelPopUI& {
        WaitForNextTap();
        Press(page.delButton);
        EXPECT_TRUE(Wait([] { return HallScreens::Held<PhotoUserDelPopUI>().Active(); }));
        return *HallScreens::Held<PhotoUserDelPopUI>();
    };
    PhotoUserDelPopUI& question = ask_about_it();
    Press(question.delButton);
    Press(question.cancelButton);
    Look("p1");
    ask_about_it();
    game::Hear(answer::USER_DELETE_PHOTO);
    EXPECT_TRUE(question.Visible()) << "about the other one";
    EXPECT_EQ(page.pageNum->Value(), "1/1");
    Press(question.delButton);
    EXPECT_EQ(Sent(ask::USER_DELETE_PHOTO).back().external_id, "p1");
    game::Hear(answer::USER_DELETE_PHOTO);
    EXPECT_FALSE(question.Visible());
    EXPECT_TRUE(page.noPhotoTag.Active());
}

TEST_F(PhotosTest, APhotoIsCutAndSentInPieces) {
    PhotoUserUI& page = Open(Store<UserCurrentDBVO>().session_id);
    game::Hear(answer::IMAGE_WALL, Wall({}));
    Press(page.add_first_button);
    ASSERT_TRUE(Wait([] { return HallScreens::Held<PhotoUserAddPopUI>().Active(); }));
    WaitForNextTap();
    Press(HallScreens::Held<PhotoUserAddPopUI>()->selectButton);
    const auto cutter = [] { return HallScreens::Held<CuttingImageUI>(); };
    ASSERT_TRUE(Await([&] { return cutter().Active() && !cutter()->wait_gob.Active(); }));
    Press(cutter()->cut_button);
    EXPECT_TRUE(cutter()->wait_gob.Active());
    const auto pieces = Sent(ask::USER_UPLOAD_IMAGE);
    EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
    EXPECT_FALSE(cutter()->wait_gob.Active()) << "the picture can be sent again";
    ASSERT_FALSE(pieces.empty());
    engine::Bytes file;
    for (const C2S_UserUploadImage& piece : pieces) {
        EXPECT_EQ(piece.type, 2);
        EXPECT_EQ(piece.file.key, pieces[0].file.key);
        EXPECT_EQ(piece.file.total_step, std::ssize(pieces));
        file.insert(file.end(), piece.file.file.begin(), piece.file.file.end());
    }
    const auto picture = engine::DecodeImage(file);
    ASSERT_TRUE(picture);
    EXPECT_EQ(std::pair(picture->width, picture->height), std::pair(512, 512));

    game::Hear(answer::USER_UPLOAD_IMAGE, {.images = {{.id = "new", .imageurl = "new"}}});
    EXPECT_FALSE(cutter().Active());
    EXPECT_EQ(page.pageNum->Value(), "1/1");

    CuttingImageUI::Upload(512, Enum_UserImageType::PhotoWall);
    ASSERT_TRUE(Await([&] { return cutter().Active(); }));
    game::Hear(answer::USER_UPLOAD_IMAGE_ERROR, {.error_code = 2123});
    EXPECT_TRUE(cutter().Active()) << "that was about one before";
}

TEST_F(PhotosTest, ThePictureFollowsTheFingerAndAlwaysFillsTheFrame) {
    HallScreens::Open<CuttingImageUI>([](CuttingImageUI& window) { window.Open(); });
    ASSERT_TRUE(Wait([] { return HallScreens::Held<CuttingImageUI>().Active(); }));
    CuttingImageUI& cutter = *HallScreens::Held<CuttingImageUI>();
    const auto pull = [&](engine::Vec2 way) {
        cutter.OnBeginDrag({});
        cutter.OnMouseDrag({.position = way});
        return engine::Area::Of(cutter.image->Object())->Position();
    };
    const struct {
        int width, height;
        float opens_at, least, right, up;
    } pictures[] = {
        {1200, 900, 1, 2.0f / 3, 300, 150}, {400, 300, 2, 2, 100, 0}, {10, 2000, 60, 60, 0, 59'700}};
    for (const auto& picture : pictures) {
        cutter.SetPreviewTexutre(engine::Image(picture.width, picture.height), 1);
        EXPECT_FLOAT_EQ(cutter.scale_float, picture.opens_at);
        EXPECT_FLOAT_EQ(cutter.slider->Min(), picture.least);
        EXPECT_EQ(pull({1e6f, 1e6f}), (engine::Vec2{picture.right, picture.up}));
        EXPECT_EQ(pull({-1e7f, -1e7f}), (engine::Vec2{-picture.right, -picture.up}));
        cutter.SliderTest(0);
        EXPECT_FLOAT_EQ(cutter.scale_float, picture.least);
    }

    cutter.SetPreviewTexutre(engine::Image(1200, 900), 1);
    runtime.Frame();
    const engine::Vec2 finger = engine::Area::Of(cutter.image->Object())->ScreenRect().Center();
    Hold(finger);
    Hold(finger + engine::Vec2{60, 0});
    Hover(finger + engine::Vec2{60, 0});
    EXPECT_GT(engine::Area::Of(cutter.image->Object())->Position().x, 0);

    const auto touch = [&](float way, bool are_two) {
        std::vector<engine::Touch> touches(are_two ? 2 : 1);
        touches[0].position = finger + engine::Vec2{way, 0};
        display.Feed({.pointer = touches[0].position, .held = true, .touches = touches});
        runtime.Frame();
        return engine::Area::Of(cutter.image->Object())->Position().x;
    };
    Hold(finger);
    touch(20, false);
    touch(20, true);
    const float before = touch(-100, true);
    touch(-100, false);
    EXPECT_NEAR(touch(-101, false), before, 5) << "the second finger has gone";
}

TEST_F(PhotosTest, AFileThatIsNoPictureClosesTheCutter) {
    engine::WriteTextFile(folder.Path() + "/own.jpg", "no picture");
    CuttingImageUI::Upload(512, Enum_UserImageType::PhotoWall);
    EXPECT_TRUE(Await([] {
        const auto cutter = HallScreens::Held<CuttingImageUI>();
        return cutter && !cutter.Active();
    }));
    EXPECT_TRUE(Sent(ask::USER_UPLOAD_IMAGE).empty());
}

// ---- reports

TEST_F(PhotosTest, AReportWaitsForItsPictures) {
    EVENT_DEFINE::REPORT_PLAYER.Raise({.session_id = somebody, .name = "赤焰"});
    const auto report = [] { return HallScreens::Held<ReportUI>(); };
    ASSERT_TRUE(Wait([&] { return report().Active(); }));
    const auto seen = [&] {
        std::vector<bool> places;
        for (const Widget<ReportPhotoItem>& item : report()->reportPhotoItems)
            if (item.Active()) places.push_back(item->icon_obj.Active());
        return places;
    };
    for (int picture = 0; picture < 4; ++picture) {
        const size_t before = Sent(ask::CHAT_AUDIO_UPLOAD).size();
        Press(report()->reportPhotoItems[static_cast<size_t>(picture)]->btn_add_photo);
        ASSERT_TRUE(Await([&] { return Sent(ask::CHAT_AUDIO_UPLOAD).size() > before; }));
        EXPECT_FALSE(report()->btn_report->Interactable()) << "it's on its way";
        const std::string key = Sent(ask::CHAT_AUDIO_UPLOAD).back().key;
        game::Hear(answer::CHAT_AUDIO_UPLOAD, {.key = "of another one", .path = "x"});
        EXPECT_FALSE(report()->btn_report->Interactable());
        game::Hear(answer::CHAT_AUDIO_UPLOAD, {.key = key, .path = "path" + std::to_string(picture)});
        EXPECT_TRUE(report()->btn_report->Interactable());
        WaitForNextTap();
    }
    EXPECT_THAT(seen(), ElementsAre(true, true, true, true));
    Press(report()->reportPhotoItems[1]->btn_delete_photo);
    EXPECT_THAT(seen(), ElementsAre(true, true, true, false));
    report()->type->SetValue(5);
    EXPECT_TRUE(report()->reason_photo.Active());
    Press(report()->btn_report);
    ASSERT_EQ(Sent(ask::REPORT_PANEL).size(), 1u);
    const C2S_ReportPanel sent_report = Sent(ask::REPORT_PANEL)[0];
    EXPECT_EQ(sent_report.session_id, somebody);
    EXPECT_THAT(sent_report.images, ElementsAre("path0", "path2", "path3"));
    EXPECT_EQ(sent_report.reason, report()->reason_photo->Caption());
    EXPECT_FALSE(report().Active());
}

TEST_F(PhotosTest, APhotoIsReportedWithItsOwner) {
    HallScreens::Open<IndividualMainPageUI>([](IndividualMainPageUI& window) { window.Open(somebody); });
    const auto window = [] { return HallScreens::Held<IndividualMainPageUI>(); };
    ASSERT_TRUE(Wait([&] { return window().Active(); }));
    game::Hear(answer::USER_PANNEL,
               {.simple_pannel = {.session_id = somebody, .name = "<color=#ff0000>赤焰</color>"}});
    Press(window()->photo_button);
    runtime.Frame();
    game::Hear(answer::IMAGE_WALL, Wall({1}));
    Press(window()->photoUserUI->btn_report);
    const auto report = [] { return HallScreens::Held<ReportSimpleUI>(); };
    ASSERT_TRUE(Wait([&] { return report().Active(); }));
    EXPECT_EQ(report()->txt_be_reported_name->Value(), "赤焰") << "what others write is text";
    Press(report()->btn_report);
    ASSERT_EQ(Sent(ask::REPORT_IMAGE).size(), 1u);
    EXPECT_EQ(Sent(ask::REPORT_IMAGE)[0].image_id, "p0");
    EXPECT_EQ(Sent(ask::REPORT_IMAGE)[0].session_id, somebody);
}

}  // namespace
}  // namespace game
