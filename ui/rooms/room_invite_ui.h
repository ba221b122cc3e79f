#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "ui/base/basic_ui_screen.h"
#include "ui/lists/list_adapter.h"
#include "ui/players/player_icon_item.h"
#include "ui/ranks/pvp_rank_icon_item.h"

namespace game {

struct S2C_FriendList;
struct S2C_PVP2V2Infos;

// A player who can be invited.
struct Invitee {
    PlayerCard card;
    std::optional<int32_t> wins;  // in a team of two, where that counts; below 0: not this week
};

class RoomInviteItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void SetData(const Invitee& invitee);

    Widget<PlayerIconItem> icon_item;
    Widget<Text> friend_name, level_text;
    Widget<PvpRankIconItem> rank_icon_item;
    Widget<Text> pvp_2v2_win_num_txt;
    Widget<Button> invite_button;
    Widget<Text> state_text;  // why there is none

  private:
    void ShowState();

    PlayerCard card_;
    bool has_joined_ = false;  // the run of the week
};
using RoomGuildListItem = RoomInviteItem;
using PvpRoomInviteItem = RoomInviteItem;
using MGVERoomInviteItem = RoomInviteItem;
using MGVERoomGuildListItem = RoomInviteItem;
using TowerRoomInviteItem = RoomInviteItem;
struct RoomFriendListAdapter : ListOf<Invitee, RoomInviteItem> {};
using RoomGuildListAdapter = RoomFriendListAdapter;

// The list of players who can be invited, beside a room of any mode.
class RoomInviteUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close();

    enum Page : int { friends, playwith, recently, guild };
    void SetPage(Page page);

    Widget<Button> close_button;
    Widget<SceneObject> tabs_gob;
    Widget<Button> friend_button, recently_button, guild_button, playwith_button;
    Widget<RoomFriendListAdapter> roomFriendListAdapter;
    Widget<Text> no_friend_text;

  private:
    void Turn(int page);
    void RefreshFriend();
    void GetRecentlyFriendList(const S2C_FriendList& list);
    void OnClickGuildRole();
    void RefreshGuildList();
    void TakeTeamRecords(const S2C_PVP2V2Infos& records);
    void Fill(std::vector<PlayerCard> players);
    void Draw();

    int current_page_ = -1;
    std::vector<PlayerCard> players_;
    std::map<int32_t, int32_t> wins_;
};
using PvpRoomInviteUI = RoomInviteUI;

}  // namespace game
