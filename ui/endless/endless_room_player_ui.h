#pragma once

#include "net/messages/endless.h"
#include "ui/endless/endless_key_room_buff_ui.h"
#include "ui/gve/gve_room_setting_ui.h"
#include "ui/rooms/room_screen.h"

namespace game {

// Who may come in. These rooms are called like their levels.
class EndlessRoomSettingUI final : public GVERoomSettingUI {
  public:
    void Open(const RoomView& room);
};

// The key that a room was opened with. Pressed, it tells what that puts upon all who are there.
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

// The room of those who see how many waves they stand. Some are opened with a key; where it takes several,
// the scripts have a panel for them.
class EndlessRoomPlayerUI final : public RoomScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    Widget<Text> level_name, level_desc, best_wave_text;
    Widget<EndlessRoomUseKeyItem> endlessRoomUseKeyItem;
    Widget<EndlessKeyRoomBuffUI> endlessKeyRoomBuffUI;
    // The door that its key has opened, before all of it.
    Widget<SceneObject> load_animator, left_leaf, right_leaf;
    // Of rooms with several keys: who wants to come in, and what they have brought.
    Widget<Button> player_apply_button, stone_apply_button, dalu_citiao_button;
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

    bool is_first_ = true;  // its first record since the player has come
};
using EndlessRoomPlayerItem = RoomSeat;

}  // namespace game
