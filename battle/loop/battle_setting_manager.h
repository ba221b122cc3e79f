#pragma once

#include <atomic>
#include <cstdint>

#include "base/singleton.h"

namespace game {

// What the player wants to see of battles. None of it is shown while a battle does not run live.
class BattleSettingManager : public tolvi::Singleton<BattleSettingManager> {
  public:
    std::atomic<int32_t> is_has_damage_tips{1};
    std::atomic<int32_t> effect_level{2};  // 0 none
    std::atomic<int32_t> is_alliance_message{1};

    bool GetIsHasEffect() const { return IsLive() && effect_level > 0; }
    int32_t GetIsHasDamageTip() const { return IsLive() ? is_has_damage_tips.load() : 0; }
    // Also while nothing is shown, for the settings screen.
    int32_t GetSettingIsHasDamageTip() const { return is_has_damage_tips; }
    bool GetIsAllianceMessage() const { return IsLive() && is_alliance_message > 0; }

  private:
    static bool IsLive();
};

}  // namespace game
