#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "config/constants/game_mode.h"
#include "engine/ui/input_field.h"
#include "net/messages/endless_records.h"
#include "net/messages/rooms_records.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/lists/list_adapter.h"
#include "ui/players/player_icon_item.h"

namespace game {

// A seat of a listed room: its player, and whether he's ready.
class RoomListSeat : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const S2C_LobbyRoomMember* member);

    Widget<SceneObject> player_empty;
    Widget<PlayerIconItem> player_item;
    Widget<SceneObject> readyimg;
};

struct ListedRoom {
    S2C_LobbyRoomInfo room;
    GameMode mode = GameMode::gve;
    bool is_elsewhere = false;                     // in another level than the rest
    std::optional<S2C_EndlessGVERoomKeyInfo> key;  // the key with which the room was opened
};

// A room that waits for more players. Its leader sits at the left.
class RoomListItem : public BasicUIScreen {
  public:
    static constexpr size_t most = 4;  // seats

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const ListedRoom& listed);

    std::vector<Widget<RoomListSeat>> seats{most};
    Widget<Text> room_name, room_id_text, count_text;
    Widget<SceneObject> lock_gob;
    Widget<SceneObject> assistbg;  // for players who are new to the game
    Widget<SceneObject> interval_gob, speed_gob;
    Widget<Button> join_button;

  private:
    void JoinRoom();

    ListedRoom listed_;
};
using RoomItem = RoomListItem;
using MGVERoomListItem = RoomListItem;
struct GVERoomGridAdapter : ListOf<ListedRoom, RoomListItem> {};
using MGveRoomListAdapter = GVERoomGridAdapter;
using RoomListAdapter = GVERoomGridAdapter;

enum class ROOMLIST_SELECTTYPE : int32_t { NONE = 0, CALL = 1, GUILD = 2, FRIEND = 3 };

// The rooms in which players wait for company in a level, fuller ones first. A room of any level can be found
// by its number. Modes whose rooms have other records derive from this list.
class RoomListUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void InitData(int32_t level, int32_t chapter, bool ishave_endless);
    void MGveInitData(int32_t level);
    void SetSelectType(ROOMLIST_SELECTTYPE type);
    ROOMLIST_SELECTTYPE SelectType() const { return roomlist_type_; }
    // The server's answer.
    void GetRoomListFinish(const S2C_GetGveRoomList& rooms);
    // Whether it asks only for rooms of a kind, or for one by its number: when none of them is open, others
    // may be.
    bool AsksForSome() const { return Visible() && asks_for_some_; }

    Widget<Button> call_button, friend_button, guild_button;
    Widget<engine::InputField> room_id_input;
    Widget<Button> find_button;
    Widget<GVERoomGridAdapter> room_list;
    Widget<SceneObject> no_room_gob;

  protected:
    void Begin(GameMode mode, int32_t level, int32_t chapter, bool have_endless);
    // Shows the rooms, unless the answer comes too late.
    void Take(int32_t list_type, std::vector<ListedRoom> rooms);

    virtual void Ask(const C2S_GetRoomList& wanted) const;
    virtual void AskForOne(int32_t room) const;
    virtual void Fill(std::vector<ListedRoom> rooms);

    int32_t current_level_ = 0;

  private:
    void GetRoomList();
    void FindRoom();
    void Show(std::vector<ListedRoom> rooms);

    GameMode game_mode_ = GameMode::gve;
    int32_t current_chapter_ = 0;
    bool have_endless_ = false;
    ROOMLIST_SELECTTYPE roomlist_type_ = ROOMLIST_SELECTTYPE::NONE;
    bool asks_for_some_ = false;
};
using RoomUI = RoomListUI;
using MGVERoomListUI = RoomListUI;
using RoomSimpleUI = RoomListUI;

}  // namespace game
