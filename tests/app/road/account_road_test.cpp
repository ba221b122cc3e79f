// What the settings do for an account, from the press to what the player has of it.
#include "app/text/text_of.h"
#include "net/messages/account.h"
#include "tests/app/road/troubled_test.h"
#include "tools/local_server/phone_codes.h"
#include "tools/local_server/settings/gift_codes.h"
#include "ui/rewards/resources_tip_ui.h"
#include "ui/settings/bind_phone_ui.h"
#include "ui/settings/gift_code_popups.h"
#include "ui/settings/setting_ui.h"

namespace game {
namespace {

// Walks through the settings by touching their buttons and compares the player's store before and
// after. The base class brings the servers and the means to spoil a request.
struct AccountRoadTest : TroubledTest {
    template <class Screen>
    static bool IsOpen() {
        return HallScreens::Held<Screen>().Active();
    }
    // As long as the client waits for its server, nothing can be pressed.
    template <class Done>
    bool PressUntil(const Widget<Button>& button, Done done) {
        // Touches on the waiting frames 0, 10, 20 and so on, if the button can be pressed then.
        // The pause gives a touch time to work before the next one, yet a touch that the client
        // ignored is repeated. Since done() may run twice in a frame, it must bear being asked
        // again.
        int frame = 0;
        return Await([&] {
            if (!done() && frame++ % 10 == 0 && button->Visible() && button->Interactable()) Touch(button);
            return done();
        });
    }
    void OpenSettings() {
        Start();
        ASSERT_EQ(Play(), "");
        ASSERT_TRUE(Settle());
        const MainUI& hall = *MainSceneCanvasUI::Instance()->mainUI;
        ASSERT_TRUE(PressUntil(hall.setting_button, &IsOpen<SettingUI>));
    }
    static const AccountSection& Section() { return *HallScreens::Held<SettingUI>()->accountSection; }
    // Resource 0 is the one that both gift codes pay in, as their type 0.
    static int64_t Silver() { return Store<UserCurrentDBVO>().resources.at(0); }
};

TEST_F(AccountRoadTest, AGiftComesOnceEvenIfItsAnswerIsLost) {
    // The service gets exactly these two codes, so the test knows what they pay: 500 and 70.
    Servers().Game().Do([] {
        Servers().Service().Remember<GiftCodes>().codes = {
            {.code = "MIST", .resources = {{.type = 0, .count = 500}}},
            {.code = "LAMP", .resources = {{.type = 0, .count = 70}}}};
    });
    OpenSettings();
    const int64_t before = Silver();
    ASSERT_TRUE(PressUntil(Section().btn_cdk, &IsOpen<SetCdkPopUI>));
    const Widget<SetCdkPopUI> popup = HallScreens::Held<SetCdkPopUI>();
    // The code is stored in capitals and typed in small letters: the exchange has to take it all
    // the same.
    popup->input_cdk->SetValue("mist");
    ASSERT_TRUE(PressUntil(popup->btn_ok, &IsOpen<ResourcesTipUI>));
    EXPECT_EQ(Silver(), before + 500);
    const Widget<ResourcesTipUI> reward = HallScreens::Held<ResourcesTipUI>();
    // The reward window is closed first, so that the popup below it can be used for the second
    // code.
    ASSERT_TRUE(PressUntil(reward->confirm_button, [] { return !IsOpen<ResourcesTipUI>(); }));

    // Only the second code meets the lost answer, because the trouble starts after the first one
    // has been paid.
    const auto asked = Spoil(C2S_MESSAGE_TYPE::CDK_EXCHANGE, Trouble::AnswerLost);
    popup->input_cdk->SetValue("lamp");
    ASSERT_TRUE(PressUntil(popup->btn_ok, [] { return !Message().empty(); }));
    EXPECT_EQ(Message(), TextOf("KEY_ERROR_2286"));
    // The client asks again when no answer comes. The first request was already carried out, so
    // the second one is turned down with the message above.
    EXPECT_EQ(asked->Times(C2S_MESSAGE_TYPE::CDK_EXCHANGE), 2);
    // 500 and 70 make 570. Had the repeated request paid too, it would be 640.
    EXPECT_EQ(Silver(), before + 570) << "he has it all the same";
}

TEST_F(AccountRoadTest, ATelephoneIsBoundAndPaysOnce) {
    OpenSettings();
    // Nobody else has that.
    const std::string phone = "138000" + std::to_string(Store<UserCurrentDBVO>().session_id);
    ASSERT_TRUE(PressUntil(Section().btn_bind_phone, &IsOpen<BindPhoneUI>));
    const Widget<BindPhoneUI> popup = HallScreens::Held<BindPhoneUI>();
    // The popup can be open before its form for binding is shown, so the input waits for the form.
    ASSERT_TRUE(Await([&] { return popup->bind_obj->Visible(); }));
    popup->phone_input->SetValue(phone);
    std::string code;
    // The code is taken straight from the local server's memory. Until it has one for this number,
    // the button goes on being pressed.
    ASSERT_TRUE(PressUntil(popup->get_code_btn, [&] {
        Servers().Game().Do([&] { code = Servers().Service().Remember<PhoneCodes>().For(phone); });
        return !code.empty();
    }));
    popup->code_input->SetValue(code);
    ASSERT_TRUE(PressUntil(popup->bind_phone_btn, [&] { return popup->reward_obj.Active(); }));
    EXPECT_EQ(Section().phone_text->Value(), TextOf("ACCOUNT_HAS_PHONE"));
    ASSERT_TRUE(PressUntil(popup->receive_btn, &IsOpen<ResourcesTipUI>));
    // Once the reward is taken the button is dead, so it can't be taken a second time.
    EXPECT_TRUE(Await([&] { return !popup->receive_btn->Interactable(); }));
}

}  // namespace
}  // namespace game
