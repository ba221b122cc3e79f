// For --screen: what can be downloaded, and what can be cleaned up.
#include "app/feature.h"
#include "ui/downloads/clean_up_ui.h"
#include "ui/downloads/download_center_ui.h"

namespace game {

namespace {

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
extern const Feature downloads_trials{.trials = trials};
}

}  // namespace game
