#pragma once

#include <string>
#include <utility>
#include <vector>

#include "app/accounts/login_db.h"
#include "app/accounts/login_events.h"
#include "app/accounts/login_http.h"
#include "app/stores/player/held_records.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/constants/define.h"
#include "engine/io/preferences.h"
#include "engine/templates/view_template.h"
#include "tests/support/game_server.h"
#include "tests/support/http_server.h"
#include "tests/ui/screen_test.h"
#include "tools/local_server/local_server.h"
#include "ui/start/user_login_ui.h"

namespace game {

// The start screen of a device that knows no account, the real user centre, and a player's hand.
class StartScreenTest : public ScreenTest {
  protected:
    StartScreenTest() {
        while (const LoginDBUserData* account = LoginDB::Instance().GetLastAccount()) {
            LoginDB::Instance().DeleteAccount(account->id);
        }
        engine::Preferences::Shared().Delete("agreementSwitchKey");
        DEFINE::USER_CENTER_HOST = Servers().Hosts().user_center;
        DEFINE::IsShowAccountLogin = true;
        Store<HeldRecords>().curServer = {};
        Store<UserCurrentDBVO>() = {};
        Store<UserCurrentDBVO>().trueage = 30;
        EVENT_DEFINE::ACCOUNT_USER_LOGIN.Listen(engine::Bind<&StartScreenTest::NoteIdentity>(this));
    }
    ~StartScreenTest() override {
        EVENT_DEFINE::ACCOUNT_USER_LOGIN.Ignore(engine::Bind<&StartScreenTest::NoteIdentity>(this));
    }

    static LocalServer& Servers() {
        static LocalServer servers({.remembers = true, .packed = &SampleContent()});
        return servers;
    }

    UserLoginUI& Start() {
        SceneObject& place = SceneObject::Make("start", root);
        place.Add<engine::Area>(engine::AreaLayout::Fill());
        auto& start = engine::MakeView<UserLoginUI>(place);
        runtime.Frame();
        return start;
    }

    // What the dialog says, which is closed then.
    std::string ReadError(UserLoginUI& start) {
        if (!Await([&] { return start.loginErrorUI.Active(); })) return "nothing";
        std::string text = start.loginErrorUI->desc_text->Value();
        Touch(start.loginErrorUI->btn_close);
        EXPECT_FALSE(start.loginErrorUI.Active());
        return text;
    }

    std::vector<std::string> identities;  // that went on to the game server

  private:
    void NoteIdentity(const std::string& identity) { identities.push_back(identity); }
};

}  // namespace game
