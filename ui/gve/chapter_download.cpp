#include "ui/gve/chapter_download.h"

#include "app/assets/asset_bundle_download_data_manager.h"
#include "engine/core/text.h"
#include "ui/base/ui_utils.h"
#include "ui/downloads/download_center_ui.h"

namespace game {

namespace {

AssetBundleDownloadDataManager& Downloads() {
    return AssetBundleDownloadDataManager::Instance();
}

}  // namespace

std::string ChapterDownload::LabelOf(int32_t chapter) {
    return engine::Concat("gve_c_", chapter);
}

int64_t ChapterDownload::MissingSize(int32_t chapter) {
    int64_t size = 0;
    return Downloads().IsDownloadFile(LabelOf(chapter), size) ? 0 : size;
}

bool ChapterDownload::IsThereOrAsk(int32_t chapter) {
    const std::string label = LabelOf(chapter);
    int64_t size = 0;
    if (Downloads().IsDownloadFile(label, size)) return true;
    if (Downloads().GetIsDownloading(label)) {
        UIUtils::ShowTip("SYSTEM_TIPS_903");
    } else {
        DownloadPopUI::Open("SYSTEM_TIPS_901", size,
                            engine::Callback<void()>([label] { Downloads().DownloadBundle(label, label); }));
    }
    return false;
}

}  // namespace game
