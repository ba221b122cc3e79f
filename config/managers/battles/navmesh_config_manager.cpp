/*
 * Downloads navigation meshes ahead of time and hands them out by key later. LoadDataFromURL
 * fetches each file through the cache and notes in urls_ the ones that arrived; GetNavmeshData
 * looks a key up there and asks for the same url again, and GetNavmeshDatas gathers several such
 * answers into one. The mutex guards only urls_, as callbacks come on other threads.
 */
#include "config/managers/battles/navmesh_config_manager.h"

#include <memory>
#include <utility>

#include "base/storage/download_manager.h"
#include "config/managers/lobby/start_documents.h"
#include "engine/core/log.h"

namespace game {

namespace {

void Download(const std::string& url, const tolvi::DownLoadManager::CallBack& done) {
    using tolvi::DownLoadManager;
    DownLoadManager::Instance().DownloadFiles(url, DownLoadManager::Cache::Use, done,
                                              DownLoadManager::CallBackOn::OtherThread);
}

}  // namespace

void NavmeshConfigManager::LoadDataFromURL(const std::vector<FileVO>& files,
                                           const InitFinishCallBack& init_finish_callback) {
    for (const FileVO& file : files) {
        Download(file.url, [this, key = std::string(GetFileKey(file)), init_finish_callback](
                               const std::string& url, const tolvi::DownloadedData& mesh) {
            // The key becomes known only with its mesh, so a failed download leaves no entry here.
            if (mesh) {
                const std::lock_guard lock(mutex_);
                urls_[key] = url;
            }
            if (init_finish_callback) init_finish_callback(mesh != nullptr, url);
        });
    }
}

void NavmeshConfigManager::GetNavmeshData(const std::string& key,
                                          std::function<void(const engine::Bytes& mesh)> call_back) {
    engine::LogInfo("Navmeshkey ========= ", key);
    std::string url;
    {
        const std::lock_guard lock(mutex_);
        const auto found = urls_.find(key);
        if (found == urls_.end()) return;
        // Copied, so that the lock can end before the download starts, whose callbacks may need
        // this mutex themselves.
        url = found->second;
    }
    Download(url, [call_back = std::move(call_back)](const std::string&, const tolvi::DownloadedData& mesh) {
        if (mesh) call_back(*mesh);
    });
}

void NavmeshConfigManager::GetNavmeshDatas(
    const std::vector<std::string>& keys,
    std::function<void(const std::vector<engine::Bytes>& meshes)> call_back) {
    // Shared by the callbacks of one call. Each holds a reference, so it lives until the last of
    // them is gone.
    struct Request {
        std::mutex mutex;
        std::vector<engine::Bytes> meshes;
        size_t missing;
    };
    const auto request = std::make_shared<Request>();
    // Sized before the first request, as answers may come in any order and each goes to the place
    // of its key.
    request->meshes.resize(keys.size());
    request->missing = keys.size();
    for (size_t place = 0; place < keys.size(); ++place) {
        GetNavmeshData(keys[place], [request, place, call_back](const engine::Bytes& mesh) {
            {
                const std::lock_guard lock(request->mutex);
                request->meshes[place] = mesh;
                // With three keys the first two answers leave 2 and 1 and return here; the third
                // leaves 0 and reports. A mesh that doesn't come keeps the count above 0.
                if (--request->missing > 0) return;
            }
            call_back(request->meshes);
        });
    }
}

}  // namespace game

INSTANCE(game::NavmeshConfigManager)
