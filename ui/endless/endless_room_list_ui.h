#pragma once

#include <cstdint>
#include <vector>

#include "ui/gve/room_list_ui.h"

namespace game {

struct S2C_GetEGveRoomList;

// As in other lists, and which key opens the way. Pressed, it tells what that brings upon all who come in.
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

// The rooms of a level without an end. Which kind of them is listed is chosen around it, with SetSelectType:
// the place at its upper left, 300 wide and 44 high, is free for that.
class EndlessRoomListUI final : public RoomListUI {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void InitData(int32_t level, int32_t chapter, bool ishave_endless);
    void Open(int32_t level, int32_t chapter);
    void Close() { Object().SetActive(false); }
    // What the server tells.
    void GetRoomListFinish(const S2C_GetEGveRoomList& rooms);
    // Into any room of the level that has a place.
    void QucikJoinGame() const;

    Widget<EndlessRoomGridAdapter> endless_room_list;

  protected:
    void Ask(const C2S_GetRoomList& wanted) const override;
    void AskForOne(int32_t room) const override;
    void Fill(std::vector<ListedRoom> rooms) override;
};

}  // namespace game
