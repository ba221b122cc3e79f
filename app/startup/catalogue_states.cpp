#include "app/startup/catalogue_states.h"

#include "base/storage/file_system.h"
#include "config/constants/define.h"
#include "engine/assets/assets.h"

namespace game {

void GameStateInitializeAsync::Begin() {
    ShowStep("初始化");
    ShowProgress(0);
    handle_ = engine::Assets::Current().Files().Initialise();
    handle_->WhenDone([this, handle = handle_] {
        if (handle->Succeeded()) {
            self.SetState("GAME_STATE_CHECKFORCATALOGUPDATES");
        } else {
            Fail("初始化失败", "请重试");
        }
    });
}

void GameStateInitializeAsync::Update() {
    ShowProgress(handle_->Progress());
}

void GameStateCheckForCatalogUpdates::Begin() {
    ShowStep("检查更新");
    ShowProgress(0);
    handle_ = engine::Assets::Current().Files().CheckForUpdates();
    handle_->WhenDone([this, handle = handle_] {
        if (!handle->Succeeded()) {
            Fail("检查更新失败", "请检查网络");
        } else if (handle->Changed().empty()) {
            self.SetState("GAME_STATE_CHECKUNZIP");
        } else {
            self.SetState("GAME_STATE_UPDATECATALOGS", {handle->Changed()});
        }
    });
}

void GameStateCheckForCatalogUpdates::Update() {
    ShowProgress(handle_->Progress());
}

void GameStateUpdateCatalogs::Begin() {
    ShowStep("获取更新文件列表");
    ShowProgress(0);
    handle_ = engine::Assets::Current().Files().Update(catalogs_);
    handle_->WhenDone([this, handle = handle_] {
        if (!handle->Succeeded()) return Fail("获取更新文件列表", "请重试");
        tolvi::FileSystem::SaveEncryptionDB(std::string(DEFINE::NEED_DOWNLOAD_AB), "need_download_ab");
        self.SetState("GAME_STATE_CHECKUNZIP");
    });
}

void GameStateUpdateCatalogs::Update() {
    ShowProgress(handle_->Progress());
}

}  // namespace game
