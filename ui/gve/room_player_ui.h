#pragma once

#include "ui/gve/difficulty_reward_ui.h"
#include "ui/gve/gve_room_setting_ui.h"
#include "ui/gve/recommended_team.h"
#include "ui/gve/reward_select_tip_ui.h"
#include "ui/lists/list_adapter.h"
#include "ui/rooms/room_screen.h"

namespace game {

// What a hard level demands, a line for each condition.
struct RoomHallModel {
    std::string title;  // text key
};
class RoomHallConditionItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const RoomHallModel& model);

    Widget<Text> condition_text;
};
struct RoomHallConditionListAdapter : ListOf<RoomHallModel, RoomHallConditionItem> {};

// The room for battles side by side, which also tells what a victory costs.
class RoomPlayerUI final : public RoomScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<SceneObject> current_energy_gob;
    Widget<Text> current_energy_text;
    Widget<Button> buy_power_button;
    Widget<Text> level_name, seats_text, cost_energy_text;
    Widget<MultipleReward> multipleReward;
    Widget<LevelRewardItem> victoryReward;
    Widget<RoomHallConditionListAdapter> hall_list;
    Widget<SceneObject> week_challenge_gob;
    Widget<Text> week_challenge_count_text;
    Widget<SceneObject> newroomtips_bg;    // seen when the leader is a new player
    Widget<Text> newroomtips_reward;       // for helping him
    Widget<Button> btn_open_room_setting;  // for the leader
    Widget<GVERoomSettingUI> roomSettingUI;

  protected:
    void Refresh(const RoomView& room) override;

  private:
    void SetEnergy();
    void ShowHelp(const RoomView& room);

    RecommendedTeam recommended_;
    int32_t new_room_ = 0;  // the room of a new player that the hint was shown for; 0: none
};

}  // namespace game
