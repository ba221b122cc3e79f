#include "app/startup/clean_files_state.h"

#include "app/game.h"
#include "config/constants/define.h"
#include "engine/io/preferences.h"

namespace game {

void GameStateCleanFiles::Begin() {
    ShowStep(" 检查游戏缓存垃圾中,请稍后...");
    ShowProgress(0);
    engine::Preferences& preferences = engine::Preferences::Shared();
    preferences.SetInt(DEFINE::CLINET_VERSION_KEY, DEFINE::CLIENT_VERSION);
    preferences.SetText(DEFINE::AB_VERSION_KEY, DEFINE::CURRENT_AB_VERSION.Get());
    preferences.Save();
    game.documents.GotoGameStateLogo();
}

}  // namespace game
