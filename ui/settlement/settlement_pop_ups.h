#pragma once

#include <functional>

#include "engine/animation/figure.h"
#include "ui/battle/equipment/equipment_desc_ui.h"
#include "ui/rewards/reward_icons.h"

namespace game {

struct S2C_UserReward;

// Offers an advertisement to watch. Whoever opens the window decides what watching it earns.
class BattleAdvertisePopUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(std::function<void()> cb);

    Widget<Button> btn_close, btn_ad, btn_cancel;

  private:
    void ShowAdvertise();
    void Close() { Object().SetActive(false); }

    std::function<void()> show_cb_;
};

// The rewards of a battle, and those that were given on top.
class SettlementRewardUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const S2C_UserReward& data, const S2C_UserReward& given_data);

    Widget<engine::Figure> bg_animation;
    Widget<RewardIcons> resource_rewardIcons, items_rewardIcons;
    Widget<Button> close_button;

  private:
    // Opens the next pop-up of the settlement.
    void OnClose();
};

// The description of an item that a hero wore in the battle, in front of the result table.
class SettlementEquipmentDescUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const EquipmentLook& look);

    Widget<Button> outside_button;  // all around it
    Widget<EquipmentDescUI> equipmentDescUI;
    Widget<Button> close_button;

  private:
    void Close() { Object().SetActive(false); }
};

}  // namespace game
