#include "app/game.h"

#include <algorithm>
#include <ctime>
#include <utility>

#include "app/assets/addressables_asset_utils.h"
#include "app/assets/asset_bundle_download_data_manager.h"
#include "app/battles/local_battles.h"
#include "app/chat/chat_data_manager.h"
#include "app/feature.h"
#include "app/platform/sdk_manager.h"
#include "app/rooms/rooms.h"
#include "app/scenes/scene_dialogs.h"
#include "app/scripts/script_events.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/services/disk_space.h"
#include "app/services/setting_manager.h"
#include "app/startup/start_up_state.h"
#include "app/startup/startup_events.h"
#include "app/states/base_game_state.h"
#include "app/states/current_state.h"
#include "app/states/state_events.h"
#include "app/states/turning_page.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "base/asset_manager.h"
#include "base/async_action_manager.h"
#include "base/game_event_manager.h"
#include "base/storage/download_manager.h"
#include "base/storage/save_queue.h"
#include "base/thread_worker.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "config/constants/define.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/main_thread.h"
#include "engine/core/text.h"
#include "engine/io/device.h"
#include "engine/io/preferences.h"
#include "engine/render/image.h"
#include "engine/scene/routine.h"
#include "engine/scene/runtime.h"
#include "net/connection_events.h"
#include "net/messages/account.h"
#include "net/udp_net_manager.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/logo_scene_canvas_ui.h"
#include "ui/canvases/main_scene_canvas_ui.h"

