#include "app/films/avpk_sources.h"

#include "app/assets/download_sync_keeper.h"
#include "config/constants/define.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/lobby/image_mainfest_config_manager.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "video/avpk_loader.h"

namespace game {

bool DownloadedAvpkSource::IsAvpk(std::string_view relativePath) {
    return AvpkLoader::IsAvpkFile(relativePath);
}

std::optional<std::string> DownloadedAvpkSource::Find(const tolvi::IFileCacheManager& cache,
                                                      const std::string& url) {
    return cache.HasCache(url) ? std::optional(cache.UrlToFilePath(url)) : std::nullopt;
}

engine::Bytes DownloadedAvpkSource::ReadAllAsync(const std::string& relativePath,
                                                 const std::stop_token& cancelled) {
    if (const auto path = IsAvpk(relativePath) ? HotfixPath(relativePath) : std::nullopt) {
        if (std::optional<engine::Bytes> film = engine::ReadFile(*path)) {
            engine::LogDebug("[VideoAvpkSource] hit cache_avpk: ", relativePath, " -> ", *path);
            return *std::move(film);
        }
        engine::LogWarning("[VideoAvpkSource] read cache_avpk failed, fallback to SA: ", *path);
    }
    return fallback_.ReadAllAsync(relativePath, cancelled);
}

bool DownloadedAvpkSource::ExistsAsync(const std::string& relativePath, const std::stop_token& cancelled) {
    return (IsAvpk(relativePath) && HotfixPath(relativePath)) ||
           fallback_.ExistsAsync(relativePath, cancelled);
}

const std::shared_ptr<VideoAvpkSource>& VideoAvpkSource::Instance() {
    static const auto instance = std::make_shared<VideoAvpkSource>();
    return instance;
}
std::string VideoAvpkSource::ToAvpkUrl(std::string_view relativePath) {
    return engine::Concat(DEFINE::AVPK_URL.Get(), relativePath);
}
std::optional<std::string> VideoAvpkSource::TryGetHotfixPath(const std::string& relativePath) {
    if (!folder.empty()) {
        const std::string path = PersistentDataSource(folder + "/avpk_resource").PathOf(relativePath);
        return engine::FileExists(path) ? std::optional(path) : std::nullopt;
    }
    return Find(ImageMainfestConfigManager::Instance().avpkFileCacheManager, ToAvpkUrl(relativePath));
}

const std::shared_ptr<LogoVideoAvpkSource>& LogoVideoAvpkSource::Instance() {
    static const auto instance = std::make_shared<LogoVideoAvpkSource>();
    return instance;
}
std::string LogoVideoAvpkSource::ToAvpkUrl(std::string_view) {
    return DEFINE::ContentUrl(DEFINE::LOGO_VIDEO.Get());
}
std::optional<std::string> LogoVideoAvpkSource::TryGetHotfixPath(const std::string&) {
    return Find(ImageMainfestConfigManager::Instance().viedoFileCacheManager, ToAvpkUrl());
}

void SetupVideoSource(IAvpkSourceConsumer& player) {
    player.SetCustomSource(VideoAvpkSource::Instance());
}

void SetAddressablesUrlVideo(engine::VideoPlayer& player, const std::string& address,
                             engine::Callback<void()> done) {
    if (!address.empty() && StreamingAssetsSource().ExistsAsync(address, {})) {
        DownloadSyncKeeper::SetAbsoluteUrlVideo(player, StreamingAssetsSource::PathOf(address),
                                                std::move(done));
    }
}

bool HasFilm(int32_t skin) {
    const SkinVideoVO* film = HeroConfigManager::Instance().TryGetSkinVideoVO(skin);
    return film && !film->idle_clip.empty() &&
           VideoAvpkSource::Instance()->ExistsAsync(AvpkLoader::GetAvpkPath(film->idle_clip), {});
}

}  // namespace game
