#pragma once

#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"
#include "engine/templates/view_template.h"
#include "tests/ui/screen_test.h"
#include "ui/battle/raid/raid_trial.h"

namespace game {

// Screens of a raid that nobody fights (RaidTrial).
class RaidScreenTest : public ScreenTest {
  protected:
    RaidScreenTest(int32_t level, int32_t phase) {
        BattleUserDBManager::Instance().current_session_id = own;
        RaidTrial::Begin(level, phase);
    }
    ~RaidScreenTest() override { TimeUtils::SetCurrentTimeIndex(0); }

    template <class Screen>
    Screen& Make() {
        return engine::MakeView<Screen>(SceneObject::Make("screen", root));
    }

    static constexpr int32_t own = 812;
};

}  // namespace game
