#pragma once

#include "ui/battle/bench/bench_battle_ui.h"

namespace game::EVENT_DEFINE {

EVENT(STORYDIALOGUE_SET_FRAME_RATE, int32_t)  // how fast the battle runs now: 1 or 2

}  // namespace game::EVENT_DEFINE

namespace game {

// A bench whose buttons for the colours stay open.
class StoryBenchList final : public BenchList {};
using StoryHerosBasicListAdapter = StoryBenchList;

// The hud of a story battle: the enemies who are still to come, the land from above, and what the level
// brings.
class StoryBattleUI final : public BenchBattleUI {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    Widget<class StoryEnemyBarUI> storyEnemyBarUI;
    Widget<StoryBenchList> storyHerosBasicListAdapter;
    Widget<class StoryBattleSmallMapUI> smallmapUI;
    Widget<class StoryBattleMapUI> mapUI;
    Widget<Button> button_open_smallmap;
    Widget<Button> btn_next_reward;

  protected:
    void OnBegin() override;
    // Only works for players who have a card for it.
    void SetSpeed(int32_t speed) override;

  private:
    void OnOpenMap();
    void OnOpenSmallMap();
    void OnCloseSmallMap();
    static void OpenNextReward();

    bool is_map_aside_ = false;
};

}  // namespace game
