#pragma once

#include "net/messages/endless_records.h"
#include "ui/endless/endless_key_room_buff_ui.h"
#include "ui/gve/gve_room_setting_ui.h"
#include "ui/rooms/room_screen.h"

namespace game {

// The settings of a room. These rooms have the names of their levels.
class EndlessRoomSettingUI final : public GVERoomSettingUI {
  public:
    void Open(const RoomView& room);
};

// The key with which the room was opened. A touch tells which burdens all players have there.
class EndlessRoomUseKeyItem final : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const S2C_EndlessGVERoomKeyInfo& key);
    void Close() { Object().SetActive(false); }

    Callback<void(const S2C_EndlessGVERoomKeyInfo& key)> chosen;

    Widget<Picture> key_icon;
    Widget<Text> key_name;
    Widget<Button> choose_button;

  private:
    S2C_EndlessGVERoomKeyInfo key_info_;
};

// The room of an endless level. Some rooms are opened with a key; where several keys are needed, scripts have
// a panel for them.
class EndlessRoomPlayerUI final : public RoomScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    Widget<Text> level_name, level_desc, best_wave_text;
    Widget<EndlessRoomUseKeyItem> endlessRoomUseKeyItem;
    Widget<EndlessKeyRoomBuffUI> endlessKeyRoomBuffUI;
    // The door that the key has opened, in front of everything.
    Widget<SceneObject> load_animator, left_leaf, right_leaf;
    // Only for rooms with several keys: who wants to come in, and the stones that the players have brought.
    ScriptButton player_apply_button{"OpenEndlessPlayerApplyUI"},
        stone_apply_button{"OpenEndlessStoneApplyUI"}, dalu_citiao_button{"OpenEndlessDaluTipsUI"};
    Widget<Button> btn_open_room_setting;  // for the leader
    Widget<EndlessRoomSettingUI> endlessRoomSettingUI;

  protected:
    void Refresh(const RoomView& room) override;

  private:
    void ShowFurthest();
    void ShowKey(const S2C_EndlessGVERoomInfo& room, bool needs_key);
    void ShowSecretRoom(const S2C_EndlessGVERoomInfo& room, bool is_secret);
    void OpenDoor();
    void LoadAnimationFinish() { load_animator.SetActive(false); }

    bool is_first_ = true;  // no record of the room has come yet
};
using EndlessRoomPlayerItem = RoomSeat;

}  // namespace game
