#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <utility>

#include "app/rooms/room_rules.h"
#include "app/rooms/room_view.h"
#include "engine/ui/graphic.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/players/player_icon_item.h"
#include "ui/players/title_icon_item.h"
#include "ui/team_preparation/skills/pet_skill_select_ui.h"

namespace game {

// The frame of a seat. Its colour tells whether the player is ready.
class SeatFrame final : public engine::Graphic {
  public:
    void SetColor(const engine::Color& color) {
        if (std::exchange(color_, color) != color) Repaint();
    }

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    engine::Color color_;
};

// A seat in a room of any mode: its player, whether he's ready, and the leader's buttons.
class RoomSeat : public BasicUIScreen {
  public:
    static constexpr size_t most = 4;  // seen at once: those that people can change to

    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;

    // Shows a seat of the room, which may be empty. `delay`: the title of a player who was there before
    // appears a little later.
    void SetData(const RoomRules& rules, const RoomView& room, size_t seat, bool delay);
    int32_t player_session_id() const { return player_session_id_; }
    // 0: neither talks nor listens; 1: talks; 2: only listens.
    void SetMicState(int32_t state);

    // Set by the room: opens the list of players who can be invited. Without it an empty seat has no button.
    Callback<void()> invite;
    // Set by rooms in which players choose their seats: moves the player here.
    Callback<void(int32_t)> sit;

    Widget<SceneObject> no_body, has_body;
    Widget<Button> invite_button, sit_button;  // the player moves here
    Widget<Text> no_body_text, no_body_note;   // how somebody gets there
    Widget<SceneObject> portrait_gob;          // where that is seen
    Widget<SceneObject> player_portrait;       // visiting card of the player
    Widget<SeatFrame> frame;
    Widget<PlayerIconItem> player_icon;
    Widget<Text> player_name;
    Widget<TitleIconItem> title_item;
    Widget<SceneObject> room_leader, is_me, speaker_gob, mic_gob;
    Widget<SceneObject> resvip_gob, advip_gob;  // cards that bring him more
    Widget<SceneObject> room_effect_gob;        // effect that he wears in rooms
    Widget<SceneObject> guild_gob;
    Widget<Text> guild_name_text, guild_buff_desc;
    Widget<Button> guild_append;      // tells about it
    Widget<PetSkillItem> skill_item;  // skill that he brings along
    Widget<Button> skill_button;      // the player's own seat: another one
    Widget<SceneObject> pet_gob;
    Widget<Picture> pet_icon;
    Widget<SceneObject> readyed, no_ready;
    Widget<Text> no_ready_text;
    Widget<Button> kick_up_button, transfer_room_leader, add_friend_button, btn_open_change;
    Widget<SceneObject> obj_change;
    Widget<Button> btn_close_change;
    std::array<Widget<Button>, most> btn_change_index;

  private:
    void NoBody(const RoomRules& rules, const RoomView& room);
    void ShowPlayer(const RoomView& room, const RoomMemberView& member);
    void ShowGuild(const RoomView& room, const RoomMemberView& member);
    void SetTitleEffect(const Ornaments& ornaments, bool delay);
    void SetRoomEffect(const Ornaments& ornaments);
    void ClearOrnament() { SetRoomEffect({}); }
    void ShowFriend();
    void AddFriend();
    void TransferLeader();
    void ChangeIndex(size_t to);

    const RoomRules* rules_ = nullptr;
    size_t seat_ = 0;
    int32_t player_session_id_ = 0;  // 0: nobody
    int32_t title_id_ = 0;
    int32_t Ornament_id_ = 0;  // of the effect; 0: none
};
using RoomPlayerItem = RoomSeat;
using MGVERoomPlayerItem = RoomSeat;

}  // namespace game
