#include "net/messages/account.h"

#include <gmock/gmock.h>

#include "app/platform/photo_to_send.h"
#include "app/services/game_up_image_manager.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/player/profile_events.h"
#include "app/text/text_of.h"
#include "app/trials/hear.h"
#include "engine/io/device.h"
#include "engine/templates/view_template.h"
#include "net/messages/profile.h"
#include "net/messages/recharge.h"
#include "tests/ui/screen_test.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/settings/account_section.h"
#include "ui/settings/bind_phone_ui.h"
#include "ui/settings/bug_feedback_ui.h"
#include "ui/settings/gift_code_popups.h"
#include "ui/settings/security_popups.h"
#include "ui/settings/update_user_name_ui.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::Not;
namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

struct AccountTest : ScreenTest {
    AccountTest() { LoadScene("main"); }
    ~AccountTest() override {
        engine::Device().picture.clear();
        GameUpImageManager::Instance().Clear();
    }

    template <class Screen, class... Args>
    Screen& OpenScreen(Args... args) {
        HallScreens::Open<Screen>([=](Screen& screen) { screen.Open(args...); });
        EXPECT_TRUE(Wait([] { return HallScreens::Held<Screen>().Active(); }));
        runtime.Frame();
        return *HallScreens::Held<Screen>();
    }
    AccountSection& MakeSection() {
        SceneObject& object = SceneObject::Make("account", root);
        object.Add<engine::Area>(engine::AreaLayout{.size = {272, 490}});
        return engine::MakeView<AccountSection>(object);
    }
    std::string Error() {
        const Widget<ErrorUI>& dialog = MainSceneCanvasUI::Instance()->error_ui;
        if (!dialog->Visible()) return {};
        dialog->Close();
        return dialog->desc_text->Value();
    }
    auto Count(int32_t request) { return std::ranges::count(sent, request); }
};

