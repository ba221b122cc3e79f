#include "ui/battle/bsyz/siege_signs_ui.h"

#include <algorithm>

#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/wave_maker.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(SiegeSignsUI, sides);

void SiegeSignsUI::OnShow() {
    BasicUIScreen::OnShow();
    sides_.clear();
    const BattleConfigManager& config = BattleConfigManager::Instance();
    for (int32_t wave = 1; wave <= config.GetWavesLength(); ++wave)
        sides_.push_back(config.GetDoorsOfWave(wave));
}

void SiegeSignsUI::OnStep() {
    constexpr int32_t ahead = 150;  // frames
    const WaveMaker* waves = WaveMaker::Of(BattleUserDBManager::Instance().userDB.current_game_mode);
    if (!waves) return;
    const auto starts = waves->wave_starts.Get();
    const auto next =
        std::upper_bound(starts->begin(), starts->end(), TimeUtils::GetCurrentTimeIndex() + ahead);
    const auto wave = static_cast<size_t>(std::max<int64_t>(next - starts->begin(), 1) - 1);
    for (size_t side = 0; side < sides.size(); ++side)
        sides[side].SetActive(wave < sides_.size() && sides_[wave].contains(static_cast<int32_t>(side)));
}

}  // namespace game
