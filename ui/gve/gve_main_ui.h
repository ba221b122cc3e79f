#pragma once

#include <cstdint>
#include <vector>

#include "engine/templates/fields.h"
#include "net/messages/rooms.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"
#include "ui/base/text_dialog.h"
#include "ui/gve/creat_room_ui.h"
#include "ui/lists/list_adapter.h"
#include "ui/players/player_icon_item.h"

namespace game {

struct LevelInfo;

// A room that waits for more players.
class RoomListItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const S2C_LobbyRoomInfo& room);

    Widget<PlayerIconItem> leader_icon;
    Widget<Text> leader_name, room_id_text, count_text;
    Widget<SceneObject> lock_gob;
    Widget<Button> join_button;

  private:
    void JoinRoom();

    S2C_LobbyRoomInfo room_;
};
struct GVERoomGridAdapter : ListOf<S2C_LobbyRoomInfo, RoomListItem> {};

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
    Widget<GVERoomGridAdapter> room_list;
    Widget<SceneObject> no_room_gob;
    Widget<Button> creatRoomButton, quickButton;
    Widget<CreatRoomUI> creatRoomUI;

  private:
    void ShowLevels();
    void Choose(int32_t level);
    void AskForRooms();
    void TakeRooms(const S2C_GetGveRoomList& rooms);
    void CreateRoom();
    void QuickJoin();
    void SetEnergy();

    RowPool<GveLevelItem> levels_;
    int32_t level_ = 0;
    std::vector<S2C_LobbyRoomInfo> rooms_;
};

}  // namespace game
