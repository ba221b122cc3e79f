#include "app/startup/catalogue_states.h"

#include "base/storage/file_system.h"
#include "config/constants/define.h"
#include "engine/assets/assets.h"

namespace game {

void GameStateInitializeAsync::Begin() {
    ShowStep("初始化");
    ShowProgress(0);
    handle_ = engine::Assets::Current().Files().Initialise();
    handle_->WhenDone(WhileItLives<void()>([this, handle = handle_] {
        if (handle->Succeeded()) {
            AssetBundles::Instance().Initialise();
            self.SetState("GAME_STATE_CHECKFORCATALOGUPDATES");
        } else {
            Fail("初始化失败", "请重试");
        }
    }));
}

void GameStateInitializeAsync::Update() {
    ShowProgress(handle_->Progress());
}

void GameStateCheckForCatalogUpdates::Begin() {
    ShowStep("检查更新");
    ShowProgress(0);
    // The disk and the network at the same time.
    news_.reset();
    handle_ = engine::Assets::Current().Files().CheckForUpdates();
    handle_->WhenDone(engine::Bind<&GameStateCheckForCatalogUpdates::OnChecked>(this));
    AssetBundles::Instance().CheckForUpdates(
        WhileItLives<void(AssetBundles::News)>([this](AssetBundles::News news) {
            news_ = news;
            OnChecked();
        }));
}

void GameStateCheckForCatalogUpdates::OnChecked() {
    if (!handle_->Done() || !news_) return;
    if (!handle_->Succeeded() || news_ == AssetBundles::News::Unknown) {
        Fail("检查更新失败", "请检查网络");
    } else if (news_ == AssetBundles::News::None && handle_->Changed().empty()) {
        self.SetState("GAME_STATE_CHECKUNZIP");
    } else {
        self.SetState("GAME_STATE_UPDATECATALOGS", {handle_->Changed()});
    }
}

void GameStateCheckForCatalogUpdates::Update() {
    ShowProgress(handle_->Progress());
}

void GameStateUpdateCatalogs::Begin() {
    ShowStep("获取更新文件列表");
    ShowProgress(0);
    handle_ = engine::Assets::Current().Files().Update(catalogs_);
    handle_->WhenDone(WhileItLives<void()>([this, handle = handle_] {
        if (!handle->Succeeded()) return Fail("获取更新文件列表", "请重试");
        // First: a client that is ended in between would never fetch what is new.
        tolvi::FileSystem::SaveEncryptionDB(std::string(DEFINE::NEED_DOWNLOAD_AB), "need_download_ab");
        AssetBundles::Instance().Update();
        self.SetState("GAME_STATE_CHECKUNZIP");
    }));
}

void GameStateUpdateCatalogs::Update() {
    ShowProgress(handle_->Progress());
}

}  // namespace game
