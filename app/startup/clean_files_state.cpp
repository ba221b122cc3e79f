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
    FindDutyFiles(engine::Bind<&GameStateCleanFiles::Clean>(this));
}

void GameStateCleanFiles::Clean(const DutyFiles& duty_files) {
    total_clean_count_ = duty_files.files.size();
    if (total_clean_count_ == 0) return game.documents.GotoGameStateLogo();
    current_clean_count_ = DeleteDutyFiles(duty_files);
}

void GameStateCleanFiles::Update() {
    if (total_clean_count_ == 0) return;
    ShowStep(" 清理缓存垃圾中...");
    const size_t cleaned = *current_clean_count_;
    ShowProgress(static_cast<float>(cleaned) / static_cast<float>(total_clean_count_));
    if (cleaned < total_clean_count_) return;
    total_clean_count_ = 0;
    game.documents.GotoGameStateLogo();
}

}  // namespace game
