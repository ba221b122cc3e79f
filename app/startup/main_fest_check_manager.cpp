#include "app/startup/main_fest_check_manager.h"

#include "base/storage/json_manager.h"
#include "base/storage/save_queue.h"
#include "config/constants/define.h"
#include "engine/core/guard.h"

namespace game {

namespace {

std::optional<MainfestVO> current;

std::optional<MainfestVO> ReadSaved() {
    std::optional<MainfestVO> manifest;
    const auto text = tolvi::SaveQueue::Instance().ReadText(DEFINE::LOCAL_MAINFEST_PATH());
    if (text) {
        engine::Guard("saved manifest",
                      [&] { manifest = tolvi::JsonManager::StringToVO<MainfestVO>(*text); });
    }
    return manifest;
}

}  // namespace

std::optional<MainfestVO> MainFestCheckManager::GetCurrentMainfestVO() {
    if (!current) current = ReadSaved();
    return current;
}

void MainFestCheckManager::SaveMainFestVO(const MainfestVO& manifest) {
    current = manifest;
    tolvi::SaveQueue::Instance().SaveText(DEFINE::LOCAL_MAINFEST_PATH(),
                                          tolvi::JsonManager::JsonVoToString(manifest));
}

}  // namespace game
