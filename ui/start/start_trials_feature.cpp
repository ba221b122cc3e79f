// For --screen: what is seen while the game loads, and of a new client.
#include "app/feature.h"
#include "app/stores/player/game_notice_manager.h"
#include "ui/start/battle_place.h"
#include "ui/start/download_apk_ui.h"
#include "ui/start/loading_screens.h"

namespace game {

namespace {

void ShowLoading(LogoStateUI& screen) {
    screen.SetPlace(
        {.level = "雾岭关", .mode = "守护远征", .note = "守住关门，撑过 30 波", .landscape = "backdrop/gve"});
    screen.SetLoadData(2, {});
    screen.SetProgress(0.68f);
}
// The address is one where nobody answers, so the download fails.
void ShowNewClient(DownloadApkUI& screen) {
    GameNoticeManager& notices = GameNoticeManager::Instance();
    notices.all_note_menu_list = {{.title = "新的石环", .id = 1, .resource_load_display = true}};
    notices.AddNotice({.id = 1, .content = "雾岭的石环又亮了起来，敌人正沿着旧路赶来。"});
    screen.Open("http://127.0.0.1:1/client.deb", {}, {});
}

constexpr TrialRow trials[] = {
    Trial<LogoStateUI, ShowLoading>("test/loading"),
    Trial<DownloadApkUI, ShowNewClient>("test/new_client"),
};

}  // namespace

namespace features {
extern const Feature start_trials{.trials = trials};
}

}  // namespace game
