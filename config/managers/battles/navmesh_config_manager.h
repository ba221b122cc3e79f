#pragma once

#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <vector>

#include "base/singleton.h"
#include "base/storage/manifest_data.h"
#include "config/records/downloads.h"
#include "engine/core/bytes.h"

namespace game {

// The navigation meshes of maps, as they lie on the content host. All callbacks come on other threads.
class NavmeshConfigManager : public tolvi::Singleton<NavmeshConfigManager> {
  public:
    using InitFinishCallBack = tolvi::ManifestFile::InitFinishCallBack;

    // Fetches them all, and tells of each whether it has come. Only those that have can be asked for.
    void LoadDataFromURL(const std::vector<FileVO>& files, const InitFinishCallBack& init_finish_callback);
    // `call_back` is never called when there is no such mesh, or it can't be had.
    void GetNavmeshData(const std::string& key, std::function<void(const engine::Bytes& mesh)> call_back);
    // The same for several: once, in the order of the keys, or never when one is missing.
    void GetNavmeshDatas(const std::vector<std::string>& keys,
                         std::function<void(const std::vector<engine::Bytes>& meshes)> call_back);

  private:
    std::mutex mutex_;
    std::map<std::string, std::string, std::less<>> urls_;  // by file name without extension
};

}  // namespace game
