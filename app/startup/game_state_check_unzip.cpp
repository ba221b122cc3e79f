#include "app/startup/game_state_check_unzip.h"

#include <utility>

#include "app/assets/asset_bundles.h"
#include "app/platform/sdk_manager.h"
#include "base/storage/file_system.h"
#include "config/constants/define.h"

namespace game {

namespace {

// The version whose bundles are unpacked.
const std::string UNZIP_FINISH_AB = "UNZIP_FINISH_AB";

}  // namespace

void GameStateCheckUnZip::Begin() {
    ShowStep("检查解压资源");
    ShowProgress(0);
    if (tolvi::FileSystem::ReadEncryptionDB(UNZIP_FINISH_AB) == std::to_string(DEFINE::CLIENT_VERSION)) {
        return self.SetState("GAME_STATE_CHECKDOWNLOAD");
    }
    const auto handle = unzip_handle_ = AssetBundles::UnzipAssetBundle(GetUnzipList());
    handle->WhenDone(engine::Bind<&GameStateCheckUnZip::OnUnzipped>(this));
    handle->Start();
}

std::vector<std::string> GameStateCheckUnZip::GetUnzipList() {
    std::vector<std::string> files = SDKManager::GetAllAssetsByPath(AssetBundles::AndroidLocalZipPath());
    for (std::string& file : files) file = AssetBundles::AndroidLocalZipLoadUrl() + "/" + file;
    return files;
}

void GameStateCheckUnZip::OnUnzipped() {
    if (!std::exchange(unzip_handle_, nullptr)->Succeeded()) {
        return Fail("解压失败", "解压失败，请重新解压");
    }
    tolvi::FileSystem::SaveEncryptionDB(UNZIP_FINISH_AB, std::to_string(DEFINE::CLIENT_VERSION));
    self.SetState("GAME_STATE_CHECKDOWNLOAD");
}

void GameStateCheckUnZip::Update() {
    if (!unzip_handle_) return;
    ShowStep("解压资源中，请稍后...");
    ShowProgress(unzip_handle_->Progress());
}

}  // namespace game
