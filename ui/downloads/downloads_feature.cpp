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

template <class Screen>
void OpenScreen(Screen& screen) {
    screen.Open();
}
void ShowPacks(DownloadCenterUI& screen) {
    screen.Open();
    FillLater(screen.download_item_list, [&screen] {
        std::vector<ListedDownload> packs = {{"landscapes", DownloadState::download},
                                             {"heroes", DownloadState::wait}};
        for (const char* label : {"icons", "sounds", "music", "enemies", "image"})
            packs.push_back({label, DownloadState::top});
        screen.download_item_list->SetData(packs);
    });
}
void ShowMobileData(DownloadNetWorkTipsUI& screen) {
    screen.Open(300'000'000, {});
}
constexpr TrialRow trials[] = {
    Trial<DownloadNetWorkTipsUI, ShowMobileData>("test/download_network"),
    Trial<DownloadCenterUI, ShowPacks>("test/downloads"),
    Trial<DownloadExpandAllUI, OpenScreen<DownloadExpandAllUI>>("test/download_all"),
    Trial<AutoCheckUI, OpenScreen<AutoCheckUI>>("test/auto_check"),
    Trial<CleanUpUI, OpenScreen<CleanUpUI>>("test/clean_up"),
};

}  // namespace

namespace features {
extern const Feature downloads{.screens = screens, .trials = trials};
}

}  // namespace game