namespace game {

using engine::Bind;
using tolvi::GameEventManager;

void Game::OnCreate() {
    instance_ = this;
    StateMachine::OnCreate();
}

void Game::OnInit() {
    CheckPermission();
    const engine::Preferences& preferences = engine::Preferences::Shared();
    update_client_version = preferences.GetInt(DEFINE::CLINET_VERSION_KEY) != DEFINE::CLIENT_VERSION;
    old_ab_version = preferences.GetText(DEFINE::AB_VERSION_KEY);
    SettingManager::Instance().InitAvpkMode();
    using tolvi::AssetManager;
    AssetManager::Instance().SetMaker(AssetManager::FILE_TYPE::IMAGE, [](const engine::Bytes& file) {
        const auto picture = engine::DecodeImage(file);
        return picture ? std::any(*picture) : std::any();
    });
}

// Phones ask again after two days.
void Game::CheckPermission() {
    constexpr std::string_view key = "permissionTime";
    constexpr double pause = 48 * 3600;
    engine::Preferences& preferences = engine::Preferences::Shared();
    const int64_t now = GameUtils::GetCurrentSecond();
    const std::string asked = preferences.GetText(key, "0");
    if (static_cast<double>(now - std::atoll(asked.c_str())) <= pause) return;
    SDKManager::CheckAndRequestPermissions(
        [key, now](int32_t) { engine::Preferences::Shared().SetText(key, std::to_string(now)); },
        EnumPermissions::ReadPhoneState, "电话权限使用说明：\r\n用户手机电量状态、网络信号状态");
}

void Game::OnRegister() {
    Object().KeepAcrossScenes();
    CheckFeatures();
    for (const Feature* feature : Features()) {
        for (const StateRow& state : feature->states) AddState(state);
        RegisterHandlers(UDPNetManager::Instance(), feature->handlers, *this);
    }
    ListenForFeatures();
    RegisterEvents();
    ConnectLocalServer();
    UDPNetManager::Instance().SetScriptHandler(
        [](const tolvi::ByteBuf& message, int32_t type, int64_t server_time) {
            YVKBridgeManager::Instance().BytesToMessage(message, type, server_time);
        });
    SDKManager::SDKInit();
    engine::Device().cannot_open = [](const std::string& what) {
        // Perhaps before there are texts.
        UIUtils::ShowError(engine::Concat("这台机器上少了一个程序，打不开：\n", what), {}, "提示");
    };
    documents.DownloadServerConfig();
}

void Game::AddState(const StateRow& row) {
    RegisterState(row.make(std::string(row.name), *this));
}

namespace {

void OpenRecommendation(const RecommendParams& wanted) {
    YVKBridgeManager::Instance().OpenRecommendbattle(wanted.level, wanted.hero_id, wanted.session_id,
                                                     wanted.server_flag, wanted.game_mode);
}

}  // namespace

// The application listens for as long as it lasts.
void Game::RegisterEvents() {
    EVENT_DEFINE::SET_GAME_STATE.Listen(Bind<&Game::SetGameState>(this));
    EVENT_DEFINE::SET_GAME_STATE_PARAM.Listen(Bind<&Game::SetGameStateParam>(this));
    EVENT_DEFINE::LEVELUP_GOTO.Listen(Bind<&Game::LevelUp_Goto>(this));
    EVENT_DEFINE::TO_RECOMMENDBATTLE.Listen(Bind<&OpenRecommendation>());
    EVENT_DEFINE::SOCKET_EVENT_NET_WORK_ERROR.Listen(Bind<&Game::SocketEventNetWorkError>(this));
    EVENT_DEFINE::SOCKET_EVENT_NET_WORK_RECONNECT.Listen(Bind<&Game::SocketEventNetWorkReconnect>(this));
    EVENT_DEFINE::RECONNECT_OVER.Listen(Bind<&Game::SocketReconnectOver>(this));
    EVENT_DEFINE::RECONNECT_SUCCESS.Listen(Bind<&Game::ReConnectSuccess>(this));
    EVENT_DEFINE::CHECK_ERROR_TIP_RETRY.Listen(Bind<&StartUpDocuments::Retry>(&documents));
    EVENT_DEFINE::SOCKET_SATBLE_CONNNETED.Listen(Bind<&Game::SendMessagLoadCacheMessages>(this));
}

bool Game::IsThere(std::string_view state) const {
    const bool is_there = GetState<tolvi::NamedState>(state) != nullptr;
    if (!is_there) UIUtils::ShowTip("SYSTEM_TIPS_13");
    return is_there;
}

namespace {

// A window may lead to the page that it lies over: the state stays, and all windows close, so that the player
// sees the page.
bool Uncovers(const Game& game, std::string_view state) {
    const bool is_seen = game.IsState(state) && CurrentState::Is(state);
    if (is_seen) HallScreens::LeavePage();
    return is_seen;
}

}  // namespace

void Game::SetGameState(std::string state) {
    if (IsThere(state) && !Uncovers(*this, state)) SetState(state);
}
void Game::SetGameStateParam(std::string state, int32_t parameter) {
    if (!IsThere(state)) return;
    if (Uncovers(*this, state)) {
        if (auto* page = GetCurrentState<TurningPage>()) page->TurnTo(parameter);
        return;
    }
    SetState(state, {parameter});
}

void Game::LevelUp_Goto(int32_t type) {
    constexpr std::string_view ranks = "GAME_STATE_RANK";
    YVKBridgeManager::Instance().CloseAllUI();
    if (type == 0) SetState("GAME_STATE_MAIN");
    if (type == 1 && IsThere(ranks)) SetState(ranks, {Store<UserCurrentDBVO>().session_id, 1});
}

// ---- the main loop

void Game::OnStep() {
    StateMachine::OnStep();
    // Steps of the start that find nothing to do take no frame each.
    while (!IsPause() && dynamic_cast<StartUpState*>(NextState())) StateMachine::OnStep();
    scenes.CheckSwitchScene();
    AssetBundleDownloadDataManager::Instance().Update(MainSceneCanvasUI::Instance() ||
                                                      LogoSceneCanvasUI::Instance());
    engine::Runtime::Current().Hurry(LogoSceneCanvasUI::Instance() != nullptr);
    if (need_show_net_error_.exchange(false)) ReConnect();
    ShowReconnect();
    if (!why_ended_.empty() && !SceneDialogs::IsErrorShown()) TellWhyItEnded();
}

// Everything that other threads have for the main one, in this order.
void Game::OnFixedStep() {
    UDPNetManager::Instance().MainThreadUpdate(engine::Runtime::Current().Clock().delta);
    if (tolvi::BasicState* state = CurrentState()) state->FixedUpdate();
    DeliverLocalMessages();
    tolvi::AsyncActionManager::Instance().MainThreadUpdate();
    GameEventManager::Instance().MainThreadUpdate();
    tolvi::DownLoadManager::Instance().MainThreadUpdate();
    for (const Feature* feature : Features()) {
        for (const auto step : feature->steps) engine::Guard(feature->file, step);
    }
    CheckDisk();
}

// Nothing is lost while the game runs, but players should know.
void Game::CheckDisk() {
    auto* hall = MainSceneCanvasUI::Instance();
    auto* start = LogoSceneCanvasUI::Instance();
    if (!hall && !(start && IsState("GAME_STATE_LOGO"))) return;  // no texts yet, or a battle
    const bool has_stopped_downloads = AssetBundleDownloadDataManager::Instance().TakeLackOfSpace();
    const bool is_refused = tolvi::SaveQueue::Instance().TakeRefusal();
    if (!has_stopped_downloads && !is_refused) return;
    std::string text = is_refused ? "暂时无法保存。" : "图片暂停下载。";
    if (has_stopped_downloads || !HasRoomFor(0)) text = "设备的存储空间不足，" + text + "请清理一些空间。";
    (hall ? hall->common_tips_ui : start->common_tips_ui)->Open(text, TextOf("SYSTEM_TIPS_1"));
}

void Game::OnQuit() {
    engine::LogInfo("quit");
    SDKManager::Exit();
    SDKManager::SetAppDuration();
    UserDBManager::Instance().SavePlayerPrefsData();
    BattleSyncFrameManager::Instance().Stop();
    UDPNetManager::Instance().CloseConnect();
    ChatDataManager::Instance().Clear();
    AddressablesAssetUtils::CleanAll();
    tolvi::ThreadPoolUtils::STOP_ALL_THREAD = true;
    YVKBridgeManager::Instance().Dispose();
}

void Game::OnDestroy() {
    StateMachine::OnDestroy();
    AssetBundleDownloadDataManager::Instance().Clear();
}

void Game::Restart() {
    restart_asked_ = true;
    engine::Runtime::Current().Quit();
}

void Game::EndSession(const std::string& why) {
    UDPNetManager::Instance().CloseConnect();
    why_ended_ = why;
    TellWhyItEnded();
}

// In each scene again, as a dialog goes with its own.
void Game::TellWhyItEnded() {
    SceneDialogs::ShowError(why_ended_, [this] {
        why_ended_.clear();
        Restart();
    });
}

void Game::CheckCaptcha() {
    if (auto* hall = MainSceneCanvasUI::Instance()) {
        hall->captchaUI->Open(s2c_captcha_info.state, s2c_captcha_info.captcha,
                              s2c_captcha_info.next_login_time);
    }
}

void Game::ShowWhatWaited() {
    CheckCaptcha();
    documents.CheckAbVersion();
}

// ---- the connection

void Game::SocketEventNetWorkError(std::string problem) {
    engine::LogError("SocketEventNetWorkError ==== ", problem);
    need_show_net_error_ = true;
}

void Game::SocketEventNetWorkReconnect(int32_t attempt, int32_t limit) {
    can_net_reconnect_count_ = limit;
    need_show_net_reconnect_ = attempt;
}

// Until it's back: a notice may go with its scene, and nobody else tells those who have lost an answer.
void Game::ShowReconnect() {
    const int32_t attempt = need_show_net_reconnect_;
    if (attempt == -1) return;
    if (!UDPNetManager::Instance().IsWanted()) {
        need_show_net_reconnect_ = -1;
    } else if (ReconnectUI* notice = UIUtils::GetReconnectUI()) {
        notice->OpenTip(attempt, can_net_reconnect_count_);
    }
}

void Game::SocketReconnectOver() {
    if (ReconnectUI* notice = UIUtils::GetReconnectUI()) notice->Close();
}

// The connection has given up: this begins anew, with the server that the player belongs to.
void Game::ReConnect() {
    UDPNetManager& connection = UDPNetManager::Instance();
    if (!battle_server_ip_address.empty()) {
        connection.DoConnect(battle_server_ip_address, battle_server_port);
        return;
    }
    connection.DoConnect(DEFINE::CURRENT_SERVER, DEFINE::Port, [self = engine::Ref(this)](bool success) {
        if (self && success) self->ReConnectSuccess();
    });
}

namespace {

// Not before the player stands in the hall, where the answer leads him on: into a battle, or back into his
// room. The word that he has either may have been lost, too. After a battle its result asks.
engine::Routine AskForRoom(const Game& game) {
    co_await engine::NextFrame();
    const auto* state = game.GetCurrentState<BaseGameState>();
    const bool is_in_hall = game.IsState("GAME_STATE_MAIN") || (state && state->IsPage());
    if (is_in_hall) Rooms::AskAgain();
}

}  // namespace

void Game::ReConnectSuccess() {
    engine::LogInfo("ReConnect");
    need_show_net_reconnect_ = -1;
    TutorialDBManager::Instance().SendRecordStep();
    if (UserDBManager::Instance().IsRunTutorialBattle()) return;
    constexpr std::string_view rooms[] = {"GAME_STATE_GVE_PREPAER",     "GAME_STATE_RANK_PVP_PREPAER",
                                          "GAME_STATE_MGVE_PREPAER",    "GAME_STATE_WORLD_BOSS_PREPAER",
                                          "GAME_STATE_PVP_PREPAER",     "GAME_STATE_WPVP_PREPAER",
                                          "GAME_STATE_ENDLESS_PREPARE", "GAME_STATE_RAID"};
    if (std::ranges::count(rooms, CurrentStateName()) > 0) {
        SetState("GAME_STATE_MAIN");
        YVKBridgeManager::Instance().CloseAllUI();
    }
    StartRoutine(AskForRoom(*this));
}

bool Game::IsInOwnBattle() const {
    return IsState("GAME_STATE_PLAYING") && battle_server_ip_address.empty();
}

bool Game::IsBeforeHall() const {
    const GameScene scene = scenes.current_scene();
    const bool is_on_field = scene != GameScene::logo_scene && scene != GameScene::main_scene;
    const bool is_on_way = IsState("GAME_STATE_TRANSITION") && !is_on_field && !scenes.IsEnteringBattle();
    return is_on_way || IsState("GAME_STATE_LOGO");
}

void Game::BackToLobby() {
    if (!std::exchange(battle_server_ip_address, {}).empty())
        UDPNetManager::Instance().MustBeConnet(DEFINE::CURRENT_SERVER, DEFINE::Port, {});
}

// Told on the network's thread.
void Game::SendMessagLoadCacheMessages(std::string host, int32_t port) {
    engine::MainThread::Post([host = std::move(host), port] {
        if (Game* game = Instance()) game->LoadCacheMessages(host, port);
    });
}

void Game::LoadCacheMessages(const std::string& host, int32_t port) const {
    const bool is_ours = (host == DEFINE::CURRENT_SERVER.Get() && port == DEFINE::Port) ||
                         (host == battle_server_ip_address && port == battle_server_port);
    if (is_ours && Store<UserCurrentDBVO>().session_id != 0) {
        UDPNetManager::Instance().Send(C2S_MESSAGE_TYPE::LOAD_CACHE_MESSAGES);
    }
}

}  // namespace game
