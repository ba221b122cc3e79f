#include "app/startup/game_state_check_unzip.h"

#include "base/storage/file_system.h"
#include "config/constants/define.h"

namespace game {

void GameStateCheckUnZip::Begin() {
    const std::string key = "UNZIP_FINISH_AB";
    const std::string version = std::to_string(DEFINE::CLIENT_VERSION);
    ShowStep("检查解压资源");
    ShowProgress(0);
    if (tolvi::FileSystem::ReadEncryptionDB(key) != version)
        tolvi::FileSystem::SaveEncryptionDB(key, version);
    self.SetState("GAME_STATE_CHECKDOWNLOAD");
}

}  // namespace game
