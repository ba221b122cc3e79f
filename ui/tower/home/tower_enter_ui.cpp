#include "ui/tower/home/tower_enter_ui.h"

#include <string>

#include "app/assets/asset_bundle_download_data_manager.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"
#include "ui/tower/tower_ui_events.h"

namespace game {

FIELDS(TowerEnterUI, In(rank_gob, rankUI), downloadButton, btn_enter);

namespace {

const std::string needed = "tower";  // the entry of downloads

AssetBundleDownloadDataManager& Downloads() {
    return AssetBundleDownloadDataManager::Instance();
}

}  // namespace

void TowerEnterUI::OnShow() {
    TowerScreen::OnShow();
    Listen(btn_enter, Bind<&TowerEnterUI::Enter>(this));
    Listen(EVENT_DEFINE::TOWER_OPEN_ENTERUI, Bind<&TowerEnterUI::Open>(this));
    Listen(EVENT_DEFINE::TOWER_CLOSE_ENTERUI, Bind<&TowerEnterUI::Close>(this));
    CheckDownload();
}

void TowerEnterUI::CheckDownload() {
    const bool is_there = Downloads().IsDownloadFile(needed, missing_size_);
    downloadButton.SetActive(!is_there);
    if (is_there) return;
    const auto recheck = Bind<&TowerEnterUI::CheckDownload>(this);
    downloadButton->SetData(
        needed, needed, missing_size_,
        engine::Callback<void(const std::string&)>([recheck](const std::string&) { recheck(); }));
}

// Enters the tower if its data is on the device, or else offers to download it. Closing the scripts' pages is
// all that is needed here: the scripts do the rest.
void TowerEnterUI::Enter() {
    if (Downloads().IsDownloadFile(needed, missing_size_)) {
        YVKBridgeManager::Instance().CloseAllUI();
    } else if (Downloads().GetIsDownloading(needed)) {
        UIUtils::ShowTip("SYSTEM_TIPS_903");
    } else {
        DownloadPopUI::Open("SYSTEM_TIPS_1011", missing_size_,
                            engine::Callback<void()>([] { Downloads().DownloadBundle(needed, needed); }));
    }
}

}  // namespace game
