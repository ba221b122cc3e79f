#include "ui/start/user_login_ui.h"

#include <algorithm>
#include <ctime>

#include "app/accounts/login_db.h"
#include "app/accounts/login_events.h"
#include "app/game.h"
#include "app/platform/sdk_manager.h"
#include "app/services/setting_manager.h"
#include "app/services/sound_play_manager.h"
#include "app/stores/player/game_notice_manager.h"
#include "app/stores/player/held_records.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/error_code_utils.h"
#include "app/text/game_clock.h"
#include "app/text/text_of.h"
#include "base/utils.h"
#include "config/constants/define.h"
#include "config/managers/lobby/system_config_manager.h"
#include "engine/core/text.h"
#include "engine/io/preferences.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "net/messages/account.h"
#include "net/udp_net_manager.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/downloads/clean_up_ui.h"
#include "ui/notices/game_notice_ui.h"

namespace game {

// Later fields lie in front of earlier ones.
FIELDS(UserLoginUI, logoVideo, In(login_gob, wechat_id_input, old_user_login_button, new_user_login_button),
       In(server_gob, current_server_item, change_server_button, start_game_button, change_account_button),
       In(logining_gob, logining_text, logining_back_button, logining_restart_button), mute_open_button,
       mute_close_button, gonggao_button, clean_button, downloadLabelUI, age_image_button, loginUI,
       serverListUI, Hidden(age_gob), age_close_button, serverOpenUI, authenticationUI, antiIndulgeUI,
       logoStateUI, loginErrorUI);

namespace {

void OpenNotices() {
    HallScreens::OpenAnywhere<GameNoticeUI>([](GameNoticeUI& notices) { notices.Open(); });
}

}  // namespace

void UserLoginUI::OnShow() {
    BasicUIScreen::OnShow();
    age_gob.SetActive(false);
    ListenToButtons();
    ListenToEvents();
    // The id works like a password, so the input field hides it.
    if (DEFINE::wechat_id.Empty()) UserDBManager::Instance().InitUserData();
    wechat_id_input->SetContent(engine::InputField::Content::Password);
    wechat_id_input->SetValue(DEFINE::wechat_id.Get());
    Inputing(wechat_id_input->Value());
    SettingManager::Instance().InitBgMusic();
    ShowMute();
    if (!is_antilogin_) {
        login_gob.SetActive(false);
        server_gob.SetActive(false);
        logining_gob.SetActive(false);
        loginUI->Open();
    }
    logoStateUI->SetData();
    CheckPostNotifications();
}

void UserLoginUI::OnStep() {
    const AssetBundleDownloadDataManager& downloads = AssetBundleDownloadDataManager::Instance();
    downloadLabelUI.SetActive(downloads.IsNeedDownloadFiles());
    clean_button.SetActive(downloads.GetIsDownloadStop() || !downloads.IsNeedDownloadFiles());
}

void UserLoginUI::ListenToButtons() {
    Listen(start_game_button, Bind<&UserLoginUI::StartGame>(this));
    Listen(change_server_button, Bind<&UserLoginUI::ChanageServer>(this));
    Listen(change_account_button, Bind<&UserLoginUI::ChangeAccount>(this));
    Listen(logining_back_button, Bind<&UserLoginUI::GiveUpLogining>(this));
    Listen(logining_restart_button, &Game::Restart);
    Listen(authenticationUI->btn_other_account, [this] {
        authenticationUI->Close();
        ShowSignIn();
    });
    Listen(age_image_button, [this] { age_gob.SetActive(true); });
    Listen(age_close_button, [this] { age_gob.SetActive(false); });
    gonggao_button.SetActive(DEFINE::IsGameNote());
    Listen(gonggao_button, &OpenNotices);
    Listen(clean_button,
           [] { HallScreens::OpenAnywhere<CleanUpUI>([](CleanUpUI& screen) { screen.Open(); }); });
    Listen(mute_open_button, [this] { SetBgSound(false); });
    Listen(mute_close_button, [this] { SetBgSound(true); });
    Listen(new_user_login_button, Bind<&UserLoginUI::NewUser>(this));
    Listen(old_user_login_button, Bind<&UserLoginUI::OldUser>(this));
    Listen(wechat_id_input, Bind<&UserLoginUI::Inputing>(this));
}

void UserLoginUI::ListenToEvents() {
    Listen(EVENT_DEFINE::GAME_LOGIN_AUTH, Bind<&UserLoginUI::OnLoginAuth>(this));
    Listen(EVENT_DEFINE::AUTHENTICATION, Bind<&UserLoginUI::SetAuthenticationUI>(this));
    Listen(EVENT_DEFINE::SERVER_OPEN_TIME, Bind<&UserLoginUI::OnServerOpenTime>(this));
    Listen(EVENT_DEFINE::ACCOUNT_USER_LOGIN_FINISH, Bind<&UserLoginUI::LoginFinish>(this));
    Listen(EVENT_DEFINE::GOTO_START_GAME, Bind<&UserLoginUI::StartGame>(this));
    Listen(EVENT_DEFINE::CHECK_GAME_LOGIN_FINISH, Bind<&UserLoginUI::CheckLoginFinish>(this));
    Listen(EVENT_DEFINE::OPEN_LOGIN_GOB, Bind<&UserLoginUI::ChangeAccount>(this));
    Listen(EVENT_DEFINE::GAME_LOGIN_SHOW_ERROR, Bind<&UserLoginUI::OnShowError>(this));
    Listen(EVENT_DEFINE::ACCOUNTBAN, Bind<&UserLoginUI::SetAccountBan>(this));
    Listen(S2C_MESSAGE_TYPE::GAME_LOGIN_ERROR, Bind<&UserLoginUI::OnGameLoginError>(this));
    Listen(S2C_MESSAGE_TYPE::LOGIN_FINISH_ERROR, Bind<&UserLoginUI::LoginFinishError>(this));
}

// ---- how it's opened

void UserLoginUI::OpenLogin() {
    is_antilogin_ = false;
    Object().SetActive(true);
    ShowServer();
}

void UserLoginUI::OpenLoginSwitch() {
    OpenLogin();
    loginErrorUI.SetActive(false);
    logoStateUI.SetActive(false);
    SoundPlayManager::Instance().PlayBgMusics(SoundPlayManager::main_music_id);
}

void UserLoginUI::OpenAntiLogin() {
    is_antilogin_ = true;
    Object().SetActive(true);
    logoStateUI.SetActive(false);  // who has signed in here, has seen it last
    ShowServer();
    antiIndulgeUI->OpenTip1();
}

void UserLoginUI::LeadBackFromHall() {
    const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance();
    if (!hall || hall->uiLoading->Visible() || HallScreens::Held<UserLoginUI>()->Visible()) return;
    HallScreens::Open<UserLoginUI>([](UserLoginUI& screen) { screen.OpenAntiLogin(); });
}

void UserLoginUI::ShowServer() {
    awaited_messages_ = 0;
    login_gob.SetActive(false);
    logining_gob.SetActive(false);
    loginUI.SetActive(false);
    server_gob.SetActive(true);
    const S2C_ServerInfo& server = Store<HeldRecords>().curServer;
    current_server_item->SetData(server);
    if (server.server_id == 0) current_server_item->server_name->SetValue("请选择服务器");
}

void UserLoginUI::ShowSignIn() {
    server_gob.SetActive(false);
    logining_gob.SetActive(false);
    loginUI->OpenLoginCenter();
}

// ---- the buttons

bool UserLoginUI::MustRest() {
    const bool must_rest = AntiIndulgeUI::MustRest();
    if (must_rest) antiIndulgeUI->OpenTip1();
    return must_rest;
}

void UserLoginUI::ChanageServer() {
    if (!MustRest()) serverListUI->Open();
}

void UserLoginUI::ChangeAccount() {
    if (MustRest()) return;
    server_gob.SetActive(false);
    loginUI->Open();
    loginUI->loginSelectAccount->Open();
}

void UserLoginUI::ShowMute() {
    const bool heard = SettingManager::Instance().GetSettingIsHasBgSound();
    mute_open_button.SetActive(heard);
    mute_close_button.SetActive(!heard);
}

void UserLoginUI::SetBgSound(bool on) {
    SettingManager::Instance().Change(Option::is_has_bg_sound, on ? 1 : 0);
    ShowMute();
}

// ---- the way into the game

void UserLoginUI::OnLoginAuth(const std::string& authorization) {
    const LoginDBUserData* last = LoginDB::Instance().GetLastAccount();
    if (!last) return;
    LoginHttp::TOKEN = last->token;
    LoginDB::Instance().UpdateTime();
    if (authorization.empty()) return ShowSignIn();
    Store<HeldRecords>().curServer = {};  // that of the account before
    ShowLogining("正在连接游戏服务器…");
    EVENT_DEFINE::ACCOUNT_USER_LOGIN.Raise(authorization);
}

void UserLoginUI::SetAuthenticationUI(bool needed) {
    if (needed) {
        authenticationUI->Open();
    } else {
        ShowServer();
        authenticationUI->Close();
    }
}

void UserLoginUI::OnServerOpenTime() {
    logining_gob.SetActive(false);
    serverOpenUI->Open(DEFINE::server_open_time);
}

void UserLoginUI::LoginFinish(const S2C_ServerInfo& server) {
    UserDBManager& store = UserDBManager::Instance();
    Store<HeldRecords>().curServer = server;
    Store<UserCurrentDBVO>().server_id = server.server_id;
    ShowServer();
    if (store.isFirstOpen) {
        SDKManager::OnEventObject("eventID_9", R"({"auto_open_health_instructions":"1"})");
        if (DEFINE::IsGameNote()) OpenNotices();
        store.isFirstOpen = false;
    }
    SoundPlayManager::Instance().PlayBgMusics(SoundPlayManager::main_music_id);
}

void UserLoginUI::StartGame() {
    if (MustRest()) return;
    if (Store<HeldRecords>().curServer.server_id == 0) return serverListUI->Open();
    server_gob.SetActive(false);
    ShowLogining("正在进入游戏…");
    awaited_messages_ = 2;
    EVENT_DEFINE::GAME_USER_LOGIN.Raise();
    SDKManager::OnEventObject(
        "eventID_10", engine::Concat("{\"start_game_click\":", Store<UserCurrentDBVO>().trueage, "}"));
}

void UserLoginUI::CheckLoginFinish() {
    if (awaited_messages_ > 0 && --awaited_messages_ == 0) GameLoginFinish();
}

void UserLoginUI::GameLoginFinish() {
    StopRoutine(way_back_);
    logoStateUI.SetActive(true);
    // So that the loading screen is visible before the work begins.
    CallLater(0.1f, [] { EVENT_DEFINE::PET_PRELOAD.Raise(); });
}

// ---- while the server is asked

void UserLoginUI::ShowLogining(const std::string& text) {
    logining_gob.SetActive(true);
    logining_text->SetValue(text);
    logining_back_button.SetActive(false);
    logining_restart_button.SetActive(false);
    StopRoutine(way_back_);
    way_back_ = StartRoutine(OfferWayBack());
}

engine::Routine UserLoginUI::OfferWayBack() {
    co_await engine::RealSeconds(8);
    logining_text->SetValue("服务器还没有回应，请检查网络。");
    logining_back_button.SetActive(true);
    logining_restart_button.SetActive(true);
    StartUpDocuments::ExplainSilence([self = engine::Ref(this)](const std::string& reason) {
        if (self && self->logining_back_button.Active() && !reason.empty())
            self->logining_text->SetValue(reason);
    });
}

void UserLoginUI::GiveUpLogining() {
    // Closes the connection, as late answers would otherwise count for the next login.
    UDPNetManager::Instance().CloseConnect();
    if (Store<HeldRecords>().curServer.server_id == 0) {
        ShowSignIn();
    } else {
        ShowServer();
    }
}

// ---- errors

void UserLoginUI::ShowError(const std::string& text, const Callback<void()>& then) {
    loginErrorUI->OpenError(text, TextOf("SYSTEM_TIPS_1"), then);
}

void UserLoginUI::OnShowError(const std::string& text, bool is_open_login_ui, const Callback<void()>& then) {
    ShowError(text, then);
    if (is_open_login_ui && !loginUI->loginCenter->Visible()) ShowSignIn();
}

void UserLoginUI::OnGameLoginError(const S2C_Lobby_Error& data) {
    ShowError(ErrorCodeUtils::GetErrorCodeTips(data), Bind<&UserLoginUI::ShowServer>(this));
}

void UserLoginUI::LoginFinishError(const S2C_Lobby_Error& data) {
    ShowError(ErrorCodeUtils::GetErrorCodeTips(data), [] { engine::Runtime::Current().Quit(); });
}

void UserLoginUI::SetAccountBan(int32_t code) {
    ShowError(TextOf(engine::Concat("KEY_ERROR_", code)), [] { engine::Runtime::Current().Quit(); });
}

// ---- notifications

void UserLoginUI::CheckPostNotifications() {
    static constexpr std::string_view key = "permissionPostNotificationsKey";
    static constexpr const char* form = "%Y-%m-%d %H:%M:%S";
    constexpr int32_t pause_setting = 10281;  // hours until the next question
    constexpr int32_t usual_pause = 48;

    std::tm asked{};
    const std::string when = engine::Preferences::Shared().GetText(key);
    if (strptime(when.c_str(), form, &asked)) {
        asked.tm_isdst = -1;
        const SystemVO* setting = SystemConfigManager::Instance().GetSystemVOByIndex(pause_setting);
        const int64_t hours = setting && setting->intvalue != 0 ? setting->intvalue : usual_pause;
        if (GameClock::GetCurrentSecond() - std::mktime(&asked) <= hours * 3600) return;
    }
    SDKManager::CheckAndRequestPermissions(
        [](int32_t) {
            const std::tm now = GameClock::GetDateTime(GameClock::GetCurrentSecond());
            char text[32];
            std::strftime(text, sizeof(text), form, &now);
            engine::Preferences::Shared().SetText(key, text);
        },
        EnumPermissions::PostNotifications, TextOf("ITEM_NAME_102021"));
}

// ---- without an account

void UserLoginUI::Inputing(const std::string& text) {
    value_ = text;
    std::erase(value_, ' ');
    old_user_login_button->SetInteractable(!value_.empty());
}

void UserLoginUI::NewUser() {
    login_gob.SetActive(false);
    EVENT_DEFINE::ACCOUNT_USER_LOGIN.Raise(tolvi::Utils::GuidTo16String());
}

void UserLoginUI::OldUser() {
    login_gob.SetActive(false);
    EVENT_DEFINE::ACCOUNT_USER_LOGIN.Raise(value_);
}

}  // namespace game
