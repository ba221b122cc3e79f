#include <cstdint>
#include <string>
#include <utility>

#include "app/chat/chat_data_manager.h"
#include "app/feature.h"
#include "app/services/notice_manager.h"
#include "app/states/login_road.h"
#include "app/states/screen_state.h"
#include "app/stores/player/held_records.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "net/udp_net_manager.h"
#include "ui/settings/set_mp_bar_ui.h"
#include "ui/settings/setting_events.h"
#include "ui/settings/setting_ui.h"

namespace game {

namespace {

class GameStateMainSetting final : public ScreenState<SettingUI> {
  public:
    using ScreenState::ScreenState;

    // Arguments: a gift code, which may be empty, and from where the player has come.
    void InitWith(const tolvi::StateData& data) override {
        cdk_str_ = data.Get<std::string>(0);
        jump_type_ = data.Count() > 1 ? data.Get<int32_t>(1) : 0;
    }

  protected:
    void DelayEnter(SettingUI& settings) override {
        constexpr int32_t to_customer_service = 4;
        settings.Open(std::exchange(cdk_str_, {}));
        if (jump_type_ == to_customer_service) {
            settings.ChoosePrivateObj();
            settings.PlayCustomerServiceAni();
        }
        Listen(settings.close_button, Bind<&GameStateMainSetting::Close>(this));
        Listen(settings.btn_quit_account, Bind<&GameStateMainSetting::OpenQuitAccountClick>(this));
        TellGuides();
    }

  private:
    void Close() { BackToChoice(); }

    // Goes to the start screen, where the player can choose another account.
    void OpenQuitAccountClick() {
        EVENT_DEFINE::QUIT_ACCOUNT.Raise();
        Store<UserCurrentDBVO>().source_name.clear();
        ChatDataManager::Instance().Clear();
        NoticeManager::Instance().Clear();
        Store<HeldRecords>().dedictedUserInfo = {};
        // Else he would still be there for others, and his room would call whoever signs in next.
        UDPNetManager::Instance().CloseConnect();
        LoginRoad::EndSession();
        self.SetState("GAME_STATE_LOGO");
    }

    std::string cdk_str_;
    int32_t jump_type_ = 0;
};

constexpr HallScreenRow screens[] = {
    HallScreen<SettingUI>("mainui/setting", "settingUIRoot"),
    HallScreen<SetMPBarPopUI>("mainui/set_mp_bar", "setMPBarPopUIRoot"),
};
constexpr HallButtonRow hall_buttons[] = {
    {.name = "setting_button", .place = HallButtonRow::Place::Own, .state = "GAME_STATE_MAIN_SETTING"}};
constexpr StateRow states[] = {GameState<GameStateMainSetting>("GAME_STATE_MAIN_SETTING")};

}  // namespace

namespace features {
extern const Feature settings{.screens = screens, .hall_buttons = hall_buttons, .states = states};
}

}  // namespace game
