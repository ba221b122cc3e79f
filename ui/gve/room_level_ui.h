#pragma once

#include <cstdint>
#include <vector>

#include "config/records/campaign.h"
#include "net/messages/gve_records.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/lists/list_adapter.h"
#include "ui/rewards/reward_icons.h"

namespace game {

// The reward for some waves of a level.
struct LevelStage {
    StageRewardInfo reward;
    bool is_received = false;
    bool is_reached = false;
};
class RoomLevelRewardItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const LevelStage& stage);

    Widget<Text> wave_text;
    Widget<RewardIcons> reward_icons;
    Widget<SceneObject> reached_gob, received_gob;
};
struct GveLevelRewardListAdapter : ListOf<LevelStage, RoomLevelRewardItem> {};
using RoomLevelRewardListAdapter = GveLevelRewardListAdapter;

// All levels for battles side by side, with the player's progress.
class RoomLevelUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const S2C_GVEInfo& gve_info, int32_t level);
    void Close() { Object().SetActive(false); }

    Widget<Button> close_button, left_button, right_button;
    Widget<Text> level_text, level_name;
    Widget<GveLevelRewardListAdapter> reward_list;

  private:
    void Take(const S2C_GVEInfo& gve_info);
    void Turn(int32_t by);
    void Draw();

    std::vector<S2C_GVELevelInfo> level_infos_;
    int32_t current_level_ = 1;
};

// A level to choose. All of them hear which one is chosen.
class RoomLevelSelectItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t level);

    Widget<Button> choose_button;  // gold while it's chosen
    Widget<Text> level_text, level_name;
    Widget<SceneObject> lock_gob;

  private:
    void ShowChoice(int32_t level);

    int32_t level_ = 0, choose_level_ = 0;
};
using RoomDiffcultItem = RoomLevelSelectItem;
using RoomLevelItem = RoomLevelSelectItem;
using RoomLevelIconItem = RoomLevelSelectItem;
using GVEChooseLevelItem = RoomLevelSelectItem;
struct GveBattleLevelBasicListAdapter : ListOf<int32_t, RoomLevelSelectItem> {};
using CreateRoomDiffcultListAdapter = GveBattleLevelBasicListAdapter;
using CreatRoomLevelListAdapter = GveBattleLevelBasicListAdapter;
using GVEChooseLevelListAdapter = GveBattleLevelBasicListAdapter;
using GveBattleLevelBigBasicListAdapter = GveBattleLevelBasicListAdapter;
using RoomLevelListAdapter = GveBattleLevelBasicListAdapter;

}  // namespace game
