#pragma once

#include <cstdint>

#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"
#include "ui/gve/creat_room_ui.h"
#include "ui/gve/room_list_ui.h"

namespace game {

struct LevelInfo;

class GveLevelItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void OnShow() override;

    void SetData(const LevelInfo& level, bool is_chosen, const Callback<void(int32_t level)>& choose);

    Widget<Button> level_button;
    Widget<Text> level_name, level_note;
    Widget<SceneObject> passed_gob, locked_gob;

  private:
    int32_t level_ = 0;
    Callback<void(int32_t level)> choose_;
};

// Where players who fight side by side choose a level, and open a room for it or find another one's.
class GveMainUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void Open();
    void Close() { Object().SetActive(false); }
    int32_t Level() const { return level_; }

    Widget<Button> close_button;  // its state leads back
    Widget<Text> energy_text;
    Widget<Button> buy_power_button;
    Widget<SceneObject> levels_gob;
    engine::Template<GveLevelItem> level_template;
    Widget<Text> level_title, level_chapter, seats_text, cost_text;
    Widget<RoomListUI> roomListUI;
    Widget<Button> creatRoomButton, quickButton;
    Widget<CreatRoomUI> creatRoomUI;

  private:
    void ShowLevels();
    void Choose(int32_t level);
    void CreateRoom();
    void QuickJoin();
    void SetEnergy();

    RowPool<GveLevelItem> levels_;
    int32_t level_ = 0;
};

}  // namespace game
