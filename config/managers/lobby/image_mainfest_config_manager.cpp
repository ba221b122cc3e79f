#include "config/managers/lobby/image_mainfest_config_manager.h"

#include "base/md5_utils.h"
#include "base/storage/download_manager.h"
#include "config/constants/define.h"
#include "engine/core/guard.h"
#include "engine/core/text.h"
#include "engine/io/files.h"

namespace game {

namespace {

std::string Without(std::string text, std::string_view part) {
    for (size_t at; !part.empty() && (at = text.find(part)) != std::string::npos;)
        text.erase(at, part.size());
    return text;
}

}  // namespace

std::string ImageFileCacheManager::UrlToFilePath(const std::string& url) const {
    return CacheFolider() + tolvi::MD5Utils::hex_md5(Without(url, DEFINE::CDN_IMAGE_URL()));
}

std::string ViedoFileCacheManager::UrlToFilePath(const std::string& url) const {
    return engine::Concat(CacheFolider(), tolvi::MD5Utils::hex_md5(Without(url, ".avpk")), ".avpk");
}

void ImageMainfestConfigManager::LoadBytesDataFromURL(const std::string& url,
                                                      InitFinishCallBack init_finish_callback) {
    const auto loaded = [this, init_finish_callback](const std::string& url,
                                                     const tolvi::DownloadedData& file) {
        const bool success = file && Read(*file);
        if (success) CompareWithSaved(*GetConfgVO(), *file);
        if (init_finish_callback) init_finish_callback(success, url);
    };
    tolvi::DownLoadManager::Instance().DownloadFiles(url, tolvi::DownLoadManager::Cache::Skip, loaded,
                                                     tolvi::DownLoadManager::CallBackOn::OtherThread);
}

void ImageMainfestConfigManager::Load(tolvi::ByteBuf& file) {
    auto images = std::make_shared<ImageMainfestVO>();
    images->read(file);
    config_.Set(std::move(images));
}

void ImageMainfestConfigManager::CompareWithSaved(const ImageMainfestVO& images, engine::ByteView file) {
    const std::string path = DEFINE::LOCAL_IMAGE_MAINFEST_PATH();
    if (engine::FileExists(path)) {
        const std::optional<engine::Bytes> bytes = engine::ReadFile(path);
        ImageMainfestVO saved;
        const bool is_whole = bytes && engine::Guard("saved list of pictures", [&] {
                                  tolvi::ByteBuf reader(*bytes, tolvi::ByteBuf::Content::Borrowed);
                                  saved.read(reader);
                              });
        if (is_whole) {
            if (saved.res_version == images.res_version) return;
            for (const auto& [name, old] : saved.files) {
                const ImageFileVO* now = images.files.Find(name);
                if (now && now->md5 == old.md5 && now->file_size == old.file_size) continue;
                imageFileCacheManager.ClearCache(DEFINE::CDN_IMAGE_URL() + name);
                imageFileCacheManager.ClearCache(DEFINE::CDN_IMAGE_URL() + old.path);
            }
        }
    }
    engine::WriteFile(path, file);
}

}  // namespace game

INSTANCE(game::ImageMainfestConfigManager)
