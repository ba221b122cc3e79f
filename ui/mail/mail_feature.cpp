#include "app/feature.h"
#include "app/states/screen_state.h"
#include "app/stores/belongings/mail_box.h"
#include "ui/mail/mail_events.h"
#include "ui/mail/mail_ui.h"

namespace game {

namespace {

class GameStateMail final : public ScreenState<MailUI> {
  public:
    using ScreenState::ScreenState;

  protected:
    void OnScreen(MailUI& mail) override {
        using namespace S2C_MESSAGE_TYPE;
        mail.Open();
        Listen(mail.close_button, Bind<&GameStateMail::Close>(this));
        Listen(EVENT_DEFINE::MAIL_JUMP_SETTING, Bind<&GameStateMail::JumpSettingUI>(this));
        ShowRefusals({MAIL_STATE_UPDATE_ERROR, MAIL_ONE_KEY_RECEIVE_ERROR, MAIL_ONE_KEY_DELETE_ERROR});
        TellGuides();
    }

  private:
    void Close() { self.SetState("GAME_STATE_MAIN"); }
    void JumpSettingUI() {
        constexpr int32_t customer_service = 4;
        self.SetState("GAME_STATE_MAIN_SETTING", {std::string(), customer_service});
    }
};

constexpr HallScreenRow screens[] = {
    HallScreen<MailUI>("mainui/mail", "mailUIRoot"),
};
constexpr StateRow states[] = {
    GameState<GameStateMail>("GAME_STATE_MAIL"),
};
using namespace S2C_MESSAGE_TYPE;
constexpr MessageHandler handlers[] = {
    On<MAIL_GET_ALL, &MailBox::GetAllMail>(),
    On<MAIL_STATE_UPDATE, &MailBox::RefreshCurMail>(),
    On<MAIL_ONE_KEY_RECEIVE, &MailBox::UpdateMailList>(),
    On<MAIL_ONE_KEY_DELETE, &MailBox::UpdateMailList>(),
};

}  // namespace

namespace features {
extern const Feature mail{.screens = screens, .states = states, .handlers = handlers};
}

}  // namespace game
