#pragma once

#include <cstdint>
#include <optional>

#include "app/rooms/invitation_view.h"
#include "app/stores/question.h"
#include "app/stores/store.h"
#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"
#include "ui/players/player_icon_item.h"

namespace game {

struct S2C_PVP2V2Info;

// One of several invitations.
class InviteListItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const InviteJoinRoomData& invitation, int64_t curid);

    Widget<Button> choose_button;  // gold while it's chosen
    Widget<PlayerIconItem> icon;
    Widget<Text> invite_name, invite_text;

  private:
    int64_t id_ = 0;
};

// Lists invitations from other players. The chosen one is shown with buttons for the answer, the others below
// it.
class InvitationAllUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;
    static constexpr bool outlives_pages = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    // Opens the list, or updates it. The chosen invitation stays chosen as long as it's valid.
    void Open();
    void Close() { Object().SetActive(false); }

    Widget<PlayerIconItem> icon;
    Widget<Text> friend_name, room_name, count, time_left_text;
    Widget<engine::ProgressBar> time_left_bar;
    Widget<Button> ok_button, refuse_button;
    Widget<SceneObject> listbg_gob;
    engine::Template<InviteListItem> item_gob;

  private:
    void UpdateList();
    void ChooseJoinRoomByIndex(int32_t index);
    void ChooseJoinRoomByID(int64_t id);
    void RefreshInviteData(const InviteJoinRoomData& invitation);
    void AgreeClick();
    void RefuseClick();
    void PVP2V2Info(int64_t id, const S2C_PVP2V2Info& info);
    void OnRaidAgree();
    void OnRaidRefuse();
    // Removes an invitation, as the answer has been sent.
    static void ClearInviteList(InviteJoinRoomData invitation);

    RowPool<InviteListItem> invite_list_;
    int64_t cur_choose_id_ = -1;
    Question run_;  // how he stands in the duels of two
};

// Opens and closes the list. In a room it only opens when the player wants to see it.
struct InvitationUI {
    static void RefreshJoinRoom();
    static void OpenTips();
    static void Close();
};

// These take a single invitation and add it to the list.
struct InvitationGVEUI {
    static void Open(const S2C_InviteFriendJoinRoom& one) { Store<Invitations>().UpdateInviteGveList(one); }
};
struct InvitationMGVEUI {
    static void Open(const S2C_InviteFriendJoinRoom& one) { Store<Invitations>().UpdateInviteMGveList(one); }
};
struct InvitationPVPUI {
    static void Open(const S2C_PVPInviteFriendJoinRoom& one) {
        Store<Invitations>().UpdateInvitePvpList(one);
    }
};

// Shown in a room: tells that there are invitations, and names the oldest.
class InvitationSmallUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    // Shows or hides itself.
    void Refresh();

    Widget<Button> show_button;
    Widget<PlayerIconItem> icon;
    Widget<Text> invite_text, invite_num;
};

}  // namespace game
