#include "app/assets/self_check.h"

#include <algorithm>
#include <string>
#include <vector>

#include "app/assets/bundle_cache.h"
#include "app/assets/download_events.h"
#include "engine/bundles/bundle.h"
#include "engine/core/log.h"
#include "engine/core/worker_pool.h"
#include "engine/io/files.h"

namespace game {

namespace {

bool IsWhole(const std::string& bundle) {
    const std::vector<std::string> names = engine::ListBundle(bundle);
    return !names.empty() && std::ranges::all_of(names, [&](const std::string& name) {
        return engine::ReadFromBundle(bundle, name).has_value();
    });
}

}  // namespace

void StartSelfCheck() {
    engine::WorkerPool::Shared().Post([folder = encryptedCachePath()] {
        const std::vector<std::string> names =
            engine::FolderExists(folder) ? engine::ListFiles(folder) : std::vector<std::string>();
        size_t done = 0, damaged = 0;
        for (const std::string& name : names) {
            const std::string bundle = folder + "/" + name;
            if (!IsWhole(bundle)) {
                engine::LogWarning("damaged: ", bundle);
                engine::DeleteFile(bundle);
                ++damaged;
            }
            EVENT_DEFINE::AUTO_CHECK_PERCENT.Queue(static_cast<float>(++done) /
                                                   static_cast<float>(names.size()));
        }
        if (damaged > 0) {
            EVENT_DEFINE::AUTO_CHECK_ERROR.Queue();
        } else {
            EVENT_DEFINE::AUTO_CHECK_FINISH.Queue();
        }
    });
}

}  // namespace game
