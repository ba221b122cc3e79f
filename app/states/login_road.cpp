#include "app/states/login_road.h"

#include "app/accounts/login_events.h"
#include "app/accounts/login_http.h"
#include "app/chat/chat_data_manager.h"
#include "app/game.h"
#include "app/platform/device_info.h"
#include "app/platform/sdk_manager.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/services/lobby_reports.h"
#include "app/services/notice_manager.h"
#include "app/services/red_dot_manager.h"
#include "app/services/setting_manager.h"
#include "app/startup/startup_events.h"
#include "app/states/state_events.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/player/data_state_manager.h"
#include "app/stores/player/energy_and_limits.h"
#include "app/stores/player/game_notice_manager.h"
#include "app/stores/player/held_records.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/question.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/game_utils.h"
#include "base/serialization/own_records.h"
#include "base/storage/json_manager.h"
#include "config/constants/define.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "net/messages/account.h"
#include "net/messages/endless.h"
#include "net/messages/friends.h"
#include "net/messages/guild.h"
#include "net/messages/gve.h"
#include "net/messages/pvp.h"
#include "net/messages/recharge.h"
#include "net/udp_net_manager.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/start/user_login_ui.h"

namespace game {

using engine::Bind;

namespace {

UserCurrentDBVO& Profile() {
    return Store<UserCurrentDBVO>();
}

C2S_GameLoginVO WhoAndWhere() {
    return {.user_id = Profile().user_id,
            .server_id = Profile().server_id,
            .version_type = DEFINE::version_type,
            .type = DEFINE::channel_type,
            .src_channel_id = DEFINE::channel_id};
}

void TakeSession(const S2C_GameLogin& login) {
    SocketUtils::SetToken(login.token);
    YVKBridgeManager::Instance().SetUDPInfo(login.token, DEFINE::CLIENT_VERSION, DEFINE::RES_VERSION);
    Profile().session_id = login.session_id;
    Profile().user_id = login.user_id;
    Profile().server_id = login.server_id;
    DEFINE::LOBBY_CHAT_CHANNEL = login.lobby_chat_channel;
    DEFINE::CALLUP_CHAT_CHANNEL = login.callup_chat_channel;
}

// Options that the server sends with the login.
struct FrameRateState {
    bool isCanSetHighFrameRate = false;

    static const tolvi::RecordType Type;
};
RECORD(FrameRateState, isCanSetHighFrameRate);

void TakeOptions(const std::string& text) {
    constexpr std::string_view name = "isCanSetHighFrameRate";
    if (text.empty() || text == "{}") {
        DEFINE::isCanSetHighFrameRate = true;
    } else if (text.find(name) != std::string::npos) {
        engine::Guard("options of the login", [&] {
            const auto options = tolvi::JsonManager::StringToVO<FrameRateState>(text);
            DEFINE::isCanSetHighFrameRate = options && options->isCanSetHighFrameRate;
        });
    }
}

}  // namespace

void LoginRoad::Open() {
    Listen(S2C_MESSAGE_TYPE::LOGIN_FINISH, Bind<&LoginRoad::LoginFinish>(this));
    Listen(S2C_MESSAGE_TYPE::GET_SERVER_LIST, Bind<&LoginRoad::GetedServerList>(this));
    Listen(S2C_MESSAGE_TYPE::GAME_LOGIN, Bind<&LoginRoad::GameLoginFinsh>(this));
    Listen(S2C_MESSAGE_TYPE::GET_USER_DATA, Bind<&LoginRoad::GetUserInfo>(this));
    Listen(S2C_MESSAGE_TYPE::IDCARD_VERIFY, Bind<&LoginRoad::IDCardVerify>(this));
    Listen(EVENT_DEFINE::ACCOUNT_USER_LOGIN, Bind<&LoginRoad::AccountUserLogin>(this));
    Listen(EVENT_DEFINE::SERVER_LIST_WANTED, Bind<&LoginRoad::ListServers>(this));
    Listen(EVENT_DEFINE::GAME_USER_LOGIN, Bind<&LoginRoad::GameLogin>(this));
    Listen(EVENT_DEFINE::SERVER_OPEN_TIME_FINISH, Bind<&LoginRoad::AfterLogin>(this));
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, Bind<&LoginRoad::AskAgain>(this));
    const auto give_up = [this](const S2C_MessageVO&) { wish_ = Wish::None; };
    for (const int32_t refusal :
         {S2C_MESSAGE_TYPE::LOGIN_FINISH_ERROR.id, S2C_MESSAGE_TYPE::GAME_LOGIN_ERROR.id})
        Listen(refusal, give_up);
}