TEST_F(AccountTest, ACodeCanBeAskedForOnceAMinute) {
    // As it's kept: steps of 100 ns since the year 1.
    const auto ago = [](int64_t seconds) {
        return std::to_string((now - seconds * 1000 + 62'135'596'800'000) * 10'000);
    };
    const struct {
        std::string sent_at, text;
    } cases[] = {{ago(20), "已发送(40s)"},
                 {ago(0), "已发送(60s)"},
                 {ago(61), ""},
                 {ago(-3600), ""},  // the clock was set back
                 {"never", ""}};
    for (const auto& [sent_at, text] : cases) {
        engine::Preferences::Shared().SetText("LastSendTime", sent_at);
        OpenScreen<BindPhoneUI>().phone_input->SetValue("138");
        auto& screen = OpenScreen<BindPhoneUI>();
        game::Hear(answer::BIND_PHONE_INFO, {});
        EXPECT_EQ(screen.get_code_btn.Active(), text.empty()) << sent_at;
        EXPECT_EQ(screen.phone_input->Value(), text.empty() ? "" : "138") << sent_at;
        if (!text.empty()) {
            EXPECT_EQ(screen.send_time_text->Value(), text);
        }
        screen.Close();
    }
}

TEST_F(AccountTest, OnlyATelephoneAndItsCodeAreSent) {
    auto& screen = OpenScreen<BindPhoneUI>();
    game::Hear(answer::BIND_PHONE_INFO, {});
    const struct {
        const char *phone, *code, *error;
    } cases[] = {{" ", "1", "SYSTEM_TIPS_186"},
                 {"12800000001", "1", "CASE_TIPS_5"},
                 {"1380000000", "1", "CASE_TIPS_5"},
                 {" 13800000001 ", " ", "SYSTEM_TIPS_130"}};
    for (const auto& [phone, code, error] : cases) {
        screen.phone_input->SetValue(phone);
        screen.code_input->SetValue(code);
        Press(screen.bind_phone_btn);
        EXPECT_EQ(Error(), TextOf(error)) << phone;
        WaitForNextTap();
    }
    EXPECT_THAT(sent, Not(Contains(ask::DO_BIND.id)));
    Press(screen.get_code_btn);
    EXPECT_EQ(Count(ask::SEND_BINDING_SMS), 1);
    EXPECT_FALSE(screen.get_code_btn.Active());
    screen.code_input->SetValue("123456");
    Press(screen.bind_phone_btn);
    EXPECT_EQ(Count(ask::DO_BIND), 1);
    game::Hear(answer::BIND_PHONE_INFO, {.has_bind = true});
    WaitForNextTap();
    Press(screen.receive_btn);
    EXPECT_EQ(Count(ask::RECEIVE_BIND_REWARDS), 1);
    game::Hear(answer::BIND_PHONE_INFO, {.has_bind = true, .has_received = true});
    EXPECT_FALSE(screen.receive_btn->Interactable());
}

TEST_F(AccountTest, ASecurityCodeFollowsTheOther) {
    auto& screen = OpenScreen<SecurityTokenUI>();
    EXPECT_FALSE(screen.copyButton->Interactable());
    game::Hear(answer::GET_GEN_CODE, {.gen_code = "111111", .expire_time = now - 1});
    EXPECT_FALSE(screen.copyButton->Interactable()) << "it was too long on its way";
    ASSERT_TRUE(Wait([&] { return Count(ask::GET_GEN_CODE) == 2; }));
    game::Hear(answer::GET_GEN_CODE, {.gen_code = "222222", .expire_time = now + 1000});
    EXPECT_EQ(screen.code_text->Value(), "222222");
    ASSERT_TRUE(Wait([&] { return Count(ask::GET_GEN_CODE) == 3; }));
    EXPECT_NE(screen.code_text->Value(), "222222");
    game::Hear(answer::GET_GEN_CODE_ERROR, {.error_code = 1});
    EXPECT_FALSE(Wait([&] { return Count(ask::GET_GEN_CODE) > 3; })) << "nobody is told it again and again";
}

TEST_F(AccountTest, DeletingAnAccountTakesTimeToThink) {
    auto& screen = OpenScreen<LogoutUI>();
    EXPECT_EQ(screen.confirmBtn->Label(), "确定(10s)");
    EXPECT_FALSE(screen.confirmBtn->Interactable());
    ASSERT_TRUE(Wait([&] { return screen.confirmBtn->Label() == "确定(6s)"; }));
    Press(screen.cancelBtn);
    EXPECT_FALSE(screen.Visible());
    screen.Open();
    EXPECT_EQ(screen.confirmBtn->Label(), "确定(10s)");
    for (int i = 0; i < 3; ++i) Wait([&] { return screen.confirmBtn->Interactable(); });
    EXPECT_EQ(screen.confirmBtn->Label(), "确定");
}

TEST_F(AccountTest, AGiftCodeIsSentAsItStands) {
    auto& screen = OpenScreen<SetCdkPopUI>(std::string("   "));
    Press(screen.btn_ok);
    EXPECT_EQ(Error(), TextOf("KEY_ERROR_2074"));
    EXPECT_THAT(sent, Not(Contains(ask::CDK_EXCHANGE.id)));
    screen.Open("MIST");
    WaitForNextTap();
    Press(screen.btn_ok);
    EXPECT_EQ(Count(ask::CDK_EXCHANGE), 1);
    EXPECT_FALSE(screen.btn_ok->Interactable()) << "once";
    game::Hear(answer::CDK_EXCHANGE_ERROR, {.error_code = 2286});
    EXPECT_EQ(Error(), TextOf("KEY_ERROR_2286"));
    EXPECT_TRUE(screen.btn_ok->Interactable());

    MakeSection();
    game::Hear(answer::PUSH_ACTIVITY_ACTIVE, {.activity_id = 0});
    EXPECT_TRUE(screen.Visible());
    for (const bool has_closed_it : {false, true}) {
        if (has_closed_it) HallScreens::Held<SetCdkToAdvancePopUI>()->CloseClick();
        game::Hear(answer::PUSH_ACTIVITY_ACTIVE, {.activity_id = 3});
        EXPECT_FALSE(screen.Visible());
        EXPECT_TRUE(Wait([] { return HallScreens::Held<SetCdkToAdvancePopUI>().Active(); }));
    }
}

TEST_F(AccountTest, ANameIsPaidWithACardOrWithBricks) {
    constexpr int32_t card = 100'480;
    constexpr size_t brick = 21;
    UserCurrentDBVO& self = Store<UserCurrentDBVO>();
    self.resources[brick] = 100;
    self.name = "晨星";
    auto& screen = OpenScreen<UpdateUserNameUI>();
    EXPECT_TRUE(screen.need_diamond.Active() && !screen.need_item.Active());
    screen.user_name->SetValue("灯下\u3000");
    Press(screen.btn_update_name);
    EXPECT_EQ(Count(ask::UPDATE_USER_NAME), 1);
    game::Hear(answer::UPDATE_USER_DATA, {.name = "晨星"});
    EXPECT_TRUE(screen.Visible()) << "something else has changed";
    game::Hear(answer::UPDATE_USER_DATA, {.name = "灯下"});
    EXPECT_FALSE(screen.Visible()) << "the server leaves out the blank";

    self.resources = std::vector<int64_t>(64);
    screen.Open();
    screen.user_name->SetValue("远山");
    WaitForNextTap();
    Press(screen.btn_update_name);
    EXPECT_EQ(Count(ask::UPDATE_USER_NAME), 1) << "it's too dear";
    const Widget<MainConfirmUI>& question = MainSceneCanvasUI::Instance()->confirmUI;
    ASSERT_TRUE(question->Visible());
    question->Close();

    Store<Backpack>().items = {{.id = "card", .pid = card, .num = 1}};
    screen.Open();
    EXPECT_TRUE(!screen.need_diamond.Active() && screen.need_item.Active());
    screen.user_name->SetValue("远山");
    WaitForNextTap();
    Press(screen.btn_update_name);
    EXPECT_EQ(Count(ask::UPDATE_USER_NAME), 2);
}

TEST_F(AccountTest, AReportHasTenCharactersAndItsPictures) {
    const test::TemporaryFolder folder;
    engine::Device().picture = folder.Path() + "/own.jpg";
    auto& screen = OpenScreen<BugFeedBackUI>(std::string("battle-7"));
    const auto seen = [&] {
        std::vector<bool> places;
        for (const Widget<BugPhotoItem>& item : screen.reportPhotoItems)
            if (item.Active()) places.push_back(item->icon_obj.Active());
        return places;
    };
    EXPECT_THAT(seen(), ElementsAre(false));
    engine::WriteFile(engine::Device().picture, engine::EncodeJpeg(engine::Image(60, 40, {200, 90, 30})));
    for (const Widget<BugPhotoItem>& item : screen.reportPhotoItems) {
        WaitForNextTap();
        Press(item->btn_add_photo);
        EXPECT_TRUE(Await([&] { return item->icon_obj.Active(); }));
    }
    EXPECT_THAT(seen(), ElementsAre(true, true, true, true));
    WaitForNextTap();
    Press(screen.reportPhotoItems[1]->btn_delete_photo);
    EXPECT_THAT(seen(), ElementsAre(true, true, true, false));

    screen.shuomingIF->SetValue("关 门打不开，怎么");
    EXPECT_EQ(screen.shuomingIF->Value(), "关\u3000门打不开，怎么");
    Press(screen.sendButton);
    EXPECT_EQ(Error(), TextOf("SYSTEM_TIPS_23"));
    EXPECT_TRUE(GameUpImageManager::Instance().Empty());
    screen.shuomingIF->SetValue("关 门打不开，怎么办");
    WaitForNextTap();
    Press(screen.sendButton);
    EXPECT_FALSE(GameUpImageManager::Instance().Empty());
    EXPECT_FALSE(screen.Visible());
}

TEST_F(AccountTest, AFileThatIsNoPictureIsNotSent) {
    const test::TemporaryFolder folder;
    engine::WriteTextFile(folder.Path() + "/own.jpg", "no picture");
    std::optional<engine::Bytes> read;
    ReadPhotoToSend(folder.Path() + "/own.jpg", [&](const engine::Bytes& file) { read = file; });
    ASSERT_TRUE(Await([&] { return read.has_value(); }));
    EXPECT_TRUE(read->empty());
}

TEST_F(AccountTest, WhatOthersSeeChangesWhenTheServerSaysSo) {
    AccountSection& section = MakeSection();
    const auto is_online = [&] { return section.online_button->CurrentStyle() == Button::Style::Chosen; };
    EXPECT_TRUE(is_online());
    Press(section.offline_button);
    const Widget<MainConfirmUI>& question = MainSceneCanvasUI::Instance()->confirmUI;
    EXPECT_THAT(sent, Not(Contains(ask::INVISIBLE_SETTING.id))) << "only when he has said yes";
    ASSERT_TRUE(question->Visible());
    Press(question->btn_confirm);
    EXPECT_EQ(Count(ask::INVISIBLE_SETTING), 1);
    EXPECT_TRUE(is_online());
    Store<UserCurrentDBVO>().invisible = true;
    EVENT_DEFINE::REFRESH_USER_INFO.Raise();
    EXPECT_FALSE(is_online());
    WaitForNextTap();
    Press(section.viphide_button);
    EXPECT_EQ(Count(ask::PEERAGE_HIDE_SETTING), 1);
    game::Hear(answer::PEERAGE_HIDE_SETTING_ERROR, {.error_code = 1});
    EXPECT_EQ(section.vipshow_button->CurrentStyle(), Button::Style::Chosen);
}

}  // namespace
}  // namespace game
