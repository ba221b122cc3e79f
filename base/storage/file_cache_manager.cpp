#include "base/storage/file_cache_manager.h"

#include <algorithm>
#include <filesystem>
#include <functional>
#include <utility>

#include "base/debug_logger.h"
#include "base/md5_utils.h"
#include "base/storage/mem_cache_manager.h"
#include "engine/io/files.h"

namespace tolvi {

IFileCacheManager::IFileCacheManager(std::string_view folder_name)
    : cache_folder_(engine::Concat(engine::PersistentFolder(), '/', folder_name, '/')) {
    engine::MakeFolder(cache_folder_);
}

bool IFileCacheManager::HasCache(const std::string& url) const {
    return engine::FileExists(UrlToFilePath(url));
}

std::optional<engine::Bytes> IFileCacheManager::GetCache(const std::string& url) const {
    return engine::ReadFile(UrlToFilePath(url));
}

void IFileCacheManager::CacheFile(const std::string& url, engine::ByteView content) {
    const std::string path = UrlToFilePath(url);
    if (path.empty()) return;
    if (engine::FolderExists(path)) engine::DeleteFolder(path);  // nobody knows where it came from
    engine::WriteFile(path, content);
}

void IFileCacheManager::ClearCache(const std::string& url) {
    engine::DeleteFile(UrlToFilePath(url));
}

void IFileCacheManager::ClearAllCache() {
    for (const std::string& name : engine::ListFiles(cache_folder_)) engine::DeleteFile(cache_folder_ + name);
}

void IFileCacheManager::KeepLatest(int64_t bytes) {
    namespace fs = std::filesystem;
    std::vector<std::pair<fs::file_time_type, std::string>> files;
    std::error_code gone;  // another thread may delete some meanwhile
    for (const std::string& name : engine::ListFiles(cache_folder_))
        files.emplace_back(fs::last_write_time(cache_folder_ + name, gone), cache_folder_ + name);
    std::ranges::sort(files, std::greater());
    for (const auto& [time, file] : files) {
        bytes -= engine::FileSize(file).value_or(0);
        if (bytes < 0) engine::DeleteFile(file);
    }
}

void IFileCacheManager::UpdateCache(const std::vector<std::string>& old_url,
                                    const std::vector<std::string>& new_url) {
    if (new_url.size() < old_url.size()) {
        DebugLogger::LogError("cached files keep their addresses: there are fewer new ones than old ones");
    }
    for (size_t i = 0; i < old_url.size() && i < new_url.size(); ++i) {
        const std::string from = UrlToFilePath(old_url[i]);
        const std::string to = UrlToFilePath(new_url[i]);
        if (from.empty() || to.empty() || from == to) continue;
        if (engine::FileExists(to)) {
            DebugLogger::LogError(engine::Concat(" 文件已经存在 : ", old_url[i], " path ", new_url[i]));
        } else {
            engine::MoveFile(from, to);
        }
    }
}

std::string DefaultFileCacheManager::UrlToFilePath(const std::string& url) const {
    return CacheFolider() + MD5Utils::hex_md5(url);
}

}  // namespace tolvi

INSTANCE(tolvi::MemCacheManager)
