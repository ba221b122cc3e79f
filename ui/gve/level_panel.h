#pragma once

#include <cstdint>
#include <string>

#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/button_pair.h"
#include "ui/base/row_pool.h"
#include "ui/gve/difficulty_reward_ui.h"
#include "ui/gve/reward_select_tip_ui.h"
#include "ui/gve/room_list_ui.h"

namespace game {

struct EndlessEnemyModel;
struct LevelInfo;

class LevelEnemyItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const EndlessEnemyModel& enemy);

    Widget<Picture> enemy_icon;
};

// The panel about the level that is chosen in the lobby: its enemies, rewards and costs, the rooms where
// players wait, and the buttons that lead there.
class GveLevelPanel : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;

    void SetLevel(int32_t level);
    int32_t Level() const { return level_; }

    // The lower half of the panel: rewards or rooms.
    enum class GVE_RIGHT_STATE { REWARD, ROOM };
    void RightState(GVE_RIGHT_STATE state);
    GVE_RIGHT_STATE rightState() const { return right_state_; }

    // Asks the lobby to open a room. For weekly levels, the lobby's panel also tells the attempts.
    Callback<void(int32_t level)> create_room;

    Widget<SceneObject> landscape_gob, boss_gob;
    Widget<Text> level_title, level_desc;
    Widget<Button> replay_button;  // battles of before
    Widget<Button> rewardbutton, roombutton;
    Widget<SceneObject> reward_gob;
    Widget<DifficultyRewardUI> difficultyRewardUI;
    Widget<Button> enemy_button;
    engine::Template<LevelEnemyItem> enemy_template;
    Widget<RoomListUI> roomListUI;
    Widget<Text> seats_text;
    Widget<SceneObject> cost_gob;
    Widget<Text> cost_text;
    Widget<MultipleReward> multipleReward;
    Widget<SceneObject> week_gob;
    Widget<Text> week_text;
    Widget<SceneObject> startbutton_gob;
    Widget<Button> creatRoomButton, quickButton;
    Widget<Button> prologue_start_button;  // alone

  private:
    void ShowLevel(const LevelInfo* info);
    void ShowCost();
    void CountRooms(const S2C_GetGveRoomList& rooms);
    void PlaceButtons();
    void OnOpenRoomList();
    void OnClickCreatRoom();
    void OnClickQucikJoinGame();
    void OnClickSinglePrologueStartBattle();
    int32_t Chapter() const;

    ButtonPair ways_in_;
    bool has_company_ = false;  // somebody waits in an open room of this level
    RowPool<LevelEnemyItem> enemies_;
    int32_t level_ = 0;
    GVE_RIGHT_STATE right_state_ = GVE_RIGHT_STATE::REWARD;
};

}  // namespace game
