#pragma once

#include <memory>
#include <string>

#include "base/published.h"
#include "base/singleton.h"
#include "base/storage/file_cache_manager.h"
#include "base/storage/manifest_data.h"
#include "config/records/downloads.h"

namespace game {

// Pictures keep their file when the content host moves.
class ImageFileCacheManager : public tolvi::IFileCacheManager {
  public:
    ImageFileCacheManager() : IFileCacheManager("cache_image") {}
    std::string UrlToFilePath(const std::string& url) const override;
};

// Films, and packed ones. "a.mp4" and "a.mp4.avpk" are the same file.
class ViedoFileCacheManager : public tolvi::IFileCacheManager {
  public:
    explicit ViedoFileCacheManager(std::string_view folder = "cache_video") : IFileCacheManager(folder) {}
    std::string UrlToFilePath(const std::string& url) const override;
};
class AvpkFileCacheManager : public ViedoFileCacheManager {
  public:
    AvpkFileCacheManager() : ViedoFileCacheManager("cache_avpk") {}
};

// All pictures that can be downloaded, and the caches of what is shown. When the pictures have a new version,
// those that have changed leave their cache.
class ImageMainfestConfigManager : public tolvi::Singleton<ImageMainfestConfigManager>,
                                   public tolvi::ManifestFile {
  public:
    // Always asks the server.
    void LoadBytesDataFromURL(const std::string& url, InitFinishCallBack init_finish_callback = {}) override;

    // Null until it is loaded.
    std::shared_ptr<const ImageMainfestVO> GetConfgVO() const { return *config_.Get(); }

    ImageFileCacheManager imageFileCacheManager;
    ViedoFileCacheManager viedoFileCacheManager;
    AvpkFileCacheManager avpkFileCacheManager;

  protected:
    void Load(tolvi::ByteBuf& file) override;

  private:
    void CompareWithSaved(const ImageMainfestVO& images, engine::ByteView file);

    tolvi::Published<std::shared_ptr<const ImageMainfestVO>> config_;
};

}  // namespace game
