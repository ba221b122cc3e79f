#pragma once

#include <algorithm>
#include <functional>
#include <string_view>
#include <vector>

#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/run_in_battle.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "tests/app/road/client_test.h"
#include "tests/support/guest.h"
#include "ui/battle/battle_stage.h"

namespace game {

// A client that meets a guest.
class TogetherTest : public ClientTest {
  protected:
    ~TogetherTest() override { CloseClient(); }
    // In the middle of a battle, perhaps: its thread ends with the process.
    static void CloseClient() { BattleSyncFrameManager::Instance().Stop(); }
    // In the hall.
    void Enter() {
        Start();
        ASSERT_EQ(Play(), "");
        ASSERT_TRUE(Settle());
    }
    // The client's own way, until it is there. `meanwhile` happens in each frame.
    bool GoOn(
        std::string_view state, const std::function<void()>& meanwhile = [] {}) {
        return Await([&] {
            if (IsThere(state)) return true;
            meanwhile();
            if (MayMove(state)) MakeMove(state);
            return false;
        });
    }
    // The leader of their room presses "start", and wins at once: `begun` is what the guest hears of it,
    // `ready` his answer.
    template <class Begun, class Ready>
    void WinTogether(Guest& guest, const Widget<Button>& start, GameMode mode, const Begun& begun,
                     const Ready& ready) {
        Servers().Service().rooms.relay.speed = 60;
        Touch(start);
        bool has_begun = false;
        ASSERT_TRUE(Await([&] {
            const std::vector<int32_t> told = guest.Listen();
            return has_begun |= std::ranges::count(told, begun.id) > 0;
        }));
        guest.Ask(ready);
        ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_PLAYING"); }));
        BattleStage::Instance().Clear();
        RunInBattle([mode] { BaseGameDataInBattleManager::Of(mode)->Gameover(true); });
    }
};

}  // namespace game
