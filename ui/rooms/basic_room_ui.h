#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "app/rooms/room_call.h"
#include "app/rooms/room_rules.h"
#include "app/rooms/room_view.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/chat/chat_main_small_ui.h"
#include "ui/rooms/invitation_ui.h"
#include "ui/rooms/monster_adjust_ui.h"
#include "ui/rooms/room_invite_ui.h"
#include "ui/rooms/room_reminder.h"
#include "ui/rooms/room_seat.h"
#include "ui/rooms/room_voice_buttons.h"

namespace game {

struct S2C_SyncVoiceStates;

// The room of any mode: its players, who is ready, and the button that starts the battle. It's the largest
// part of a RoomScreen.
class BasicRoomUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;
    void OnStep() override;

    void Open(const RoomRules& rules);
    void Close() { Object().SetActive(false); }
    // Called with each record of the room; `delay` for the first one.
    void UpdatePlayerUI(const RoomView& room, bool delay);
    void OnSyncVoiceStates(const S2C_SyncVoiceStates& states);

    // For rooms with more seats than fit on the screen: shows them from this one on.
    void ShowSeatsFrom(size_t first);

    const RoomView& Room() const { return room_; }
    bool player_self_is_leader() const;
    // The seat of a player; absent when it isn't shown.
    Widget<RoomSeat> GetPlayerItemBySessionId(int32_t session_id) const;

    Widget<SceneObject> landscape_gob, level_gob;  // the level's land, behind everything and in a frame
    Widget<Button> quit_button;
    Widget<Text> room_name, room_chapter;
    Widget<SceneObject> roomid_bg_gob, lock_room_gob;
    Widget<Text> room_id;
    std::vector<Widget<RoomSeat>> seats{RoomSeat::most};
    // Members see one of the first two buttons, the leader the third. When the leader has made the battle
    // shorter, the second row replaces the first.
    Widget<Button> ready_button, cancel_ready_button, start_game_button;
    Widget<Button> ready_button_speed, cancel_ready_button_speed, start_game_button_speed;
    Widget<Text> start_note;  // names the players who aren't ready
    Widget<RoomVoiceButtons> voiceButtons;
    Widget<Button> prepare_for_war_button;
    Widget<Button> invitation_button;
    Widget<Text> cd_text;                // until he may call again
    Widget<SceneObject> object_channel;  // the leader chooses whom he invites, if he has a guild
    Widget<Button> btn_channel_world, btn_channel_guild, btn_close_channel_guild;
    Widget<SceneObject> nostart_gob;
    Widget<Text> nostart_time_text, nostart_tips_text;  // until somebody has to leave
    Widget<Button> btn_open_monster_adjust;             // for the leader
    Widget<SceneObject> monster_interval_active_gob, monster_speed_active_gob;
    Widget<MonsterAdjustUI> monsterAdjustUI;
    Widget<Button> btn_open_friend;                     // in the place of the next one
    Widget<ChatCreatRoomSmallUI> chatCreatRoomSmallUI;  // where the panel with others isn't open
    Widget<RoomInviteUI> inviteUI;
    Widget<InvitationSmallUI> invitationSmallUI;

  private:
    void ShowSeats(bool delay);
    void PlayerReady(bool is_ready);
    void StartBattle();
    void StartBattleMessage();
    void QuitRoom();
    void OpenInviteeChannel();
    void Invitee(CallChannel channel);
    void Remind();
    void RefreshMonsterAdjustState();
    void OpenFriend();
    void ShowInviteButton();
    bool HasCall() const;  // has the button
    bool CanCall() const;  // it works for him
    void ShowStart(const RoomView& room);
    bool CanStart() const;
    void LetStart(bool can_start);
    void UpdateQuitTips();

    const RoomRules* rules_ = nullptr;
    RoomView room_;
    size_t first_seat_ = 0;                  // the first one that is shown
    std::map<int32_t, int32_t> mic_states_;  // by player
    RoomReminder reminder_;
};

}  // namespace game
