#pragma once

#include <cstdint>
#include <vector>

#include "net/messages/win_or_die_records.h"
#include "ui/gve/room_list_ui.h"
#include "ui/lists/paged_items.h"

namespace game {

using BSYZRoomListItem = RoomListItem;
struct BSYZRoomListAdapter : ListOf<ListedRoom, BSYZRoomListItem> {};

// The rooms in which players wait for company in a siege, page by page. A room of any level can be found by
// its number.
class BSYZRoomListUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;

    void Open(int32_t level);
    void Close() { Object().SetActive(false); }
    // Answers of the server.
    void GetRoomListFinish(const S2C_LobbyWinOrDiePageRoomInfos& page);
    void GetedFindRoom(const S2C_LobbyWinOrDieRoomInfos& found);

    Callback<void(bool has_open_room)> listed;

    Widget<engine::InputField> room_search_field;
    Widget<Button> search_button, btn_refresh;
    Widget<SceneObject> no_has_gob;
    Widget<BSYZRoomListAdapter> roomListAdapter;

  private:
    void GetRoomList(int64_t page);
    void SearchRoom();
    void OnClickRefreshRoomList() { Open(battle_level_); }
    void SetGridAdapter(const std::vector<ListedRoom>& rooms, Then then);

    int32_t battle_level_ = 1;
    PagedItems<ListedRoom> room_info_list_;
};

}  // namespace game
