#pragma once

#include <cstdint>
#include <vector>

#include "ui/gve/room_list_ui.h"

namespace game {

struct S2C_GetEGveRoomList;

// A row of the list that also shows the key of the room. A touch on the key tells which burdens all players
// have there.
class EndlessRoomListItem final : public RoomListItem {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const ListedRoom& listed);

    Widget<SceneObject> use_key_gob;
    Widget<Button> key_info_button;

  private:
    void KeyRoomInfoClick() const;

    std::optional<S2C_EndlessGVERoomKeyInfo> key_;
};
using EndlessRoomInfoData = ListedRoom;
struct EndlessRoomGridAdapter : ListOf<EndlessRoomInfoData, EndlessRoomListItem> {};

// The rooms of an endless level. Other screens choose which kind is listed, with SetSelectType: the place at
// the upper left, 300 wide and 44 high, is free for their buttons.
class EndlessRoomListUI final : public RoomListUI {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void InitData(int32_t level, int32_t chapter, bool ishave_endless);
    void Open(int32_t level, int32_t chapter);
    void Close() { Object().SetActive(false); }
    // The answer of the server.
    void GetRoomListFinish(const S2C_GetEGveRoomList& rooms);
    // Joins any room of the level that has a free place.
    void QucikJoinGame() const;

    Widget<EndlessRoomGridAdapter> endless_room_list;

  protected:
    void Ask(const C2S_GetRoomList& wanted) const override;
    void AskForOne(int32_t room) const override;
    void Fill(std::vector<ListedRoom> rooms) override;
};

}  // namespace game
