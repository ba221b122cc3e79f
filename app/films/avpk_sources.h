#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "base/storage/file_cache_manager.h"
#include "engine/core/callback.h"
#include "video/avpk_source.h"

namespace engine {
class VideoPlayer;
}

namespace game {

// Packed films that have been downloaded, and else those that came with the client. Any thread.
class DownloadedAvpkSource : public IAvpkSource {
  public:
    engine::Bytes ReadAllAsync(const std::string& relativePath, const std::stop_token& cancelled) override;
    bool ExistsAsync(const std::string& relativePath, const std::stop_token& cancelled) override;

    // Packed films end with ".avpk", in whatever case.
    static bool IsAvpk(std::string_view relativePath);

  protected:
    virtual std::optional<std::string> HotfixPath(const std::string& relativePath) const = 0;
    // The file of this address, if the cache has it.
    static std::optional<std::string> Find(const tolvi::IFileCacheManager& cache, const std::string& url);

  private:
    StreamingAssetsSource fallback_;
};

// The films of heroes, landscapes and the like, by their paths.
class VideoAvpkSource : public DownloadedAvpkSource {
  public:
    static const std::shared_ptr<VideoAvpkSource>& Instance();

    std::string Name() const override { return "VideoAvpk(cache_avpk+SA)"; }
    static std::string ToAvpkUrl(std::string_view relativePath);
    static std::optional<std::string> TryGetHotfixPath(const std::string& relativePath);

    // Where tools/pack_films has put its films, for screens that are tried without a server.
    static inline std::string folder;

  protected:
    std::optional<std::string> HotfixPath(const std::string& path) const override {
        return TryGetHotfixPath(path);
    }
};

// The film of the start screen, whatever it's called.
class LogoVideoAvpkSource : public DownloadedAvpkSource {
  public:
    static const std::shared_ptr<LogoVideoAvpkSource>& Instance();

    std::string Name() const override { return "LogoVideoAvpk(cache_video+SA)"; }
    static std::string ToAvpkUrl(std::string_view relativePath = {});
    static std::optional<std::string> TryGetHotfixPath(const std::string& relativePath = {});

  protected:
    std::optional<std::string> HotfixPath(const std::string& path) const override {
        return TryGetHotfixPath(path);
    }
};

// From now on this one plays the films that have been downloaded, too.
void SetupVideoSource(IAvpkSourceConsumer& player);

// Opens a film that came with the client, in place of what the player had asked for before. `done` runs as
// soon as it can begin; where there is none nothing happens.
void SetAddressablesUrlVideo(engine::VideoPlayer& player, const std::string& address,
                             engine::Callback<void()> done = {});

// Whether a hero moves in this skin: somebody has made a film, and the device has it.
bool HasFilm(int32_t skin);

}  // namespace game