void LoginRoad::Close() {
    EndListening();
    wish_ = Wish::None;
}

void LoginRoad::EndSession() {
    Profile().session_id = 0;
    SocketUtils::SetToken(SocketUtils::no_token);
}

// An answer is lost with its connection.
void LoginRoad::AskAgain() {
    if (asked_through_ == UDPNetManager::Instance().ConnectionNumber()) return;
    if (wish_ == Wish::Account) SignIn();
    if (wish_ == Wish::Servers) ListServers();
    if (wish_ == Wish::Start) GameLogin();
}

// ---- the account

void LoginRoad::AccountUserLogin(std::string wechat_id) {
    wish_ = Wish::Account;
    start_asked_ = false;
    // At once: whatever is sent when there's a connection again is about him, not about the one before.
    UserDBManager::Instance().InitUserData(wechat_id);
    EndSession();
    SignIn();
}

void LoginRoad::SignIn() {
    const auto sign_in = [road = engine::Ref<LoginRoad>(this)](bool) {
        if (road) road->UserLogin();
    };
    UDPNetManager& connection = UDPNetManager::Instance();
    if (connection.IsConnected()) return sign_in(true);
    connection.MustBeConnet(DEFINE::CURRENT_SERVER, DEFINE::Port, sign_in);
}

void LoginRoad::UserLogin() {
    asked_through_ = UDPNetManager::Instance().ConnectionNumber();
    Server::Send(C2S_MESSAGE_TYPE::LOGIN, C2S_ChannelLoginVO{.login_channel = DEFINE::channel_type,
                                                             .src_channel_id = DEFINE::channel_id,
                                                             .login_id = std::string(DEFINE::login_id),
                                                             .version = DEFINE::CLIENT_VERSION,
                                                             .version_type = DEFINE::version_type,
                                                             .token = DEFINE::wechat_id,
                                                             .param_key = DeviceInfo::DeviceModel,
                                                             .device_id = SDKManager::GetDeviceId_Game(),
                                                             .reyun_id = SDKManager::GetDeviceId_ReYun()});
    if (place_ == Place::Start) LoginHttp::SendDeviceInfo();
}

void LoginRoad::LoginFinish(const S2C_LoginFinish& finish) {
    signed_in_through_ = asked_through_;
    Store<HeldRecords>().loginfinishInfo = finish;
    UserCurrentDBVO& profile = Profile();
    if (profile.user_id != finish.user_id) Store<HeldRecords>().dedictedUserInfo = {};
    profile.user_id = finish.user_id;
    if (std::exchange(start_asked_, false)) return SendGameLogin();
    if (wish_ == Wish::Servers) return GetServerList();
    wish_ = Wish::None;
    profile.pre_server_id = profile.server_id = finish.pre_server_id;
    profile.logged_servers = finish.logged_servers;
    profile.trueage = finish.age;
    profile.source_name = finish.source_name;
    TakeOptions(finish.param_value);
    if (place_ == Place::Hall && !finish.verified) return EVENT_DEFINE::AUTHENTICATION.Raise(true);
    const int64_t opens = DEFINE::server_open_time;
    if (place_ == Place::Start && opens >= 1 && GameUtils::GetServerCurrentMillSecond() < opens) {
        wish_ = Wish::Account;
        return EVENT_DEFINE::SERVER_OPEN_TIME.Raise();
    }
    AfterLogin();
}

void LoginRoad::AfterLogin() {
    const UserCurrentDBVO& profile = Profile();
    if (profile.logged_servers.empty()) {
        new_user_ = true;
        wish_ = Wish::Account;
    } else {
        wish_ = Wish::None;
        EVENT_DEFINE::ACCOUNT_USER_LOGIN_FINISH.Raise(
            UserDBManager::Instance().GetLoggedServerInfo(profile.pre_server_id));
    }
    GetServerList();
}

// ---- the server

// The server knows who speaks through this connection.
bool LoginRoad::IsKnown() const {
    const UDPNetManager& connection = UDPNetManager::Instance();
    // Its token says who it is.
    const bool has_session =
        place_ == Place::Hall && SocketUtils::Token() != SocketUtils::no_token && connection.IsConnected();
    return has_session || connection.IsOpen(signed_in_through_);
}

void LoginRoad::ListServers() {
    wish_ = Wish::Servers;
    start_asked_ = false;
    IsKnown() ? GetServerList() : SignIn();
}

