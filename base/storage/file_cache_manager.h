#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/bytes.h"

namespace tolvi {

// Downloaded files that stay on the device, in a folder of their own: one for each address. Any thread.
class IFileCacheManager {
  public:
    // The folder's name inside the persistent folder.
    explicit IFileCacheManager(std::string_view folder_name);
    virtual ~IFileCacheManager() = default;
    IFileCacheManager(const IFileCacheManager&) = delete;
    IFileCacheManager& operator=(const IFileCacheManager&) = delete;

    // Ends with a slash.
    const std::string& CacheFolider() const { return cache_folder_; }
    // Where the file of this address lies, cached or not. Empty when the address cannot have one.
    virtual std::string UrlToFilePath(const std::string& url) const = 0;

    bool HasCache(const std::string& url) const;
    // Nothing when it is not there or cannot be read.
    std::optional<engine::Bytes> GetCache(const std::string& url) const;
    void CacheFile(const std::string& url, engine::ByteView content);
    void ClearCache(const std::string& url);
    void ClearAllCache();
    // Of so many bytes. The files that came first go.
    void KeepLatest(int64_t bytes);
    // The files of old addresses belong to the new ones in the same places of the other list from now on.
    void UpdateCache(const std::vector<std::string>& old_url, const std::vector<std::string>& new_url);

  private:
    const std::string cache_folder_;
};

// The cache of everything that has no special one.
class DefaultFileCacheManager : public IFileCacheManager {
  public:
    explicit DefaultFileCacheManager(std::string_view folder_name = "cache_files")
        : IFileCacheManager(folder_name) {}
    std::string UrlToFilePath(const std::string& url) const override;
};

}  // namespace tolvi
