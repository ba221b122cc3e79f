#pragma once

#include <cstdint>

#include "base/singleton.h"

namespace game {

// What a tutorial lets the player do and see in a battle: everything, while none is running. Whoever shows or
// does one of these things asks here; the player's own settings stay as they are.
struct OpenGates {
    bool isCanShowRubbish = true;         // shows while a hero or an item is pulled
    bool isCanBackPack_ClickInfo = true;  // opens from a hero on the bench
    bool isCanOnClickEquip = true;        // open from an item of the backpack
    bool isCanChanllengeShow = true;      // tells that a boss can be challenged
    bool isShow_LimitTips = true;         // warn of too many enemies
    bool auto_merge = true;               // heroes merge by themselves, if the player wants that
};
struct TutorialGates : OpenGates, tolvi::Singleton<TutorialGates> {
    void Reset() { static_cast<OpenGates&>(*this) = {}; }
    // All that he could do beside a step.
    void SetControl(bool is_his) {
        isCanShowRubbish = isCanBackPack_ClickInfo = isCanOnClickEquip = isCanChanllengeShow = is_his;
    }

    bool MayPlace(int32_t pad) const;
    // MayTouch and MayWear may end a step, so ask only when the player lets go.
    bool MayTouch(int32_t hero_smid);
    bool MayWear(int32_t hero_smid);
};

}  // namespace game
