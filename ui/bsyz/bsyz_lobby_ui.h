#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/core/callback.h"
#include "ui/base/button_pair.h"
#include "ui/battle/field/field_view.h"
#include "ui/bsyz/bsyz_room_list_ui.h"
#include "ui/rewards/reward_icons.h"
#include "ui/rooms/room_doors.h"

namespace game {

// The player chooses one of three sieges, each harder than the one before.
class BSYZDifficultUI : public BasicUIScreen {
  public:
    static constexpr size_t difficulties = 3;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Opens with this level chosen. The mark of the chosen level changes every other week.
    void Open(int32_t level);
    void SetPage(int32_t level);
    void OnClickNoraml() { SetPage(1); }
    void OnClickHero() { SetPage(2); }
    void OnClickTianshi() { SetPage(3); }

    engine::Callback<void(int32_t level)> chosen;

    Widget<Button> btn_normal, btn_hero, btn_tianshi;
    Widget<SceneObject> choose_normal, choose_hero, choose_tianshi;
    Widget<Text> txt_normal, txt_hero, txt_tianshi;
    std::vector<Widget<Picture>> img_oblique{difficulties}, img_cross{difficulties};

  private:
    int32_t battle_level_ = 0;  // none yet
    bool is_cross_img_ = false;
};

// The lobby of sieges: the level, its rewards, and who waits for company.
class BSYZCreateRoomUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;

    void Open(int32_t level);
    void Close() { Object().SetActive(false); }
    void ChooseLevel(int32_t level);

    Widget<FieldView> land;
    Widget<Button> btn_close;  // the state's
    Widget<Button> btn_tips, btn_chat;
    Widget<BSYZDifficultUI> difficultUI;
    Widget<SceneObject> landscape_gob, boss_gob;
    Widget<Text> level_name, level_seats, level_desc;
    Widget<RewardIcons> reward_icons;
    Widget<BSYZRoomListUI> roomListUI;
    Widget<Button> btn_create_room, btn_join_room;
    Widget<BSYZCreateRoomPopUI> createRoomPopUI;

  private:
    void CreateRoom() { createRoomPopUI->Open(GameMode::bsyz, battle_level_); }
    void JoinRoom() { JoinRoomUI::QuickJoin(GameMode::bsyz, battle_level_, btn_join_room); }
    void PlaceButtons(bool has_open_room);
    void ShowLand();

    ButtonPair ways_in_;
    int32_t battle_level_ = 1;
};

}  // namespace game
