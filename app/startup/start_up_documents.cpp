#include "app/startup/start_up_documents.h"

#include <algorithm>
#include <map>
#include <random>

#include "app/films/avpk_sources.h"
#include "app/game.h"
#include "app/platform/sdk_manager.h"
#include "app/scripts/script_events.h"
#include "app/startup/main_fest_check_manager.h"
#include "app/startup/startup_events.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "base/storage/download_manager.h"
#include "base/storage/json_manager.h"
#include "config/constants/define.h"
#include "config/managers/lobby/image_mainfest_config_manager.h"
#include "config/managers/lobby/start_documents.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/io/files.h"
#include "net/chat_socket_manager.h"
#include "net/udp_net_manager.h"
#include "ui/canvases/logo_scene_canvas_ui.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/start/download_apk_ui.h"

namespace game {

using tolvi::DownLoadManager;

namespace {

template <class Record>
std::optional<Record> Parse(const std::string& text) {
    std::optional<Record> record;
    engine::Guard("start-up document", [&] { record = tolvi::JsonManager::StringToVO<Record>(text); });
    return record;
}

tolvi::NetWorkType DrawNetwork(const ServerCustomConfigVO& config) {
    int32_t type = config.network_type;
    if (!config.network_types.empty()) {
        std::random_device random;
        type = config.network_types[random() % config.network_types.size()];
    }
    return static_cast<tolvi::NetWorkType>(type);
}

// The progress makes room for it, and is seen again when the player has read it.
void ShowNotice(const std::string& text, const std::string& title, const engine::Callback<void()>& then) {
    auto* canvas = LogoSceneCanvasUI::Instance();
    if (!canvas) return;
    canvas->logoProgressUI.SetActive(false);
    canvas->declareUI->Open(text, title, [canvas = engine::Ref(canvas), then] {
        if (canvas) canvas->logoProgressUI.SetActive(true);
        then();
    });
}

// This one is too old for the servers. The address stays to be read, as there may be no program to open it.
void GetNewClient(const MaintenanceConfigVO& notice) {
    constexpr int32_t within_the_game = 3;
    const engine::Callback<void()> quit([] { engine::Runtime::Current().Quit(); });
    if (notice.jump_type != within_the_game) {
        SDKManager::UpdateGame(notice.jump_type, notice.jump_params);
        return ShowNotice(engine::Concat("请退出游戏，在这里下载新版本：\n", notice.jump_params),
                          notice.title, quit);
    }
    const DownloadApkUI::Install install([title = notice.title, quit](const std::string& package) {
        SDKManager::AndroidAutoUpApkInstall(package);
        ShowNotice(engine::Concat("新版本已下载，请退出游戏后安装：\n", package), title, quit);
    });
    if (auto* canvas = LogoSceneCanvasUI::Instance())
        canvas->downloadApkUI->Open(notice.jump_params, install, quit);
}

// Unchanged files are found under their new address; what nobody needs any more goes.
void MoveCaches(const MainfestVO& manifest, const MainfestVO& saved) {
    std::multimap<std::string, std::string> wanted;  // addresses by digest; several files may be the same
    for (const FileVO& file : manifest.files) wanted.emplace(file.md5, file.url);
    std::vector<const FileVO*> elsewhere;
    for (const FileVO& old : saved.files) {
        const auto [first, end] = wanted.equal_range(old.md5);
        const auto same = std::find_if(first, end, [&](const auto& now) { return now.second == old.url; });
        if (same == end) {
            elsewhere.push_back(&old);
        } else {
            wanted.erase(same);
        }
    }
    struct Addresses {
        std::vector<std::string> from, to;
    } files, films;
    ViedoFileCacheManager& film_cache = ImageMainfestConfigManager::Instance().avpkFileCacheManager;
    for (const FileVO* old : elsewhere) {
        if (const auto now = wanted.find(old->md5); now != wanted.end()) {
            Addresses& moved = VideoAvpkSource::IsAvpk(old->url) ? films : files;
            moved.from.push_back(old->url);
            moved.to.push_back(wanted.extract(now).mapped());
        } else if (VideoAvpkSource::IsAvpk(old->url)) {
            film_cache.ClearCache(old->url);
        } else {
            DownLoadManager::Instance().ClearDownloadCache(old->url);
        }
    }
    DownLoadManager::Instance().UpdateCache(files.from, files.to);
    film_cache.UpdateCache(films.from, films.to);
}

}  // namespace

void StartUpDocuments::Fetch(const std::string& url, std::function<bool(const std::string& text)> read) {
    DownLoadManager::Instance().DownloadFiles(
        url, DownLoadManager::Cache::Skip,
        [this, self = engine::Ref(this), read](const std::string& url, const tolvi::DownloadedData& data) {
            if (!self) return;  // the game has ended meanwhile
            if (read(DownLoadManager::DataAsText(data))) return;
            engine::LogError("no start-up document at ", url);
            has_failed_ = true;
            EVENT_DEFINE::DOWNLOAD_ERROR_TIP.Raise("连接失败", "无法连接服务器，请检查网络后重试");
        });
}

void StartUpDocuments::Retry() {
    if (std::exchange(has_failed_, false)) DownloadServerConfig();
}

void StartUpDocuments::DownloadServerConfig() {
    Fetch(DEFINE::SERVER_CONFIG_URL(), [this](const std::string& text) {
        const auto config = Parse<ServerCustomConfigVO>(text);
        if (config) ServerConfigDownloadCallBack(*config);
        return config.has_value();
    });
}

void StartUpDocuments::ExplainSilence(const engine::Callback<void(const std::string& reason)>& tell) {
    DownLoadManager::Instance().DownloadFiles(
        DEFINE::SERVER_CONFIG_URL(), DownLoadManager::Cache::Skip,
        [tell](const std::string&, const tolvi::DownloadedData& data) {
            const auto config = Parse<ServerCustomConfigVO>(DownLoadManager::DataAsText(data));
            if (!config) return tell("");
            if (!config->maintenance.empty()) return tell("服务器正在维护。");
            const bool has_moved =
                config->lobby_server != DEFINE::CURRENT_SERVER.Get() || config->lobby_port != DEFINE::Port;
            tell(has_moved ? "服务器换了地址，重新启动游戏就能连上。" : "");
        });
}

void StartUpDocuments::ServerConfigDownloadCallBack(const ServerCustomConfigVO& config) {
    DEFINE::CURRENT_SERVER = config.lobby_server;
    DEFINE::Port = config.lobby_port;
    DEFINE::IS_IP = config.is_ip;
    const bool has_war_server = !config.guild_war_server.empty();
    DEFINE::GUILD_WAR_SERVER = has_war_server ? config.guild_war_server : config.lobby_server;
    DEFINE::GUILD_WAR_PORT = has_war_server ? config.guild_war_port : config.lobby_port;
    DEFINE::BRANCE_NAME = config.branch;
    DEFINE::GAMENOTE = config.note;
    DEFINE::GAMEDECLARE = config.declare;
    DEFINE::MAINTENANCE = config.maintenance;
    DEFINE::CHAT_PREFIX = config.chat_prefix;
    DEFINE::IsShowAccountLogin = config.show_account_login;
    DEFINE::server_open_time = config.open_time;
    DEFINE::CURRENT_AB_VERSION = config.ab_version;
    DEFINE::LOGO_IMAGE = config.logo_img;
    std::string film = config.logo_video;
    if (const size_t at = film.find(".mp4"); at != std::string::npos) film.replace(at, 4, ".avpk");
    DEFINE::LOGO_VIDEO = film;
    if (!config.user_center.empty()) DEFINE::USER_CENTER_HOST = config.user_center;
    if (!config.pay_game_id.empty()) DEFINE::GAME_ID = config.pay_game_id;
    UDPNetManager& connection = UDPNetManager::Instance();
    connection.PING_TIMEOUT_TIME = GetReconnectTime(config);
    connection.NETWORK_TYPE = DrawNetwork(config);
    ChatSocketManager::Instance().NETWORK_TYPE = connection.NETWORK_TYPE.load();

    engine::DeleteFolder(DEFINE::DOWNLOAD_APK_PATH());  // an installer that has done its work
    if (DEFINE::IsGameMaintenance()) {
        has_all_files_ = false;  // often there are new ones afterwards
        DownloadMaintenanceConfig();
    } else if (has_all_files_) {
        GoToLogin();
    } else {
        DownLoadMainfest();
    }
    if (!film.empty()) EVENT_DEFINE::LOAD_LOGO_VIDEO.Raise();
    EVENT_DEFINE::PC_WINDOW_ACTIVE_LOGIN.Raise();
}

void StartUpDocuments::DownloadMaintenanceConfig() {
    Fetch(DEFINE::GAME_MAINTENANCE_CONFIG_URL(), [this](const std::string& text) {
        const auto notice = Parse<MaintenanceConfigVO>(text);
        if (!notice) return false;
        ShowNotice(notice->content, notice->title,
                   [this, notice] { notice->is_fixed ? GetNewClient(*notice) : DownloadServerConfig(); });
        return true;
    });
}

void StartUpDocuments::DownLoadDeclare() {
    Fetch(DEFINE::GAMEDECLARE_CONFIG_URL(), [this](const std::string& text) {
        const auto notice = Parse<DeclareCustomConfigVO>(text);
        if (!notice) return false;
        // It's shown again for as long as there is one.
        ShowNotice(notice->content, notice->title,
                   engine::Bind<&StartUpDocuments::DownloadServerConfig>(this));
        return true;
    });
}

void StartUpDocuments::DownLoadMainfest() {
    Fetch(DEFINE::CDN_MAINFEST_URL(), [this](const std::string& text) {
        auto manifest = Parse<MainfestVO>(text);
        if (manifest) MainfestDownLoadCallBack(std::move(*manifest));
        return manifest.has_value();
    });
}

void StartUpDocuments::MainfestDownLoadCallBack(MainfestVO manifest) {
    DEFINE::RES_VERSION = manifest.res_version;
    for (FileVO& file : manifest.files) file.url = manifest.root_url + file.url;
    const MainfestVO saved =
        MainFestCheckManager::GetCurrentMainfestVO().value_or(MainfestVO{.res_version = -1});
    // Also when only the host has moved, or has mended a file without a new version.
    if (saved != manifest) {
        MoveCaches(manifest, saved);
        MainFestCheckManager::SaveMainFestVO(manifest);
    }
    DEFINE::AVPK_URL = engine::Concat(manifest.root_url, manifest.res_version, "/avpk_resource/");
    game_.SetState("GAME_STATE_INITIALIZEASYNC");
    EVENT_DEFINE::SHOW_VERSION.Raise(true);
}

void StartUpDocuments::CheckClientVersion() {
    if (game_.old_ab_version == DEFINE::CURRENT_AB_VERSION.Get() && !game_.update_client_version) {
        GotoGameStateLogo();
    } else {
        game_.SetState("GAME_STATE_CLEANFILES");
    }
}

void StartUpDocuments::GotoGameStateLogo() {
    GameUtils::Init();
    has_all_files_ = true;
    GoToLogin();
}

void StartUpDocuments::GoToLogin() {
    DEFINE::IsGameDeclare() ? DownLoadDeclare() : game_.SetState("GAME_STATE_LOGO");
}

void StartUpDocuments::ABVersionPush(const S2C_ABVersionInfos& infos) {
    ab_version_infos_ = infos;
    need_check_ab_version_ = true;
    if (game_.scenes.current_scene() == GameScene::main_scene) CheckAbVersion();
}

void StartUpDocuments::CheckAbVersion() {
    auto* canvas = MainSceneCanvasUI::Instance();
    if (!canvas || !std::exchange(need_check_ab_version_, false)) return;
    const std::string running = DEFINE::CURRENT_AB_VERSION;
    const auto is_current = [&](const std::string& version) { return version == "-1" || version == running; };
    const auto& infos = ab_version_infos_.infos;
    const std::string& by_default = ab_version_infos_.default_ab_version;
    if (running.empty() || (infos.empty() && by_default.empty())) return;
    bool is_named = false;
    for (const S2C_ABVersionInfo& info : infos) {
        if (std::find(info.channels.begin(), info.channels.end(), DEFINE::channel_id) == info.channels.end())
            continue;
        if (is_current(info.ab_version)) return;
        is_named = true;
    }
    if (!is_named && is_current(by_default)) return;
    canvas->error_ui->OpenError(TextOf("SYSTEM_TIPS_453"), TextOf("SYSTEM_TIPS_1"),
                                [this] { game_.Restart(); });
}

}  // namespace game