void LoginRoad::GetServerList() {
    Server::Send(C2S_MESSAGE_TYPE::GET_SERVER_LIST);
}

void LoginRoad::GetedServerList(const S2C_ServerList& data) {
    const std::vector<S2C_ServerInfo>& servers = data.servers;
    Profile().all_servers = servers;
    if (wish_ == Wish::Servers) wish_ = Wish::None;
    if (!std::exchange(new_user_, false) || servers.empty()) return;
    wish_ = Wish::None;
    constexpr int32_t recommended = 2;
    const auto best = std::find_if(servers.rbegin(), servers.rend(), [](const S2C_ServerInfo& server) {
        return server.show_state == recommended;
    });
    EVENT_DEFINE::ACCOUNT_USER_LOGIN_FINISH.Raise(best == servers.rend() ? servers.back() : *best);
}

void LoginRoad::GameLogin() {
    wish_ = Wish::Start;
    if (IsKnown()) return SendGameLogin();
    start_asked_ = true;
    SignIn();
}

void LoginRoad::SendGameLogin() {
    Server::Send(C2S_MESSAGE_TYPE::GAME_LOGIN, WhoAndWhere());
}

void LoginRoad::GameLoginFinsh(const S2C_GameLogin& login) {
    TakeSession(login);
    if (place_ == Place::Start) DEFINE::AccountCreatTime = login.create_time;
    UserDBManager::Instance().InitPlayerPrefsData();
    ChatDataManager::Instance().SetServer(login.chat_url);
    if (place_ == Place::Start) SDKManager::SetAlias();
    Server::Send(C2S_MESSAGE_TYPE::GET_USER_DATA,
                 C2S_GetUserInfo{.user_id = Profile().user_id,
                                 .server_id = Profile().server_id,
                                 .brand = DeviceInfo::DeviceBrand,
                                 .device = DeviceInfo::DeviceModel,
                                 .system_version = DeviceInfo::DeviceAndroidVersion,
                                 .network = DeviceInfo::GetDeviceNet(),
                                 .src_channel_id = DEFINE::channel_id});
    Store<EnergyAndLimits>().childStartTime = GameUtils::GetCurrentSecond();
    SettingManager::Instance().Init();
}

// ---- the player

void LoginRoad::GetUserInfo(const S2C_GetUserInfoVO& info) {
    Store<UserCurrentDBVO>().SetData(info.user);
    Store<EnergyAndLimits>().SetNoControlMaxTime();
    Store<PetCollection>().UpdateBattleSkill(info.battle_skill_map);
    UserDBManager::Instance().domain = info.domain;
    DataStateManager::Instance().SetAppStoreCommentLoginDate();
    using namespace C2S_MESSAGE_TYPE;
    constexpr int32_t questions[] = {BATTLEPASS_INFO,          GET_FRIEND_LIST,
                                     GET_BAN_LIST_FRIEND,      PVP_GET_SEASON_HEROES,
                                     PVP_GET_LEVEL_REWARDS,    GUILD_GET_GUILD_INFORMATION,
                                     GET_FUNCTION_OPEN_CONFIG, GVE_INFO,
                                     STAR_MAP_ACTIVATE_LIST};
    for (const int32_t question : questions) Server::SendById(question, C2S_EmptyVO());
    LobbyReports::Instance().SendAgain();
    EVENT_DEFINE::GET_GVE_SHOP_PUSH.Raise();
    RedDotManager::Instance().Init();
    NoticeManager::Instance().Init();
    GameNoticeManager::Instance().LoadDownloadMenu();
    UserDBManager::Instance().LoadQuickChatData();
    if (place_ == Place::Start) {
        EVENT_DEFINE::SHOW_VERSION.Raise(false);
        SDKManager::ReportGameRole();
    } else if (std::exchange(wish_, Wish::None) == Wish::Start) {
        SettingManager::Instance().Init();
        HallScreens::Close<UserLoginUI>();
        // The hall was that of the player before, and had to do without what a login forgets.
        Game::Instance()->SetState("GAME_STATE_TRANSITION");
        Game::Instance()->scenes.StartSwitchMainScene();
    }
}

void LoginRoad::IDCardVerify(const S2C_IDCardVerify& data) {
    Profile().trueage = data.age;
    new_user_ = true;
    wish_ = Wish::Account;
    GetServerList();
    EVENT_DEFINE::AUTHENTICATION.Raise(false);
}

}  // namespace game
