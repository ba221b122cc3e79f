// How players sign in, by pointer and keys, at the real user centre.
#include <atomic>

#include "tests/ui/start/start_screen_test.h"

namespace game {
namespace {

struct AccountsTest : StartScreenTest {
    void TypeAccount(UserLoginUI& start, const std::string& account, const std::string& password) {
        const Widget<LoginCenterUI>& center = start.loginUI->loginCenter;
        Touch(center->btn_account);
        Type(center->input_account, account);
        Type(center->input_pwd, password);
    }
    // The button rests for a moment after each click.
    void PressLogin(UserLoginUI& start) {
        const Widget<Button>& login = start.loginUI->loginCenter->btn_login;
        EXPECT_TRUE(Await([&] { return login->Interactable(); }));
        Touch(login);
    }
};

TEST_F(AccountsTest, SignInWithNameAndPassword) {
    const int32_t anna = *Servers().GetPlayers().Register("anna", "secret");
    UserLoginUI& start = Start();
    const Widget<LoginCenterUI>& center = start.loginUI->loginCenter;
    ASSERT_TRUE(center->Visible());
    EXPECT_FALSE(center->btn_back.Active());

    PressLogin(start);
    EXPECT_EQ(ReadError(start), TextOf("SYSTEM_TIPS_183"));
    Touch(center->toggle_agreement);
    PressLogin(start);
    EXPECT_EQ(ReadError(start), TextOf("SYSTEM_TIPS_186"));
    TypeAccount(start, "anna", "secrte");
    PressLogin(start);
    EXPECT_EQ(ReadError(start), TextOf("CASE_TIPS_3"));
    EXPECT_TRUE(identities.empty());

    TypeAccount(start, " anna ", "secret");
    PressLogin(start);
    ASSERT_TRUE(Await([&] { return !identities.empty(); }));
    EXPECT_EQ(identities, std::vector{Servers().GetPlayers().PassFor(anna)});
    EXPECT_FALSE(center->Visible());
    EXPECT_TRUE(start.logining_gob.Active());
}

TEST_F(AccountsTest, SignInByKeys) {
    Servers().GetPlayers().Register("kim", "secret");
    UserLoginUI& start = Start();
    const Widget<LoginCenterUI>& center = start.loginUI->loginCenter;
    Touch(center->btn_register);
    Strike(engine::Key::Escape);
    EXPECT_FALSE(start.loginUI->loginRegister->Visible());

    TypeAccount(start, "kim", "secret");
    Strike(engine::Key::Enter);
    ASSERT_TRUE(Await([&] { return start.loginErrorUI.Active(); })) << "the agreement is missing";
    Strike(engine::Key::Enter);
    EXPECT_FALSE(start.loginErrorUI.Active());
    Touch(center->toggle_agreement);
    Touch(center->input_account);
    Strike(engine::Key::Enter);
    EXPECT_TRUE(center->input_pwd->Focused());
    ASSERT_TRUE(Await([&] { return center->btn_login->Interactable(); }));
    Strike(engine::Key::Enter);
    EXPECT_TRUE(Await([&] { return !identities.empty(); }));
}

TEST_F(AccountsTest, SignInWithACode) {
    std::atomic<bool> may_answer = false;
    test::HttpServer slow;
    slow.ServeWith("/account/sendsmslogin", [&](const auto&) -> test::HttpServer::Reply {
        may_answer.wait(false);
        return {.status = 500};
    });
    UserLoginUI& start = Start();
    const Widget<LoginCenterUI>& center = start.loginUI->loginCenter;
    Type(center->input_phone, "12800000000");
    Touch(center->btn_phone_code);
    EXPECT_EQ(ReadError(start), TextOf("CASE_TIPS_5"));

    const std::string phone = "13800000000";
    Type(center->input_phone, phone);
    DEFINE::USER_CENTER_HOST = slow.Url("");
    Touch(center->btn_phone_code);
    EXPECT_FALSE(center->btn_phone_code->Interactable());
    Touch(center->toggle_agreement);
    EXPECT_TRUE(center->toggle_agreement->On()) << "only the code is waited for";
    may_answer = true;
    may_answer.notify_all();
    EXPECT_EQ(ReadError(start), TextOf("CASE_TIPS_99"));

    DEFINE::USER_CENTER_HOST = Servers().Hosts().user_center;
    Touch(center->btn_phone_code);
    ASSERT_TRUE(Await([&] { return center->btn_phone_code->Label() != "获取验证码"; }));
    EXPECT_FALSE(center->btn_phone_code->Interactable());
    // The field for the code waits for it.
    display.Feed({.text = Servers().GetUserCentre().CodeFor(phone)});
    runtime.Frame();
    PressLogin(start);
    ASSERT_TRUE(Await([&] { return !identities.empty(); }));
    EXPECT_EQ(LoginDB::Instance().GetLastAccount()->type, static_cast<int32_t>(E_LOGIN_TYPE::PHONE));
}

TEST_F(AccountsTest, WhoHasSignedInIsWelcomedBackAndEntersByHimself) {
    const int32_t ben = *Servers().GetPlayers().Register("ben", "secret");
    const std::string pass = Servers().GetPlayers().PassFor(ben);
    LoginDB::Instance().Login("ben", "secret", pass, static_cast<int32_t>(E_LOGIN_TYPE::ACCOUNT));
    UserLoginUI& start = Start();
    ASSERT_TRUE(Await([&] { return start.loginUI->loginReturn->Visible(); }));
    EXPECT_EQ(start.loginUI->loginReturn->text_account->Value(), "ben");
    EXPECT_EQ(start.loginUI->loginReturn->text_timer->Value(), "(5s)");
    ASSERT_TRUE(Await([&] { return !identities.empty(); }));
    EXPECT_EQ(identities, std::vector{pass});
}

TEST_F(AccountsTest, AnAccountFromTheListWhoseTokenIsRefusedLeadsToTheSignIn) {
    Servers().GetPlayers().Register("cleo", "secret");
    LoginDB::Instance().Login("cleo", "secret", "old", static_cast<int32_t>(E_LOGIN_TYPE::ACCOUNT));
    LoginDB::Instance().Login("13900000000", "", "older", static_cast<int32_t>(E_LOGIN_TYPE::PHONE));
    UserLoginUI& start = Start();
    const Widget<LoginCenterUI>& center = start.loginUI->loginCenter;
    // The first time nobody is bothered with it.
    ASSERT_TRUE(Await([&] { return center->Visible(); }));
    EXPECT_FALSE(start.loginErrorUI.Active());

    Touch(center->btn_back);
    const Widget<LoginSelectAccountUI>& choice = start.loginUI->loginSelectAccount;
    EXPECT_EQ(choice->input_account->Value(), "13900000000");
    Touch(choice->btn_dropdown);
    for (const SceneObject* row : choice->accountDropdown->item_template->Object().Parent()->Children()) {
        const auto* item = row->Get<LoginAccountDropdownItem>();
        if (!item->Visible() || item->text_account->Value() != "cleo") continue;
        Touch(item->btn_self);
        break;
    }
    EXPECT_FALSE(choice->accountDropdown.Active());
    EXPECT_EQ(choice->input_account->Value(), "cleo");
    Touch(choice->btn_login);
    EXPECT_EQ(ReadError(start), TextOf("CASE_TIPS_6"));
    EXPECT_TRUE(center->Visible());
    EXPECT_EQ(center->input_account->Value(), "cleo");
}

// Its window was closed before he has entered: there is no token, and only this device knows the password.
TEST_F(AccountsTest, WhoHasAnAccountThatWasMadeForHimSignsInWithItsPassword) {
    const int32_t dan = *Servers().GetPlayers().Register("dan", "secret");
    LoginDB::Instance().AddAccount("dan", "secret");
    UserLoginUI& start = Start();
    const Widget<LoginCenterUI>& center = start.loginUI->loginCenter;
    ASSERT_TRUE(Await([&] { return center->Visible(); }));
    Touch(center->btn_back);
    Touch(start.loginUI->loginSelectAccount->btn_login);
    EXPECT_EQ(ReadError(start), TextOf("CASE_TIPS_6"));
    Touch(center->btn_account);
    Touch(center->toggle_agreement);
    PressLogin(start);
    ASSERT_TRUE(Await([&] { return !identities.empty(); }));
    EXPECT_EQ(identities, std::vector{Servers().GetPlayers().PassFor(dan)});
}

TEST_F(AccountsTest, Register) {
    UserLoginUI& start = Start();
    Touch(start.loginUI->loginCenter->btn_register);
    const Widget<LoginRegisterUI>& form = start.loginUI->loginRegister;
    const struct {
        const char* account;
        const char* password;
        const char* again;
        std::string problem;
    } refused[] = {
        {"", "", "", TextOf("SYSTEM_TIPS_184")},
        {"dora", "", "", TextOf("SYSTEM_TIPS_185")},
        {"dora", "secret", "", "请再次输入密码"},
        {"dora", "secret", "sacred", "两次输入的密码不相同"},
        {"dora", "se cret", "se cret", "账号或密码格式不正确"},
        {"朵拉", "secret", "secret", "账号或密码格式不正确"},
    };
    for (const auto& row : refused) {
        Type(form->input_account, row.account);
        Type(form->input_pwd, row.password);
        Type(form->input_pwd_again, row.again);
        Touch(form->btn_register);
        EXPECT_EQ(ReadError(start), row.problem);
    }
    Touch(form->btn_close);
    Touch(start.loginUI->loginCenter->btn_register);
    EXPECT_EQ(form->input_pwd->Value(), "") << "what somebody else has typed";
    // Who agrees here need not do so again at the sign-in.
    Touch(form->toggle_agreement);
    EXPECT_TRUE(start.loginUI->loginCenter->toggle_agreement->On());
    Type(form->input_account, "dora");
    Type(form->input_pwd, "secret");
    Type(form->input_pwd_again, "secret");
    Touch(form->btn_register);
    ASSERT_TRUE(Await([&] { return !identities.empty(); }));
    EXPECT_TRUE(Servers().GetPlayers().SignIn("dora", "secret"));
    EXPECT_FALSE(form->Visible());
}

TEST_F(AccountsTest, ACodeLeadsToANewPassword) {
    const std::string phone = "13700000000";
    UserLoginUI& start = Start();
    Touch(start.loginUI->loginCenter->toggle_agreement);
    Touch(start.loginUI->loginCenter->btn_account);
    Touch(start.loginUI->loginCenter->btn_forget_pwd);
    const Widget<LoginForgetPasswordUI>& form = start.loginUI->loginForget;
    Touch(form->btn_login);
    EXPECT_EQ(ReadError(start), TextOf("SYSTEM_TIPS_186"));
    Type(form->input_account, phone);
    Touch(form->btn_code);
    ASSERT_TRUE(Await([&] { return form->btn_code->Label() != "获取验证码"; }));
    Type(form->input_code, Servers().GetUserCentre().CodeFor(phone));
    Type(form->input_pwd, "secret");
    Touch(form->btn_login);
    ASSERT_TRUE(Await([&] { return !identities.empty(); }));
    EXPECT_TRUE(Servers().GetPlayers().SignIn(phone, "secret"));
    EXPECT_FALSE(form->Visible());
}

// A ban is no reason to sign in again, but others may play.
TEST_F(AccountsTest, WhoIsRefusedForGoodCanTakeAnotherAccount) {
    test::HttpServer strict;
    DEFINE::USER_CENTER_HOST = strict.Url("");
    strict.ServeWith("/token/tokeninfo", [asked = 0](const auto&) mutable -> test::HttpServer::Reply {
        return {.body = ++asked == 1 ? R"({"code":0,"token":"t"})" : R"({"code":21})"};
    });
    LoginDB::Instance().Login("emil", "secret", "t", static_cast<int32_t>(E_LOGIN_TYPE::ACCOUNT));
    UserLoginUI& start = Start();
    ASSERT_TRUE(Await([&] { return start.loginUI->loginReturn->Visible(); }));
    Touch(start.loginUI->loginReturn->btn_enter_game);
    EXPECT_EQ(ReadError(start), TextOf("CASE_TIPS_21"));
    EXPECT_TRUE(start.loginUI->loginSelectAccount->Visible());
}

TEST_F(AccountsTest, AnAccountMadeUpByTheUserCentreIsKeptAndEnters) {
    UserLoginUI& start = Start();
    Touch(start.loginUI->loginCenter->btn_register);
    Touch(start.loginUI->loginRegister->btn_auto_register);
    const Widget<LoginOneKeyRegisterUI>& result = start.loginUI->loginOneKeyRegister;
    ASSERT_TRUE(Await([&] { return result->Visible(); }));
    EXPECT_TRUE(Servers().GetPlayers().SignIn(result->text_account->Value(), result->text_key->Value()));
    EXPECT_EQ(LoginDB::Instance().GetLastAccount()->account, result->text_account->Value());
    Touch(result->btn_enter_game);
    EXPECT_TRUE(Await([&] { return !identities.empty(); }));
}

TEST_F(AccountsTest, WhoSignsInInTheBrowserIsWaitedFor) {
    test::HttpServer centre;
    DEFINE::USER_CENTER_HOST = centre.Url("");
    centre.Serve("/wx/login/result", {.body = R"({"code":1})"});
    UserLoginUI& start = Start();
    const auto wait = [&](const char* page, int seconds) {
        start.loginUI->loginCenter->WXLogin_Windows(page);
        for (int i = 0; i < seconds * 10; ++i) runtime.Frame(0.1);
    };
    wait("closed", 25);
    wait("word", 10);
    centre.ServeWith("/wx/login/result", [](const auto& request) -> test::HttpServer::Reply {
        const bool is_his = request.body.find("state=word") != std::string::npos;
        return {.body = is_his ? R"({"code":0,"token":"t","authorization":"me"})" : R"({"code":1})"};
    });
    EXPECT_TRUE(Await([&] { return !identities.empty(); }));
    EXPECT_EQ(identities, std::vector<std::string>{"me"});
}

TEST_F(AccountsTest, TroubleWithTheUserCentreIsToldAndLeavesAWayOn) {
    test::HttpServer troubled;
    DEFINE::USER_CENTER_HOST = troubled.Url("");
    LoginHttp::timeout = 0.3;
    UserLoginUI& start = Start();
    Touch(start.loginUI->loginCenter->toggle_agreement);
    TypeAccount(start, "anna", "secret");
    const test::HttpServer::Reply replies[] = {
        {.status = 500},
        {.status = 0},
        {.body = "<html>welcome</html>"},
        {.body = "[1"},
        {.body = "{}", .delay = std::chrono::seconds(1)},
    };
    for (const test::HttpServer::Reply& reply : replies) {
        troubled.Serve("/account/loginbyaccount", reply);
        PressLogin(start);
        EXPECT_EQ(ReadError(start), TextOf("CASE_TIPS_99"));
        EXPECT_FALSE(start.loginUI->uiLoading.Active());
    }
    EXPECT_TRUE(identities.empty());
    EXPECT_TRUE(start.loginUI->loginCenter->Visible());
}

TEST_F(AccountsTest, WhoMustShowAnIdentityCardCanTryAgain) {
    std::atomic<bool> may_answer = false;
    test::HttpServer strict;
    DEFINE::USER_CENTER_HOST = strict.Url("");
    strict.Serve("/account/loginbyaccount", {.body = R"({"code":0,"token":"t","need_verify":true})"});
    strict.ServeWith("/token/idcardverify", [&, tries = 0](const auto&) mutable -> test::HttpServer::Reply {
        may_answer.wait(false);
        return ++tries == 1
                   ? test::HttpServer::Reply{.status = 500}
                   : test::HttpServer::Reply{.body = R"({"code":0,"token":"t","authorization":"me"})"};
    });
    UserLoginUI& start = Start();
    Touch(start.loginUI->loginCenter->toggle_agreement);
    TypeAccount(start, "anna", "secret");
    PressLogin(start);
    const Widget<AuthenticationUI>& form = start.authenticationUI;
    ASSERT_TRUE(Await([&] { return form->Visible(); }));
    EXPECT_TRUE(identities.empty());
    runtime.Frame();
    EXPECT_FALSE(form->btn_submit->Interactable());

    // Another account may not need one.
    Touch(form->btn_other_account);
    EXPECT_FALSE(form.Active());
    TypeAccount(start, "anna", "secret");
    PressLogin(start);
    ASSERT_TRUE(Await([&] { return form->Visible(); }));

    Type(form->txt_name, "安娜");
    Type(form->txt_identity_card, "110101199013011234");  // there is no month 13
    Touch(form->btn_submit);
    EXPECT_EQ(ReadError(start), TextOf("KEY_ERROR_9508"));
    EXPECT_EQ(strict.RequestsFor("/token/idcardverify"), 0);

    Type(form->txt_identity_card, "110101 19900101 1234");
    Touch(form->btn_submit);
    runtime.Frame();
    EXPECT_FALSE(form->btn_other_account->Interactable()) << "the answer would sign this one in";
    may_answer = true;
    may_answer.notify_all();
    EXPECT_EQ(ReadError(start), TextOf("CASE_TIPS_99"));
    Touch(form->btn_submit);
    ASSERT_TRUE(Await([&] { return !identities.empty(); }));
    EXPECT_EQ(identities, std::vector<std::string>{"me"});
    EXPECT_FALSE(form->Visible());
}

}  // namespace
}  // namespace game
