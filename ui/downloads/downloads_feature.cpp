#include "app/feature.h"
#include "ui/downloads/clean_up_ui.h"
#include "ui/downloads/download_center_ui.h"

namespace game {

namespace {

constexpr HallScreenRow screens[] = {
    HallScreen<DownloadCenterUI>("mainui/download_zi_yuan_xia_zai", "downloadCenterUIRoot"),
    HallScreen<CleanUpUI>("mainui/clean_up", "cleanUpUIRoot"),
    HallScreen<DownloadExpandAllUI>("ui/download_expand_all", "downloadExpandAllUI"),
    HallScreen<DownloadNetWorkTipsUI>("mainui/download_network_tips", "downloadNetWorkTipsUI"),
};

}  // namespace

namespace features {
extern const Feature downloads{.screens = screens};
}

}  // namespace game
