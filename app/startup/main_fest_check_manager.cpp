#include "app/startup/main_fest_check_manager.h"

#include "base/storage/json_manager.h"
#include "config/constants/define.h"
#include "engine/core/guard.h"
#include "engine/io/files.h"

namespace game {

std::optional<MainfestVO> MainFestCheckManager::GetCurrentMainfestVO() {
    const std::string path = DEFINE::LOCAL_MAINFEST_PATH();
    std::optional<MainfestVO> manifest;
    if (!engine::FileExists(path)) return manifest;
    engine::Guard("saved manifest", [&] {
        manifest = tolvi::JsonManager::StringToVO<MainfestVO>(engine::ReadTextFile(path).value_or(""));
    });
    return manifest;
}

bool MainFestCheckManager::SaveMainFestVO(const MainfestVO& manifest) {
    return engine::WriteTextFile(DEFINE::LOCAL_MAINFEST_PATH(), tolvi::JsonManager::JsonVoToString(manifest));
}

}  // namespace game
