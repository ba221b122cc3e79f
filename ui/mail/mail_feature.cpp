#include "app/feature.h"
#include "app/services/red_dot_manager.h"
#include "app/states/screen_state.h"
#include "app/stores/belongings/mail_box.h"
#include "net/messages/mail.h"
#include "ui/base/ui_utils.h"
#include "ui/mail/mail_events.h"
#include "ui/mail/mail_ui.h"

namespace game {

namespace {

class GameStateMail final : public ScreenState<MailUI> {
  public:
    using ScreenState::ScreenState;

  protected:
    void DelayEnter(MailUI& mail) override {
        using namespace S2C_MESSAGE_TYPE;
        mail.Open();
        Listen(mail.close_button, Bind<&GameStateMail::Close>(this));
        Listen(EVENT_DEFINE::MAIL_JUMP_SETTING, Bind<&GameStateMail::JumpSettingUI>(this));
        ShowRefusals({MAIL_STATE_UPDATE_ERROR, MAIL_ONE_KEY_RECEIVE_ERROR, MAIL_ONE_KEY_DELETE_ERROR});
        TellGuides();
    }

  private:
    void Close() { BackToChoice(); }
    void JumpSettingUI() {
        constexpr std::string_view settings = "GAME_STATE_MAIN_SETTING";
        constexpr int32_t customer_service = 4;
        if (!HasState(settings)) return UIUtils::ShowTip("SYSTEM_TIPS_13");
        self.SetState(settings, {std::string(), customer_service});
    }
};

constexpr HallScreenRow screens[] = {
    HallScreen<MailUI>("mainui/mail", "mailUIRoot"),
};
constexpr HallButtonRow hall_buttons[] = {{.name = "mail_button",
                                           .place = HallButtonRow::Place::Menu,
                                           .order = 6,
                                           .state = "GAME_STATE_MAIL",
                                           .has_news = RedDotManager::HasDot<RedDotType::MAIL>}};
constexpr StateRow states[] = {
    GameState<GameStateMail>("GAME_STATE_MAIL"),
};
namespace answer = S2C_MESSAGE_TYPE;
constexpr MessageHandler handlers[] = {
    On<answer::MAIL_GET_ALL, &MailBox::GetAllMail>(),
    On<answer::MAIL_STATE_UPDATE, &MailBox::RefreshCurMail>(),
    On<answer::MAIL_ONE_KEY_RECEIVE, &MailBox::UpdateMailList>(),
    On<answer::MAIL_ONE_KEY_DELETE, &MailBox::UpdateMailList>(),
};

}  // namespace

namespace features {
extern const Feature mail{
    .screens = screens, .hall_buttons = hall_buttons, .states = states, .handlers = handlers};
}

}  // namespace game
