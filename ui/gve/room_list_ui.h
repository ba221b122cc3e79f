#pragma once

#include <cstdint>
#include <vector>

#include "engine/templates/fields.h"
#include "net/messages/rooms.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/lists/list_adapter.h"
#include "ui/players/player_icon_item.h"

namespace game {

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

// The rooms in which somebody waits for company in a level. Fuller ones come first.
class RoomListUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void InitData(int32_t level, int32_t chapter, bool ishave_endless);

    Widget<GVERoomGridAdapter> room_list;
    Widget<SceneObject> no_room_gob;

  private:
    void AskForRooms();
    void TakeRooms(const S2C_GetGveRoomList& rooms);
    void Show(std::vector<S2C_LobbyRoomInfo> rooms);

    int32_t level_ = 0, chapter_ = 0;
    bool have_endless_ = false;
};

}  // namespace game
