#pragma once

#include <cstdint>

#include "ui/gve/difficulty_reward_ui.h"

namespace game {

// Rewards for damage to the last boss of a level: those for the first time, and those for each time.
class GVEFinalDamageAwardUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t gve_level);
    void OnClose() { Object().SetActive(false); }

    Widget<Button> first_button, usual_button;
    Widget<LevelRewardListAdapter> reward_list;
    Widget<Button> btn_close;

  private:
    void Refresh(int index);

    int32_t gve_level_ = 0;
};

}  // namespace game
