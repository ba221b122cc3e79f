#include "app/startup/download_states.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "app/assets/asset_bundles.h"
#include "app/films/avpk_sources.h"
#include "app/game.h"
#include "app/platform/sdk_manager.h"
#include "app/startup/main_fest_check_manager.h"
#include "app/startup/startup_events.h"
#include "app/text/game_utils.h"
#include "base/storage/file_system.h"
#include "config/constants/define.h"
#include "config/managers/lobby/image_mainfest_config_manager.h"
#include "config/managers/lobby/resource_config_managers.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/io/device.h"
#include "engine/io/files.h"
#include "engine/scene/runtime.h"
#include "ui/canvases/logo_scene_canvas_ui.h"

namespace game {

using tolvi::DownLoadManager;
using tolvi::FileSystem;

namespace {

std::string SizeText(int64_t received, int64_t total, const DownloadSpeed& speed) {
    return engine::Concat("(", GameUtils::GetSizeStr(received), "/", GameUtils::GetSizeStr(total), ")",
                          speed.Text());
}

// The disk may have damaged it.
bool IsWhole(const FileVO& film, const AvpkFileCacheManager& films) {
    const std::optional<int64_t> size = engine::FileSize(films.UrlToFilePath(film.url));
    return size && *size > 0 && (film.file_size == 0 || *size == film.file_size);
}

float Part(int64_t received, int64_t total) {
    return total > 0 ? static_cast<float>(received) / static_cast<float>(total) : 0;
}

}  // namespace

void DownloadSpeed::Update(int64_t received) {
    until_next_ -= engine::Runtime::Current().Clock().real_delta;
    if (until_next_ > 0) return;
    until_next_ = 1;
    speed_ = received - std::exchange(last_, received);
}

std::string DownloadSpeed::Text() const {
    return speed_ >= 1 ? engine::Concat("         ", GameUtils::GetSizeStr(speed_), "/s") : std::string();
}

void GameStateCheckDownloadVideo::Begin() {
    ShowStep("检查游戏下载资源");
    ShowProgress(0);
    is_need_download_ = false;
    const std::string film = DEFINE::LOGO_VIDEO;
    const std::string url = DEFINE::ContentUrl(film);
    const std::string stored =
        FileSystem::ReadEncryptionDB(std::string(DEFINE::LOGO_VIDEO_KEY)).value_or("empty");
    if (film.empty() || stored == url) {
        self.SetState("GAME_STATE_CHECK_DOWNLOAD_BUNDLE");
    } else {
        DownloadVideo(url, stored);
    }
}

void GameStateCheckDownloadVideo::DownloadVideo(const std::string& url, const std::string& old_url) {
    is_need_download_ = true;
    ViedoFileCacheManager& films = ImageMainfestConfigManager::Instance().viedoFileCacheManager;
    const auto arrived = [this, old_url, &films](const std::string& url, const tolvi::DownloadedData& data) {
        is_need_download_ = false;
        if (!data) return Fail("下载失败", "游戏资源下载失败，请重新下载");
        FileSystem::SaveEncryptionDB(std::string(DEFINE::LOGO_VIDEO_KEY), url);
        if (old_url != DEFINE::EMPTY) films.ClearCache(old_url);
        EVENT_DEFINE::UPDATE_LOGO_VIDEO.Queue();
        self.SetState("GAME_STATE_CHECK_DOWNLOAD_BUNDLE");
    };
    const auto progress = [this](int64_t received, int64_t total) {
        received_ = received;
        total_ = total;
    };
    DownLoadManager::Instance().DownloadFiles(url, films, WhileItLives(DownLoadManager::CallBack(arrived)),
                                              DownLoadManager::CallBackOn::MainThread,
                                              WhileItLives(DownLoadManager::Progress(progress)));
}

void GameStateCheckDownloadVideo::Update() {
    if (!is_need_download_) return;
    speed_.Update(received_);
    ShowStep(" 正在获取游戏资源中,请稍后...");
    ShowProgress(Part(received_, total_), SizeText(received_, total_, speed_));
}

void GameStateCheckDownloadBundle::Begin() {
    ShowStep("检查游戏下载资源");
    ShowProgress(0);
    ++round_;
    FindMissing();
    FindMissingBundles();
    if (GoOnWhenComplete()) return;
    const int64_t size = film_size_ + bundle_size_;
    if (auto* canvas = LogoSceneCanvasUI::Instance();
        canvas && size > 0 && engine::NetworkReachability() == engine::Network::MobileData) {
        canvas->downloadPromptUI->Open(GameUtils::GetSizeStr(size), [this] { StartDownloads(); });
    } else {
        StartDownloads();
    }
}

bool GameStateCheckDownloadBundle::GoOnWhenComplete() {
    const bool is_complete = missing_ == 0 && (!bundles_ || bundles_->Succeeded());
    if (is_complete) game.documents.CheckClientVersion();
    return is_complete;
}

void GameStateCheckDownloadBundle::FindMissing() {
    waiting_.clear();
    running_.clear();
    film_size_ = finished_size_ = 0;
    AvpkFileCacheManager& films = ImageMainfestConfigManager::Instance().avpkFileCacheManager;
    for (const FileVO& file : MainFestCheckManager::GetCurrentMainfestVO().value_or(MainfestVO()).files) {
        if (!VideoAvpkSource::IsAvpk(file.url) || IsWhole(file, films)) continue;
        films.ClearCache(file.url);
        waiting_.push_back({file.url});
        film_size_ += file.file_size;
    }
    missing_ = waiting_.size();
}

void GameStateCheckDownloadBundle::FindMissingBundles() {
    if (bundles_ && !bundles_->Done()) return;  // only a film had failed
    bundles_ = nullptr;
    bundle_size_ = 0;
    const std::string due(DEFINE::NEED_DOWNLOAD_AB);
    const DownloadExpandVO* wanted =
        LoadingConfigManager::Instance().GetIsDownload(DEFINE::PRE_DOWNLOAD_LABLE_KEY);
    if (!wanted || FileSystem::ReadEncryptionDB(due) != "need_download_ab") return;
    std::deque<AssetBundleVO> missing;
    bundle_size_ = AssetBundles::Instance().GetNeedDownLoadAssetBundle(wanted->assets, missing);
    if (missing.empty()) {
        engine::LogInfo("异常 为什么没有需要下载的文件 但是NEED_DOWNLOAD_AB KEY没有删除？？？？？");
        FileSystem::SaveEncryptionDB(due, DEFINE::EMPTY);
        return;
    }
    const std::string folder = DEFINE::BUNDLE_CDN_PATH(DEFINE::CURRENT_AB_VERSION.Get());
    bundles_ = AssetBundles::DownLoadAssetBundle(folder, std::move(missing));
    bundles_->WhenDone(engine::Bind<&GameStateCheckDownloadBundle::OnBundles>(this));
}

void GameStateCheckDownloadBundle::OnBundles() {
    if (!bundles_->Succeeded()) return Fail("下载失败", "游戏资源下载失败，请重新下载");
    FileSystem::SaveEncryptionDB(std::string(DEFINE::NEED_DOWNLOAD_AB), DEFINE::EMPTY);
    GoOnWhenComplete();
}

void GameStateCheckDownloadBundle::StartDownloads() {
    is_downloading_ = true;
    if (const auto* canvas = LogoSceneCanvasUI::Instance()) canvas->updateNoticeUI->Open();
    if (bundles_) bundles_->Start();
    DownloadFilms();
}

void GameStateCheckDownloadBundle::DownloadFilms() {
    while (running_.size() < AVPK_MAX_DOWNLOAD_LIMIT && !waiting_.empty()) {
        Film film = std::move(waiting_.front());
        waiting_.pop_front();
        Download(std::move(film));
    }
}

void GameStateCheckDownloadBundle::Download(Film film) {
    running_[film.url] = 0;
    const auto arrived = [this, film, round = round_](const std::string&,
                                                      const tolvi::DownloadedData& data) mutable {
        if (round != round_) return;
        running_.erase(film.url);
        if (data) {
            finished_size_ += static_cast<int64_t>(data->size());
            --missing_;
            if (GoOnWhenComplete()) return;
        } else if (++film.failures < AVPK_MAX_RETRY) {
            waiting_.push_back(film);
        } else {
            ++round_;
            is_downloading_ = false;
            return Fail("下载失败", "游戏资源下载失败，请重新下载");
        }
        DownloadFilms();
    };
    const auto progress = [this, url = film.url](int64_t received, int64_t) {
        if (const auto running = running_.find(url); running != running_.end()) running->second = received;
    };
    DownLoadManager::Instance().DownloadFiles(
        film.url, ImageMainfestConfigManager::Instance().avpkFileCacheManager,
        WhileItLives(DownLoadManager::CallBack(arrived)), DownLoadManager::CallBackOn::MainThread,
        WhileItLives(DownLoadManager::Progress(progress)));
}

int64_t GameStateCheckDownloadBundle::Received() const {
    int64_t received = finished_size_ + (bundles_ ? bundles_->DownloadedBytes() : 0);
    for (const auto& [url, bytes] : running_) received += bytes;
    return received;
}

void GameStateCheckDownloadBundle::Update() {
    if (!is_downloading_) return;
    const int64_t received = Received();
    const int64_t total = film_size_ + bundle_size_;
    speed_.Update(received);
    ShowStep(" 下载游戏资源中,请稍后...");
    ShowProgress(Part(received, total), SizeText(received, total, speed_));
}

void GameStateCheckDownloadBundle::Exit() {
    ++round_;
    if (const auto* canvas = LogoSceneCanvasUI::Instance()) canvas->updateNoticeUI->Close();
    if (bundles_) std::exchange(bundles_, nullptr)->Clear();
    is_downloading_ = false;
    SDKManager::OnEventObject("eventID_2", R"({"download_finish":"1"})");
    StartUpState::Exit();
}

}  // namespace game
