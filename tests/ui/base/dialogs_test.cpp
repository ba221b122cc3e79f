#include <gmock/gmock.h>

#include "app/startup/startup_events.h"
#include "engine/animation/tween.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/view_template.h"
#include "net/messages/account_records.h"
#include "tests/ui/let_server_answer.h"
#include "tests/ui/screen_test.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/start/download_dialogs.h"
#include "ui/start/start_notices.h"

namespace game {

namespace {

using testing::ElementsAre;

class DialogsTest : public ScreenTest {
  protected:
    std::vector<std::string> done;
    Callback<void()> Note(const std::string& what) {
        return [this, what] { done.push_back(what); };
    }
    void PassTime(float seconds) {
        for (int i = 0; i < std::lround(seconds * 10); ++i) runtime.Frame(0.1);
    }

    MainSceneCanvasUI& canvas = (LoadScene("main"), *MainSceneCanvasUI::Instance());
};

TEST_F(DialogsTest, AClosedErrorMayOpenTheNextOne) {
    ErrorUI& dialog = *canvas.error_ui;
    dialog.OpenError("没有连接", "提示", [&] {
        done.push_back("first");
        dialog.OpenError("还是没有连接", "empty", Note("second"));
    });
    Press(dialog.close_button);
    EXPECT_THAT(done, ElementsAre("first"));
    EXPECT_TRUE(dialog.Visible());
    EXPECT_EQ(dialog.desc_text->Value() + dialog.title_text->Value(), "还是没有连接提示");
    Press(dialog.close_button);
    EXPECT_THAT(done, ElementsAre("first", "second"));
    EXPECT_FALSE(dialog.Visible());
}

TEST_F(DialogsTest, AMessageTakesThePlaceOfTheOneBefore) {
    ErrorUI& dialog = *canvas.error_ui;
    dialog.OpenError("没有连接", "提示", Note("lost"));
    dialog.OpenError("勾玉不足", "提示");
    EXPECT_EQ(dialog.desc_text->Value(), "勾玉不足");
    Press(dialog.close_button);
    EXPECT_THAT(done, ElementsAre());
    EXPECT_FALSE(dialog.Visible());
}

TEST_F(DialogsTest, WhatOpensLaterLeavesAMessageInFront) {
    canvas.error_ui->OpenError("没有连接", "提示", Note("read"));
    canvas.logoStateUI.SetActive(true);  // covers the screen
    Press(canvas.error_ui->close_button);
    EXPECT_THAT(done, ElementsAre("read"));
}

TEST_F(DialogsTest, KeysAnswer) {
    const auto ask = [&] { canvas.confirmUI->ShowConfirm("真的？", Note("yes"), "提示", Note("no")); };
    ask();
    Strike(engine::Key::Enter);
    ask();
    Strike(engine::Key::Escape);
    canvas.error_ui->OpenError("没有连接", "提示", Note("read"));
    Strike(engine::Key::Escape);
    // The hall itself is no question.
    Strike(engine::Key::Enter);
    Strike(engine::Key::Escape);
    EXPECT_THAT(done, ElementsAre("yes", "no", "read"));
}

TEST_F(DialogsTest, OnlyTheErrorThatIsMeantIsWithdrawn) {
    ErrorUI& dialog = *canvas.error_ui;
    const Callback<void()> reconnect = Bind<&MainUI::Close>(&*canvas.mainUI);
    dialog.OpenError("没有连接", "提示", reconnect);
    dialog.Withdraw(reconnect);
    EXPECT_FALSE(dialog.Visible());

    dialog.OpenError("您的账号已在其他设备上登录。", "提示", Note("restart"));
    dialog.Withdraw(reconnect);
    Press(dialog.close_button);
    EXPECT_THAT(done, ElementsAre("restart"));
}

TEST_F(DialogsTest, AQuestionHasTwoAnswers) {
    MainConfirmUI& dialog = *canvas.confirmUI;
    dialog.ShowConfirm("确定吗？", Note("yes"), "提示", Note("no"));
    Press(dialog.btn_cancel);
    dialog.ShowConfirm("真的？", Note("yes"), "提示");
    Press(dialog.btn_confirm);
    dialog.ShowConfirm("当真？", Note("yes"), "提示");
    Press(dialog.btn_cancel);
    EXPECT_THAT(done, ElementsAre("no", "yes"));
    EXPECT_FALSE(dialog.Visible());
}

TEST_F(DialogsTest, TheVeilKeepsTouchesAwayForAMinuteAtMost) {
    bool pressed = false;
    canvas.mainUI->Open();
    canvas.mainUI->quit_button->clicked.Add([&] { pressed = true; });
    canvas.ShowLoading(0.5f, false);
    const UILoading& veil = *canvas.uiLoading;
    TapCalmly(PixelOf(*canvas.mainUI->quit_button));
    EXPECT_FALSE(pressed);
    EXPECT_FALSE(veil.tr_loading.Active());
    EXPECT_FLOAT_EQ(veil.img_bg->Tint().a, 0.4f);
    PassTime(1.5f);
    EXPECT_TRUE(veil.tr_loading.Active());
    PassTime(57);
    EXPECT_TRUE(veil.Visible());
    PassTime(2);
    EXPECT_FALSE(veil.Visible());
    Press(canvas.mainUI->quit_button);
    EXPECT_TRUE(pressed);
}

TEST_F(DialogsTest, TipsRiseAndMakeRoomForTheNextOnes) {
    MainTipUI& tips = *canvas.tipUI;
    const auto shown = [&] {
        std::vector<std::string> texts;
        for (const SceneObject* label : tips.Object().Children()) {
            if (label->Active()) texts.push_back(label->GetBelow<Text>()->Value());
        }
        return texts;
    };
    tips.ShowTipLabel("一", 1);
    PassTime(0.5f);
    const float height = tips.Object().Child(tips.Object().ChildCount() - 1).LocalPosition().y;
    EXPECT_GT(height, 100);
    tips.ShowTipLabel("二", 1);
    EXPECT_THAT(shown(), ElementsAre("一", "二"));
    PassTime(0.3f);
    EXPECT_EQ(tips.Object().Child(tips.Object().ChildCount() - 2).LocalPosition().y, height);
    PassTime(0.4f);
    EXPECT_THAT(shown(), ElementsAre("二"));
    PassTime(0.5f);
    const int labels = tips.Object().ChildCount();
    tips.ShowTipLabel("三", 1);
    EXPECT_THAT(shown(), ElementsAre("三"));
    EXPECT_EQ(tips.Object().ChildCount(), labels) << "labels are used again";
}

TEST_F(DialogsTest, TheCaptchaIsAnsweredOrWaitedFor) {
    CaptchaUI& dialog = *canvas.captchaUI;
    dialog.Open(CaptchaUI::Ask, {}, 0);
    Press(dialog.btn_submit);
    EXPECT_THAT(sent, ElementsAre()) << "there is no answer yet";
    Press(dialog.btn_refresh);
    EXPECT_EQ(dialog.txt_countdown->Value(), "(9s)");
    EXPECT_FALSE(dialog.btn_refresh->Interactable());
    PassTime(10);
    EXPECT_EQ(dialog.txt_countdown->Value(), "");
    EXPECT_TRUE(dialog.btn_refresh->Interactable());

    dialog.Open(CaptchaUI::Wait, {}, now + 90'000);
    runtime.Frame();
    EXPECT_EQ(dialog.txt_next_captcha_time->Value(), "00:01:30");
    EXPECT_FALSE(dialog.btn_recaptcha->Interactable());
    now += 90'000;
    runtime.Frame();
    EXPECT_EQ(dialog.txt_next_captcha_time->Value(), "00:00:00");
    Press(dialog.btn_recaptcha);
    EXPECT_FALSE(dialog.btn_recaptcha->Interactable());
    LetServerAnswer();
    runtime.Frame();
    EXPECT_TRUE(dialog.btn_recaptcha->Interactable()) << "the answer was lost";
    dialog.Open(1, {}, 0);
    EXPECT_FALSE(dialog.Visible());
}

TEST_F(DialogsTest, ADownloadIsTriedAgain) {
    auto& watcher = engine::MakeView<DownloadErrorUI>(SceneObject::Make("watcher", root));
    Hear(EVENT_DEFINE::CHECK_ERROR_TIP_RETRY, Note("again"));
    const std::string title = "下载失败";
    EVENT_DEFINE::DOWNLOAD_ERROR_TIP.Raise(title, title);
    root.Get<engine::Canvas>()->SetEnabled(false);
    root.Get<engine::Canvas>()->SetEnabled(true);  // in front of the hall
    Press(watcher.btn_confirm);
    EXPECT_THAT(done, ElementsAre("again"));
    EXPECT_FALSE(watcher.error_gob.Active());
}

TEST_F(DialogsTest, VersionsGoWhileAMessageIsThere) {
    auto& versions = engine::MakeView<VersionUI>(SceneObject::Make("versions", root));
    // It has none among other screens, and doesn't come in.
    versions.Object().Get<engine::Backdrop>()->SetEnabled(false);
    engine::StopTweensOf(*engine::Area::Of(versions.Object()));
    const engine::Area& area = *engine::Area::Of(versions.Object());
    EVENT_DEFINE::SHOW_VERSION.Raise(true);
    runtime.Frame();
    EXPECT_EQ(area.Opacity(), 1);
    canvas.error_ui->OpenError("没有连接", "提示");
    runtime.Frame();
    EXPECT_EQ(area.Opacity(), 0);
    Press(canvas.error_ui->close_button);
    EXPECT_EQ(area.Opacity(), 1);
}

}  // namespace

}  // namespace game
