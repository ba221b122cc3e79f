#pragma once

#include <cstdint>
#include <string>

#include "engine/ui/input_field.h"
#include "net/messages/account_records.h"
#include "ui/base/message_dialogs.h"
#include "ui/downloads/download_center_ui.h"
#include "ui/login/login_ui.h"
#include "ui/start/anti_indulge_ui.h"
#include "ui/start/authentication_ui.h"
#include "ui/start/loading_screens.h"
#include "ui/start/logo_video.h"
#include "ui/start/server_list_ui.h"
#include "ui/start/start_notices.h"

namespace game {

// The start screen. The account screens sign the player in, the game server tells where he has played before,
// and "Start" leads over the loading screen into the hall:
//
//     GAME_LOGIN_AUTH -> ACCOUNT_USER_LOGIN -> ACCOUNT_USER_LOGIN_FINISH -> Start: GAME_USER_LOGIN
//     -> CHECK_GAME_LOGIN_FINISH, twice -> PET_PRELOAD
//
// Between these events the login state sends the requests.
class UserLoginUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;
    static constexpr bool outlives_pages = true;  // whoever must sign in again does so wherever he is

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    // Called after a refused login, and when the player leaves the hall.
    void OpenLogin();
    void OpenLoginSwitch();
    // Called for a minor whose time is over.
    void OpenAntiLogin();
    // Leads a minor from the hall back to the start screen. Does nothing if he is there or on the way.
    static void LeadBackFromHall();

    // The actions of the buttons, which scripts call, too. Minors are told when they may not play.
    void StartGame();
    void ChanageServer();
    void ChangeAccount();

    Widget<LogoVideo> logoVideo;  // behind all

    // The server that the player has chosen.
    Widget<SceneObject> server_gob;
    Widget<ServerItem> current_server_item;
    Widget<Button> start_game_button, change_server_button, change_account_button;

    // Shown while the game server is asked. If that takes long, one button leads back, and the other starts
    // the game anew, which asks the content host where the server is.
    Widget<SceneObject> logining_gob;
    Widget<Text> logining_text;
    Widget<Button> logining_back_button, logining_restart_button;

    // A login without an account, for developers.
    Widget<SceneObject> login_gob;
    Widget<engine::InputField> wechat_id_input;
    Widget<Button> new_user_login_button, old_user_login_button;

    Widget<Button> mute_open_button, mute_close_button;
    Widget<Button> age_image_button, age_close_button;
    Widget<AgePopUI> age_gob;
    Widget<Button> gonggao_button;  // the announcements
    Widget<Button> clean_button;    // frees space on the disk
    Widget<DownloadLabelUI> downloadLabelUI;

    Widget<LoginUI> loginUI;
    Widget<ServerListUI> serverListUI;
    Widget<ServerOpenUI> serverOpenUI;
    Widget<AuthenticationUI> authenticationUI;
    Widget<AntiIndulgeUI> antiIndulgeUI;
    Widget<LogoStateUI> logoStateUI;
    Widget<LoginErrorUI> loginErrorUI;

  private:
    void ListenToButtons();
    void ListenToEvents();
    void ShowServer();
    void ShowSignIn();
    void ShowMute();
    void SetBgSound(bool on);
    void CheckPostNotifications();
    bool MustRest();

    // Called one after the other on the way into the game.
    void OnLoginAuth(const std::string& authorization);
    void LoginFinish(const S2C_ServerInfo& server);
    void CheckLoginFinish();
    void GameLoginFinish();
    void OnServerOpenTime();
    void SetAuthenticationUI(bool needed);

    void ShowLogining(const std::string& text);
    engine::Routine OfferWayBack();
    void GiveUpLogining();

    void ShowError(const std::string& text, const Callback<void()>& then);
    void OnShowError(const std::string& text, bool is_open_login_ui, const Callback<void()>& then);
    void OnGameLoginError(const S2C_Lobby_Error& error);
    void LoginFinishError(const S2C_Lobby_Error& error);
    void SetAccountBan(int32_t code);

    void Inputing(const std::string& text);
    void NewUser();
    void OldUser();

    std::string value_;  // typed into wechat_id_input, without spaces
    bool is_antilogin_ = false;
    int32_t awaited_messages_ = 0;  // until the login is complete; 0: none goes on
    int64_t way_back_ = 0;          // the routine
};

}  // namespace game
