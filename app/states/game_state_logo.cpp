#include "app/states/game_state_logo.h"

#include <algorithm>
#include <utility>

#include "app/accounts/login_events.h"
#include "app/assets/asset_bundle_download_data_manager.h"
#include "app/assets/download_events.h"
#include "app/assets/download_sync_keeper.h"
#include "app/game.h"
#include "app/rooms/rooms.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/game_utils.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "net/messages/account.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/logo_scene_canvas_ui.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/start/set_user_info_ui.h"
#include "ui/start/user_login_ui.h"

namespace game {

using engine::Bind;

namespace {

// Loads nothing but the screen: the hall is not to be seen meanwhile.
constexpr LoadingVeil clear_veil{.delay = 999, .is_clear = true};

}  // namespace

void GameStateLogo::Enter() {
    BaseGameState::Enter();
    Rooms::Forget();  // also who comes from the hall hears of it there again
    YVKBridgeManager::Instance().Init();
    LoadScreen();
    AssetBundleDownloadDataManager::Instance().Init();
}

void GameStateLogo::LoadScreen() {
    if (!MainSceneCanvasUI::Instance()) return OnScreenReady();
    HallScreens::OpenPage<UserLoginUI>([this](UserLoginUI&) { OnScreenReady(); }, clear_veil,
                                       Bind<&GameStateLogo::LoadScreen>(this));
}

void GameStateLogo::OnScreenReady() {
    road_.Open();
    Listen(EVENT_DEFINE::PET_PRELOAD, Bind<&GameStateLogo::PetPreload>(this));
    Listen(EVENT_DEFINE::DOWNLOAD_BUNDLE_FINISH, Bind<&GameStateLogo::DownloadPetFinishCallBack>(this));
    if (auto* canvas = LogoSceneCanvasUI::Instance()) {
        canvas->company_gob->SetActive(false);
        canvas->login_gob->SetActive(true);
    }
    if (const auto start = HallScreens::Held<UserLoginUI>(); start && !start->Visible()) {
        ReturnFromHall();
        start->OpenLoginSwitch();
    }
}

void GameStateLogo::Exit() {
    road_.Close();
    BaseGameState::Exit();
}

void GameStateLogo::CloseUI() {
    HallScreens::Close<UserLoginUI>();
}

// The player's present server is one that he has played on.
void GameStateLogo::ReturnFromHall() {
    UserCurrentDBVO& profile = Store<UserCurrentDBVO>();
    const auto is_present = [&](const S2C_ServerInfo& server) {
        return server.server_id == profile.server_id;
    };
    if (std::none_of(profile.logged_servers.begin(), profile.logged_servers.end(), is_present)) {
        S2C_ServerInfo server = UserDBManager::Instance().GetServerInfo(profile.server_id);
        server.server_id = profile.server_id;
        server.game_name = profile.name;
        server.game_level = profile.level;
        profile.logged_servers.push_back(server);
    }
    profile.pre_server_id = profile.server_id;
}

void GameStateLogo::PetPreload() {
    Server::Send(C2S_MESSAGE_TYPE::LOGIN_PROGRESS_BAR, C2S_LoadingBarVO());
    const auto* pet = PetConfigManager::Instance().GetPet(Store<PetCollection>().current_pet_id);
    const std::string path =
        pet ? GameUtils::GetPetPrefabPath(pet->prefab_ui_preview, pet->pet_org_id) : std::string();
    AssetBundleDownloadDataManager& downloads = AssetBundleDownloadDataManager::Instance();
    int64_t size = 0;
    if (path.empty() || downloads.IsDownloadFile(path, size)) return LoadPetPrefab(path);
    pet_path_ = path;
    pet_tries_ = 1;
    downloads.DownloadBundle(path, "pet");
}

void GameStateLogo::DownloadPetFinishCallBack(const std::string& path, bool has_come) {
    constexpr int most_tries = 3;
    if (path != pet_path_) return;
    if (!has_come && pet_tries_++ < most_tries)
        return AssetBundleDownloadDataManager::Instance().DownloadBundle(path, "pet");
    LoadPetPrefab(std::exchange(pet_path_, {}));
}

void GameStateLogo::LoadPetPrefab(const std::string& path) {
    // A hall without a pet is better than none.
    const auto enter = [this] { game.scenes.StartSwitchMainScene(); };
    if (path.empty()) return enter();
    const auto loaded = [enter](engine::SceneObject& pet) {
        pet.Destroy();  // the hall makes its own, at once
        enter();
    };
    DownloadSyncKeeper::SetUrlGameObejct(game.Object(), path, loaded, enter);
}

void GameStateLogin::Enter() {
    BaseGameState::Enter();
    LoadScreen();
}

void GameStateLogin::LoadScreen() {
    HallScreens::OpenPage<SetUserInfoUI>(
        [this](SetUserInfoUI& screen) {
            screen.Open();
            Listen(EVENT_DEFINE::CLOSE_SET_USER_INFO, Bind<&GameStateLogin::Close>(this));
        },
        clear_veil, Bind<&GameStateLogin::LoadScreen>(this));
}

void GameStateLogin::CloseUI() {
    HallScreens::Close<SetUserInfoUI>();
}

}  // namespace game
